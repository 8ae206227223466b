// Where something lies. The saved game names a body by "system:body" and a system by its index alone.
#pragma once
#include "base/text.h"

struct Place {
    int64_t system = -1, body = -1;

    static Place of(std::string_view key);
    Text key() const { return fmt("%d:%d", system, body); }
};

int64_t system_index(std::string_view key);            // -1 for anything but a number
