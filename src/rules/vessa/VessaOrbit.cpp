#include "rules/vessa/VessaOrbit.h"

#include "base/numbers.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/system/SurveyBenefit.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>

namespace VessaOrbit {

namespace {

constexpr double SLACK = 0.001;
constexpr int64_t SHORT_STAYS = 2;                     // before the first colony none is longer than the second

// Empty also for one that was devoured.
Body body_at(Place at) {
    const Body body = SystemGen::body(at);
    return body.devoured() ? Body() : body;
}


// --- the record, which outlives the tasks it waits for

Orbit read(const Record& orbit) {
    const int64_t task = orbit.whole("task");
    return {orbit.whole("system", -1), orbit.whole("body", -1), orbit.whole("from", -1), orbit.whole("target", -1),
            task, orbit.whole("deploy_n"), task > 0 ? named(orbit.text("phase"), Phase::Flight) : Phase::Rest};
}

// She rests at a body, or at none.
void rest(Record orbit, int64_t body, int64_t from) {
    orbit.set("body", body);
    orbit.set("from", from);
    orbit.set("task", 0);
    orbit.set("target", -1);
    orbit.set("phase", word_of(Phase::Rest));
}

void put(Record orbit, Place at) {
    rest(orbit, at.body, at.body);
    orbit.set("system", at.system);
    orbit.set("ends_at", 0.0);
}

void complete(Record orbit) {
    Record colonies = Sim::state().record("colonies");
    if (!orbit.has("system")) put(orbit, {GalaxyLogic::current_index()});
    if (!orbit.has("deploys")) orbit.set("deploys", read(orbit).body >= 0 || !colonies.empty() ? 1 : 0);
    if (orbit.list("deployed_bodies").missing()) {
        List known;
        for (auto [key, value] : colonies) {
            Record colony = value;
            known.append(Place{colony.whole("system"), colony.whole("body_index")}.key());
        }
        orbit.set("deployed_bodies", known);
    }
    if (!orbit.has("phase")) orbit.set("phase", word_of(read(orbit).task > 0 ? Phase::Flight : Phase::Rest));
}

void follow_travel(Record orbit) {
    if (read(orbit).system == GalaxyLogic::current_index()) return;

    Clock::cancel_task(read(orbit).task);
    put(orbit, {GalaxyLogic::current_index()});
}

void finish_deployment(Record orbit) {
    const Place goal = {read(orbit).system, read(orbit).target};
    const Body body = body_at(goal);
    const int64_t reached = body.empty() ? -1 : goal.body;
    rest(orbit, reached, reached);
    if (!body.empty()) {
        List known = orbit.list("deployed_bodies");
        if (!known.has(goal.key())) known.append(goal.key());
        MissionLogic::set_flag(MISSION_FLAG);
        Sim::log_event("log.vessa_orbit", {{"name", body.name()}});
    }
    Sim::state_changed("ship");
}

// The clock has dropped the task by now, so reading the state settles it. Sister ships take care of themselves.
const Orders flights({KIND, DEPLOY_KIND}, "", [](const Orders::Done& done) {
    if (done.order.record().has("vessa")) return;
    set_end(done.task.id(), done.task.real("ends_at"));
    state();
});

// Setting up begins when the flight ended, whenever that is noticed.
void arrive(Record orbit, double flight_end) {
    orbit.set("task", 0);                              // settled, whoever reads the state from here on
    const Place goal = {read(orbit).system, read(orbit).target};
    const Body body = body_at(goal);
    if (body.empty()) {
        rest(orbit, -1, -1);
        Sim::state_changed("ship");
        return;
    }
    const int64_t n = next_deploy_number(goal);
    const double start = std::min(flight_end, Clock::ship_seconds()), end = start + next_deploy_seconds(goal);
    orbit.set("deploys", std::max(n, orbit.whole("deploys")));
    orbit.set("deploy_n", n);
    orbit.set("body", -1);
    orbit.set("from", goal.body);
    orbit.set("ends_at", end);
    if (Clock::ship_seconds() + SLACK >= end) return finish_deployment(orbit);

    const Record payload = {{"system", goal.system}, {"body", goal.body}, {"n", n}};
    Clock::Task task = flights.begin({DEPLOY_KIND, end - Clock::ship_seconds(), payload, "ship"});
    task.set("started_at", start);
    task.set("ends_at", end);
    orbit.set("task", task.id());
    orbit.set("phase", word_of(Phase::Deploy));
    const bool over_on_return = Clock::base_seconds() + Clock::task_remaining(task) <= Clock::back_at();
    if (!over_on_return) Sim::log_event("log.vessa_deploy_start", {{"name", body.name()}, {"n", n}});
    Sim::state_changed("ship");
}

// A task that vanished before its end was called off: she stays where she came from, or at no body at all.
void settle(Record orbit) {
    for (int phase = 0; phase < 2; ++phase) {
        const Orbit was = read(orbit);
        if (was.task <= 0 || !Clock::task(was.task).empty()) return;

        const bool deploying = was.phase == Phase::Deploy, over = Clock::ship_seconds() + SLACK >= orbit.real("ends_at");
        if (over && deploying) finish_deployment(orbit);
        else if (over) arrive(orbit, orbit.real("ends_at"));
        else if (deploying) rest(orbit, -1, was.target);
        else rest(orbit, was.from, was.from);
    }
}

Text check_place(Place at) {
    if (!Sim::started() || Sim::state().empty()) return "no_game";
    if (at.system != GalaxyLogic::current_index()) return "other_system";
    const Body body = body_at(at);
    return body.empty() || body.is_belt() ? "no_body" : "";
}

// While she moves, the body that she would fall back to counts as hers: the one left, or the one where she is setting up.
Text check_stay(Place at) {
    if ((is_moving() ? now().from : body_in(at.system)) == at.body) return "same";
    return body_at(at).scanned() || SystemLogic::is_scanned(at.system) ? "" : "not_scanned";
}

double drive_mult() { return 1 - DRIVE_CUT * double(std::max<int64_t>(VessaLogic::district_level("drive") - 1, 0)); }

int64_t planets_before(const Bodies& bodies, int64_t end) {
    int64_t planets = 0;
    for (int64_t i = 0; i < end; ++i) planets += bodies.at(i).parent() < 0;
    return planets;
}

}


Record state() {
    Record game = Sim::state();
    if (!Sim::started() || game.empty()) return {};

    Record orbit = game.ensure_record("ship").ensure_record("orbit");
    complete(orbit);
    follow_travel(orbit);
    settle(orbit);
    return orbit;
}

Orbit now() { return read(state()); }

int64_t body_in(int64_t system) {
    const Orbit orbit = now();
    return orbit.body >= 0 && orbit.system == system && !body_at({system, orbit.body}).empty() ? orbit.body : -1;
}

bool is_orbiting(Place at) { return VessaFleetLogic::reaches(body_in(at.system), at) || VessaFleetLogic::orbiting(at); }

bool is_moving() { return now().task > 0; }

bool is_deploying() { return now().phase == Phase::Deploy; }

bool is_deploying_at(Place at) { return is_deploying() && now().system == at.system && VessaFleetLogic::reaches(now().target, at); }

int64_t deploys_done() { return state().whole("deploys"); }

double deploy_seconds(int64_t n) { return VessaFleetLogic::deploy_base_seconds(n) * FleetLogic::speed_factor(DEPLOY_KIND); }

double familiar_seconds() { return VessaFleetLogic::familiar_seconds() * FleetLogic::speed_factor(DEPLOY_KIND); }

bool is_familiar(Place at) { return state().list("deployed_bodies").has(VessaFleetLogic::familiar_key(at)); }

// Whoever has no colony looks for a place to live, and isn't kept waiting for having looked round.
int64_t next_deploy_number(Place at) {
    const int64_t next = is_familiar(at) ? std::max<int64_t>(deploys_done(), 1) : deploys_done() + 1;
    return Sim::section("colonies").empty() ? std::min(next, SHORT_STAYS) : next;
}

double next_deploy_seconds(Place at) {
    const double seconds = is_familiar(at) ? familiar_seconds() : deploy_seconds(next_deploy_number(at));
    return at.body < 0 ? seconds : seconds * SurveyBenefit::factor(at, SurveyBenefit::Kind::Planet);
}


double progress() { return Clock::task_progress(Clock::task(now().task)); }

double remaining_seconds() { return Clock::task_remaining(Clock::task(now().task)); }


int64_t orbit_rank(Place at) {
    const Bodies bodies = SystemGen::ensure(at.system).bodies();
    if (at.body < 0 || at.body >= int64_t(bodies.size())) return -1;
    const int64_t parent = bodies.at(at.body).parent();
    return planets_before(bodies, parent >= 0 ? parent : at.body);
}

int64_t edge_steps(Place at) {
    const int64_t rank = orbit_rank(at);
    const Bodies bodies = SystemGen::ensure(at.system).bodies();
    return rank < 0 ? 1 : std::max<int64_t>(planets_before(bodies, int64_t(bodies.size())) - rank, 1);
}

int64_t orbit_steps(Place at, int64_t from) {
    return from < 0 ? edge_steps(at) : std::abs(orbit_rank(at) - orbit_rank({at.system, from}));
}

double move_seconds(Place at) {
    const int64_t from = body_in(at.system);
    const double way = (from < 0 ? EDGE_PER_ORBIT : PER_ORBIT) * double(orbit_steps(at, from));
    return std::max((BASE_SECONDS + way) * drive_mult(), MIN_SECONDS) * StarInfluence::orbit_time_mult(at.system) *
           SurveyBenefit::factor(at, SurveyBenefit::Kind::Ice);
}

double seconds_to_moor(Place at) {
    const Orbit orbit = now();
    const double left = remaining_seconds() + (orbit.phase == Phase::Flight ? next_deploy_seconds({orbit.system, orbit.target}) : 0);
    if (orbit.flies_to(at)) return left;
    return (at.system == orbit.system ? left : 0) + move_seconds(at) + next_deploy_seconds(at);
}

Text check_move(Place at) {
    if (Text code = check_place(at); !code.empty()) return code;
    if (is_moving() || GalaxyLogic::is_traveling()) return "busy";
    return check_stay(at);
}

Text check_leap(Place at) {
    if (Text code = check_place(at); !code.empty()) return code;
    return GalaxyLogic::is_traveling() ? Text("busy") : check_stay(at);
}

Clock::Task start_move(Place at) {
    if (!check_move(at).empty()) return {};

    Record orbit = state();
    const Clock::Task task = flights.begin({KIND, move_seconds(at), {{"system", at.system}, {"body", at.body}}, "ship"});
    orbit.set("from", read(orbit).body);
    orbit.set("body", -1);
    orbit.set("target", at.body);
    orbit.set("task", task.id());
    orbit.set("ends_at", task.ends_at());
    orbit.set("phase", word_of(Phase::Flight));
    Sim::state_changed("ship");
    return task;
}

void reconcile() { state(); }

void set_end(int64_t task, double ends_at) {
    Record orbit = Sim::state().record("ship").record("orbit");
    if (read(orbit).task == task) orbit.set("ends_at", ends_at);
}

void place(Place at) {
    Record orbit = state();
    if (orbit.empty()) return;

    Clock::cancel_task(read(orbit).task);
    put(orbit, at);
    if (at.body >= 0) MissionLogic::set_flag(MISSION_FLAG);
    Sim::state_changed("ship");
}

}
