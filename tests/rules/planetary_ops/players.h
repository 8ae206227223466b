// Players of a sortie, played by script: each looks at the field twice a second and gives orders in a manner of their own.
#pragma once
#include "rules/planetary_ops/Field.h"

#include <functional>
#include <memory>

namespace players {

constexpr const char* MISSIONS[] = {"relay", "convoy", "hold", "relief", "siege", "accord", "supply"};

using Player = std::function<void(Field&)>;

void idle(Field& field);
void careful(Field& field);

struct Story {
    Text outcome;                                      // empty when the time ran out
    float seconds;
    Record result;
    std::shared_ptr<Field> field;
};
Story play(const Text& mission, int biome, const Player& player, const Record& more = {}, float frame = 1.0f / 60, float longest = 1200);

}
