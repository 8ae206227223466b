// Offline.
#include "rules/profile/Net.h"

namespace Net {

void start() {}
// start() opens no connection, so this is false before and after it.
bool online() { return false; }

}
