// Where the Nexus and the fortresses lie, and the small structures around the artificial sun.
#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/Holdings.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"

#include <algorithm>
#include <set>

namespace NexusLogic {

namespace {

constexpr double MIN_GAP = 150;           // map units between two sites
constexpr double NEXUS_MIN_FRAC = 0.55;   // of the galaxy's radius

using Systems = std::set<int64_t>;

Holdings::Sky placed_for;
std::vector<Site> placed;
const OnReset hook([] {
    placed.clear();
    placed_for = {};
});


Site fortress(int64_t system, size_t ordinal) { return {fmt("fort:%d", system), system, int64_t(ordinal)}; }


// Bright suns first, then calmer ones, then the core of the galaxy; whatever there is at all.
std::vector<int64_t> brightest(const List& systems, const std::vector<int64_t>& candidates) {
    auto those = [&](Key field, std::initializer_list<const char*> values) {
        std::vector<int64_t> found;
        for (int64_t i : candidates)
            for (const char* value : values)
                if (systems.at(i).record().text(field) == value) found.push_back(i);
        return found;
    };
    for (auto& found :
         {those("star_id", {"star_f", "star_a"}), those("star_id", {"star_g", "star_k"}), those("zone", {"core"})})
        if (!found.empty()) return found;
    return candidates;
}


int64_t pick_one(const List& systems, Random& random, const Systems& taken, double from, const Systems& apart,
                 bool bright) {
    std::vector<int64_t> candidates;
    const Vec2 start = GalaxyGen::pos_of(systems.at(0));
    for (int64_t i = 1; i < int64_t(systems.size()); ++i) {
        Record system = systems.at(i);
        if (taken.count(i) || GalaxyGen::galaxy_of(system) != GalaxyGen::HOME_ID || !system.text("landmark").empty())
            continue;

        const Vec2 at = GalaxyGen::pos_of(system);
        const bool crowded = std::any_of(apart.begin(), apart.end(), [&](int64_t other) {
            return GalaxyGen::pos_of(systems.at(other)).distance(at) < MIN_GAP;
        });
        if (at.distance(start) >= from && !crowded) candidates.push_back(i);
    }
    if (bright) candidates = brightest(systems, candidates);
    return candidates.empty() ? -1 : candidates[size_t(random.whole(0, int64_t(candidates.size()) - 1))];
}


// Shared galaxies name their sites themselves.
std::vector<Site> sites_by_role(const List& systems) {
    std::vector<Site> nexus, forts;
    for (int64_t i = 0; i < int64_t(systems.size()); ++i) {
        const Text role = systems.at(i).record().text("role");
        if (role == "nexus" && nexus.empty()) nexus.push_back({SITE_NEXUS, i});
        if (role == "fortress") forts.push_back(fortress(i, forts.size()));
    }
    nexus.insert(nexus.end(), forts.begin(), forts.end());
    return nexus;
}


Systems mega_systems() {
    Systems systems;
    for (const MegaLogic::Structure& object : MegaLogic::objects()) systems.insert(object.system);
    return systems;
}


// The player has seen this system as an ordinary one: a game from before there was a Nexus.
bool seen_as_ordinary(int64_t system) {
    const Record contents = Sim::state().record("systems").record(text::number(system));
    if (contents.missing() || contents.has("nx_site")) return false;
    return GalaxyLogic::been_to(system) || GalaxyLogic::current_index() == system;
}


Systems familiar_systems(const List& systems, const std::vector<Site>& sites, Systems blocked) {
    for (const Site& site : sites) blocked.insert(site.system);
    for (const List& seen : {GalaxyLogic::known(), GalaxyLogic::visited()})
        for (const Value& system : seen) blocked.insert(system.whole());
    for (auto [system, contents] : Sim::state().record("systems")) blocked.insert(system_index(system));
    for (Place colony : ColonyLogic::keys()) blocked.insert(colony.system);
    for (int64_t i = 0; i < int64_t(systems.size()); ++i) {
        Record system = systems.at(i);
        if (!system.text("role").empty() || system.flag("home")) blocked.insert(i);
    }
    return blocked;
}


bool is_shared(const List& systems) {
    for (Record system : systems)
        if (system.text("role") == "nexus") return true;
    return false;
}


// Moves the Nexus of an older game to a place that nobody has seen yet. Without one it stays, and shares the system.
void relocate(const List& systems, std::vector<Site>& sites, const Systems& exclude, int64_t seed) {
    if (sites.empty() || !sites[0].nexus()) return;

    Record section = Sim::state().record("nexus");
    if (section.get("throne_system").is_number()) {
        sites[0].system = section.whole("throne_system");
        return;
    }
    if (!seen_as_ordinary(sites[0].system)) return;

    Random random(fmt("%d|nx|legacy-throne", seed));
    const int64_t moved = is_shared(systems) ? -1
                                             : pick_one(systems, random, familiar_systems(systems, sites, exclude),
                                                        Holdings::radius_of(systems) * NEXUS_MIN_FRAC, {}, true);
    if (moved < 0)
        sites[0].shared = true;
    else {
        sites[0].system = moved;
        NexusLogic::section().set("throne_system", moved);
    }
}


bool is_outdated() { return placed[0].nexus() && !placed[0].shared && seen_as_ordinary(placed[0].system); }


std::vector<Site> pick_sites(const List& systems, int64_t seed_value, Systems taken) {
    std::vector<Site> sites;
    if (systems.size() < 3) return sites;
    if (const std::vector<Site> named = sites_by_role(systems); !named.empty()) return named;

    Systems apart;
    const double radius = Holdings::radius_of(systems);
    Random random(fmt("%d|nx|sites", seed_value));

    const int64_t nexus = pick_one(systems, random, taken, radius * NEXUS_MIN_FRAC, apart, true);
    if (nexus >= 0) {
        sites.push_back({SITE_NEXUS, nexus});
        taken.insert(nexus);
        apart.insert(nexus);
    }
    Record rules = cfg("fortress");
    for (int64_t k = 0; k < rules.whole("count", 2); ++k) {
        const int64_t fort = pick_one(systems, random, taken, radius * rules.real("min_frac", 0.4), apart, false);
        if (fort < 0) break;
        sites.push_back(fortress(fort, size_t(k)));
        taken.insert(fort);
        apart.insert(fort);
    }
    return sites;
}

}


double sun_frac() { return cfg(SITE_NEXUS).record("sun").real("frac", 0.2); }


int64_t planet_count_nexus() { return cfg(SITE_NEXUS).record("planets").whole("count", 3); }


List planet_phases(double base, int64_t n) {
    List phases;
    for (int64_t k = 0; k < n; ++k) phases.append(base + double(k) * TAU / double(n));
    return phases;
}


double base_phase(int64_t seed_value) { return Random(fmt("%d|nx|phase", seed_value)).real() * TAU; }


// --- sites

void annotate_shared(const List& systems) {
    Record best;
    for (Record system : systems) {
        if (system.text("belt") != "core" || system.flag("home") || !system.text("landmark").empty()) continue;
        if (best.empty() || system.real("_d", 1) < best.real("_d", 1)) best = system;
    }
    if (best.empty()) return;
    best.set("role", "nexus");
    best.set("star_id", "star_f");
}


const std::vector<Site>& sites() {
    static const std::vector<Site> none;
    if (!Sim::started()) return none;
    if (Holdings::Sky::now(catalogue()) == placed_for && !placed.empty() && !is_outdated()) return placed;

    const List systems = Holdings::systems();
    const int64_t seed = Sim::seed();
    const Systems exclude = mega_systems();
    std::vector<Site> picked = pick_sites(systems, seed, exclude);
    relocate(systems, picked, exclude, seed);
    placed = std::move(picked);
    placed_for = Holdings::Sky::now(catalogue());   // the move may just have been written down
    return placed;
}


const Site& get_site(const Text& id) { return Holdings::find(sites(), &Site::id, id); }


const Site& at_system(int64_t i) { return Holdings::find(sites(), &Site::system, i); }


const Site& nexus_site() { return get_site(SITE_NEXUS); }


const Site& known_at(int64_t i) { return get_site(is_known(at_system(i).id) ? at_system(i).id : Text()); }

}
