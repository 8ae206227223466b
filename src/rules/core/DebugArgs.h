// Switches on the command line of the developers' program. The one that players get sets none.
#pragma once
#include "base/values.h"

namespace DebugArgs {

void set(const List& arguments);           // main() and tests
bool enabled();                            // some were set, if only an empty list
List args();
bool has(const Text& flag);                // "--toasts"
Text value(const Text& prefix);            // "--screen=" gives "galaxy" of "--screen=galaxy"; the first one counts

}
