// Flights of harvesters to asteroids, debris and comets.
#include "base/numbers.h"
#include "base/random.h"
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
#include "rules/fleet/FleetLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"

namespace AsteroidLogic {

Signal<> harvest_credited;

namespace {

constexpr const char *ROCK_KIND = "asteroid_harvest", *FLIGHT_KIND = "harvest", *BUILD_KIND = "harvester_build";
constexpr int64_t COMET_MIN_TIER = 2;
constexpr double SECONDS_PER_SIZE = 7200, COMET_SECONDS = 7200;
constexpr double INTERCEPT_CHANCE = 0.1;

bool intercepted(int64_t system, const Text& task) {
    if (!FleetLogic::strike_group().empty() || FactionLogic::threat(system) <= 0) return false;
    return Random(fmt("harvest_intercept:%d:%d:%s", Sim::seed(), system, task)).chance(INTERCEPT_CHANCE);
}


// The key of its order; "" when nobody flies there.
Text order_of(const Goal& goal) {
    if (goal.kind == Goal::Asteroid) {
        for (auto [task, order] : seen_field(goal.system).record("pending"))
            if (order.record().whole("asteroid", -1) == goal.id) return task;
        return {};
    }
    for (auto [task, value] : harvest_tasks()) {
        const Record order = value;
        const bool there = order.whole("system") == goal.system && order.whole("id") == goal.id;
        if (there && order.text("target") == word_of(goal.kind)) return task;
    }
    return {};
}


Text check_goal(const Goal& goal) {
    if (goal.kind == Goal::Asteroid) {
        const Rock rock = asteroid(goal.system, goal.id);
        if (rock.empty()) return "unknown";
        if (rock.is_harvested) return "done";
        if (!rock.is_found) return "hidden";
    } else if (goal.kind == Goal::Debris) {
        if (DebrisLogic::field(goal.system).empty()) return "no_debris";
    } else {
        const CometLogic::Comet comet = CometLogic::current(goal.system);
        if (comet.empty() || comet.n != goal.id) return "unknown";
        if (!CometLogic::visible_for(goal.system)) return "hidden";
        if (comet.taken) return "busy";
    }
    return order_of(goal).empty() ? "" : "busy";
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


// What the log says of it, in the language of whoever reads.
Record::Field told(const Record& loot, const Record& kept) {
    if (!kept.empty()) return {"loot", kept.copy()};
    if (loot.empty()) return {"loot", "—"};            // comets pass, and wreckage scatters
    return {"loot_tr", "ui.asteroids.full"};
}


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
    if (rock.empty() || rock.is_harvested || lose_on_the_way(system, done.key, tier, 1)) return;

    Record loot = asteroid_loot(system, id, tier);
    double units = 0;
    for (auto [resource, amount] : loot) units += amount.real();
    const Record kept = credit(loot, "asteroid");
    WeeklyEvents::track("asteroid_loot", units);

    known.list("harvested").append(id);
    known.record("loot").set(text::number(id), kept);
    Sim::log_event("log.asteroid_harvested", {{"name", rock.name}, told(loot, kept)});
    Sim::state_changed("asteroids");
}


Record comet_loot(const Record& harvest) {
    const double share = harvester_loot(harvest.whole("tier", 1));
    Record loot = CometLogic::roll_loot(harvest.whole("system"), harvest.whole("id"));
    for (auto [id, amount] : loot)
        if (!AncientLogic::RARE.has(id)) loot.set(id, std::floor(amount.real() * share));
    return loot;
}


// By the harvester that flies.
Record debris_loot(const DebrisLogic::Wrecks& wrecks, const Record& harvest) {
    const double share = harvester_loot(harvest.whole("tier", 1)) * (1 + ResearchLogic::effect("debris_share")) *
                         double(harvest.whole("n", 1));
    Record loot;
    for (const Record& part : {wrecks.res, wrecks.mat})
        for (auto [id, amount] : part) loot.add(id, std::floor(amount.real() * share));
    return loot;
}


void finish_flight(const Orders::Done& done) {
    Record harvest = done.order;
    if (lose_on_the_way(harvest.whole("system"), done.key, harvest.whole("tier", 1), harvest.whole("n", 1))) return;

    const Text target = harvest.text("target") == "comet" ? "comet" : "debris";
    const Record loot = target == "comet" ? comet_loot(harvest)
                                                  : debris_loot(DebrisLogic::take(harvest.whole("system"), 1), harvest),
                 kept = credit(loot, target);
    Sim::log_event("log.harvest_done", {{"what_tr", "p3.harv.target." + target}, told(loot, kept)});
    Sim::state_changed("asteroids");
}


// Older games built harvesters here; now the fleet does.
void finish_old_build(const Orders::Done&) {
    FleetLogic::add_ships("harvester_1");
    Sim::state_changed("asteroids");
}


const Orders harvests({ROCK_KIND}, "asteroids.*.pending.#", finish_asteroid);
const Orders flights({FLIGHT_KIND}, "harvest.tasks.#", finish_flight);
const Orders old_builds({BUILD_KIND}, "asteroids_hbuild.#", finish_old_build);

}


Text check_harvest_task(const Goal& goal) {
    if (!Sim::started()) return "no_game";
    if (Text refusal = check_goal(goal); !refusal.empty()) return refusal;

    const int64_t tier = best_free_tier();
    if (tier < 1) return "no_harvester";
    if (goal.kind != Goal::Comet) return "";
    if (tier < COMET_MIN_TIER) return "tier";
    return Clock::base_seconds() + harvest_task_seconds(goal) > CometLogic::current(goal.system).until ? "late" : "";
}


double harvest_task_seconds(const Goal& goal) {
    const int64_t tier = std::max<int64_t>(best_free_tier(), 1);
    const double speed = speed_of(tier, goal.system);
    if (goal.kind == Goal::Asteroid)
        return double(asteroid(goal.system, goal.id).size) * SECONDS_PER_SIZE / speed * ShopLogic::speed_factor(ROCK_KIND);

    const double haste = ShopLogic::speed_factor(FLIGHT_KIND);
    if (goal.kind == Goal::Comet) return COMET_SECONDS / speed * haste;
    return clamp(DebrisLogic::total(goal.system) / clearing_rate(tier, goal.system), 0.5, 24.0) * HOUR * haste;
}


Record debris_worth(int64_t system) {
    const Text order = order_of({system, 0, Goal::Debris});
    const Record next{{"tier", std::max<int64_t>(best_free_tier(), 1)}};
    return debris_loot(DebrisLogic::field(system), order.empty() ? next : harvest_tasks().record(order));
}


Clock::Task running_harvest(const Goal& goal) { return Orders::task(order_of(goal)); }


Clock::Task start_harvest_task(const Goal& goal) {
    if (!check_harvest_task(goal).empty()) return {};

    const int64_t tier = best_free_tier(), system = goal.system, id = goal.id;
    const double seconds = harvest_task_seconds(goal);
    Clock::Task task;
    if (goal.kind == Goal::Asteroid) {
        field_entry(system);
        task = harvests.begin({ROCK_KIND, seconds, {{"system", system}, {"asteroid", id}, {"tier", tier}}},
                              Record{{"asteroid", id}, {"task", 0}, {"tier", tier}}, {text::number(system)});
    } else {
        const Record order{{"target", word_of(goal.kind)}, {"system", system}, {"id", id}, {"tier", tier}, {"n", 1}};
        task = flights.begin({FLIGHT_KIND, seconds, order}, order.copy());
    }
    if (goal.kind == Goal::Comet) CometLogic::mark_taken(system, id);
    Sim::state_changed("asteroids");
    return task;
}


Text check_harvest(int64_t system, int64_t id) { return check_harvest_task({system, id}); }


Clock::Task active_task(int64_t system, int64_t id) { return running_harvest({system, id}); }


Clock::Task start_harvest(int64_t system, int64_t id) { return start_harvest_task({system, id}); }


Record harvest_tasks() {
    return Sim::started() ? Sim::state().ensure_record("harvest").ensure_record("tasks") : Record();
}

}
