// What a character longs for, each drive between 0 and 1.
#pragma once
#include "base/values.h"

namespace MindDrives {

void satisfy(const Text& id, const Text& drive, double amount, const Text& cause);

}
