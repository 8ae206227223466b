#include "rules/research/ResearchLogic.h"

#include "rules/core/Sim.h"

#include "base/numbers.h"
#include "base/terms.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace ResearchLogic {

namespace {

constexpr int64_t PASSIVE_MAX_LEVEL = 5;
constexpr int64_t NAV_PAIR = 5;   // this navigation level needs all techs that unlock it

// What a tech can give more of when it is researched again.
constexpr std::array LEVEL_EFFECTS{
    "all_res_mult",   "energy_mult",      "metal_mult",     "water_mult",   "science_mult",    "he3_mult",
    "materials_mult", "exotic_mult",      "volatiles_mult", "storage_mult", "storage_protect", "build_cost",
    "build_time",     "fleet_build_time", "repair_time",    "fleet_atk",    "fleet_hull",      "fleet_shield",
    "travel_time",    "travel_plasma",    "pop_cap",        "pop_growth",   "pop_upkeep",      "gather_mult",
    "harvest_speed",  "army_sight",       "army_drive",     "army_cycle",   "army_hull",       "army_harvest",
    "army_assembly"};

constexpr Tech::Repeat PASSIVE_REPEAT = {1.8, 1.35, 0.5};

// How many times its first level a tech gives at this one: each further level adds less.
double repeat_sum(const Tech& tech, int64_t level) {
    const auto repeat = repeat_config(tech);
    if (!repeat || level <= 1) return level < 1 ? 0 : 1;

    double decay = clamp(repeat->decay, 0.0, 1.0);
    return decay == 1 ? double(level) : (1 - std::pow(decay, double(level))) / (1 - decay);
}

Record sum_up(const List& done, const Record& repeats) {
    Record sums;
    for (Text id : done) {
        const Tech& tech = node(id);
        double times = repeat_sum(tech, repeats.whole(id) + 1);
        for (auto [effect, value] : tech.effects) sums.add(effect, value.real() * times);
    }
    return sums;
}

bool has_nav_pair(const List& done) {
    for (const Tech& tech : techs())
        if (tech.unlocks.nav == NAV_PAIR && !done.has(tech.id)) return false;
    return true;
}

int64_t highest_nav(const List& done) {
    int64_t best = 1;
    for (Text id : done) {
        int64_t level = node(id).unlocks.nav;
        if (level > best && (level != NAV_PAIR || has_nav_pair(done))) best = level;
    }
    return best;
}

// What the finished techs give together, and what that was made from.
struct Gains {
    Value done, repeats;
    int64_t catalogue = -1;
    Record sums;
    int64_t nav = 1;
};

const Gains& gains() {
    static Gains known;
    const List done = finished();
    const Record repeats = data().record("rep");
    if (known.catalogue == tree().version() && known.done == done && known.repeats == repeats) return known;

    known = {done.shallow_copy(), repeats.shallow_copy(), tree().version(), sum_up(done, repeats), highest_nav(done)};
    return known;
}

}


double effect(Key id) { return id.view() == "nav" ? double(nav_level()) : gains().sums.real(id); }

bool repeatable(const Text& id) {
    const Tech& tech = node(id);
    for (auto [effect, value] : tech.effects)
        if (!is_one_of(effect, LEVEL_EFFECTS)) return false;
    return !tech.effects.empty() && !tech.has_unlocks();
}

std::optional<Tech::Repeat> repeat_config(const Tech& tech) {
    if (!repeatable(tech.id)) return {};
    return tech.repeat.value_or(PASSIVE_REPEAT);
}

int64_t max_level(const Text& id) { return node(id).repeat ? 0 : PASSIVE_MAX_LEVEL; }

bool at_max_level(const Text& id) { return max_level(id) > 0 && level_of(id) >= max_level(id); }

int64_t level_of(const Text& id) { return is_done(id) ? 1 + data().record("rep").whole(id) : 0; }

double repeat_mult(const Text& id, double Tech::Repeat::* growth) {
    const auto repeat = repeat_config(node(id));
    return repeat ? std::pow(std::max((*repeat).*growth, 1.0), double(level_of(id))) : 1;
}

double next_gain(const Text& id) {
    const int64_t level = level_of(id);
    const double so_far = repeat_sum(node(id), level);
    return level > 0 && (!repeatable(id) || at_max_level(id)) ? so_far : repeat_sum(node(id), level + 1) - so_far;
}

int64_t nav_level() {
    int64_t floor = Sim::state().record("galaxy").whole("nav_floor", 1);
    return clamp<int64_t>(std::max(gains().nav, floor), 1, 6);
}

Text nav_tech(int64_t level) {
    for (const Tech& tech : techs())
        if (tech.unlocks.nav == level && !is_done(tech.id)) return tech.id;
    return {};
}

int64_t slots() {
    const int64_t wanted = base_slots() + to_whole(effect("research_slots")) + data().whole("bonus_slots");
    return clamp(wanted, base_slots(), max_slots());
}

Text tech_of_building(const Text& id) {
    for (const Tech& tech : techs())
        if (tech.unlocks.buildings.has(id)) return tech.id;
    return {};
}

bool unlocked_building(const Text& id) {
    const Text tech = tech_of_building(id);
    return tech.empty() || is_done(tech);
}

}
