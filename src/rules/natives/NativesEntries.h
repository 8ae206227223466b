// What the files of NativesLogic share.
#pragma once
#include "rules/natives/NativesLogic.h"

#include "base/random.h"
#include "rules/core/places.h"

namespace NativesLogic {

Record make_entry(const Text& key);                    // the saved one, created when missing
Random generator(const char* salt, int64_t system, int64_t body);

}
