/*
 * Builds the look of the body on show from its catalogue preset and from what the section of
 * `BodyLogic` tells of it: name, system and seed. `preset` first lets `repair` fill in a missing
 * seed, then puts on the seeded colours and rings, and last gives gas giants their moons. `maps`
 * takes the finished preset and chooses its painted maps by the same seed.
 */
#include "rules/body/ShownBody.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/body/BodyLogic.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/SystemLogic.h"

namespace ShownBody {

namespace {

// `DEGREES` turns radians into degrees. `RING_FRAME` is the share of the outer ring radius that
// must be in view: rings out to 2 ask for 1.72.
constexpr double DEGREES = 360 / TAU, RING_FRAME = 0.86;

// What a map of its system calls them, and the body screen.
using Names = std::initializer_list<std::pair<const char*, const char*>>;
// In each pair the name in the style comes first and the name in the surface second.
const Names GAS_COLOURS = {{"band_a", "col_a"}, {"band_b", "col_b"}, {"band_c", "col_c"}};
const Names ROCK_COLOURS = {{"col_deep", "col_deep"}, {"col_shallow", "col_shallow"}, {"col_low", "col_low"},
                            {"col_high", "col_high"}, {"col_ice", "col_ice"},         {"col_mid", "col_dry"}};

bool is_gas(const BodyPreset& preset) { return preset.kind == BodyPreset::Kind::Gas; }

// The same seeded style that the system map draws it in.
void wear_colours(BodyPreset& preset, int64_t seed) {
    const PlanetStyle style = PlanetStyle::style_for(preset.id, seed);
    const Colour tint = PlanetStyle::texture_tint(seed);
    preset.surface.set("texture_tint", List::of(tint.r, tint.g, tint.b));
    for (auto& [its, ours] : is_gas(preset) ? GAS_COLOURS : ROCK_COLOURS) preset.surface.set(ours, style.shader.list(its));
    preset.seed = style.shader.real("seed");
    preset.surface.set("seed", preset.seed);
    // Without rings in the style, the preset keeps its own tilt, view and rings.
    if (!style.ring) return;

    preset.rings = style.ring;
    // `open` is the sine of the angle at which the rings are seen, so 0.3 becomes about 17.5
    // degrees. `roll` is an angle in radians already.
    preset.forward = std::asin(style.shader.real("open")) * DEGREES;
    preset.tilt = style.shader.real("roll") * DEGREES;
    preset.view_radius = std::max(preset.view_radius, style.ring.outer * RING_FRAME);
}

int64_t index_of_giant(const List& bodies, const Text& name, const Text& id) {
    for (size_t i = 0; i < bodies.size(); ++i) {
        const Body body = bodies.at(i);
        // A body whose visible kind differs from its own id is found under either.
        const bool looks_so = body.id() == id || PlanetRenewLogic::visual_id(body) == id;
        if (body.name() == name && !body.is_moon() && looks_so) return int64_t(i);
    }
    return -1;
}

// Those it has; one that belongs to no system gets some that suit it.
void gather_moons(BodyPreset& preset) {
    const BodyLogic::Shown shown = BodyLogic::section();
    const Bodies bodies = SystemGen::ensure(shown.system()).bodies();
    const int64_t giant = index_of_giant(bodies, shown.name(), preset.id);
    // Also taken when the preset asked for is not the body on show, since its kind then matches
    // nothing under that name.
    if (giant < 0) return BodyPresets::attach_moons(preset, BodyPresets::preview_moons(preset));

    Bodies moons;
    for (Body body : bodies)
        if (body.parent() == giant && body.is_moon() && !body.devoured()) moons.append(body);
    // A giant of a system that has no moons left must not show those of its preset.
    if (moons.empty()) preset.moons.clear();
    BodyPresets::attach_moons(preset, moons);
}

}


void repair(const Text& id) {
    BodyLogic::Shown shown = BodyLogic::section();
    // A seed that is there is never replaced, and without a name and a system there is nothing to
    // search by.
    if (shown.has_seed() || shown.name().empty() || !shown.has("system")) return;

    const Bodies bodies = SystemGen::ensure(shown.system()).bodies();
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i) {
        const Body body = bodies.at(i);
        if (body.name() != shown.name() || PlanetRenewLogic::visual_id(body) != id) continue;
        shown.set("index", i);
        // The seed is worked out from the body and its place in the list, so `i` must be its index
        // among all bodies of the system, moons included.
        shown.set("visual_seed", SystemLogic::body_seed(body, i));
        return;
    }
}

BodyPreset preset(const Text& id) {
    repair(id);
    BodyPreset preset = BodyPresets::preset_for(Data::get_entry(id));
    const BodyLogic::Shown shown = BodyLogic::section();
    // Another kind than the one on show keeps its catalogue colours, for the seed belongs to the
    // shown body alone.
    if (preset.solid() && shown.has_seed() && BodyLogic::current_id() == id) wear_colours(preset, shown.seed());
    if (is_gas(preset)) gather_moons(preset);
    return preset;
}

PlanetTextures::Maps maps(const BodyPreset& preset) {
    if (text::starts(preset.name, "brown_dwarf")) return {};     // they glow by themselves and have no ground

    const BodyLogic::Shown shown = BodyLogic::section();
    // Without a seed the name decides, or the kind if there is no name, so the maps still stay the
    // same from one call to the next.
    const int64_t seed = shown.has_seed() ? shown.seed() : hash_text(shown.name().empty() ? preset.id : shown.name());
    return PlanetTextures::render_pick(preset.name, seed, shown.text("texture_id"));
}

}
