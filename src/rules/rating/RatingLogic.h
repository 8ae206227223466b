// The player among rivals, by week and league. Owner of the section `rating`.
#pragma once
#include "base/values.h"

namespace RatingLogic {

List rivals();
bool advance();                            // once a day a snapshot, once a week a result

}
