// Which world the body screen shows, and which kinds of worlds have been scanned for their science.
// Owner of the section `body` of the saved game.
#pragma once
#include "base/values.h"

namespace BodyLogic {

Record section();

Text current_id();                                     // the kind on show
void set_current(const Text& id);

double science_value(const Text& id);
bool is_scanned(const Text& id);
Record active_scan(const Text& id);                    // the running task
Record start_scan(const Text& id);                     // the started task; empty when refused

}
