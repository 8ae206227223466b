// Flights of harvesters to asteroids, debris and comets.
#include "base/numbers.h"
#include "base/random.h"
#include "base/translate.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/core/settlement.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"

namespace AsteroidLogic {

Signal<> harvest_credited;

namespace {

constexpr double SECONDS_PER_SIZE = 7200;
constexpr double INTERCEPT_CHANCE = 0.1;

int64_t chosen_tier(int64_t tier) { return tier < 1 ? best_free_tier() : tier; }


bool has_debris_flight(int64_t system) {
    for (auto [task, value] : harvest_tasks()) {
        Record harvest = value;
        if (harvest.text("target") == "debris" && harvest.whole("system") == system) return true;
    }
    return false;
}


Text check_debris(int64_t system) {
    if (DebrisLogic::field(system).empty()) return "no_debris";
    return has_debris_flight(system) ? "busy" : "";
}


Text check_comet(int64_t system, int64_t id) {
    const CometLogic::Comet comet = CometLogic::current(system);
    if (comet.empty() || comet.n != id) return "unknown";
    if (!CometLogic::visible_for(system)) return "hidden";
    return comet.taken ? "busy" : "";
}


// Answers what found room in the stores.
Record credit(const Record& loot, const Text& source) {
    Record kept;
    for (auto [id, amount] : loot) {
        const double came = AncientLogic::RARE.has(id) ? AncientLogic::gain(id, amount.real(), source)
                                                       : Sim::add_resource(id, amount.real(), true);
        if (came > 0) kept.set(id, came);
    }
    if (!kept.empty()) harvest_credited();
    return kept;
}


Text told(const Record& kept) { return kept.empty() ? tr("ui.asteroids.full") : loot_text(kept); }


bool lose_on_the_way(int64_t system, const Text& task, int64_t tier, int64_t n) {
    if (!intercepted(system, task)) return false;
    FleetLogic::remove_ships({{fmt("harvester_%d", tier), n}});
    Sim::log_event("log.harvest_intercepted", {{"n", n}});
    Sim::state_changed("asteroids");
    return true;
}


Record asteroid_loot(int64_t system, int64_t id, int64_t tier) {
    Record loot = roll_loot(system, id, tier);
    const double week = WeeklyEvents::mult("asteroid_loot");
    if (week != 1)
        for (auto [resource, amount] : loot)
            if (resource != "dark_matter") loot.set(resource, nearest(amount.real() * week));
    return loot;
}


void finish_asteroid(const Orders::Done& done) {
    const int64_t system = system_index(done.at[0]);
    Record harvest = done.order, known = field_entry(system);
    const int64_t id = harvest.whole("asteroid", -1), tier = harvest.whole("tier", 1);
    const Rock rock = asteroid(system, id);
    if (rock.empty() || is_harvested(system, id) || lose_on_the_way(system, done.key, tier, 1)) return;

    Record loot = asteroid_loot(system, id, tier);
    double units = 0;
    for (auto [resource, amount] : loot) units += amount.real();
    const Record kept = credit(loot, "asteroid");
    WeeklyEvents::track("asteroid_loot", units);

    known.list("harvested").append(id);
    known.record("loot").set(text::number(id), kept);
    Sim::log_event("log.asteroid_harvested", {{"name", rock.name}, {"loot", told(kept)}});
    Sim::state_changed("asteroids");
}


Record comet_loot(const Record& harvest) {
    const double share = harvester_loot(harvest.whole("tier", 1));
    Record loot = CometLogic::roll_loot(harvest.whole("system"), harvest.whole("id"));
    for (auto [id, amount] : loot)
        if (!AncientLogic::RARE.has(id)) loot.set(id, std::floor(amount.real() * share));
    return loot;
}


Record debris_loot(const Record& harvest) {
    const double share = harvester_loot(harvest.whole("tier", 1)) * (1 + ResearchLogic::effect("debris_share")) *
                         double(harvest.whole("n", 1));
    const DebrisLogic::Wrecks taken = DebrisLogic::take(harvest.whole("system"), 1);
    Record loot;
    for (const Record& part : {taken.res, taken.mat})
        for (auto [id, amount] : part) loot.add(id, std::floor(amount.real() * share));
    return loot;
}


void finish_flight(const Orders::Done& done) {
    Record harvest = done.order;
    if (lose_on_the_way(harvest.whole("system"), done.key, harvest.whole("tier", 1), harvest.whole("n", 1))) return;

    const Text target = harvest.text("target") == "comet" ? "comet" : "debris";
    const Record kept = credit(target == "comet" ? comet_loot(harvest) : debris_loot(harvest), target);
    Sim::log_event("log.harvest_done", {{"what", tr("p3.harv.target." + target)}, {"loot", told(kept)}});
    Sim::state_changed("asteroids");
}


// Older games built harvesters here; now the fleet does.
void finish_old_build(const Orders::Done&) {
    FleetLogic::add_ships("harvester_1");
    Sim::state_changed("asteroids");
}


const Orders harvests({HARVEST_KIND}, "asteroids.*.pending.#", finish_asteroid);
const Orders flights({TASK_KIND}, "harvest.tasks.#", finish_flight);
const Orders old_builds({BUILD_KIND}, "asteroids_hbuild.#", finish_old_build);

double harvest_seconds(int64_t system, int64_t id, int64_t tier = -1) {
    const int64_t with = std::max<int64_t>(chosen_tier(tier), 1);
    return double(asteroid(system, id).size) * SECONDS_PER_SIZE / speed_of(with, system) *
           ShopLogic::speed_factor(HARVEST_KIND);
}

bool has_escort() { return !ThreatLogic::strike_group().empty(); }

}


// --- asteroids

Text check_harvest(int64_t system, int64_t id) {
    if (!Sim::started()) return "no_game";
    if (asteroid(system, id).empty()) return "unknown";
    if (is_harvested(system, id)) return "done";
    if (!is_found(system, id)) return "hidden";
    if (!active_task(system, id).empty()) return "busy";
    return best_free_tier() == 0 ? "no_harvester" : "";
}


Record active_task(int64_t system, int64_t id) {
    for (auto [key, value] : seen_field(system).record("pending")) {
        Record harvest = value;
        if (harvest.whole("asteroid", -1) != id) continue;
        Record task = Clock::task(harvest.whole("task"));
        if (!task.empty()) return task;
        return {{"id", harvest.whole("task")}, {"kind", HARVEST_KIND}, {"started_at", 0.0}, {"ends_at", 0.0}, {"frame", "base"},
                {"payload", harvest.copy()}};
    }
    return {};
}


Record start_harvest(int64_t system, int64_t id, int64_t tier) {
    if (!check_harvest(system, id).empty()) return {};
    const int64_t with = chosen_tier(tier);
    if (free_of(with) == 0) return {};

    field_entry(system);
    Record task = harvests.begin({HARVEST_KIND, harvest_seconds(system, id, with), {{"system", system}, {"asteroid", id}, {"tier", with}}},
                                 Record{{"asteroid", id}, {"task", 0}, {"tier", with}}, {text::number(system)});
    Sim::state_changed("asteroids");
    return task;
}


// --- debris and comets

Record harvest_tasks() {
    return Sim::started() ? Sim::state().ensure_record("harvest").ensure_record("tasks") : Record();
}


Record running_harvest(const Text& target, int64_t system, int64_t id) {
    if (target == "asteroid") return active_task(system, id);
    for (auto [task, order] : harvest_tasks()) {
        Record harvest = order;
        if (harvest.text("target") == target && harvest.whole("system") == system && harvest.whole("id") == id) return Orders::task(task);
    }
    return {};
}


double harvest_task_seconds(const Text& target, int64_t system, int64_t id, int64_t tier, int64_t n) {
    if (target == "asteroid") return harvest_seconds(system, id, tier);

    const double speed = speed_of(tier, system), haste = ShopLogic::speed_factor(TASK_KIND);
    if (target == "comet") return CometLogic::HARVEST_SECONDS / speed * haste;
    const double hours = DebrisLogic::total(system) / (DEBRIS_PER_HOUR * speed * double(std::max<int64_t>(n, 1)));
    return clamp(hours, 0.5, 24.0) * HOUR * haste;
}


Text check_harvest_task(const Text& target, int64_t system, int64_t id, int64_t tier, int64_t n) {
    if (!Sim::started()) return "no_game";
    if (target == "asteroid") return check_harvest(system, id);

    const bool comet = target == "comet";
    const Text refusal = comet ? check_comet(system, id) : target == "debris" ? check_debris(system) : Text("unknown");
    if (!refusal.empty()) return refusal;

    const int64_t with = chosen_tier(tier);
    if (with < 1 || free_of(with) < std::max<int64_t>(n, 1)) return "no_harvester";
    if (!comet) return {};
    if (with < COMET_MIN_TIER) return "tier";
    const double back = Clock::base_seconds() + harvest_task_seconds(target, system, id, with, n);
    return back > CometLogic::current(system).until ? "late" : "";
}


Record start_harvest_task(const Text& target, int64_t system, int64_t id, int64_t tier, int64_t n) {
    const int64_t with = chosen_tier(tier);
    if (!check_harvest_task(target, system, id, with, n).empty()) return {};
    if (target == "asteroid") return start_harvest(system, id, with);

    Record order{{"target", target}, {"system", system}, {"id", id}, {"tier", with}, {"n", std::max<int64_t>(n, 1)}};
    Record task = flights.begin({TASK_KIND, harvest_task_seconds(target, system, id, with, n), order}, order.copy());
    if (target == "comet") CometLogic::mark_taken(system, id);
    Sim::state_changed("asteroids");
    return task;
}


// Decided by the task's id, so reloading changes nothing.
bool intercepted(int64_t system, const Text& task_key) {
    if (has_escort() || FactionLogic::threat(system) <= 0) return false;
    return Random(fmt("harvest_intercept:%d:%d:%s", Sim::seed(), system, task_key)).chance(INTERCEPT_CHANCE);
}

}
