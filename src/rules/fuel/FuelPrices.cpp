#include "rules/fuel/FuelLogic.h"

#include "rules/core/Sim.h"
#include "rules/star/StarInfluence.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>

namespace FuelLogic {

const List PAY_MODES = List::of(AUTO, "vantorium", "classic");

namespace {

constexpr const char* KNOWLEDGE = "ancient_knowledge";
constexpr const char* VANTORIUM = "vantorium";
constexpr double ROUNDING_SLACK = 0.0001;
constexpr double MIN_SPEED = 0.1;   // as a share of a flight's time

Record price_cfg() { return section_cfg("quanta").record("price"); }

Record cores_cfg() { return section_cfg("quanta").record("cores"); }

double round_up(double amount) { return std::ceil(amount - ROUNDING_SLACK); }

Record with_cores(const Record& cost, double cores) {
    if (!enabled() || cores <= 0) return cost;

    Record price = cost.copy();
    price.add("tech_core", cores);
    return price;
}

Trip trip(const Text& consumer, double base_units, bool pay) {
    if (!enabled() || !Sim::started() || base_units <= 0) return {};

    start_clock();
    Text fuel = resolve(consumer);
    double amount = base_units * flights_cfg().cost_mult(fuel);
    bool covered = !fuel.empty() && Sim::get_resource(res_of(fuel)) + 1e-9 >= amount;
    if (!covered && !in_grace()) return {1 / std::max(eco_share(), MIN_SPEED), true};

    Trip trip;
    if (!fuel.empty()) trip.time_mult = clamp(flights_cfg().speed(fuel), MIN_SPEED, 1.0);
    if (in_grace()) return trip;
    trip.fuel.set(res_of(fuel), std::min(amount, Sim::get_resource(res_of(fuel))));
    trip.paid = pay && Sim::spend(trip.fuel);
    return trip;
}

Text research_fuel(const Text& node, const Text& branch) {
    Text of_branch = price_cfg().record("branch_fuel").text(branch);
    return price_cfg().record("tech_fuel").text(node, of_branch);
}

bool is_vantor_system(int64_t system) {
    return system >= 0 && vantorium_cfg().list("star_classes").has(StarInfluence::star_id(system));
}

}


Record overlay_quanta(const Record& cost, const Text& fuel) {
    double knowledge = cost.real(KNOWLEDGE);
    if (!enabled() || fuel.empty() || !cost.has(KNOWLEDGE)) return cost;
    if (knowledge < price_cfg().real("min_ak", 30) || def(fuel).missing()) return cost;

    Record price = cost.copy();
    price.set(KNOWLEDGE, round_up(knowledge * price_cfg().real("ak_mult", 0.5)));
    double units = price_cfg().record("fuel_per_ak").real(fuel);
    if (units > 0) price.add(res_of(fuel), round_up(knowledge * units));
    return price;
}

Record research_price(const Text& node, const Text& branch, const Record& cost) {
    return overlay_quanta(cost, research_fuel(node, branch));
}

Text devourer_fuel(int64_t tier) { return price_cfg().record("devourer_fuel").text(fmt("%d", tier)); }

Record vessa_price(const Record& cost) { return overlay_quanta(cost, price_cfg().text("vessa_fuel")); }

Record building_price(int64_t step, const Record& cost) {
    return with_cores(cost, step >= 5 ? cores_cfg().real("tier5_building") : 0);
}

Record ship_price(const Text& ship, const Record& cost) {
    return with_cores(cost, cores_cfg().record("ship").real(ship));
}

Record synth_def() { return section_cfg("quanta").record("synth"); }

double expedition_quanta(int64_t n, int64_t band) {
    Record cfg = section_cfg("quanta").record("expedition");
    int64_t every = cfg.whole("every_n");
    List amounts = cfg.list("amount");
    if (!enabled() || every <= 0 || n <= 0 || n % every != 0 || amounts.empty()) return 0;
    return amounts.at(clamp<int64_t>(band, 0, int64_t(amounts.size()) - 1)).real();
}


Record vantorium_cfg() { return section_cfg("vantorium_src"); }

bool discover_with_log() {
    if (!enabled() || !discover(VANTORIUM)) return false;

    Sim::log_event("log.vantorium_found");
    return true;
}

double grant_vantorium(double amount) {
    if (!enabled() || amount <= 0 || !Sim::started()) return 0;

    start_clock();
    discover_with_log();
    return Sim::add_resource(res_of(VANTORIUM), amount);
}

double on_arrival(int64_t system) {
    if (!enabled() || !Sim::started() || !is_vantor_system(system)) return 0;

    List sampled = section().ensure_list("sampled");
    if (sampled.has(system)) return 0;

    sampled.append(system);
    return grant_vantorium(vantorium_cfg().real("sample_on_arrival"));
}

double trophy(Key chance_key, Key amount_key, double roll, double roll2) {
    if (!enabled() || roll >= vantorium_cfg().real(chance_key)) return 0;

    List range = vantorium_cfg().list(amount_key);
    int64_t low = range.at(0).whole(1), high = range.at(int64_t(range.size()) - 1).whole(1);
    return double(low) + std::floor(roll2 * double(high - low + 1));
}

double dock_vantorium_per_min(int64_t system, int64_t level, double eff_ratio) {
    return enabled() && level >= 1 && is_vantor_system(system) ? vantorium_cfg().real("dock_per_min") * eff_ratio : 0;
}


Travel travel_cfg() { return section_cfg("travel"); }

Flights flights_cfg() { return section_cfg("flights"); }

Text pay_mode() {
    for (const Text& mode : {Sim::state().record("galaxy").text("pay"), travel_cfg().text("pay")})
        if (PAY_MODES.has(mode)) return mode;
    return AUTO;
}

bool set_pay_mode(const Text& mode) {
    Record galaxy = Sim::state().record("galaxy");
    if (!PAY_MODES.has(mode) || !Sim::started() || galaxy.missing()) return false;

    galaxy.set("pay", mode);
    Sim::state_changed("galaxy");
    return true;
}

Trip trip_preview(const Text& consumer, double base_units) { return trip(consumer, base_units, false); }

Trip trip_pay(const Text& consumer, double base_units) { return trip(consumer, base_units, true); }

double expedition_units(double seconds) { return flights_cfg().expedition_per_hour() * seconds / 3600; }

}
