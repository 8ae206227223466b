// The game of a player who has come far, built from a seed. Benches, pictures and long tests use it, and it grows with
// every area: each registers the part that it owns, in its own file in this folder.
#pragma once
#include "base/random.h"

#include <functional>

namespace late_game {

constexpr int64_t SEED = 20311;
inline int64_t colonies = 20;              // it gets so many; after a year a player can have 95

// Parts are built in this order, within a turn by name. What a part needs of others comes in an earlier turn.
enum class Turn { Core, Galaxy, Research, Colonies, Facilities, Fleet, People, Threats, Story, Tasks };

// At namespace scope: static late_game::Part part(Turn::Colonies, "colony", [](Random& random) { ... });
struct Part {
    Part(Turn turn, const char* name, std::function<void(Random&)> build);
};

// Starts a new game and lets every part add to it. The same seed gives the same game.
void build(int64_t seed = SEED);

}
