#include "rules/galaxy/GalaxyLogic.h"

#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/research/CosmologyLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"

#include <algorithm>
#include <array>
#include <limits>

namespace GalaxyLogic {

int64_t debug_nav = 0;

namespace {

constexpr const char *KIND = "travel", *KIND_GALAXY = "travel_galaxy";
constexpr double SPEED_C = 0.5, SPEED_GALAXY_C = 0.9;
constexpr double UNLIMITED = std::numeric_limits<double>::infinity();
constexpr std::array JUMP_LY{0.0, 0.0, 2.5, 5.0, 9.0, 12.0, UNLIMITED};   // by navigation level
constexpr int64_t HOME_NAV = 2;                        // opens the home zone, the next two levels the arms and the core

constexpr double PLASMA_BASE = 8, PLASMA_PER_LY = 6;
constexpr double DRIVE_SAVING = 0.08;
constexpr double MOST_PLASMA_CUT = 0.8;
constexpr double LEAST_FACTOR = 0.3;                   // that research leaves of a price or a duration

constexpr double GRAIN = 1e-9;                         // what sums of reals may be off by
constexpr double DISTANCE_GRAIN = 1e-6;

constexpr double WARP_BASE_C = 24;
constexpr double WARP_RAMP_IN = 0.14, WARP_RAMP_OUT = 0.18;


Record galaxy() { return Sim::state().record("galaxy"); }

Text galaxy_for(const Text& from, const Text& to) { return to == GalaxyGen::HOME_ID ? from : to; }

// Both ends of a trip from where the mothership is. Nothing in it when one of them does not exist.
struct Trip {
    int64_t from = 0, to = 0;
    SystemEntry origin, goal;
    bool exists = false;

    bool leads_nowhere() const { return !exists || from == to; }
    double distance_ly() const { return GalaxyGen::distance_ly(origin, goal); }
    bool intergalactic() const { return exists && GalaxyGen::galaxy_of(origin) != GalaxyGen::galaxy_of(goal); }

