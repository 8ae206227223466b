#include "rules/vessa/VessaOrbit.h"

#include "base/numbers.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/system/SurveyBenefit.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>

namespace VessaOrbit {

namespace {

constexpr double SLACK = 0.001;

List bodies_of(int64_t system) { return SystemGen::ensure(system).list("bodies"); }

Record body_at(Place at) {
    Record body = bodies_of(at.system).at(at.body);
    return FleetLogic::is_devoured(body) ? Record() : body;
}


Phase phase_of(const Record& orbit) { return named(orbit.text("phase"), Phase::Flight); }


// --- the record, which outlives the tasks it waits for

// She rests at a body, or at none.
void rest(Record orbit, int64_t body, int64_t from) {
    orbit.set("body", body);
    orbit.set("from", from);
    orbit.set("task", 0);
    orbit.set("target", -1);
    orbit.set("phase", word_of(Phase::Rest));
}

void complete(Record orbit) {
    Record colonies = Sim::state().record("colonies");
    if (!orbit.has("system")) {
        rest(orbit, -1, -1);
        orbit.set("system", GalaxyLogic::here());
        orbit.set("ends_at", 0.0);
    }
    if (!orbit.has("deploys")) orbit.set("deploys", orbit.whole("body", -1) >= 0 || !colonies.empty() ? 1 : 0);
    if (orbit.list("deployed_bodies").missing()) {
        List known;
        for (auto [key, value] : colonies) {
            Record colony = value;
            known.append(Place{colony.whole("system"), colony.whole("body_index")}.key());
        }
        orbit.set("deployed_bodies", known);
    }
    if (!orbit.has("phase")) orbit.set("phase", word_of(orbit.whole("task") > 0 ? Phase::Flight : Phase::Rest));
}

void follow_travel(Record orbit) {
    if (orbit.whole("system") == GalaxyLogic::here()) return;

    Clock::cancel_task(orbit.whole("task", -1));
    rest(orbit, -1, -1);
    orbit.set("system", GalaxyLogic::here());
    orbit.set("ends_at", 0.0);
}

void finish_deployment(Record orbit) {
    int64_t system = orbit.whole("system"), target = orbit.whole("target", -1);
    Record body = body_at({system, target});
    rest(orbit, body.empty() ? -1 : target, body.empty() ? -1 : target);
    if (!body.empty()) {
        List known = orbit.list("deployed_bodies");
        if (!known.has(Place{system, target}.key())) known.append(Place{system, target}.key());
        MissionLogic::set_flag(MISSION_FLAG);
        Sim::log_event("log.vessa_orbit", {{"name", body.text("name", body.text("id"))}});
    }
    Sim::state_changed("ship");
}

// The clock has dropped the task by now, so reading the state settles it. Sister ships take care of themselves.
const Orders flights({KIND, DEPLOY_KIND}, "", [](const Orders::Done& done) {
    if (done.order.record().has("vessa")) return;

    Record orbit = Sim::state().record("ship").record("orbit");
    if (orbit.whole("task") == done.task.whole("id")) orbit.set("ends_at", done.task.real("ends_at"));
    state();
});

// Setting up begins when the flight ended, whenever that is noticed.
void arrive(Record orbit, double flight_end) {
    orbit.set("task", 0);                              // settled, whoever reads the state from here on
    int64_t system = orbit.whole("system"), target = orbit.whole("target", -1);
    Record body = body_at({system, target});
    if (body.empty()) {
        rest(orbit, -1, -1);
        Sim::state_changed("ship");
        return;
    }
    bool familiar = orbit.list("deployed_bodies").has(Place{system, target}.key());
    int64_t n = orbit.whole("deploys") + !familiar;
    double seconds =
        (familiar ? familiar_seconds() : deploy_seconds(n)) * SurveyBenefit::factor({system, target}, "planet");
    double start = std::min(flight_end, Clock::ship_seconds()), end = start + seconds;
    orbit.set("deploys", n);
    orbit.set("deploy_n", n);
    orbit.set("body", -1);
    orbit.set("from", target);
    orbit.set("ends_at", end);
    if (Clock::ship_seconds() + SLACK >= end) return finish_deployment(orbit);

    Record task = flights.begin({DEPLOY_KIND, end - Clock::ship_seconds(), {{"system", system}, {"body", target}, {"n", n}}, "ship"});
    task.set("started_at", start);
    task.set("ends_at", end);
    orbit.set("task", task.whole("id"));
    orbit.set("phase", word_of(Phase::Deploy));
    Sim::log_event("log.vessa_deploy_start", {{"name", body.text("name", body.text("id"))}, {"n", n}});
    Sim::state_changed("ship");
}

// A task that vanished before its end was called off: she stays where she came from, or at no body at all.
void settle(Record orbit) {
    for (int phase = 0; phase < 2; ++phase) {
        int64_t task = orbit.whole("task");
        if (task <= 0 || !Clock::task(task).empty()) return;

        bool deploying = phase_of(orbit) == Phase::Deploy, over = Clock::ship_seconds() + SLACK >= orbit.real("ends_at");
        if (over && deploying) finish_deployment(orbit);
        else if (over) arrive(orbit, orbit.real("ends_at"));
        else if (deploying) rest(orbit, -1, orbit.whole("target", -1));
        else rest(orbit, orbit.whole("from", -1), orbit.whole("from", -1));
    }
}

Text check_place(Place at) {
    if (!Sim::started() || Sim::state().empty()) return "no_game";
    if (at.system != GalaxyLogic::here()) return "other_system";
    Record body = body_at(at);
    return body.empty() || body.text("kind") == "belt" ? "no_body" : "";
}

// While she moves, the body that she would fall back to counts as hers: the one left, or the one where she is setting up.
Text check_stay(Place at) {
    if ((is_moving() ? now().from : body_in(at.system)) == at.body) return "same";
    return body_at(at).flag("scanned") || SystemGen::ensure(at.system).flag("scanned") ? "" : "not_scanned";
}

double drive_mult() {
    int64_t drive = Sim::state().record("ship").record("districts").whole("drive", 1);
    return 1 - DRIVE_CUT * double(std::max<int64_t>(drive - 1, 0));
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

Orbit now() {
    const Record orbit = state();
    const int64_t task = orbit.whole("task");
    return {orbit.whole("system", -1), orbit.whole("body", -1), orbit.whole("from", -1), orbit.whole("target", -1),
            task, orbit.whole("deploy_n"), task > 0 ? phase_of(orbit) : Phase::Rest};
}

int64_t body_in(int64_t system) {
    const Orbit orbit = now();
    return orbit.body >= 0 && orbit.system == system && !body_at({system, orbit.body}).empty() ? orbit.body : -1;
}

bool is_orbiting(Place at) {
    int64_t body = body_in(at.system);
    bool here =
        body >= 0 && at.body >= 0 && (body == at.body || body == bodies_of(at.system).at(at.body).record().whole("parent", -1));
    return here || VessaFleetLogic::orbiting(at);
}

bool is_moving() { return now().task > 0; }

Phase phase() { return now().phase; }

bool is_deploying() { return phase() == Phase::Deploy; }

bool is_deploying_at(Place at) {
    if (!is_deploying() || at.body < 0 || now().system != at.system) return false;
    return target() == at.body || target() == bodies_of(at.system).at(at.body).record().whole("parent", -1);
}


int64_t deploys_done() { return state().whole("deploys"); }

int64_t next_deploy_number(Place at) {
    return is_familiar(at) ? std::max<int64_t>(deploys_done(), 1) : deploys_done() + 1;
}

double deploy_seconds(int64_t n) {
    return VessaFleetLogic::deploy_base_seconds(n) * FleetLogic::speed_factor(DEPLOY_KIND);
}

double familiar_seconds() { return VessaFleetLogic::familiar_seconds() * FleetLogic::speed_factor(DEPLOY_KIND); }

bool is_familiar(Place at) {
    return at.system >= 0 && at.body >= 0 && state().list("deployed_bodies").has(at.key());
}

double next_deploy_seconds(Place at) {
    double seconds = is_familiar(at) ? familiar_seconds() : deploy_seconds(deploys_done() + 1);
    return at.system < 0 || at.body < 0 ? seconds : seconds * SurveyBenefit::factor(at, "planet");
}


int64_t target() { return now().target; }

double progress() { return is_moving() ? Clock::task_progress(Clock::task(now().task)) : 0; }

double remaining_seconds() { return is_moving() ? Clock::task_remaining(Clock::task(now().task)) : 0; }


int64_t orbit_rank(Place at) {
    List bodies = bodies_of(at.system);
    if (at.body < 0 || at.body >= int64_t(bodies.size())) return -1;

    int64_t parent = bodies.at(at.body).record().whole("parent", -1), host = parent >= 0 ? parent : at.body, rank = 0;
    for (int64_t i = 0; i < host; ++i) rank += bodies.at(i).record().whole("parent", -1) < 0;
    return rank;
}

int64_t edge_steps(Place at) {
    int64_t rank = orbit_rank(at), planets = 0;
    if (rank < 0) return 1;
    for (Record body : bodies_of(at.system)) planets += body.whole("parent", -1) < 0;
    return std::max<int64_t>(planets - rank, 1);
}

double move_seconds(Place at) {
    int64_t from = body_in(at.system);
    double way = from < 0 ? EDGE_PER_ORBIT * double(edge_steps(at))
                          : PER_ORBIT * double(std::abs(orbit_rank(at) - orbit_rank({at.system, from})));
    return std::max((BASE_SECONDS + way) * drive_mult(), MIN_SECONDS) * StarInfluence::orbit_time_mult(at.system) *
           SurveyBenefit::factor(at, "ice");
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

Record start_move(Place at) {
    if (!check_move(at).empty()) return {};

    Record orbit = state(),
           task = flights.begin({KIND, move_seconds(at), {{"system", at.system}, {"body", at.body}}, "ship"});
    orbit.set("from", orbit.whole("body", -1));
    orbit.set("body", -1);
    orbit.set("target", at.body);
    orbit.set("task", task.whole("id"));
    orbit.set("ends_at", task.real("ends_at"));
    orbit.set("phase", word_of(Phase::Flight));
    Sim::state_changed("ship");
    return task;
}

void reconcile() { state(); }

void place(Place at) {
    Record orbit = state();
    if (orbit.empty()) return;

    Clock::cancel_task(orbit.whole("task", -1));
    rest(orbit, at.body, at.body);
    orbit.set("system", at.system);
    orbit.set("ends_at", 0.0);
    if (at.body >= 0) MissionLogic::set_flag(MISSION_FLAG);
    Sim::state_changed("ship");
}

}
