#include "screens/missions/MissionWay.h"

#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"

Destination MissionWay::now() { return of(MissionLogic::active_step().condition); }

Destination MissionWay::of(const Record& condition) {
    const MissionAim aim = MissionAim::of(condition);
    return {aim.screen, aim.card, aim.id};
}
