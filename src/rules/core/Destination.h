// Where a link leads: a screen, and what it opens there.
#pragma once
#include "base/values.h"

struct Destination {
    Text screen = {};                                  // "" leads nowhere
    Text card = {}, id = {};                           // "section" and "daily", "tech" and "eng_frames", "body" and "3:2"

    bool empty() const { return screen.empty(); }
    friend bool operator==(const Destination&, const Destination&) = default;
};
