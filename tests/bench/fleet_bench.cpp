#include "base/clock.h"
#include "rules/battle/BattleLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/fleet/FleetLogic.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr double START = 1.9e9;

void begin() {
    wall::pretend(START);
    late_game::build();
}

double battle() {
    begin();
    Record fleet = FleetLogic::player_fleet();
    Battle::Terms terms = BattleLogic::player_opts(fleet);
    return bench::milliseconds([&] { bench::keep(BattleLogic::resolve(fleet, fleet, terms, 1)); });
}

double forecast() {
    begin();
    Record fleet = FleetLogic::player_fleet();
    Battle::Terms terms = BattleLogic::player_opts(fleet);
    return bench::milliseconds([&] { bench::keep(BattleLogic::forecast(fleet, fleet, terms, BattleLogic::RUNS, 1)); });
}

double tick() {
    begin();
    return bench::milliseconds([] {
        wall::advance(60);
        Clock::advance_to_now();
        Orders::reconcile();
        FleetLogic::advance();
    });
}

const bench::Measure battle_ms("fleet_battle_ms", "ms", battle);
const bench::Measure forecast_ms("fleet_forecast_ms", "ms", forecast);
const bench::Measure tick_ms("fleet_tick_ms", "ms", tick);

}
