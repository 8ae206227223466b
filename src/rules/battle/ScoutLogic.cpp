#include "rules/battle/ScoutLogic.h"

#include "base/numbers.h"
#include "rules/battle/ReconLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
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

void arrive(int64_t system, int64_t index) {
    Record body = SystemGen::body({system, index});
    if (body.empty() || body.flag("devoured")) return;

    body.set("scanned", true);
    int64_t level = OrbitalSurvey::grant_capped({system, index}, report_cap());
    Sim::log_event("log.scout_arrived", {{"name", body.text("name", body.text("id"))}, {"level", level}});
    Sim::state_changed("systems");
}

List rows() { return state().list("flights"); }

Flight read(const Record& row) {
    return {{row.whole("system"), row.whole("body")}, row.whole("task"), row.text("leg") == BACK, row.real("started_at"),
            row.real("ends_at")};
}

void finish_leg(const Record& flight, double at);

const Orders orders({KIND}, "", [](const Orders::Done& done) {
    for (Record flight : rows())
        if (flight.whole("task") == done.task.whole("id")) return finish_leg(flight, done.task.real("ends_at"));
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
    Record task = orders.begin({KIND, end - Clock::base_seconds(),
                                {{"system", flight.whole("system")}, {"body", flight.whole("body")}, {"leg", BACK}}});
    task.set("started_at", start);
    task.set("ends_at", end);
    flight.set("task", task.whole("id"));
}

void finish_leg(const Record& flight, double at) {
    if (flight.text("leg") == OUT) {
        arrive(flight.whole("system"), flight.whole("body"));
        turn_back(flight, at);
    } else {
        rows().remove(flight);
    }
    Sim::state_changed("scouts");
}

}


Record state() {
    if (!Sim::started() || Sim::state().empty()) return {};

    Record section = Sim::state().ensure_record("scouts");
    section.ensure_list("flights");
    if (section.flag("granted")) return section;

    section.set("granted", true);
    section.set("total", std::max(section.whole("total"), START_SCOUTS));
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
    const auto [system, index] = at;
    if (state().empty()) return "no_game";
    if (system != GalaxyLogic::here()) return "other_system";
    Record body = SystemGen::body({system, index});
    if (body.empty() || body.flag("devoured") || body.flag("devouring")) return "no_body";
    if (const Flight flight = flight_to(at); !flight.empty() && !flight.homeward) return "en_route";

    Text kind = body.text("kind", "planet");
    bool has_report = kind == "planet" || kind == "moon";
    bool known = !has_report || OrbitalSurvey::report_level({system, index}) >= report_cap();
    if (body.flag("scanned") && known) return "no_new";
    return free_count() == 0 ? "no_free" : "";
}

Record send(Place at) {
    if (!check_send(at).empty()) return {};

    double seconds = flight_seconds(at);
    Record task = orders.begin({KIND, seconds, {{"system", at.system}, {"body", at.body}, {"leg", OUT}}});
    rows().append(Record{{"task", task.whole("id")},
                            {"system", at.system},
                            {"body", at.body},
                            {"leg", OUT},
                            {"secs", seconds},
                            {"started_at", task.real("started_at")},
                            {"ends_at", task.real("ends_at")}});
    Sim::state_changed("scouts");
    return task;
}

double Flight::progress() const {
    return clamp((Clock::base_seconds() - started_at) / std::max(ends_at - started_at, SLACK), 0.0, 1.0);
}

double Flight::left() const { return std::max(ends_at - Clock::base_seconds(), 0.0); }


int64_t reconcile() {
    int64_t handled = 0;
    for (Record flight : rows()) {
        if (!Clock::task(flight.whole("task")).empty()) continue;

        if (Clock::base_seconds() + SLACK >= flight.real("ends_at")) {
            finish_leg(flight, flight.real("ends_at"));
        } else {
            rows().remove(flight);                  // called off: the scout is free again
            Sim::state_changed("scouts");
        }
        ++handled;
    }
    return handled;
}

}
