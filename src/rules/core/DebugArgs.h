// Switches on the command line of developer builds. A release build has none.
#pragma once
#include "base/values.h"

namespace DebugArgs {

void set(const List& arguments);           // main() and tests
bool enabled();
List args();
bool has(const Text& flag);                // "--toasts"
Text value(const Text& prefix);            // "--screen=" gives "galaxy" of "--screen=galaxy"; the first one counts

}
