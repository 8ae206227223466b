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
constexpr double MAX_DISCOUNT = 0.4, MAX_ROLE_CUT = 0.5, MAX_MEGA_CUT = 0.6, MIN_RESEARCH = 0.3;
constexpr double ROUNDING_SLACK = 0.0001;

int64_t current_system() { return VessaFleetLogic::current_system(); }

Text research_lacking(const Record& entry) {
    Record directions = entry.record("need_tech");
    if (!directions.empty()) ResearchLogic::settle_singularity();
    for (auto [direction, level] : directions)
        if (Sim::research_level(direction) < level.whole()) return "tech_" + direction;

    if (entry.text("need_node").empty())
        return Sim::research_level("ship") < entry.whole("need_ship") ? "tech" : "";
    return missing_nodes(entry.text("id")).empty() ? "" : "tech";
}

int64_t ordered_of(const Text& role) {
    int64_t n = 0;
    for (auto [task, id] : section().record("pending")) n += ship(id).text("role") == role;
    return n;
}

int64_t owned_of(const Text& role) {
    int64_t n = 0;
    for (auto [id, ships] : section().record("ships"))
        if (ship(id).text("role") == role) n += ships.whole();
    return n;
}

bool is_full(const Text& role) {
    if (role == "devourer" && DevourerLogic::count() + ordered_of(role) >= DevourerLogic::limit()) return true;

    int64_t cap = catalogue()().record("meta").record("role_max").whole(role);
    if (cap <= 0) return false;
    if (role == "harvester") cap += StationLogic::extra_harvesters(current_system());
    return owned_of(role) + ordered_of(role) >= cap;
}

void commission(const Text& id) {
    Record entry = ship(id);
    if (entry.missing()) return;

    Roster::join(id);
    Record vessa = Sim::state().record("ship");
    int64_t crew = entry.record("effect").whole("population");
    if (crew > 0 && !vessa.missing()) vessa.add("population", crew);
    if (entry.text("role") == "scout") ScoutLogic::add(1);

    Sim::log_event("log.fleet_built", {{"ship", id}, {"ship_tr", "starfleet.ship." + id + ".name"}});
    WeeklyEvents::track("ships_built");
    StatsLogic::note("ships_built");
    Sim::state_changed("fleet");
}

const Orders yard({KIND}, "fleet.pending.#", [](const Orders::Done& done) { commission(canonical(done.order.text())); });

bool yard_ok(const Text& id) {
    Record entry = ship(id);
    int64_t tier = entry.whole("tier", 1);
    int64_t needed = tier >= 5 || entry.text("role") == "devourer" ? 3 : tier == 4 ? 2 : 1;
    return StationLogic::shipyard_level(current_system()) >= needed;
}

}


Record materials_of(const Text& id) { return ship(id).record("materials"); }

List missing_nodes(const Text& id) {
    const Text node = ship(id).text("need_node");
    return node.empty() || ResearchLogic::is_done(node) ? List() : List::of(node);
}

Text check_build(const Text& id) {
    Record entry = ship(id);
    if (entry.missing()) return "unknown";
    if (!entry.flag("buildable", true)) return "legacy";
    if (Text code = research_lacking(entry); !code.empty()) return code;
    if (!yard_ok(id)) return "yard";
    if (is_full(entry.text("role"))) return "max";
    if (cp_used() + cp(id) > cp_max()) return "cp";
    if (!Sim::can_afford(build_cost(id))) return "resources";
    Record materials = materials_of(id);
    return materials.empty() || MaterialsLogic::can_spend(materials) ? "" : "materials";
}

double ship_discount() {
    int64_t here = current_system();
    return clamp(StationLogic::ship_discount(here) + ColonyLogic::ship_discount(here), 0.0, MAX_DISCOUNT);
}

Record build_cost(const Text& id) {
    Record price = ship(id).record("cost").copy();
    double discount = ship_discount();
    if (discount > 0)
        for (auto [resource, amount] : price)
            price.set(resource, std::ceil(amount.real() * (1 - discount) - ROUNDING_SLACK));
    return FuelLogic::ship_price(canonical(id), price);
}

double build_mult() {
    double cut = 0;
    for (Record entry : ships_of("vessa"))
        if (active(entry.text("id")) > 0) cut = std::max(cut, entry.record("effect").real("build"));
    return 1 - std::min(cut, MAX_ROLE_CUT);
}

double speed_factor(const Text& task_kind) {
    return std::max(VessaFleetLogic::MIN_SPEED, ShopLogic::speed_factor(task_kind));
}

double base_seconds(const Text& id) {
    Record entry = ship(id);
    return entry.real("build_seconds", Clock::tier_duration(entry.whole("build_tier", 1)));
}

double build_seconds(const Text& id) {
    return base_seconds(id) * build_mult() * PowerLogic::mult(PowerLogic::Build) *
           (1 - clamp(MegaLogic::bonus("build_time_cut"), 0.0, MAX_MEGA_CUT)) * WeeklyEvents::mult("ship_build_time") *
           std::max(1 + effect("fleet_build_time"), MIN_RESEARCH) * clamp(VessaLogic::ship_build_mult(), 0.5, 1.0) *
           speed_factor(KIND);
}

Record start_build(const Text& id) {
    if (!check_build(id).empty()) return {};

    Text ordered = canonical(id);
    Record price = build_cost(ordered), materials = materials_of(ordered);
    if (!Sim::spend(price)) return {};
    if (!materials.empty() && !MaterialsLogic::spend(materials)) {
        for (auto [resource, amount] : price) Sim::add_resource(resource, amount.real());
        return {};
    }

    Record task = yard.begin({KIND, build_seconds(ordered), {{"ship", ordered}}}, ordered);
    Sim::state_changed("fleet");
    return task;
}

Record build_task(const Text& id) { return next_done(section().record("pending"), id); }

Record take_legacy_vessas() {
    Record taken;
    for (Record entry : ships()) {
        if (entry.text("legacy_vessa").empty()) continue;

        Text id = entry.text("id");
        Record fleet = section(), pending = fleet.record("pending");
        int64_t owned = count(id), ordered = 0;
        for (auto [task, ship] : pending) {
            if (!(ship == id)) continue;
            Clock::cancel_task(Orders::task(task).whole("id"));
            pending.erase(task);
            ++ordered;
        }
        if (owned + ordered == 0) continue;

        taken.set(id, owned + ordered);
        for (const char* key : {"ships", "damaged", "away", "disabled", "vet", "vet_dmg"}) fleet.record(key).erase(id);
        Roster::order();
    }
    if (!taken.empty()) Sim::state_changed("fleet");
    return taken;
}

Record energy_provider() { return {{"output", 0.0}, {"use", upkeep_per_min()}, {"charge", false}}; }

}
