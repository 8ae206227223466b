// All that the crew asked for in the first weeks is long done, and the neighbours have found names for the player.
#include "rules/achievements/AchievementLogic.h"
#include "rules/missions/MissionLogic.h"
#include "tests/late_game/late_game.h"

namespace {

void finish_missions(Random&) {
    Record section = MissionLogic::ensure();
    List done = section.ensure_list("done");
    for (const MissionLogic::Mission& mission : MissionLogic::all_missions())
        if (!done.has(mission.id)) done.append(mission.id);
    section.set("active", "");
    section.set("step", 0);
}

const late_game::Part missions(late_game::Turn::Story, "missions", finish_missions);
const late_game::Part names(late_game::Turn::Tasks, "names", [](Random&) { AchievementLogic::advance(); });

}
