// What the files of NativesLogic share: the saved entry of a body, and the body that an entry is about.
#pragma once
#include "rules/natives/NativesLogic.h"

#include "base/random.h"

namespace NativesLogic {

struct Place { int64_t system = -1, body = -1; };
Place place_of(const Text& key);
Record body_of(const Text& key);

Record make_entry(const Text& key);                    // the saved one, created when missing
Random generator(const char* salt, int64_t system, int64_t body);

}
