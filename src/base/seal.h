// Tells whether a value is still what it was, however deep inside, without a copy of it.
#pragma once
#include "base/values.h"

#include <vector>

class Seal {
public:
    explicit Seal(const Value& value);
    bool holds(const Value& value) const;

private:
    std::vector<Value> blocks_;                        // held, so that whoever writes to one takes another
};
