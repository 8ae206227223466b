#include "screens/missions/MissionWay.h"

#include "base/translate.h"
#include "rules/missions/MissionAim.h"

MissionWay MissionWay::now() {
    auto there = [](const MissionAim& aim) { return Destination{aim.screen, aim.card, aim.id}; };
    if (MissionAim::waits())
        if (auto others = MissionAim::meanwhile(1); !others.empty()) return {there(others[0]), tr("mission.meanwhile." + others[0].screen)};
    return {there(MissionAim::now())};
}
