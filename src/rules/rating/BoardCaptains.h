// The captains on the leaderboards: those who live in the player's worlds, the rivals of the league, and enough others
// for every world to be busy. What they score on a board is a smooth function of game time.
#pragma once
#include "base/values.h"

#include <vector>

namespace BoardCaptains {

struct Person {
    Text public_id, nick, server;
    Text who;                                          // the rival's id in the league, of others the public id
    Text title;                                        // a key, "" for none
    bool is_bot = false;
};
struct Captain : Person {
    Record traits, rival;                              // `rival` only of those in the league
    double strength = 0, head_start = 0;               // head start in days
};

const std::vector<Captain>& all();
Text made_for();                                       // the game, player, worlds and language that they belong to
std::vector<int64_t> scores(const Record& board, double base_seconds);         // in the order of `all`

Record data();                                         // data/boards.json

}
