// Building ships: what may be built, for how much and how long, and the ships that leave the yard.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/FleetWork.h"
#include "rules/fleet/Roster.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/stats/StatsLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>

namespace FleetLogic {

namespace {

constexpr const char* KIND = "fleet_build";
constexpr double MAX_ROLE_CUT = 0.5, MAX_MEGA_CUT = 0.6, MIN_RESEARCH = 0.3;
constexpr double ROUNDING_SLACK = 0.0001;

Text research_lacking(const Ship& ship) {
    if (!ship.need_tech.empty()) ResearchLogic::settle_singularity();
    for (auto [direction, level] : ship.need_tech)
        if (Sim::research_level(direction) < level.whole()) return "tech_" + direction;

    const bool known = ship.need_node.empty() ? Sim::research_level("ship") >= ship.need_ship : missing_nodes(ship.id).empty();
    return known ? "" : "tech";
}

int64_t ordered_of(Role role) {
    int64_t n = 0;
    for (auto [task, id] : pending()) n += ship(id).role == role;
    return n;
}

int64_t owned_of(Role role) {
    int64_t n = 0;
    for (auto [id, ships] : counts())
        if (ship(id).role == role) n += ships.whole();
    return n;
}

bool is_full(Role role) {
    if (role == Role::Devourer && DevourerLogic::count() + ordered_of(role) >= DevourerLogic::limit()) return true;

    int64_t cap = catalogue()().record("meta").record("role_max").whole(word_of(role));
    if (cap <= 0) return false;
    if (role == Role::Harvester) cap += StationLogic::extra_harvesters(GalaxyLogic::current_index());
    return owned_of(role) + ordered_of(role) >= cap;
}

void commission(const Text& id) {
    const Ship& built = ship(id);
    if (built.empty()) return;

    Roster::join(id);
    Record vessa = Sim::state().record("ship");
    int64_t crew = to_whole(built.population);
    if (crew > 0 && !vessa.missing()) vessa.add("population", crew);
    if (built.role == Role::Scout) ScoutLogic::add(1);

    Sim::log_event("log.fleet_built", {{"ship", id}, {"ship_tr", "starfleet.ship." + id + ".name"}});
    WeeklyEvents::track("ships_built");
    StatsLogic::note(StatsLogic::Counter::ShipsBuilt);
    Sim::state_changed("fleet");
}

const Orders yard({KIND}, "fleet.pending.#", [](const Orders::Done& done) { commission(canonical(done.order.text())); });


double build_mult() {
    double cut = 0;
    for (const Ship& vessa : ships_of(Role::Vessa))
        if (active(vessa.id) > 0) cut = std::max(cut, vessa.build);
    return 1 - std::min(cut, MAX_ROLE_CUT);
}

}


List missing_nodes(const Text& id) {
    const Ship& wanted = ship(id);
    List missing;
    if (wanted.need_node.empty()) return missing;

    if (!node_done(wanted.need_node)) missing.append(wanted.need_node);
    for (Text node : wanted.need_also)
        if (!node_done(node)) missing.append(node);
    return missing;
}

Record materials_of(const Text& id) { return ship(id).materials; }

int64_t yard_needed(const Text& id) {
    const Ship& wanted = ship(id);
    return wanted.tier >= 5 || wanted.role == Role::Devourer ? 3 : wanted.tier == 4 ? 2 : 1;
}

Text check_build(const Text& id) {
    const Ship& wanted = ship(id);
    if (wanted.empty()) return "unknown";
    if (!wanted.buildable) return "legacy";
    if (const Text code = research_lacking(wanted); !code.empty()) return code;
    if (StationLogic::shipyard_level(GalaxyLogic::current_index()) < yard_needed(id)) return "yard";
    if (is_full(wanted.role)) return "max";
    if (cp_used() + wanted.cp > cp_max()) return "cp";
    if (!Sim::can_afford(build_cost(id))) return "resources";
    return wanted.materials.empty() || MaterialsLogic::can_spend(wanted.materials) ? "" : "materials";
}

double ship_discount(int64_t system, int64_t yard) {
    return clamp(StationLogic::discount_at(yard) + ColonyLogic::ship_discount(system), 0.0, MAX_DISCOUNT);
}

Record build_cost(const Text& id) {
    Record price = ship(id).cost.copy();
    const int64_t here = GalaxyLogic::current_index();
    double discount = ship_discount(here, StationLogic::yard_built(here));
    if (discount > 0)
        for (auto [resource, amount] : price)
            price.set(resource, std::ceil(amount.real() * (1 - discount) - ROUNDING_SLACK));
    return FuelLogic::ship_price(canonical(id), price);
}

double speed_factor(const Text& task_kind) {
    return std::max(VessaFleetLogic::MIN_SPEED, ShopLogic::speed_factor(task_kind));
}

double build_seconds(const Text& id) {
    return ship(id).build_seconds * build_mult() * PowerLogic::mult(PowerLogic::Build) *
           (1 - clamp(MegaLogic::bonus("build_time_cut"), 0.0, MAX_MEGA_CUT)) * WeeklyEvents::mult("ship_build_time") *
           std::max(1 + ResearchLogic::effect("fleet_build_time"), MIN_RESEARCH) * clamp(VessaLogic::ship_build_mult(), 0.5, 1.0) *
           speed_factor(KIND);
}

Clock::Task start_build(const Text& id) {
    if (!check_build(id).empty()) return {};

    Record price = build_cost(id), materials = materials_of(id);
    if (!Sim::spend(price)) return {};
    if (!materials.empty() && !MaterialsLogic::spend(materials)) {
        for (auto [resource, amount] : price) Sim::add_resource(resource, amount.real());
        return {};
    }

    const Text ordered = canonical(id);
    Clock::Task task = yard.begin({KIND, build_seconds(id), {{"ship", ordered}}}, ordered);
    Sim::state_changed("fleet");
    return task;
}

Clock::Task build_task(const Text& id) { return next_done(pending(), id); }

Record take_legacy_vessas() {
    Record taken;
    for (const Ship& old : ships()) {
        if (old.legacy_vessa.empty()) continue;

        const Text id = old.id;
        Record orders = pending();
        int64_t owned = count(id), ordered = 0;
        for (auto [task, ship] : orders) {
            if (!(ship == id)) continue;
            Clock::cancel_task(Orders::task(task).id());
            orders.erase(task);
            ++ordered;
        }
        if (owned + ordered == 0) continue;

        taken.set(id, owned + ordered);
        for (const char* key : {"ships", "damaged", "away", "disabled", "vet", "vet_dmg"}) section().record(key).erase(id);
        Roster::order();
    }
    if (!taken.empty()) Sim::state_changed("fleet");
    return taken;
}

EnergyLogic::Figures energy_provider() { return {0, upkeep_per_min(), false}; }

}
