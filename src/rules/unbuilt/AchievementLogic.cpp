// Nothing has been achieved.
#include "rules/achievements/AchievementLogic.h"

namespace AchievementLogic {

List advance() { return {}; }
Record summary() { return {}; }

}
