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
#include "rules/pirates/PirateLogic.h"
#include "rules/pirates/pirate_state.h"

#include <algorithm>
#include <set>

namespace PirateLogic {

namespace {

constexpr double PATIENCE = 7200;   // at the target of a raid that nobody settled
constexpr double LEAST_FLIGHT = 60;

const Record FRESH_CURSOR = frozen({{"leg", 0},
                                    {"from", 0},
                                    {"to", 0},
                                    {"dep", 0.0},
                                    {"arr", 0.0},
                                    {"leave", 0.0},
                                    {"dead_until", 0.0},
                                    {"mission", Record()}});

bool is_hunter(const Record& group) { return group.text("kind") == "hunters"; }


double flight_seconds(int64_t from, int64_t to) {
    return std::max(distance(from, to) * HOUR / std::max(num("", "speed_ly_h", 6), 0.1), LEAST_FLIGHT);
}


double dwell(const Text& gid, int64_t leg) {
    return num("", "dwell_min", 45) * MINUTE * (0.6 + 0.8 * FactionLogic::seeded(group_number(gid), 7 * leg + 3));
}


void rest_at(Record cursor, const Record& group, double leave) {
    for (auto [name, value] : FRESH_CURSOR) cursor.set(name, value.copy());
    cursor.set("from", group.get("system"));
    cursor.set("to", group.get("system"));
    cursor.set("leave", leave);
}


List prey_systems() {
    std::set<int64_t> systems;
    for (Text colony : ColonyLogic::keys()) systems.insert(Place::of(colony).system);
    if (systems.empty() && Sim::started()) systems.insert(Sim::state().record("galaxy").whole("current_system"));

    List prey;
    for (int64_t system : systems) prey.append(system);
    return prey;
}

int64_t next_stop(const Record& group, int64_t here, int64_t leg) {
    const int64_t home = group.whole("system"), number = group_number(group.text("id"));
    const double jump = num("", "jump_ly", 12), leash = num("", "leash_ly", 25);
    if (distance(here, home) > leash) return home;

    std::vector<int64_t> within;
    for (int64_t i = 0; i < systems_in_play(); ++i)
        if (i != here && distance(here, i) <= jump && distance(home, i) <= leash) within.push_back(i);
    if (within.empty()) return home;

    if (is_hunter(group) && FactionLogic::seeded(number, 11 * leg + 5) < num("groups", "hunter_bias", 0.5)) {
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


void add_leg(Record cursor, const Record& group) {
    const int64_t here = cursor.whole("to"), leg = next_leg(cursor), target = next_stop(group, here, leg);
    const double dep = cursor.real("leave"), arr = dep + flight_seconds(here, target);
    cursor.set("from", here);
    cursor.set("to", target);
    cursor.set("dep", dep);
    cursor.set("arr", arr);
    cursor.set("leave", arr + dwell(group.text("id"), leg));
    cursor.set("leg", leg);
}


// Too far behind: the group waits at its lair.
void put_at_home(Record cursor, const Record& group, double t) {
    const int64_t leg = next_leg(cursor);
    cursor.set("leg", leg);
    cursor.set("from", group.get("system"));
    cursor.set("to", group.get("system"));
    cursor.set("dep", t);
    cursor.set("arr", t);
    cursor.set("leave", t + dwell(group.text("id"), leg));
}


void bring_up_to(Record cursor, const Record& group, double t) {
    const Text gid = group.text("id");
    if (cursor.real("dead_until") > 0) {
        if (t < cursor.real("dead_until")) return;
        rest_at(cursor, group, t + dwell(gid, 1));
    }
    if (Record mission = cursor.record("mission"); !mission.empty()) {
        if (t <= mission.real("arr") + PATIENCE) return;
        fly_home(cursor, gid, t);
    }
    const int64_t most = to_whole(num("", "max_legs", 48));
    for (int64_t legs = 0; legs < most && cursor.real("leave") <= t; ++legs) add_leg(cursor, group);
    if (cursor.real("leave") <= t) put_at_home(cursor, group, t);
}

Record group_view(const Text& gid) {
    Record cursor = group_state(gid), group = group_def(gid);
    if (cursor.empty() || cursor.real("dead_until") > 0) return {};

    Record mission = cursor.record("mission"), leg = mission.empty() ? cursor : mission;
    const double t = now(), dep = leg.real("dep"), arr = leg.real("arr");
    const bool flying = t < arr && arr > dep;
    return {{"id", gid},
            {"kind", group.text("kind")},
            {"faction", group.text("faction")},
            {"lair", group.text("lair")},
            {"from", leg.whole("from")},
            {"to", leg.whole("to")},
            {"dep", dep},
            {"arr", arr},
            {"leave", mission.empty() ? cursor.real("leave") : arr + HOUR},
            {"flying", flying},
            {"frac", flying ? clamp((t - dep) / std::max(arr - dep, 1.0), 0.0, 1.0) : 1.0},
            {"system", flying ? -1 : leg.whole("to")},
            {"power", group_power(gid)},
            {"mission", !mission.empty()},
            {"raid", mission.text("raid")}};
}

}


int64_t group_number(const Text& gid) { return hash_text(gid) % 100003; }


List group_ids() {
    List ids;
    const int64_t per_lair = to_whole(num("groups", "per_lair", 2));
    for (Record lair : lairs())
        for (int64_t k = 0; k < per_lair; ++k) ids.append(fmt("G%d_%d", lair.whole("system"), k));
    return ids;
}


Record group_def(const Text& gid) {
    const auto parts = text::split(text::cut(gid, 1), "_");
    if (!text::starts(gid, "G") || parts.size() != 2) return {};
    const int64_t system = system_index(parts[0]), k = system_index(parts[1]);
    Record lair = lair_at(system);
    if (lair.empty() || k < 0) return {};
    return {{"id", gid},
            {"lair", lair.text("id")},
            {"system", system},
            {"idx", k},
            {"kind", k == 0 ? "raiders" : "hunters"},
            {"faction", lair.text("faction")}};
}


Record group_state(const Text& gid) {
    Record group = Sim::started() ? group_def(gid) : Record();
    if (group.empty()) return {};

    Record groups = st().record("groups");
    const bool is_new = groups.record(gid).missing();
    Record cursor = healed(groups, gid, FRESH_CURSOR);
    if (is_new) rest_at(cursor, group, dwell(gid, 0));
    bring_up_to(cursor, group, now());
    return cursor;
}


double group_power(const Text& gid) {
    Record group = group_def(gid);
    if (group.empty()) return 0;
    const bool hunter = is_hunter(group);
    const double share = num("groups", hunter ? "hunter_share" : "raider_share", 1);
    const double most = player_ref() * num("strength", hunter ? "ambush_cap" : "raid_cap", 1);
    return std::min(lair_power(lair_state(group.text("lair")).whole("lv")) * share, most);
}


List groups_view() {
    List views;
    for (Text gid : group_ids())
        if (Record view = group_view(gid); !view.empty()) views.append(view);
    return views;
}


List groups_at(int64_t system) {
    List here;
    for (Record view : groups_view())
        if (!view.flag("flying") && view.whole("system") == system) here.append(view);
    return here;
}


Text hunter_at(int64_t system) {
    for (Record view : groups_at(system))
        if (is_hunter(view) && !view.flag("mission")) return view.text("id");
    return {};
}


void kill_group(const Text& gid, double until) {
    Record cursor = group_state(gid);
    if (cursor.empty()) return;
    cursor.set("dead_until", until);
    cursor.set("mission", Record());
}


void fly_home(Record cursor, const Text& gid, double t) {
    const int64_t from = cursor.record("mission").whole("to"), home = group_def(gid).whole("system");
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
