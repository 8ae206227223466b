// The missions as somebody plays them who does what the crew asks for, from a new game on.
#include "base/clock.h"
#include "rules/core/Sim.h"
#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"
#include "tests/late_game/playing.h"
#include "tests/rules/economy/game.h"
#include "tests/rules/missions/guided_player.h"

#include <gtest/gtest.h>

TEST(MissionRoad, LeadsFromANewGameToTheEnd) {
    constexpr double HOUR = 3600;
    constexpr int64_t MOST_DAYS = 40;
    wall::pretend(1.9e9);
    Sim::new_game(5);
    for (int64_t hours = 0; !MissionLogic::active_step().empty() && hours < 24 * MOST_DAYS; ++hours) {
        guided::stock_up();
        guided::learn();
        guided::answer_visitors();
        if (!guided::follow(MissionAim::now())) guided::grow_all();
        let_time_pass(HOUR, HOUR / 4);
        MissionLogic::evaluate();
    }
    EXPECT_TRUE(MissionLogic::active_step().empty()) << MissionLogic::active_step().title_key.c_str();
    for (const MissionLogic::Mission& mission : MissionLogic::all_missions())
        EXPECT_TRUE(MissionLogic::is_done(mission.id)) << mission.id.c_str();
}

// The other world on which a game can begin.
TEST_F(ColonyGame, EighteenSitAtTheTableOnADwarfToo) {
    colony("d_dwarf_planet", {"power_solar", "mine", "depot", "water_intake", "habitat_module", "observatory"});
    let_time_pass(3600);
    EXPECT_TRUE(MissionLogic::check_condition(MissionLogic::mission("roof_and_water").steps.back().condition));
}
