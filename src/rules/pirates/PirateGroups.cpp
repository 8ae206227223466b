// Raiders and hunters that roam around their lair. Nobody moves them: each visit brings them up to date, leg by leg.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/core/places.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/pirates/pirate_state.h"

#include <algorithm>
#include <set>

namespace PirateLogic {

namespace {

constexpr double PATIENCE = 7200;   // at the target of a raid that nobody settled
constexpr double LEAST_FLIGHT = 60;

const Record FRESH_CURSOR = frozen({{"leg", 0}, {"from", 0}, {"to", 0}, {"dep", 0.0}, {"arr", 0.0}, {"leave", 0.0},
                                    {"dead_until", 0.0}, {"mission", Record()}});

double flight_seconds(int64_t from, int64_t to) {
    return std::max(distance(from, to) * HOUR / std::max(num("", "speed_ly_h", 6), 0.1), LEAST_FLIGHT);
}


double dwell(const Text& gid, int64_t leg) {
    return num("", "dwell_min", 45) * MINUTE * (0.6 + 0.8 * FactionLogic::seeded(group_number(gid), 7 * leg + 3));
}


void rest_at(Record cursor, const Group& group, double leave) {
    for (auto [name, value] : FRESH_CURSOR) cursor.set(name, value.copy());
    cursor.set("from", group.home);
    cursor.set("to", group.home);
    cursor.set("leave", leave);
}


List prey_systems() {
    std::set<int64_t> systems;
    for (Text colony : ColonyLogic::keys()) systems.insert(Place::of(colony).system);
    if (systems.empty() && Sim::started()) systems.insert(GalaxyLogic::here());

    List prey;
    for (int64_t system : systems) prey.append(system);
    return prey;
}

int64_t next_stop(const Group& group, int64_t here, int64_t leg) {
    const int64_t home = group.home, number = group_number(group.id);
    const double jump = num("", "jump_ly", 12), leash = num("", "leash_ly", 25);
    if (distance(here, home) > leash) return home;

    std::vector<int64_t> within;
    for (int64_t i = 0; i < systems_in_play(); ++i)
        if (i != here && distance(here, i) <= jump && distance(home, i) <= leash) within.push_back(i);
    if (within.empty()) return home;

    if (group.band == Band::Hunters && FactionLogic::seeded(number, 11 * leg + 5) < num("groups", "hunter_bias", 0.5)) {
        std::vector<int64_t> prey;
        for (Value system : prey_systems())
            if (std::find(within.begin(), within.end(), system.whole()) != within.end()) prey.push_back(system.whole());
        if (!prey.empty()) return prey[size_t(FactionLogic::choice(int64_t(prey.size()), number, 13 * leg + 7))];
    }
    return within[size_t(FactionLogic::choice(int64_t(within.size()), number, 17 * leg + 9))];
}


// Counts on; a number that no group can have reached starts over.
int64_t next_leg(const Record& cursor) {
    const int64_t leg = cursor.whole("leg");
    return leg >= 0 && leg < 1'000'000'000 ? leg + 1 : 1;
}


void add_leg(Record cursor, const Group& group) {
    const int64_t here = cursor.whole("to"), leg = next_leg(cursor), target = next_stop(group, here, leg);
    const double dep = cursor.real("leave"), arr = dep + flight_seconds(here, target);
    cursor.set("from", here);
    cursor.set("to", target);
    cursor.set("dep", dep);
    cursor.set("arr", arr);
    cursor.set("leave", arr + dwell(group.id, leg));
    cursor.set("leg", leg);
}


// Too far behind: the group waits at its lair.
void put_at_home(Record cursor, const Group& group, double t) {
    const int64_t leg = next_leg(cursor);
    cursor.set("leg", leg);
    cursor.set("from", group.home);
    cursor.set("to", group.home);
    cursor.set("dep", t);
    cursor.set("arr", t);
    cursor.set("leave", t + dwell(group.id, leg));
}


void bring_up_to(Record cursor, const Group& group, double t) {
    if (cursor.real("dead_until") > 0) {
        if (t < cursor.real("dead_until")) return;
        rest_at(cursor, group, t + dwell(group.id, 1));
    }
    if (Record mission = cursor.record("mission"); !mission.empty()) {
        if (t <= mission.real("arr") + PATIENCE) return;
        fly_home(cursor, group.id, t);
    }
    const int64_t most = to_whole(num("", "max_legs", 48));
    for (int64_t legs = 0; legs < most && cursor.real("leave") <= t; ++legs) add_leg(cursor, group);
    if (cursor.real("leave") <= t) put_at_home(cursor, group, t);
}

Roaming group_view(const Text& gid) {
    const Record cursor = group_state(gid);
    if (cursor.empty() || cursor.real("dead_until") > 0) return {};

    const Record mission = cursor.record("mission"), leg = mission.empty() ? cursor : mission;
    const double t = now(), dep = leg.real("dep"), arr = leg.real("arr");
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


Record group_state(const Text& gid) {
    const Group group = group_def(gid);
    if (group.empty()) return {};

    Record groups = st().record("groups");
    const bool is_new = groups.record(gid).missing();
    Record cursor = healed(groups, gid, FRESH_CURSOR);
    if (is_new) rest_at(cursor, group, dwell(gid, 0));
    bring_up_to(cursor, group, now());
    return cursor;
}


double group_power(const Text& gid) {
    const Group group = group_def(gid);
    if (group.empty()) return 0;
    const bool hunter = group.band == Band::Hunters;
    const double share = num("groups", hunter ? "hunter_share" : "raider_share", 1);
    const double most = player_ref() * num("strength", hunter ? "ambush_cap" : "raid_cap", 1);
    return std::min(lair_power(lair_state(group.lair).whole("lv")) * share, most);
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
    for (const Roaming& group : groups_at(system))
        if (group.band == Band::Hunters && !group.raiding) return group.id;
    return {};
}


void kill_group(const Text& gid, double until) {
    Record cursor = group_state(gid);
    if (cursor.empty()) return;
    cursor.set("dead_until", until);
    cursor.set("mission", Record());
}


void fly_home(Record cursor, const Text& gid, double t) {
    const int64_t from = cursor.record("mission").whole("to"), home = group_def(gid).home;
    const int64_t leg = cursor.whole("leg") + 1;
    const double arr = t + flight_seconds(from, home);
    cursor.set("mission", Record());
    cursor.set("from", from);
    cursor.set("to", home);
    cursor.set("dep", t);
    cursor.set("arr", arr);
    cursor.set("leave", arr + dwell(gid, leg));
    cursor.set("leg", leg);
}

}
