// What the numbers of a saved game can be. They are brought within their bounds as the game is read, so that nobody who
// uses them later needs to ask.
#pragma once
#include "base/values.h"

namespace SavedBounds {

// Missing numbers stay missing, since whoever reads them has a default. What is no record where only records stand is
// dropped.
void apply(const Record& state, const Record& clock);

}
