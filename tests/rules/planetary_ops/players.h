// Players of a sortie, by script: each looks at the field in a pace of his own and gives orders in a manner of his own.
// They know what the screen shows, and no more.
#pragma once
#include "rules/planetary_ops/Field.h"

#include <memory>

namespace players {

inline constexpr std::array MISSIONS = {Landing::Mission::Relay, Landing::Mission::Convoy, Landing::Mission::Hold, Landing::Mission::Relief,
                                 Landing::Mission::Siege, Landing::Mission::Accord, Landing::Mission::Supply};

struct Player {
    void (*look)(Field& field);
    float quickest, slowest;                           // seconds until he looks again
};

void idle(Field& field);
void leave(Field& field);                              // sends the escort away to the far end of the field, and forgets it
void learn(Field& field);                              // one order at a time: what the mission asks for, then the escort against raids
void master(Field& field);                             // everything that can be done, at once

constexpr Player IDLE = {idle, 60, 60}, CARELESS = {leave, 2, 5}, BEGINNER = {learn, 2, 5}, EXPERT = {master, 0.4f, 0.8f};

// What a sortie came to. Nothing ends by itself, so there is a longest time.
struct Story {
    std::unique_ptr<Field> field;
    Text outcome;                                      // its word; empty when the time ran out
};
struct Terms {
    Landing::Mission mission = Landing::Mission::Relay;
    int biome = 0;
    int64_t seed = 0;                                  // other lengths of frames, another pace of the player
    float longest = 600;
};
Story play(const Terms& terms, const Player& player);

}
