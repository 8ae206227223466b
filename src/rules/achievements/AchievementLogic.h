// Achievements in tiers, kept across games.
#pragma once
#include "base/values.h"

namespace AchievementLogic {

List advance();                            // the ids that reached a new tier
Record summary();                          // {done, complete, total, tiers_done, tiers_total, points, points_max, best}

}
