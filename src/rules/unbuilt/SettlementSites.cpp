/*
 * Treats no type as solid and hands the system record back as it came, with nothing added.
 */
#include "rules/planetary_ops/SettlementSites.h"

// Not built yet.
namespace SettlementSites {

bool is_solid(const Text&) { return false; }
Record prepare(const Record& system, int64_t, int64_t) { return system; }

}
