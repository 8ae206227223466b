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

constexpr const char *FLIGHT = "flight", *DEPLOY = "deploy";
constexpr double SLACK = 0.001;

using VessaFleetLogic::current_system;
using VessaFleetLogic::familiar_key;

List bodies_of(int64_t system) { return SystemGen::ensure(system).list("bodies"); }

Record body_at(int64_t system, int64_t index) {
    Record body = bodies_of(system).at(index);
    return FleetLogic::is_devoured(body) ? Record() : body;
}


// --- the record, which outlives the tasks it waits for

// She rests at a body, or at none.
void rest(Record orbit, int64_t body, int64_t from) {
    orbit.set("body", body);
    orbit.set("from", from);
    orbit.set("task", 0);
    orbit.set("target", -1);
    orbit.set("phase", "");
}

void complete(Record orbit) {
    Record colonies = Sim::state().record("colonies");
    if (!orbit.has("system")) {
        rest(orbit, -1, -1);
        orbit.set("system", current_system());
        orbit.set("ends_at", 0.0);
    }
    if (!orbit.has("deploys")) orbit.set("deploys", orbit.whole("body", -1) >= 0 || !colonies.empty() ? 1 : 0);
    if (orbit.list("deployed_bodies").missing()) {
        List known;
        for (auto [key, value] : colonies) {
            Record colony = value;
            known.append(familiar_key(colony.whole("system"), colony.whole("body_index")));
        }
        orbit.set("deployed_bodies", known);
    }
    if (!orbit.has("phase")) orbit.set("phase", orbit.whole("task") > 0 ? FLIGHT : "");
}

void follow_travel(Record orbit) {
    if (orbit.whole("system") == current_system()) return;

    Clock::cancel_task(orbit.whole("task", -1));
    rest(orbit, -1, -1);
    orbit.set("system", current_system());
    orbit.set("ends_at", 0.0);
}

