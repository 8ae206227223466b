// Players of a sortie, by script: each looks at the field twice a second and gives orders in a manner of their own. They
// know what the screen shows, and no more.
#pragma once
#include "rules/planetary_ops/Field.h"

#include <functional>
#include <memory>

namespace players {

constexpr const char* MISSIONS[] = {"relay", "convoy", "hold", "relief", "siege", "accord", "supply"};

using Player = std::function<void(Field&)>;

void idle(Field& field);
void careful(Field& field);                            // works for the objective, and builds what protects it
void defensive(Field& field);                          // digs in around the headquarters, and forgets what he came for
void careless(Field& field);                           // sends the escort away to the far end of the field, and forgets it

// What a sortie came to. Nothing ends by itself, so there is a longest time.
struct Story {
    std::unique_ptr<Field> field;
    Record result;                                     // empty when the time ran out

    Text outcome() const { return result.text("outcome"); }
};
struct Terms {
    Text mission = "relay";
    int biome = 0;
    Record more;                                       // of the dossier
    int64_t seed = 0;                                  // other lengths of frames, another pace of the player; 0: both even
    float longest = 1200;
};
Story play(const Terms& terms, const Player& player);

}
