// What the files of NativesLogic share.
#pragma once
#include "rules/natives/NativesLogic.h"

#include "base/random.h"

namespace NativesLogic {

Record make_entry(const Text& key);                    // the saved one, created when missing
Random generator(const char* salt, Place at);

}