void finish_deployment(Record orbit) {
    int64_t system = orbit.whole("system"), target = orbit.whole("target", -1);
    Record body = body_at(system, target);
    rest(orbit, body.empty() ? -1 : target, body.empty() ? -1 : target);
    if (!body.empty()) {
        List known = orbit.list("deployed_bodies");
        if (!known.has(familiar_key(system, target))) known.append(familiar_key(system, target));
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
    Record body = body_at(system, target);
    if (body.empty()) {
        rest(orbit, -1, -1);
        Sim::state_changed("ship");
        return;
    }
    bool familiar = orbit.list("deployed_bodies").has(familiar_key(system, target));
    int64_t n = orbit.whole("deploys") + !familiar;
    double seconds =
        (familiar ? familiar_seconds() : deploy_seconds(n)) * SurveyBenefit::factor(system, target, "planet");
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
    orbit.set("phase", DEPLOY);
    Sim::log_event("log.vessa_deploy_start", {{"name", body.text("name", body.text("id"))}, {"n", n}});
    Sim::state_changed("ship");
}

// A task that vanished before its end was called off: she stays where she came from, or at no body at all.
void settle(Record orbit) {
    for (int phase = 0; phase < 2; ++phase) {
        int64_t task = orbit.whole("task");
        if (task <= 0 || !Clock::task(task).empty()) return;

        bool deploying = orbit.text("phase") == DEPLOY, over = Clock::ship_seconds() + SLACK >= orbit.real("ends_at");
        if (over && deploying) finish_deployment(orbit);
        else if (over) arrive(orbit, orbit.real("ends_at"));
        else if (deploying) rest(orbit, -1, orbit.whole("target", -1));
        else rest(orbit, orbit.whole("from", -1), orbit.whole("from", -1));
    }
}

Text check_place(int64_t system, int64_t index) {
    if (!Sim::started() || Sim::state().empty()) return "no_game";
    if (system != current_system()) return "other_system";
    Record body = body_at(system, index);
    return body.empty() || body.text("kind") == "belt" ? "no_body" : "";
}

// While she moves, the body that she would fall back to counts as hers: the one left, or the one where she is setting up.
Text check_stay(int64_t system, int64_t index) {
    if ((is_moving() ? state().whole("from", -1) : body_in(system)) == index) return "same";
    return body_at(system, index).flag("scanned") || SystemGen::ensure(system).flag("scanned") ? "" : "not_scanned";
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

int64_t body_in(int64_t system) {
    Record orbit = state();
    int64_t body = orbit.whole("body", -1);
    return body >= 0 && orbit.whole("system", -1) == system && !body_at(system, body).empty() ? body : -1;
}

bool is_orbiting(int64_t system, int64_t index) {
    int64_t body = body_in(system);
    bool here =
        body >= 0 && index >= 0 && (body == index || body == bodies_of(system).at(index).record().whole("parent", -1));
    return here || VessaFleetLogic::orbiting(system, index);
}

bool is_moving() { return state().whole("task") > 0; }

Text phase() {
    Record orbit = state();
    return orbit.whole("task") > 0 ? orbit.text("phase") : Text();
}

bool is_deploying() { return phase() == DEPLOY; }

bool is_deploying_at(int64_t system, int64_t index) {
    if (!is_deploying() || index < 0 || state().whole("system") != system) return false;
    return target() == index || target() == bodies_of(system).at(index).record().whole("parent", -1);
}


int64_t deploys_done() { return state().whole("deploys"); }

int64_t next_deploy_number(int64_t system, int64_t index) {
    return is_familiar(system, index) ? std::max<int64_t>(deploys_done(), 1) : deploys_done() + 1;
}

double deploy_seconds(int64_t n) {
    return VessaFleetLogic::deploy_base_seconds(n) * FleetLogic::speed_factor(DEPLOY_KIND);
}

double familiar_seconds() { return VessaFleetLogic::familiar_seconds() * FleetLogic::speed_factor(DEPLOY_KIND); }

bool is_familiar(int64_t system, int64_t index) {
    return system >= 0 && index >= 0 && state().list("deployed_bodies").has(familiar_key(system, index));
}

double next_deploy_seconds(int64_t system, int64_t index) {
    double seconds = is_familiar(system, index) ? familiar_seconds() : deploy_seconds(deploys_done() + 1);
    return system < 0 || index < 0 ? seconds : seconds * SurveyBenefit::factor(system, index, "planet");
}


Record deploy_task() { return is_deploying() ? Clock::task(state().whole("task")) : Record(); }

int64_t target() { return state().whole("target", -1); }

double progress() { return is_moving() ? Clock::task_progress(Clock::task(state().whole("task"))) : 0; }

double remaining_seconds() { return is_moving() ? Clock::task_remaining(Clock::task(state().whole("task"))) : 0; }


int64_t orbit_rank(int64_t system, int64_t index) {
    List bodies = bodies_of(system);
    if (index < 0 || index >= int64_t(bodies.size())) return -1;

    int64_t parent = bodies.at(index).record().whole("parent", -1), host = parent >= 0 ? parent : index, rank = 0;
    for (int64_t i = 0; i < host; ++i) rank += bodies.at(i).record().whole("parent", -1) < 0;
    return rank;
}

int64_t edge_steps(int64_t system, int64_t index) {
    int64_t rank = orbit_rank(system, index), planets = 0;
    if (rank < 0) return 1;
    for (Record body : bodies_of(system)) planets += body.whole("parent", -1) < 0;
    return std::max<int64_t>(planets - rank, 1);
}

double move_seconds(int64_t system, int64_t index) {
    int64_t from = body_in(system);
    double way = from < 0 ? EDGE_PER_ORBIT * double(edge_steps(system, index))
                          : PER_ORBIT * double(std::abs(orbit_rank(system, index) - orbit_rank(system, from)));
    return std::max((BASE_SECONDS + way) * drive_mult(), MIN_SECONDS) * StarInfluence::orbit_time_mult(system) *
           SurveyBenefit::factor(system, index, "ice");
}

Text check_move(int64_t system, int64_t index) {
    if (Text code = check_place(system, index); !code.empty()) return code;
    if (is_moving() || GalaxyLogic::is_traveling()) return "busy";
    return check_stay(system, index);
}

Text check_leap(int64_t system, int64_t index) {
    if (Text code = check_place(system, index); !code.empty()) return code;
    return GalaxyLogic::is_traveling() ? Text("busy") : check_stay(system, index);
}

Record start_move(int64_t system, int64_t index) {
    if (!check_move(system, index).empty()) return {};

    Record orbit = state(),
           task = flights.begin({KIND, move_seconds(system, index), {{"system", system}, {"body", index}}, "ship"});
    orbit.set("from", orbit.whole("body", -1));
    orbit.set("body", -1);
    orbit.set("target", index);
    orbit.set("task", task.whole("id"));
    orbit.set("ends_at", task.real("ends_at"));
    orbit.set("phase", FLIGHT);
    Sim::state_changed("ship");
    return task;
}

void reconcile() { state(); }

void place(int64_t system, int64_t index) {
    Record orbit = state();
    if (orbit.empty()) return;

    Clock::cancel_task(orbit.whole("task", -1));
    rest(orbit, index, index);
    orbit.set("system", system);
    orbit.set("ends_at", 0.0);
    if (index >= 0) MissionLogic::set_flag(MISSION_FLAG);
    Sim::state_changed("ship");
}

}
