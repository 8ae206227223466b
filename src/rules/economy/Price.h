// What something costs or gives, as resources with their amounts, in words.
#pragma once
#include "base/values.h"

namespace Price {

List ids(const Record& price);                         // what is in it, in the order in which players always read it
Text text(const Record& price);                        // "Metal 40 · Water 20"
Text listed(const Record& goods);                      // "Metal 40, Water 20"
Text counted(const Record& goods);                     // "40 Metal, 20 Water", for sentences

}
