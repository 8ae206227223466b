#include "rules/galaxy/StellarPopulation.h"

#include "base/random.h"

#include <algorithm>
#include <array>
#include <vector>

namespace StellarPopulation {

namespace {

constexpr size_t FEWEST_SYSTEMS = 12;
constexpr int64_t SALT = 5482929;
constexpr std::array CALM_STARS{"star_m", "star_k", "star_g"};   // in place of those that chance has put

bool is_vantor(const Record& system) {
    Text star = system.text("star_id");
    return star == "vantor" || star == "millisecond_vantor";
}

bool is_magnetar(const Record& system) { return system.text("star_id") == "magnetar"; }

// The first system, homes, landmarks and sites keep their stars.
bool is_protected(const Record& system) {
    Text role = system.text("role");
    return system.flag("home") || !system.text("landmark").empty() || role == "home" || role == "nexus" ||
           role == "fortress";
}

// The rare stars of a galaxy in the order in which they are given out.
std::vector<Text> rare_stars(int64_t vantors, int64_t magnetars) {
    std::vector<Text> stars(size_t(std::max<int64_t>(vantors, 0)), "vantor");
    if (stars.size() > 1) stars[1] = "millisecond_vantor";
    stars.insert(stars.end(), size_t(std::max<int64_t>(magnetars, 0)), "magnetar");
    stars.push_back("quark_star");
    return stars;
}

}


void apply(const List& systems, int64_t seed) {
    if (systems.size() < FEWEST_SYSTEMS) return;

    std::vector<Record> pool;
    int64_t vantors = 0, magnetars = 0;
    for (int64_t i = 0; i < int64_t(systems.size()); ++i) {
        Record system = systems.at(i);
        if (i > 0 && !is_protected(system)) pool.push_back(system);
        else if (is_vantor(system)) ++vantors;
        else if (is_magnetar(system)) ++magnetars;
    }

    Random rng(seed ^ SALT);
    rng.shuffle(pool);
    int64_t wanted_vantors = rng.whole(2, 3) - vantors;
    int64_t wanted_magnetars = rng.whole(3, 5) - magnetars;

    for (Record system : pool) {
        if (!is_vantor(system) && !is_magnetar(system)) continue;
        int64_t choice = hash_value(List::of(seed, system.whole("index"))) % int64_t(CALM_STARS.size());
        system.set("star_id", CALM_STARS[size_t(choice)]);
    }

    std::vector<Text> stars = rare_stars(wanted_vantors, wanted_magnetars);
    for (size_t i = 0; i < std::min(stars.size(), pool.size()); ++i) pool[i].set("star_id", stars[i]);
}

}
