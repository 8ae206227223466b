#include "rules/galaxy/StellarPopulation.h"

// Not built yet.
namespace StellarPopulation {

void apply(const List&, int64_t) {}

}
