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

Record quanta_cfg(Key part) { return catalogue()().record("quanta").record(part); }

Record price_cfg() { return quanta_cfg("price"); }

Record vantorium_cfg() { return catalogue()().record("vantorium"); }

Record flights_cfg() { return catalogue()().record("flights"); }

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
    const Fuel& fuel = def(resolve(consumer));
    const double amount = base_units * fuel.flight_cost, stock = Sim::get_resource(fuel.resource);
    const bool covered = !fuel.empty() && stock + 1e-9 >= amount;
    if (!covered && !in_grace()) return {1 / std::max(eco_share(), MIN_SPEED), true};

    const Trip trip = {clamp(fuel.flight_time, MIN_SPEED, 1.0)};
    if (!pay || in_grace()) return trip;
    Sim::add_resource(fuel.resource, -std::min(amount, stock));
    return {trip.time_mult, false, true};
}

bool is_vantor_system(int64_t system) {
    return system >= 0 && vantorium_cfg().list("star_classes").has(StarInfluence::star_id(system));
}

}


Record overlay_quanta(const Record& cost, const Text& fuel) {
    const double knowledge = cost.real(KNOWLEDGE);
    const Fuel& kind = def(fuel);
    if (!enabled() || kind.empty() || !cost.has(KNOWLEDGE) || knowledge < price_cfg().real("min_ak", 30)) return cost;

    Record price = cost.copy();
    price.set(KNOWLEDGE, round_up(knowledge * price_cfg().real("ak_mult", 0.5)));
    if (kind.per_knowledge > 0) price.add(kind.resource, round_up(knowledge * kind.per_knowledge));
    return price;
}

Record research_price(const Text& node, const Text& branch, const Record& cost) {
    return overlay_quanta(cost, price_cfg().record("tech_fuel").text(node, price_cfg().record("branch_fuel").text(branch)));
}

Text devourer_fuel(int64_t tier) { return price_cfg().record("devourer_fuel").text(fmt("%d", tier)); }

Record vessa_price(const Record& cost) { return overlay_quanta(cost, price_cfg().text("vessa_fuel")); }

Record building_price(int64_t step, const Record& cost) {
    return with_cores(cost, step >= 5 ? quanta_cfg("cores").real("tier5_building") : 0);
}

Record ship_price(const Text& ship, const Record& cost) {
    return with_cores(cost, quanta_cfg("cores").record("ship").real(ship));
}

double expedition_quanta(int64_t n, int64_t band) {
    Record cfg = quanta_cfg("expedition");
    int64_t every = cfg.whole("every_n");
    List amounts = cfg.list("amount");
    if (!enabled() || every <= 0 || n <= 0 || n % every != 0 || amounts.empty()) return 0;
    return amounts.at(clamp<int64_t>(band, 0, int64_t(amounts.size()) - 1)).real();
}


bool discover_with_log() {
    if (!enabled() || !discover(VANTORIUM)) return false;

    Sim::log_event("log.vantorium_found");
    return true;
}

double grant_vantorium(double amount) {
    if (!enabled() || amount <= 0 || !Sim::started()) return 0;

    start_clock();
    discover_with_log();
    return Sim::add_resource(def(VANTORIUM).resource, amount);
}

double on_arrival(int64_t system) {
    if (!enabled() || !Sim::started() || !is_vantor_system(system)) return 0;

    List sampled = section().ensure_list("sampled");
    if (sampled.has(system)) return 0;

    sampled.append(system);
    return grant_vantorium(vantorium_cfg().real("sample_on_arrival"));
}

double trophy(Finder finder, double roll, double roll2) {
    const Record find = vantorium_cfg().record(word_of(finder));
    if (!enabled() || roll >= find.real("chance")) return 0;

    List range = find.list("amount");
    int64_t low = range.at(0).whole(1), high = range.at(int64_t(range.size()) - 1).whole(1);
    return double(low) + std::floor(roll2 * double(high - low + 1));
}

double dock_vantorium_per_min(int64_t system, int64_t level, double eff_ratio) {
    return enabled() && level >= 1 && is_vantor_system(system) ? vantorium_cfg().real("dock_per_min") * eff_ratio : 0;
}


Text pay_mode() {
    const Text mode = Sim::state().record("galaxy").text("pay");
    return PAY_MODES.has(mode) ? mode : Text(AUTO);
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

double expedition_units(double seconds) { return flights_cfg().real("expedition_per_hour") * seconds / 3600; }

double vessa_units(double ly, bool intergalactic) {
    return intergalactic ? flights_cfg().real("vessa_galaxy") : flights_cfg().real("vessa_per_ly") * ly;
}

double vantorium_for(double ly) {
    const double price = std::ceil(ly * flights_cfg().real("vantorium_per_ly") * 10 - 1e-9) / 10;
    return std::max(price, flights_cfg().real("vantorium_least"));
}

double vantorium_to(const Text& galaxy) { return flights_cfg().record("vantorium_galaxy").real(galaxy); }

double vantorium_time() { return flights_cfg().real("vantorium_time", 1); }

}
