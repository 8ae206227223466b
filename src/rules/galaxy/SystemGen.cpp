#include "rules/galaxy/SystemGen.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/NexusGen.h"
#include "rules/mega/NexusLogic.h"
#include "rules/planetary_ops/SettlementSites.h"

#include "base/catalogue.h"
#include "base/text.h"
#include "base/translate.h"

#include <set>

namespace SystemGen {

namespace {

constexpr std::string_view OLD_BELT = " пояс";         // how belts were named before they followed the language

// What the galaxy list says of a system; an index outside it still gives one.
SystemEntry place(int64_t index) {
    SystemEntry system = GalaxyGen::ensure().at(index);
    if (!system.missing()) return system;
    return {{"name", fmt("Sys-%d", index)}, {"star_id", GalaxyGen::START_STAR}};
}

StarSystem layout(int64_t index, const Text& site) {
    return NexusGen::generate(Sim::seed(), index, site, place(index).name(), place(index).star_id());
}

// Worlds that are called after a system whose name follows the language do so too.
void follow_name(const StarSystem& system, const Text& name_key) {
    Text name = system.name() + " ";
    for (Body body : system.bodies()) {
        if (body.has("name_key") || !text::starts(body.name(), name)) continue;
        body.set("name_no", body.name().view().substr(name.view().size()));
        body.set("name_key", name_key);
    }
}

StarSystem new_system(int64_t index) {
    const Text site = NexusLogic::at_system(index).id;
    const SystemEntry at = place(index);
    if (!site.empty()) return layout(index, site);
    StarSystem system = generate(Sim::seed(), index, at.star_id(), at.name(), at.landmark());
    if (at.has("name_key")) follow_name(system, at.text("name_key"));
    return system;
}


// Nobody has been there yet, so it may still turn out to be the site of the Nexus or of a fortress.
bool untouched(int64_t index) {
    if (index == GalaxyLogic::current_index() || GalaxyLogic::been_to(index)) return false;
    for (auto [key, colony] : ColonyLogic::colonies())
        if (text::starts(key, fmt("%d:", index))) return false;
    return index >= 0 && index < int64_t(GalaxyGen::ensure().size());
}

// What a lens has seen from afar stays seen.
void keep_scan(const StarSystem& old, StarSystem system) {
    if (!old.scanned()) return;
    system.set("scanned", true);
    for (Body body : system.bodies()) body.set("scanned", true);
}

StarSystem replaced_by_site(const StarSystem& system, int64_t index) {
    if (system.has("nx_site")) return system;
    const Text site = NexusLogic::at_system(index).id;
    if (site.empty() || !untouched(index)) return system;

    StarSystem instead = layout(index, site);
    keep_scan(system, instead);
    return instead;
}


// The name of a landmark's body, in the language of the player.
Text name_of(const Body& body) {
    Text name = tr_or(body.text("name_key"), body.text("name_base", body.name()));
    if (body.has("name_base")) return tr_belt(name);
    return body.has("name_no") ? fmt("%s %s", name, body.text("name_no")) : name;
}

// Systems are healed once, after a load and after a change of the language.
struct Healed {
    Text locale;
    std::set<int64_t> systems;
} healed;
const OnReset hook([] { healed = {}; });

// During a tick every owner of something in a system asks for it, on a return every task that ended meanwhile.
// It is looked over only the first time.
bool seen_in_this_run(int64_t index) {
    static std::pair<int64_t, int64_t> run;
    static std::set<int64_t> seen;
    const std::pair now{Economy::running_tick(), Clock::catching_up()};
    if (run != now) seen.clear();
    run = now;
    return now != std::pair<int64_t, int64_t>() && !seen.insert(index).second;
}

// Of belts and landmarks, after a change of the language.
void localize_names(const StarSystem& system) {
    for (Body body : system.bodies()) {
        Text name = body.name();
        if (body.is_belt() && !body.has("name_base") && text::ends(name, OLD_BELT))
            body.set("name_base", name.view().substr(0, name.view().size() - OLD_BELT.size()));
        if (body.has("name_base") || body.has("name_key")) body.set("name", name_of(body));
    }
}

void heal(StarSystem system, int64_t index) {
    if (healed.locale != translations::locale()) healed = {translations::locale(), {}};
    if (!healed.systems.insert(index).second) return;

    if (system.whole("moons_v") < MOONS_V) retro_fill_moons(system, Sim::seed(), index);
    if (system.whole("giant_moons_v") < GIANT_MOONS_V) top_up_giant_moons(system, Sim::seed(), index);
    system.set("name", place(index).name());
    localize_names(system);
}

}


// The stored system. One that is made while a catalogue cannot be read is shown, but never stored.
StarSystem ensure(int64_t index) {
    if (Sim::state().missing()) return {};

    Record systems = Sim::state().ensure_record("systems");
    Text key = text::number(double(index));
    StarSystem stored = systems.record(key);
    if (seen_in_this_run(index) && !stored.missing()) return stored;

    StarSystem system = stored.bodies().missing() ? new_system(index) : replaced_by_site(stored, index);
    if (!system.same(stored)) {
        if (!GalaxyGen::readable()) return system;
        systems.set(key, system);
        healed.systems.erase(index);
    }
    heal(system, index);
    return SettlementSites::prepare(system, Sim::seed(), index);
}

Body body(Place place) {
    if (place.system < 0 || place.body < 0) return Value().record();
    return ensure(place.system).bodies().at(place.body);
}

Star display_star(const StarSystem& system, int64_t index) {
    Star star = system.star();
    if (!star.empty()) return star;

    Text site = system.text("nx_site");
    if (!site.empty())
        return layout(index, site).star();
    Random rng = system_rng(Sim::seed(), index);
    return make_star(system.text("star_id", GalaxyGen::START_STAR), rng);
}


Text tr_belt(const Text& base) {
    Text pattern = tr("sys.belt_named");
    return text::has(pattern, "%s") ? fmt(pattern, base) : fmt("%s %s", base, pattern);
}

}
