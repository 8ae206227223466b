// The flight to a lair and the battle there, kept so that the player can watch and read them.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/SystemFlight.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/pirates/pirate_state.h"

#include <algorithm>

namespace PirateLogic {

namespace {

Record drawn_as_ships(const Record& stacks) {
    Record ships;
    for (auto [key, stack] : stacks) ships.add(ship_of(key), stack.record().whole("n"));
    return ships;
}


void shelve(const Record& replay) {
    Record pirates = st();
    pirates.ensure_list("lair_reports").append(replay.copy());
    pirates.erase("lair_replay");
}


// The lair hides on the orbit of the planet that stands nearest to its bearing.
double lair_orbit_au(const Text& id, int64_t system) {
    const double bearing = double(hash_text("lair" + id) % 6283) / 1000;
    double closest = INFINITY, orbit = 1;
    for (Body body : SystemGen::ensure(system).bodies()) {
        if (!body.is_planet() || body.devoured()) continue;
        const double apart = std::fabs(std::remainder(body.phase() - bearing, TAU));
        if (apart >= closest) continue;
        closest = apart;
        orbit = std::max(body.orbit_au(), 0.01);
    }
    return orbit;
}

}


Text launch_replay(const Text& id) {
    if (!Sim::started() || assault_running()) return "travel";
    if (const Text code = check_attack(id); !code.empty()) return code;
    if (!replay().empty()) shelve(replay());

    const Siege lair = lair_info(id);
    const Record group = FleetLogic::strike_group();
    const Record enemy = drawn_as_ships(stage_side(id, lair.stage).stacks);            // as many as a fleet that is here will meet
    const double rounds = attack_forecast(id).rounds;
    if (!FleetLogic::send_away(group)) return "no_fleet";

    const double orbit = lair_orbit_au(id, lair.system);
    Record pirates = st();
    pirates.add("replay_n", 1);
    pirates.set("lair_replay", Record{{"id", id}, {"system", lair.system}, {"started_at", Clock::base_seconds()},
                                      {"travel_seconds", SystemFlight::seconds(group, orbit)}, {"orbit_au", orbit},
                                      {"battle_seconds", clamp(rounds, 2.0, 12.0)}, {"group", group},
                                      {"enemy", enemy}, {"faction", lair.faction},
                                      {"serial", pirates.whole("replay_n")}, {"phase", "travel"}});
    Sim::state_changed("pirates");
    return {};
}


Replay replay() { return Sim::started() ? st().record("lair_replay") : Record(); }


// Older games didn't note the phase: what they fought is over.
bool replay_ready() {
    const Replay current = replay();
    const bool under_way = current.phase() == Phase::Travel || current.phase() == Phase::Resolving;
    return !current.empty() && !under_way && Clock::base_seconds() >= current.ends();
}


bool assault_running() { return !replay().empty() && !replay_ready(); }


Replay report_for_system(int64_t system) {
    for (Replay report : st().list("lair_reports"))
        if (report.system() == system) return report;
    return replay_ready() && replay().system() == system ? replay() : Replay();
}


void acknowledge_report(int64_t serial) {
    List reports = st().list("lair_reports");
    for (Replay report : reports)
        if (report.serial() == serial) reports.remove(report);
    if (!replay().empty() && replay().serial() == serial) st().erase("lair_replay");
    Sim::state_changed("pirates");
}


bool fleet_flies_to(const Text& lair) { return replay().phase() == Phase::Travel && replay().text("id") == lair; }


void call_back_fleet(const Text& lair) {
    if (!fleet_flies_to(lair)) return;
    const Replay flight = replay();
    st().erase("lair_replay");
    FleetLogic::return_away(flight.record("group"));
}


void advance_replay() {
    Replay current = replay();
    if (current.phase() != Phase::Travel || Clock::base_seconds() < current.arrives()) return;

    current.set("phase", "resolving");   // signals of the fight may lead back here
    FleetLogic::return_away(current.record("group"));
    Record ready = FleetLogic::still_active(current.record("group")), outcome = attack_stage(current.text("id"), ready);
    if (!outcome.flag("ok")) {
        current.set("phase", "cancelled");
        current.set("battle_seconds", 0.0);
        current.set("outcome", outcome);
        return Sim::state_changed("pirates");
    }

    if (Record paid = outcome.record("paid"); !paid.empty()) BattleLogic::annotate_last({{"rewards", paid.copy()}});
    outcome.erase("battle");
    current.set("battle", BattleLogic::last().copy());
    current.set("outcome", outcome);
    current.set("group", ready);
    current.set("phase", "battle");
    Sim::state_changed("pirates");
}

}
