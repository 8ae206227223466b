// What happens in the game, as kinds of events with an effect and a spoken line each.
#pragma once
#include "rules/core/Sim.h"

#include <vector>

namespace GameSounds {

struct Line {
    Text voice;
    int64_t priority = 0;
    Text group;
};

struct Heard {
    Text sfx;
    std::vector<Line> lines;                           // the most important first
};

bool has_kind(const Text& name);
Text kind_for_log(const Sim::LogEntry& entry);                // "" when an entry of the log makes no sound
Heard resolve(const std::vector<Text>& kinds);         // what is heard when all of them happen at once

}
