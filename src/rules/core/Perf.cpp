#include "rules/core/Perf.h"

namespace Perf {

namespace {

bool in_background = false;
bool lite = false;

}


void foreground() { in_background = false; }

void background() { in_background = true; }

bool is_background() { return in_background; }

void set_lite(bool on) { lite = on; }

bool is_lite() { return lite; }

}
