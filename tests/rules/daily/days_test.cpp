// Two months of daily tasks, each tried by somebody who plays normally.
#include "base/clock.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyLogic.h"
#include "rules/daily/DailyWay.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"
#include "tests/late_game/playing.h"
#include "tests/rules/missions/guided_player.h"
#include "tests/samples.h"

#include <gtest/gtest.h>

namespace {

constexpr double HOUR = 3600;

std::vector<DailyLogic::Task> open_tasks() {
    std::vector<DailyLogic::Task> open;
    for (const DailyLogic::Block& block : DailyLogic::progress().blocks)
        for (const DailyLogic::Task& task : block.tasks)
            if (!task.claimed && !DailyLogic::can_claim(task.id)) open.push_back(task);
    return open;
}

bool is_open(const char* kind) {
    const std::vector<DailyLogic::Task> open = open_tasks();
    return std::any_of(open.begin(), open.end(), [kind](const DailyLogic::Task& task) { return task.kind == kind; });
}

// Some get in each other's way: elsewhere the others can't be done, the Vessa flies to one world at a time, and those whose
// crews are hired may soon be no enemies any more.
bool comes_later(const Text& kind, int64_t hour) {
    return (kind == "jump_new" && hour < 12 && open_tasks().size() > 1) || (kind == "vessa_orbit" && is_open("found_colony")) ||
           (kind == "hire_mercs" && is_open("truce"));
}

}


TEST(DailyRoad, EveryTaskCanBeDone) {
    wall::pretend(20000.0 * DailyLogic::DAY_SECONDS + 60);
    Sim::new_game(5);
    int64_t offered = 0;
    for (int64_t day = 0, days = samples(20, 60); day < days; ++day) {
        offered += int64_t(open_tasks().size());
        for (int64_t hour = 0; hour < 23; ++hour) {
            guided::stock_up();
            for (const DailyLogic::Task& task : open_tasks())
                if (!comes_later(task.kind, hour)) guided::follow(DailyWay::of(task));
            if (is_open("power_gain")) FleetLogic::add_ships("heavy_4", 2 + day / 10);     // his yard has soon built all that it may
            DailyLogic::sync(true);
            if (!is_open("research_branch")) guided::learn();                   // else he saves for that
            guided::follow(MissionAim::now());
            let_time_pass(HOUR, HOUR / 2);
            MissionLogic::evaluate();
        }
        for (const DailyLogic::Task& task : open_tasks()) ADD_FAILURE() << "day " << day << ": " << task.id.c_str();
        let_time_pass(HOUR, HOUR / 2);
    }
    EXPECT_GT(offered, 40);
}
