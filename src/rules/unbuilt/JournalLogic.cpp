// Nothing is found.
#include "rules/journal/JournalLogic.h"

namespace JournalLogic {

// Returns an empty list and changes nothing, so repeated calls add nothing.
List reconcile() { return {}; }
Record entry(const Text&) { return {}; }
List categories() { return {}; }
Record summary() { return {}; }

}
