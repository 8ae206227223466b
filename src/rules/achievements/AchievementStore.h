// What of the achievements is kept in the profile. Its owner is AchievementLogic.
#pragma once
#include "base/values.h"

namespace AchievementStore {

Record get();                                          // {got, at, vis, title}, healed on every access
bool count_visit();                                    // false when today is counted already

}
