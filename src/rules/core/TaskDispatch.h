// Hands every finished task to the owner of its kind.
#pragma once
#include "base/values.h"

namespace TaskDispatch {

void listen();                             // to the clock, from now on
void settle(const Record& task);

}