    Text priced_by() const { return galaxy_for(GalaxyGen::galaxy_of(origin), GalaxyGen::galaxy_of(goal)); }
};

Trip trip_to(int64_t to) {
    SystemEntries systems = GalaxyGen::ensure();
    int64_t from = current_index(), count = int64_t(systems.size());
    if (to < 0 || to >= count || from >= count) return {from, to};
    return {from, to, systems.at(from), systems.at(to), true};
}


double round_up(double v) { return std::ceil(v - GRAIN); }

// What research, the ship and great structures leave of a price in plasma.
double plasma_mult() {
    return std::max(1 + ResearchLogic::effect("travel_plasma"), LEAST_FACTOR) * VessaLogic::travel_plasma_mult() *
           (1 - clamp(MegaLogic::bonus("travel_plasma_cut"), 0.0, MOST_PLASMA_CUT));
}

double time_mult() { return std::max(1 + ResearchLogic::effect("travel_time"), LEAST_FACTOR); }

double drives_above_first() { return double(std::max<int64_t>(VessaLogic::district_level("drive") - 1, 0)); }

// What the mothership's own fuel has to carry.
double fuel_units(const Trip& trip, const Payment& payment) {
    if (!FuelLogic::enabled() || trip.leads_nowhere() || payment.in_vantorium) return 0;
    const FuelLogic::Flights flights = FuelLogic::flights_cfg();
    return trip.intergalactic() ? flights.vessa_galaxy() : flights.vessa_per_ly() * trip.distance_ly();
}

double fuel_time_mult(const Trip& trip, const Payment& payment) {
    if (!FuelLogic::enabled()) return 1;
    if (payment.in_vantorium) return FuelLogic::travel_cfg().intra_time_mult();
    return FuelLogic::trip_preview("vessa", fuel_units(trip, payment)).time_mult;
}

Text check_gates(const Trip& trip) {
    Text from = GalaxyGen::galaxy_of(trip.origin), to = GalaxyGen::galaxy_of(trip.goal);
    if (nav_level() < std::max({GALAXY_NAV_MIN, GalaxyGen::galaxy_def(from).nav, GalaxyGen::galaxy_def(to).nav})) return "nav";
    return trip.from == GalaxyGen::gate_index(from) && trip.to == GalaxyGen::gate_index(to) ? "" : "galaxy";
}

void stay_where_it_is() {
    galaxy().erase("travel");
    Sim::set_velocity(0);
}

const Orders trips({KIND, KIND_GALAXY}, "", [](const Orders::Done& done) { finish_travel(done.task); });

}


int64_t nav_level() {
    if (debug_nav > 0) return clamp<int64_t>(debug_nav, 1, NAV_MAX);
    return clamp<int64_t>(std::max(research_nav(), galaxy().whole("nav_floor", 1)), 1, NAV_MAX);
}

int64_t research_nav() { return clamp<int64_t>(ResearchLogic::nav_level(), 1, NAV_MAX); }


int64_t current_index() {
    int64_t index = galaxy().whole("current_system"), count = int64_t(galaxy().list("systems").size());
    return index >= 0 && (count == 0 || index < count) ? index : 0;
}

Text current_galaxy() {
    Trip trip = trip_to(current_index());
    return trip.exists ? GalaxyGen::galaxy_of(trip.goal) : Text(GalaxyGen::HOME_ID);
}

List visited() { return galaxy().list("visited"); }

List known() { return galaxy().list("known"); }

bool been_to(int64_t system) { return visited().has(system); }

bool knows(int64_t system) { return been_to(system) || known().has(system); }

void make_known(int64_t system) {
    if (!known().has(system)) galaxy().ensure_list("known").append(system);
}

bool is_traveling() { return !Clock::tasks_of_kind(KIND).empty() || !Clock::tasks_of_kind(KIND_GALAXY).empty(); }

Voyage active_travel() {
    const List near = Clock::tasks_of_kind(KIND), far = Clock::tasks_of_kind(KIND_GALAXY);
    const Clock::Task task = near.empty() ? far.at(0) : near.at(0);
    const Record payload = task.payload();
    return {payload.whole("from", current_index()), payload.whole("to", -1), near.empty(), task};
}


double jump_limit_ly(int64_t level) {
    level = level < 0 ? nav_level() : clamp<int64_t>(level, 1, NAV_MAX);
    return JUMP_LY[size_t(level)] + (level == 1 ? 0 : std::max(ResearchLogic::effect("jump_ly"), 0.0));
}

bool zone_open(Zone zone, int64_t level) { return (level < 0 ? nav_level() : level) >= HOME_NAV + int64_t(zone); }

Text check_route(int64_t to) {
    Trip trip = trip_to(to);
    if (trip.leads_nowhere()) return "";
    if (trip.intergalactic()) return check_gates(trip);
    if (been_to(to)) return "";
    if (nav_level() == 1 || !zone_open(trip.goal.zone())) return "nav";
    return trip.distance_ly() > jump_limit_ly() + DISTANCE_GRAIN ? "jump" : "";
}


bool is_intergalactic(int64_t to) { return trip_to(to).intergalactic(); }

static Record galaxy_cost(const Text& id) {
    Record cost;
    for (auto [resource, amount] : GalaxyGen::galaxy_def(id).cost)
        cost.set(resource, resource == "plasma" ? round_up(amount.real() * plasma_mult()) : amount.real());
    return cost;
}

GalaxyInfo galaxy_info(const Text& id) {
    const GalaxyGen::Galaxy& galaxy = GalaxyGen::galaxy_def(id);
    return {galaxy.nav, nav_level() >= galaxy.nav, current_galaxy() == id, galaxy.hours * time_mult(), galaxy_cost(id)};
}


int64_t plasma_cost(double distance_ly) {
    double plasma = PLASMA_BASE + PLASMA_PER_LY * std::max(distance_ly, 0.0);
    return to_whole(round_up(plasma / (1 + DRIVE_SAVING * drives_above_first()) * plasma_mult()));
}

static Record classic_cost_to(int64_t to) {
    const Trip trip = trip_to(to);
    if (trip.intergalactic()) return galaxy_cost(trip.priced_by());
    return {{"plasma", trip.leads_nowhere() ? 0 : plasma_cost(trip.distance_ly())}};
}

double vantorium_cost_to(int64_t to) {
    const Trip trip = trip_to(to);
    if (!FuelLogic::enabled() || trip.leads_nowhere()) return 0;

    const FuelLogic::Travel prices = FuelLogic::travel_cfg();
    if (trip.intergalactic()) return prices.galaxy(trip.priced_by());
    return std::max(round_up(trip.distance_ly() * prices.intra_per_ly() * 10) / 10, prices.intra_min());
}

// "auto" spends the rare fuel only where the classic price hurts: between galaxies.
Payment payment_to(int64_t to) {
    Payment payment{classic_cost_to(to), vantorium_cost_to(to)};
    if (payment.vantorium <= 0) return payment;

    const double stock = FuelLogic::stock("vantorium");
    const bool possible = FuelLogic::is_known("vantorium") && stock + GRAIN >= payment.vantorium;
    const Text preferred = FuelLogic::pay_mode();
    payment.in_vantorium = possible && (preferred == "vantorium" || (preferred == FuelLogic::AUTO && is_intergalactic(to)));
    if (payment.in_vantorium) payment.cost = Record{{FuelLogic::res_of("vantorium"), std::min(payment.vantorium, stock)}};
    return payment;
}


double travel_duration(double distance_ly) {
    return Clock::tier_duration(1) * std::max(distance_ly, 0.1) * time_mult();
}

double duration_to(int64_t to) {
    Trip trip = trip_to(to);
    if (!trip.exists) return 0;
    if (trip.intergalactic())
        return GalaxyGen::galaxy_def(trip.priced_by()).hours * 3600 * time_mult();
    return travel_duration(trip.distance_ly()) * CosmologyLogic::string_mult(trip.from, to) *
           fuel_time_mult(trip, payment_to(to));
}


Record fuel_to(int64_t to) {
    const Trip trip = trip_to(to);
    return trip.exists ? FuelLogic::trip_preview("vessa", fuel_units(trip, payment_to(to))).fuel : Record();
}

Text can_travel(int64_t to) {
    if (is_traveling()) return "busy";
    if (to == current_index()) return "same";
    if (!trip_to(to).exists) return "range";
    if (Text refusal = check_route(to); !refusal.empty()) return refusal;

    Payment payment = payment_to(to);
    if (payment.in_vantorium) return "";
    if (Sim::get_resource("plasma") < payment.cost.real("plasma")) return "plasma";
    return Sim::can_afford(payment.cost) ? "" : "cost";
}

// Price, fuel and duration are settled first: once something is spent, the same questions may have other answers.
Clock::Task start_travel(int64_t to) {
    if (!can_travel(to).empty()) return {};

    Trip trip = trip_to(to);
    Payment payment = payment_to(to);
    double duration = duration_to(to), units = fuel_units(trip, payment);
    if (!Sim::spend(payment.cost)) return {};
    if (FuelLogic::enabled() && !payment.in_vantorium) FuelLogic::trip_pay("vessa", units);

    Record payload{{"to", to}, {"from", trip.from}};
    if (trip.intergalactic()) payload.set("to_galaxy", GalaxyGen::galaxy_of(trip.goal));
    Clock::Task task = depart(duration, payload, trip.intergalactic());
    if (payment.in_vantorium) galaxy().record("travel").set("paid", "vantorium");
    return task;
}

Clock::Task depart(double seconds, const Record& payload, bool intergalactic) {
    const char* kind = intergalactic ? KIND_GALAXY : KIND;
    Clock::Task task = trips.begin({kind, seconds, payload});
    Sim::set_velocity(intergalactic ? SPEED_GALAXY_C : SPEED_C);
    galaxy().set("travel",
                 Record{{"task", task.id()}, {"to", payload.whole("to")}, {"from", payload.whole("from")}, {"kind", kind}});
    return task;
}

// The same task may come twice: from the game's dispatch and from a screen that listens too.
int64_t finish_travel(const Clock::Task& task) {
    if (task.kind() != KIND && task.kind() != KIND_GALAXY) return -1;

    int64_t to = task.payload().whole("to", -1), id = task.whole("id", -1);
    SystemEntries systems = GalaxyGen::ensure();
    if (to < 0 || to >= int64_t(systems.size())) {
        stay_where_it_is();
        return -1;
    }
    if (id >= 0 && id == galaxy().whole("arrived_task", -1)) return to;

    if (id >= 0) galaxy().set("arrived_task", id);
    stay_where_it_is();
    galaxy().set("current_system", to);
    if (!been_to(to)) galaxy().ensure_list("visited").append(to);
    make_known(to);
    Sim::log_event("log.arrived", {{"system", systems.at(to).name()}});
    FuelLogic::on_arrival(to);
    Sim::state_changed("galaxy");
    return to;
}

void forget_trip(const Clock::Task& task) {
    Record travel = galaxy().record("travel");
    if (!travel.missing() && travel.whole("task") == task.id()) galaxy().erase("travel");
}

void reconcile() {
    if (!Sim::started() || galaxy().missing()) return;

    Record travel = galaxy().record("travel");
    if (!is_traveling() && !travel.missing()) {
        finish_travel({{"kind", travel.text("kind", KIND)},
                       {"id", travel.whole("task", -1)},
                       {"payload", Record{{"to", travel.whole("to", -1)}, {"from", travel.whole("from", -1)}}}});
        galaxy().erase("travel");
    }
    if (!is_traveling() && VessaLogic::flagship().velocity > 0) Sim::set_velocity(0);
}


double warp_intensity(double progress) {
    return smoothstep(0, WARP_RAMP_IN, progress) * (1 - smoothstep(1 - WARP_RAMP_OUT, 1, progress));
}

static double warp_peak_c() { return WARP_BASE_C * (1 + 0.5 * drives_above_first()); }

int64_t warp_speed_c(double progress) { return std::max<int64_t>(1, nearest_whole(warp_peak_c() * warp_intensity(progress))); }

}
