// Where a body lies. Saved sections name it by its key, "system:body".
#pragma once
#include "base/values.h"

struct BodyPlace {
    int64_t system = -1, body = -1;

    static BodyPlace of(const Text& key);              // -1, -1 for anything else
    Record record() const;                             // the living body
};
