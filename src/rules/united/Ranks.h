// Who stands above whom in a clan.
#pragma once
#include "base/values.h"

namespace Ranks {

int64_t of(const Text& role);                          // 0 leads; a role that there isn't is the lowest
bool may(const Text& role, const Text& right);

}
