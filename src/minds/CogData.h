// Catalogues that may change the built-in tables of thinking characters: data/cognition/NAME.json. None has to exist.
#pragma once
#include "base/values.h"

namespace CogData {

Record fetch(const Text& name);                        // empty when there is none
void override(const Text& name, const Record& document);
void clear();                                          // files are read anew
int64_t rev();                                         // grows with every change, for tables built from it

}
