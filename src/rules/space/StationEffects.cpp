// What built stations do for fleets, colonies and harvesters, and what their docks yield.
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/core/settlement.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"

namespace StationLogic {

namespace {

constexpr const char *SHIPYARD = "sp_shipyard", *PLATFORM = "sp_defense", *DOCK = "sp_harvester_dock";
constexpr int64_t OPEN_TO_ALL = 5;   // a shipyard level that no ship asks more of
constexpr double DISCOUNT_PER_LEVEL = 0.05;

void add_dock_yield(Record yield, int64_t system, const Station& dock) {
    const Type& type = def(DOCK);
    const int64_t level = dock.level();
    if (level >= type.giant_level && is_giant({system, dock.body()})) {
        const double share = eff(level) / eff(type.giant_level);
        yield.add("tritium", type.tritium * share);
        yield.add("xenon", type.xenon * share);
        if (FuelLogic::enabled()) yield.add("he3", FuelLogic::doc().real("giant_dock_per_min", 0.4) * share);
    }
    if (!FuelLogic::enabled()) return;
    const double vantorium = FuelLogic::dock_vantorium_per_min(system, level, eff(level) / eff(1));
    if (vantorium > 0) yield.add("vantorium", vantorium);
}


bool pay_docks(int64_t minutes) {
    const Record harvest = income_per_min();
    if (harvest.has("vantorium")) FuelLogic::discover_with_log();
    for (auto [id, amount] : harvest) Sim::add_resource(id, amount.real() * double(minutes), true);
    return !harvest.empty();
}

// Only shown in the balance: StarLogic pays the collectors' energy itself.
EnergyLogic::Figures collector_provider() {
    double output = 0;
    if (Sim::started())
        for (auto [system, arc] : StarLogic::arcs()) output += StarLogic::energy_per_min(system_index(system));
    return {output, 0, false};
}

}


int64_t yard_built(int64_t system) { return level({system}, SHIPYARD); }


int64_t shipyard_level(int64_t system) {
    if (const int64_t yard = yard_built(system); yard > 0) return yard;
    const bool could_have_one = ResearchLogic::is_done("eng_docks") && best_cc(system) >= min_cc();
    return could_have_one ? 1 : OPEN_TO_ALL;
}


double discount_at(int64_t yard) { return yard > 0 ? def(SHIPYARD).ship_discount + DISCOUNT_PER_LEVEL * double(yard - 1) : 0; }


double defense_at(int64_t level) { return meta("defense_per_eff", 120) * eff(level); }


double defense(int64_t system) {
    double sum = 0;
    for (const Station& platform : built(system, PLATFORM)) sum += defense_at(platform.level());
    return sum;
}


double harvest_mult(int64_t system) {
    const int64_t dock = level({system}, DOCK);
    return dock > 0 ? 1 + def(DOCK).harvest * eff(dock) : 1;
}


int64_t extra_harvesters(int64_t system) { return int64_t(built(system, DOCK).size()); }


Record dock_yield(int64_t system) {
    Record yield;
    for (const Station& dock : built(system, DOCK)) add_dock_yield(yield, system, dock);
    return yield;
}


Record income_per_min() {
    Record income;
    for (auto [system, stations] : section().record("st"))
        for (auto [id, amount] : dock_yield(system_index(system))) income.add(id, amount);
    return income;
}


void advance_all() {
    if (!Sim::started()) return;

    const int64_t minutes = settle(section(), "tick_at", Clock::base_seconds());
    if (minutes <= 0) return;
    if (pay_docks(minutes)) Sim::income_came("space");
    HalfRingLogic::advance_all();
}


void register_providers() {
    EnergyLogic::register_provider("collectors", collector_provider);
    EnergyLogic::register_provider("halfring", HalfRingLogic::energy_provider);
    EnergyLogic::register_provider("moons", MoonLogic::energy_provider);
    StorageLogic::register_source("moons", MoonLogic::storage_total);
}

}
