#include "screens/missions/MissionWay.h"

#include "base/translate.h"
#include "rules/missions/MissionAim.h"

MissionWay MissionWay::now() {
    auto there = [](const MissionAim& aim) { return Destination{aim.screen, aim.card, aim.id}; };
    if (MissionAim::waits())
        if (auto others = MissionAim::meanwhile(1); !others.empty()) {
            const MissionAim& other = others[0];
            return {there(other), tr("mission.meanwhile." + (other.card == "section" ? other.id : other.screen))};
        }
    return {there(MissionAim::now())};
}
