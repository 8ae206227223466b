#include "rules/body/ShownBody.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/body/BodyLogic.h"
#include "rules/body/BodyPresets.h"
#include "rules/body/PlanetStyle.h"
#include "rules/body/PlanetTextures.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/SystemLogic.h"

namespace ShownBody {

namespace {

constexpr double DEGREES = 360 / TAU, RING_FRAME = 0.86;

using Pairs = std::initializer_list<std::pair<const char*, const char*>>;

const Pairs GAS_COLOURS = {{"col_a", "band_a"}, {"col_b", "band_b"}, {"col_c", "band_c"}};
const Pairs ROCK_COLOURS = {{"col_deep", "col_deep"}, {"col_shallow", "col_shallow"}, {"col_low", "col_low"},
                            {"col_high", "col_high"}, {"col_ice", "col_ice"},         {"col_dry", "col_mid"}};

bool is_gas(const Record& preset) { return preset.text("kind") == BodyPresets::KIND_GAS; }

bool is_this_body(const Record& shown, const Text& id) {
    return shown.has("visual_seed") && shown.text("current_id") == id;
}

void wear_rings(Record preset, const Record& style) {
    const double outer = style.real("ring_out");
    preset.set("rings", Record{{"r_in", style.real("ring_in")},
                               {"r_out", outer},
                               {"col_a", style.list("ring_col")},
                               {"col_b", style.list("ring_col2")},
                               {"opacity", style.real("ring_alpha")}});
    preset.set("tilt_x", std::asin(style.real("open")) * DEGREES);
    preset.set("tilt", style.real("roll") * DEGREES);
    preset.set("view_radius", std::max(preset.real("view_radius"), outer * RING_FRAME));
}

// The same seeded style that the system map draws it in.
void wear_colours(Record preset, const Text& id, int64_t seed) {
    const Record style = PlanetStyle::style_for(id, seed).record("u");
    const Colour tint = PlanetStyle::texture_tint(seed);
    Record surface = preset.record("surface");
    surface.set("texture_tint", List::of(tint.r, tint.g, tint.b));
    for (auto& [ours, its] : is_gas(preset) ? GAS_COLOURS : ROCK_COLOURS) surface.set(ours, style.list(its));
    surface.set("seed", style.real("seed"));
    preset.set("seed", style.real("seed"));
    if (style.real("ring") > 0) wear_rings(preset, style);
}

int64_t index_of_giant(const List& bodies, const Text& name, const Text& id) {
    for (size_t i = 0; i < bodies.size(); ++i) {
        const Body body = bodies.at(i);
        const bool looks_so = body.id() == id || PlanetRenewLogic::visual_id(body) == id;
        if (body.name() == name && !body.is_moon() && looks_so) return int64_t(i);
    }
    return -1;
}

// Those it has; one that belongs to no system gets some that suit it.
void gather_moons(Record preset) {
    const Record shown = BodyLogic::section();
    const int64_t system = shown.whole("system", GalaxyLogic::here());
    const Bodies bodies = Sim::started() ? SystemGen::ensure(system).bodies() : Bodies();
    const int64_t giant = index_of_giant(bodies, shown.text("name"), preset.text("id"));
    if (giant < 0) return BodyPresets::attach_moons(preset, BodyPresets::preview_moons(preset));

    List moons;
    for (Body body : bodies) {
        const bool its_moon = body.parent() == giant && body.is_moon();
        if (its_moon && !body.devoured()) moons.append(body);
    }
    if (moons.empty()) preset.set("moons", List());
    BodyPresets::attach_moons(preset, moons);
}

}


void repair(const Text& id) {
    Record shown = BodyLogic::section();
    const Text name = shown.text("name");
    const int64_t system = shown.whole("system", -1);
    if (!Sim::started() || shown.has("visual_seed") || name.empty() || system < 0) return;

    const Bodies bodies = SystemGen::ensure(system).bodies();
    for (size_t i = 0; i < bodies.size(); ++i) {
        const Body body = bodies.at(i);
        if (body.name() != name || PlanetRenewLogic::visual_id(body) != id) continue;
        shown.set("index", int64_t(i));
        shown.set("visual_seed", SystemLogic::body_seed(body, int64_t(i)));
        return;
    }
}

Record preset(const Text& id) {
    repair(id);
    Record preset = BodyPresets::preset_for(Data::get_entry(id));
    const Text kind = preset.text("kind");
    const bool solid = kind == BodyPresets::KIND_ROCKY || kind == BodyPresets::KIND_GAS;
    const Record shown = BodyLogic::section();
    if (solid && Sim::started() && is_this_body(shown, id)) wear_colours(preset, id, shown.whole("visual_seed"));
    if (is_gas(preset)) gather_moons(preset);
    return preset;
}

Record maps(const Record& preset) {
    if (text::starts(preset.text("preset"), "brown_dwarf")) return {};     // they glow by themselves and have no ground

    const Record shown = BodyLogic::section();
    const Text name = Sim::started() ? shown.text("name") : Text();
    const int64_t seed = shown.whole("visual_seed", hash_text(name.empty() ? preset.text("id") : name));
    return PlanetTextures::render_pick(preset.text("preset"), seed, shown.text("texture_id"));
}

}
