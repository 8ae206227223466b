// Raiders and hunters that roam around their lair. Nobody moves them: each visit brings them up to date, leg by leg.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/healing.h"
#include "rules/core/places.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/pirates/pirate_state.h"

#include <algorithm>
#include <set>

namespace PirateLogic {

namespace {

constexpr double PATIENCE = 7200;   // at the target of a raid that nobody settled
constexpr double LEAST_FLIGHT = 60;

const Record FRESH_COURSE = frozen({{"leg", 0}, {"from", 0}, {"to", 0}, {"dep", 0.0}, {"arr", 0.0}, {"leave", 0.0},
                                    {"dead_until", 0.0}, {"mission", Record()}});

double flight_seconds(int64_t from, int64_t to) {
    return std::max(distance(from, to) * HOUR / std::max(num("", "speed_ly_h", 6), 0.1), LEAST_FLIGHT);
}


double dwell(const Text& gid, int64_t leg) {
    return num("", "dwell_min", 45) * MINUTE * (0.6 + 0.8 * FactionLogic::seeded(group_number(gid), 7 * leg + 3));
}


void rest_at(Course course, const Group& group, double leave) {
    for (auto [name, value] : FRESH_COURSE) course.set(name, value.copy());
    course.set("from", group.home);
    course.set("to", group.home);
    course.set("leave", leave);
}


std::set<int64_t> prey_systems() {
    std::set<int64_t> systems;
    for (Place colony : ColonyLogic::keys()) systems.insert(colony.system);
    if (systems.empty()) systems.insert(GalaxyLogic::current_index());
    return systems;
}

int64_t next_stop(const Group& group, int64_t here, int64_t leg) {
    const int64_t home = group.home, number = group_number(group.id);
    const double jump = num("", "jump_ly", 12), leash = num("", "leash_ly", 25);
    if (distance(here, home) > leash) return home;

    std::vector<int64_t> within, prey;
    for (int64_t i = 0; i < systems_in_play(); ++i)
        if (i != here && distance(here, i) <= jump && distance(home, i) <= leash) within.push_back(i);
    if (within.empty()) return home;

    auto one_of = [&](const std::vector<int64_t>& systems, int64_t salt) {
        return systems[size_t(FactionLogic::choice(int64_t(systems.size()), number, salt))];
    };
    if (group.band == Band::Hunters && FactionLogic::seeded(number, 11 * leg + 5) < num("groups", "hunter_bias", 0.5)) {
        const std::set<int64_t> hunted = prey_systems();
        std::set_intersection(within.begin(), within.end(), hunted.begin(), hunted.end(), std::back_inserter(prey));
        if (!prey.empty()) return one_of(prey, 13 * leg + 7);
    }
    return one_of(within, 17 * leg + 9);
}


// Counts on; a number that no group can have reached starts over.
int64_t next_leg(const Course& course) {
    const int64_t leg = course.whole("leg");
    return leg >= 0 && leg < 1'000'000'000 ? leg + 1 : 1;
}


// A flight, and a rest at its end.
void add_leg(Course course, const Text& gid, int64_t from, int64_t to, double dep, double arr) {
    const int64_t leg = next_leg(course);
    course.set("from", from);
    course.set("to", to);
    course.set("dep", dep);
    course.set("arr", arr);
    course.set("leave", arr + dwell(gid, leg));
    course.set("leg", leg);
}


void fly_on(Course course, const Group& group) {
    const int64_t here = course.whole("to"), target = next_stop(group, here, next_leg(course));
    const double dep = course.real("leave");
    add_leg(course, group.id, here, target, dep, dep + flight_seconds(here, target));
}


void bring_up_to(Course course, const Group& group, double t) {
    if (course.dead()) {
        if (t < course.real("dead_until")) return;
        rest_at(course, group, t + dwell(group.id, 1));
    }
    if (const Record mission = course.mission(); !mission.empty()) {
        if (t <= mission.real("arr") + PATIENCE) return;
        fly_home(course, group.id);
    }
    const int64_t most = to_whole(num("", "max_legs", 48));
    for (int64_t legs = 0; legs < most && course.real("leave") <= t; ++legs) fly_on(course, group);
    if (course.real("leave") <= t) add_leg(course, group.id, group.home, group.home, t, t);    // too far behind: it waits at its lair
}

Roaming group_view(const Text& gid) {
    const Course course = group_state(gid);
    if (course.empty() || course.dead()) return {};

    const Record mission = course.mission(), leg = mission.empty() ? course : mission;
    const double t = Clock::base_seconds(), dep = leg.real("dep"), arr = leg.real("arr");
    const bool flying = t < arr && arr > dep;
    const int64_t to = leg.whole("to");
    return {group_def(gid), leg.whole("from"), to, flying ? -1 : to,
            flying ? clamp((t - dep) / std::max(arr - dep, 1.0), 0.0, 1.0) : 1, group_power(gid), !mission.empty()};
}

}


int64_t group_number(const Text& gid) { return hash_text(gid) % 100003; }


std::vector<Text> group_ids() {
    std::vector<Text> ids;
    const int64_t per_lair = to_whole(num("groups", "per_lair", 2));
    for (const Lair& lair : lairs())
        for (int64_t k = 0; k < per_lair; ++k) ids.push_back(fmt("G%d_%d", lair.system, k));
    return ids;
}


Group group_def(const Text& gid) {
    const auto parts = text::split(text::cut(gid, 1), "_");
    if (!text::starts(gid, "G") || parts.size() != 2) return {};
    const int64_t system = system_index(parts[0]), k = system_index(parts[1]);
    const Lair lair = lair_at(system);
    if (lair.empty() || k < 0) return {};
    return {gid, lair.id, lair.faction, system, k == 0 ? Band::Raiders : Band::Hunters};
}


Course group_state(const Text& gid) {
    const Group group = group_def(gid);
    if (group.empty()) return {};

    Record groups = st().record("groups");
    const bool is_new = groups.record(gid).missing();
    Course course = healed(groups, gid, FRESH_COURSE);
    if (is_new) rest_at(course, group, dwell(gid, 0));
    bring_up_to(course, group, Clock::base_seconds());
    return course;
}


double group_power(const Text& gid) {
    const Group group = group_def(gid);
    if (group.empty()) return 0;
    const bool hunter = group.band == Band::Hunters;
    const double share = num("groups", hunter ? "hunter_share" : "raider_share", 1);
    const double most = player_ref() * num("strength", hunter ? "ambush_cap" : "raid_cap", 1);
    return std::min(lair_power(lair_state(group.lair).level()) * share, most);
}


std::vector<Roaming> groups_view() {
    std::vector<Roaming> views;
    for (const Text& gid : group_ids())
        if (Roaming view = group_view(gid); !view.empty()) views.push_back(view);
    return views;
}


std::vector<Roaming> groups_at(int64_t system) {
    std::vector<Roaming> here = groups_view();
    std::erase_if(here, [&](const Roaming& group) { return group.flying() || group.system != system; });
    return here;
}


Text hunter_at(int64_t system) {
    for (const Roaming& group : groups_at(system)) {
        const bool at_war = FactionLogic::stance_of(group.faction) == FactionLogic::Stance::Hostile;
        if (group.band == Band::Hunters && !group.raiding && at_war) return group.id;
    }
    return {};
}


void kill_group(const Text& gid, double until) {
    Course course = group_state(gid);
    if (course.empty()) return;
    course.set("dead_until", until);
    course.set("mission", Record());
}


void fly_home(Course course, const Text& gid) {
    const int64_t home = group_def(gid).home, target = course.mission().whole("to");
    const int64_t from = target < systems_in_play() ? target : home;       // out of other galaxies no flight would ever end
    const double now = Clock::base_seconds();
    course.set("mission", Record());
    add_leg(course, gid, from, home, now, now + flight_seconds(from, home));
}

}
