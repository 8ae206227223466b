// A record whose fields are read through functions, so that the compiler knows their names. What derives from it adds
// functions only, and is the same record still: `struct Star : TypedRecord { double mass() const { return real("mass"); } };`
#pragma once
#include "base/values.h"

struct TypedRecord : Record {
    using Record::Record;
    TypedRecord(const Record& record) : Record(record) {}
    TypedRecord(const Value& value) : Record(value.record()) {}
};
