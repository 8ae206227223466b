// What somebody is like, from 0 to 1 in six ways: by temperament, calling and people, and a little by chance. Drives,
// moods and decisions all follow from it. Makes no record of anybody.
#pragma once
#include "base/values.h"
#include "rules/mind/drives.h"

namespace MindPersona {

constexpr const char* CAPTAIN_PREFIX = "cap_";         // before the public id of a captain

using drives::Traits;
Traits of(const Text& id);
void clear_cache();

}
