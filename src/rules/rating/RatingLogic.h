// The league: the player's power on the scales among forty rivals, who grow by the time of the game and by what their
// powers hold. Each week of the game pays by the league in which it ended. Owner of the section `rating`.
#pragma once
#include "base/values.h"

#include <array>
#include <unordered_map>
#include <vector>

namespace RatingLogic {

inline constexpr std::array KINDS = {"total", "tech", "economy", "military"};      // the first is the sum of the others

struct Entry {
    Text id, name;                                     // of the player: "player"
    int64_t score = 0, rank = 0;
    int64_t delta_24h = 0;                             // places won since yesterday
    bool is_player = false;
};

List rivals();
Text name_of(const Record& rival);

// What the megastructures of a power add to the scores of its people, by kind.
using Boosts = std::unordered_map<Text, Record, NameHash>;
Boosts boosts();
double rival_score(const Record& rival, const Text& kind, double base_seconds, const Boosts& boosts);

std::vector<Entry> board(const Text& kind);            // the whole of it, the best first; without a game only rivals
int64_t player_rank(const Text& kind = "total");       // 0 without a game

struct League {
    Text id, next_id;                                  // "" at the top
    int64_t index = 0;                                 // 0 is the lowest
    int64_t rank = 0, size = 0;
    double progress = 0;                               // towards the next one
};
League league();

bool advance();                                        // once a day a snapshot, once a week a result
Record pending_reward();                               // {resources, materials}; before the first result what is in sight
Text check_claim();                                    // "", "no_game", "not_ready", "claimed"
Record claim();
double claim_seconds_left();                           // until the next weighing

}
