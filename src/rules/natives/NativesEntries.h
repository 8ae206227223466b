// What the files of NativesLogic share.
#pragma once
#include "rules/core/places.h"
#include "rules/natives/NativesLogic.h"

#include "base/random.h"

namespace NativesLogic {

Record make_entry(Place at);                           // the saved one, created when missing
Relation relation_of(const Record& entry, const char* field = "status");
void set_status(Record entry, Relation status);

}
