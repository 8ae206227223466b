#include "rules/fleet/StarLogic.h"

#include "base/numbers.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/core/settlement.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/star/StarInfluence.h"

#include <algorithm>

namespace StarLogic {

namespace {

constexpr double BASE_ENERGY[] = {24, 40, 120, 400};   // per minute of a whole star, by its tier
constexpr double BRIGHT[] = {0.5, 5, 50};              // luminosity from which the next tier begins
constexpr const char* TECH = "fields";
constexpr double METAL = 200, HE3 = 20, EXOTIC = 5, LEVEL_STEP = 0.6;

Text key_of(int64_t system) { return std::to_string(system); }

void finish(const Orders::Done& done) {
    Record own = done.order;
    const int64_t system = system_index(done.at[0]), built = own.whole("level") + 1;
    advance(system);
    own.set("level", built);
    Sim::log_event("log.arc_built", {{"level", built}, {"system", SystemGen::ensure(system).name()}});
    Sim::state_changed("arcs");
}

const Orders orders({KIND}, "arcs.*.pending_task", finish);

}


int64_t star_tier(int64_t system) {
    const Star star = SystemGen::ensure(system).star();
    if (star.is_neutron() || star.kind() == StarKind::BlackHole) return 4;

    double light = star.light();
    return 1 + std::count_if(std::begin(BRIGHT), std::end(BRIGHT), [&](double from) { return light >= from; });
}

Record arcs() {
    Record state = Sim::state();
    return state.empty() ? Record() : state.ensure_record("arcs");
}

Record arc(int64_t system) { return arcs().record(key_of(system)); }

int64_t level(int64_t system) { return clamp<int64_t>(arc(system).whole("level"), 0, MAX_LEVEL); }


Record cost(int64_t system) {
    double tier = double(star_tier(system)), growth = 1 + LEVEL_STEP * double(level(system));
    return {{"metal", METAL * tier * growth}, {"he3", HE3 * tier * tier * growth}, {"exotic", EXOTIC * tier * growth}};
}

Text check_build(int64_t system) {
    if (!Sim::started()) return "no_game";
    if (level(system) >= MAX_LEVEL) return "max";
    if (arc(system).whole("pending_task") > 0) return "building";
    if (Sim::research_level(TECH) < star_tier(system)) return "tech";
    return Sim::can_afford(cost(system)) ? "" : "resources";
}

double build_seconds(int64_t system) {
    return Clock::tier_duration(star_tier(system) + 1) * PowerLogic::mult(PowerLogic::Build) * ShopLogic::speed_factor(KIND);
}

Clock::Task start_build(int64_t system) {
    if (!check_build(system).empty() || !Sim::spend(cost(system))) return {};

    if (arc(system).missing())
        arcs().set(key_of(system), Record{{"level", 0}, {"last_tick_at", Clock::base_seconds()}});
    const Record work{{"system", system}, {"level", level(system) + 1}};
    const Clock::Task task = orders.begin({KIND, build_seconds(system), work}, {}, {key_of(system)});
    Sim::state_changed("arcs");
    return task;
}

Clock::Task active_task(int64_t system) { return orders.running({key_of(system)}); }


double capture(int64_t system) { return CAPTURE[size_t(level(system))]; }

double activity(int64_t system) { return ACTIVITY[size_t(level(system))]; }

double energy_per_min(int64_t system) { return energy_at(system, level(system)); }

double energy_at(int64_t system, int64_t level) {
    if (level == 0) return 0;
    return BASE_ENERGY[star_tier(system) - 1] * CAPTURE[size_t(level)] * StarInfluence::colony_mult(system, StarInfluence::Energy) *
           WeeklyEvents::mult("solar_yield") * (1 + MegaLogic::bonus("energy_mult") + MegaLogic::bonus("all_mult")) *
           (1 + ControlLogic::system_bonus(system, "collector"));
}

int64_t advance(int64_t system) {
    Record own = arc(system);
    if (own.whole("level") <= 0) return 0;

    int64_t minutes = settle(own, "last_tick_at", Clock::base_seconds());
    if (minutes > 0) Sim::add_resource("energy", energy_per_min(system) * double(minutes));
    return minutes;
}

void advance_all() {
    for (auto [key, own] : arcs()) {
        int64_t system = 0;
        if (text::read_whole(key, system)) advance(system);
    }
    MoonLogic::advance_all();
    StationLogic::advance_all();
}

}
