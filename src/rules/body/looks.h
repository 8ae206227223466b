// Looks of bodies are told by what sets them apart from another one: "like" names it.
#pragma once
#include "base/colour.h"

inline void lay_over(Record below, const Record& above) {
    for (auto [name, value] : above) {
        Record group = below.record(name);
        if (group.missing() || value.record().missing()) below.set(name, value.copy());
        else lay_over(group, value);
    }
}

inline Colour colour_of(const List& rgb) { return {float(rgb.at(0).real()), float(rgb.at(1).real()), float(rgb.at(2).real())}; }
