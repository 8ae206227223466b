// How much the player has done of what daily tasks ask for. A task is done when its measure has grown by its target.
#pragma once
#include "rules/daily/DailyLogic.h"

#include <set>

namespace DailyMeasures {

using DailyLogic::Day;

double measure(const Text& kind, const Record& param, const Day& day);
Record snapshot();                                     // what was under way, or taken, when the day began

int64_t build_count(const Text& category);             // buildings that stand or rise; of all categories with ""
std::set<Text> built_types();
std::set<Text> scanned_ids();                          // kinds of worlds
int64_t scanned_systems();                             // also those whose scan runs
int64_t truces(const Record& before = {});             // that run, without those of an earlier list
inline const List STUDIED = List::of("studied", "studying");           // ruins, or soon

}
