#include "rules/planetary_ops/SettlementSites.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"

#include <algorithm>
#include <vector>

namespace SettlementSites {

namespace {

constexpr double SHARE = 0.32;                         // of the solid planets is settled
constexpr const char* ADDED_PLANET = "b_ice";

bool is_planet(const Body& body) { return body.is_planet() && is_solid(body.id()); }

// Nobody is left to fight for where the planet is eaten or its natives are gone.
bool is_intact(const Body& body, int64_t system, int64_t index) {
    if (!is_planet(body) || body.devoured()) return false;
    Record natives = Sim::state().record("natives");
    if (!Sim::started() || natives.empty()) return true;
    Text status = natives.record(fmt("%d:%d", system, index)).text("status");
    return status != "destroyed" && status != "emptied";
}

double beyond_all(const Bodies& bodies) {
    double au = 0.3;
    for (const Body body : bodies)
        if (!body.is_moon()) au = std::max(au, 1.25 * body.orbit_au());
    return std::min(au, SystemGen::A_MAX);
}

// A small world of ice at the rim of a system that has nothing else to stand on.
int64_t add_planet(Record system, const Text& name, Random& rng, bool scanned) {
    List bodies = system.ensure_list("bodies");
    bodies.append(Record{{"id", ADDED_PLANET},
                         {"name", name},
                         {"orbit_au", beyond_all(bodies)},
                         {"phase", TAU * rng.real()},
                         {"radius_rel", 0.62},
                         {"scanned", scanned},
                         {"kind", "planet"},
                         {"parent", -1}});
    int64_t index = int64_t(bodies.size()) - 1;
    if (index >= SystemGen::MAX_BODIES) system.ensure_list(OVERFLOW_).append(index);
    return index;
}


Text key_of(int64_t index) { return text::number(double(index)); }

int64_t first_moon(const List& bodies) {
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
        if (bodies.at(i).record().text("kind") == "moon") return i;
    return -1;
}

// Made once for each system and kept with it.
Record select_sites(const Record& system, int64_t seed, int64_t system_index) {
    List bodies = system.list("bodies");
    Record sites;
    if (bodies.empty()) return sites;

    Random rng(fmt("surface-settlements:1:%d:%d", seed, system_index));
    std::vector<int64_t> candidates;
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i) {
        Record body = bodies.at(i);
        if (!is_planet(body)) continue;
        candidates.push_back(i);
        if (body.has("special") || rng.chance(SHARE)) sites.set(key_of(i), true);
    }
    if (candidates.empty() && int64_t(bodies.size()) >= SystemGen::MAX_BODIES && first_moon(bodies) >= 0)
        candidates.push_back(first_moon(bodies));
    if (candidates.empty()) candidates.push_back(add_planet(system, fmt("%s · S1", system.text("name")), rng, false));
    if (sites.empty()) sites.set(key_of(candidates[size_t(rng.whole(0, int64_t(candidates.size()) - 1))]), true);
    return sites;
}

bool has_intact_site(const Record& sites, const List& bodies, int64_t system) {
    for (auto [key, marked] : sites) {
        int64_t index = -1;
        if (text::read_whole(key, index) && is_intact(bodies.at(index), system, index)) return true;
    }
    return false;
}

// The last settled world may be eaten or die out. Then another takes its place.
void keep_one(Record system, int64_t seed, int64_t system_index) {
    Record sites = system.ensure_record(SITES);
    List bodies = system.list("bodies");
    if (has_intact_site(sites, bodies, system_index)) return;

    std::vector<int64_t> intact;
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
        if (is_intact(bodies.at(i), system_index, i)) intact.push_back(i);

    Text lot = fmt("surface-planet:2:%d:%d", seed, system_index);
    if (intact.empty() && !is_solid(ADDED_PLANET)) return;   // without its catalogue no world counts as solid
    if (intact.empty()) {
        Random rng(lot);
        Text name = fmt("%s · S%d", system.text("name"), bodies.size() + 1);
        intact.push_back(add_planet(system, name, rng, system.flag("scanned")));
    }
    sites.set(key_of(intact[size_t(hash_text(lot)) % intact.size()]), true);
}

}


bool is_solid(const Text& body_id) {
    Text type = Data::get_entry(body_id).text("class");
    return type == "terrestrial" || type == "free_floating" || type == "dwarf";
}

Record prepare(Record system, int64_t seed, int64_t index) {
    if (!system.has(SITES)) system.set(SITES, select_sites(system, seed, index));
    keep_one(system, seed, index);
    return system;
}

}
