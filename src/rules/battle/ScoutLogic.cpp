#include "rules/battle/ScoutLogic.h"

#include "base/numbers.h"
#include "rules/battle/ReconLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/star/StarInfluence.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/SurveyLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>

namespace ScoutLogic {

namespace {

constexpr double SLACK = 0.001;
constexpr const char *OUT = "out", *BACK = "back";

// The body near which the Vessa is; -1 at the edge of the system.
int64_t origin_in(int64_t system) {
    const VessaOrbit::Orbit orbit = VessaOrbit::now();
    if (orbit.system != system) return -1;
    if (int64_t body = VessaOrbit::body_in(system); body >= 0) return body;
    return orbit.phase == VessaOrbit::Phase::Deploy ? orbit.target : orbit.task > 0 ? orbit.from : -1;
}

void arrive(Place at) {
    Body body = SystemGen::body(at);
    if (body.empty() || body.devoured()) return;

    body.set("scanned", true);
    int64_t level = OrbitalSurvey::grant_capped(at, report_cap());
    Sim::log_event("log.scout_arrived", {{"name", body.text("name", body.id())}, {"level", level}});
    Sim::state_changed("systems");
}

List rows() { return state().list("flights"); }

Flight read(const Record& row) {
    return {.to = {row.whole("system"), row.whole("body")}, .task = row.whole("task"), .homeward = row.text("leg") == BACK,
            .started_at = row.real("started_at"), .ends_at = row.real("ends_at")};
}

void finish_leg(const Record& flight, double at);

const Orders orders({KIND}, "", [](const Orders::Done& done) {
    for (Record flight : rows())
        if (flight.whole("task") == done.task.id()) return finish_leg(flight, done.task.real("ends_at"));
});

// The way home begins when the scout arrived, whenever that is noticed.
void turn_back(Record flight, double arrived) {
    double start = std::min(arrived, Clock::base_seconds()), end = start + flight.real("secs", BASE_SECONDS);
    flight.set("leg", BACK);
    flight.set("started_at", start);
    flight.set("ends_at", end);
    if (Clock::base_seconds() + SLACK >= end) {
        rows().remove(flight);
        return;
    }
    const Place from = read(flight).to;
    Clock::Task task = orders.begin({KIND, end - Clock::base_seconds(), {{"system", from.system}, {"body", from.body}, {"leg", BACK}}});
    task.set("started_at", start);
    task.set("ends_at", end);
    flight.set("task", task.id());
}

void finish_leg(const Record& flight, double at) {
    if (read(flight).homeward) {
        rows().remove(flight);
    } else {
        arrive(read(flight).to);
        turn_back(flight, at);
    }
    Sim::state_changed("scouts");
}

}


Record state() {
    if (!Sim::started()) return {};

    Record section = Sim::state().ensure_record("scouts");
    section.ensure_list("flights");
    if (section.flag("granted")) return section;

    int64_t built = 0;                                 // before there was a pool
    for (const FleetLogic::Ship& scout : FleetLogic::ships_of(FleetLogic::Role::Scout)) built += FleetLogic::count(scout.id);
    section.set("granted", true);
    section.set("total", std::max(section.whole("total"), START_SCOUTS + built));
    return section;
}

int64_t total() { return state().whole("total"); }

std::vector<Flight> flights() {
    std::vector<Flight> all;
    for (const Record row : rows()) all.push_back(read(row));
    return all;
}

int64_t busy_count() { return int64_t(rows().size()); }

int64_t free_count() {
    int64_t away = ReconLogic::busy_scouts();          // settles missions, which can cost scouts
    return std::max<int64_t>(total() - busy_count() - away, 0);
}

void add(int64_t n) {
    if (n <= 0 || state().empty()) return;

    state().add("total", n);
    Sim::state_changed("scouts");
}

void lose(int64_t n) {
    if (n <= 0 || state().empty()) return;

    state().set("total", std::max<int64_t>(total() - n, 0));
    FleetLogic::keep_scouts(total());
    Sim::state_changed("scouts");
}


Flight flight_to(Place at) {
    for (const Flight& flight : flights())
        if (flight.to.system == at.system && flight.to.body == at.body) return flight;
    return {};
}

double flight_seconds(Place at) {
    const int64_t steps = VessaOrbit::orbit_steps(at, origin_in(at.system));
    return nearest((BASE_SECONDS + PER_ORBIT * double(steps)) * SurveyLogic::time_factor(KIND) *
                   StarInfluence::orbit_time_mult(at.system));
}

int64_t report_cap() { return std::min(MAX_REPORT, OrbitalSurvey::current_level()); }

Text check_send(Place at) {
    if (!Sim::started()) return "no_game";
    if (at.system != GalaxyLogic::current_index()) return "other_system";
    const Body body = SystemGen::body(at);
    if (body.empty() || body.devoured() || body.flag("devouring")) return "no_body";
    if (const Flight flight = flight_to(at); !flight.empty() && !flight.homeward) return "en_route";

    const bool known = body.is_belt() || OrbitalSurvey::report_level(at) >= report_cap();
    if (body.scanned() && known) return "no_new";
    return free_count() == 0 ? "no_free" : "";
}

Clock::Task send(Place at) {
    if (!check_send(at).empty()) return {};

    double seconds = flight_seconds(at);
    Clock::Task task = orders.begin({KIND, seconds, {{"system", at.system}, {"body", at.body}, {"leg", OUT}}});
    rows().append(Record{{"task", task.id()},
                            {"system", at.system},
                            {"body", at.body},
                            {"leg", OUT},
                            {"secs", seconds},
                            {"started_at", task.real("started_at")},
                            {"ends_at", task.real("ends_at")}});
    Sim::state_changed("scouts");
    return task;
}

double leg_progress(const Flight& flight) {
    return clamp((Clock::base_seconds() - flight.started_at) / std::max(flight.ends_at - flight.started_at, SLACK), 0.0, 1.0);
}

double leg_remaining(const Flight& flight) { return std::max(flight.ends_at - Clock::base_seconds(), 0.0); }


void reconcile() {
    FleetLogic::keep_scouts(total());                  // older games left the lost ones in the fleet
    for (Record row : rows()) {
        const Flight flight = read(row);
        if (!Clock::task(flight.task).empty()) continue;

        if (Clock::base_seconds() + SLACK >= flight.ends_at) {
            finish_leg(row, flight.ends_at);
        } else {
            rows().remove(row);                        // called off: the scout is free again
            Sim::state_changed("scouts");
        }
    }
}

}
