// The league: the player's power on the scales among forty rivals, who grow by the time of the game and by what their
// powers hold. Each week of the game pays by the league in which it ended. Owner of the section `rating`.
#pragma once
#include "base/terms.h"
#include "rules/core/Reward.h"

#include <functional>
#include <unordered_map>
#include <vector>

namespace RatingLogic {

enum class Scale : uint8_t { Total, Tech, Economy, Military };         // the first weighs the sum of the others
inline constexpr std::array SCALES = {Scale::Total, Scale::Tech, Scale::Economy, Scale::Military};

struct Entry {
    Text id, name;                                     // of the player: "player"
    int64_t score = 0, rank = 0;
    int64_t delta_24h = 0;                             // places won since yesterday
    bool is_player = false;
};

struct Rival {
    struct Curve { double start = 0, most = 0, tau = 0; };             // tau: days in which it gets two thirds of the way

    Text id, name, npc, race, archetype, power;        // npc: who it is among the people of encounters
    double offset = 0, noise = 0;                      // days that it is ahead; how much it wavers
    std::array<Curve, SCALES.size()> curves;
};
const std::vector<Rival>& rivals();
Text name_of(const Rival& rival);

// What the megastructures of a power add to the scores of its people.
using Boosts = std::unordered_map<Text, std::array<double, SCALES.size()>, NameHash>;
Boosts boosts();
double rival_score(const Rival& rival, Scale scale, double base_seconds, const Boosts& boosts);

// Good weeks and bad ones, from -1 to 1, with a smooth way from one to the next. The luck of a week lies between 0 and 1.
double mood(double days, const std::function<double(const std::string& week)>& luck);

std::vector<Entry> board(Scale scale);                 // the whole of it, the best first; without a game only rivals
int64_t player_rank(Scale scale = Scale::Total);       // 0 without a game

struct League {
    Text id, next_id;                                  // "" at the top
    int64_t index = 0;                                 // 0 is the lowest
    int64_t rank = 0, size = 0;
    double progress = 0;                               // towards the next one
};
League league();

bool advance();                                        // once a day a snapshot, once a week a result
Reward pending_reward();                               // before the first result what is in sight
Text check_claim();                                    // "", "no_game", "not_ready", "claimed"
Reward claim();
double claim_seconds_left();                           // until the next weighing

}

template <> inline constexpr std::array WORDS<RatingLogic::Scale>{"total", "tech", "economy", "military"};
