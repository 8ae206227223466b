// Where something lies. The saved game names a body by "system:body" and a system by its index alone.
#pragma once
#include "base/text.h"

#include <vector>

struct Place {
    int64_t system = -1, body = -1;

    static Place of(std::string_view key);
    Text key() const;                                  // "" for no place at all
    bool empty() const { return system < 0; }
    friend auto operator<=>(const Place& a, const Place& b) = default;
};

struct Places : std::vector<Place> {
    Place at(int64_t number) const { return size_t(number) < size() ? (*this)[size_t(number)] : Place(); }
};

int64_t system_index(std::string_view key);            // -1 for anything but a number
