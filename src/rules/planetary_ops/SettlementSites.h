// Which planets of a system are settled, so that ground operations can be fought there. Every system keeps one.
#pragma once
#include "base/values.h"

namespace SettlementSites {

constexpr const char* SITES = "surface_settlements_v1";        // body index as text -> true
constexpr const char* OVERFLOW_ = "surface_planet_overflow";   // indices of planets added beyond the 50th body

bool is_solid(const Text& body_id);                    // of a class that can be settled
Record prepare(Record system, int64_t seed, int64_t index);   // marks, adds a planet when needed; the same record

}
