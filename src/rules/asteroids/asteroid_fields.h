// What discovery and harvests share: the saved record of each field.
#pragma once
#include "base/values.h"

namespace AsteroidLogic {

Record section();                                      // system -> {since, found, harvested, pending, loot}
Record field_entry(int64_t system);                    // made and healed
Record seen_field(int64_t system);                     // makes nothing

}
