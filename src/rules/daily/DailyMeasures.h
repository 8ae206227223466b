// How much the player has done of what daily tasks ask for. A task is done when its measure has grown by its target.
#pragma once
#include "base/values.h"

#include <set>

namespace DailyMeasures {

double measure(const Text& kind, const Record& param, const Record& day);
Record snapshot();                                     // what was under way, or taken, when the day began

int64_t build_count(const Text& category);             // buildings that stand or rise; of all categories with ""
std::set<Text> built_types();
std::set<Text> scanned_ids();                          // kinds of worlds
bool mercs_active();

}
