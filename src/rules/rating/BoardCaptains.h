// The captains on the leaderboards: those who live in the player's worlds, the rivals of the league, and enough others
// for every world to be busy. What they score on a board is a smooth function of game time.
#pragma once
#include "rules/rating/RatingLogic.h"

#include <optional>

namespace BoardCaptains {

// What is measured, and how the captains do in it.
struct Board {
    enum class Span : uint8_t { All, Week, Season };   // these two count what has been added to `base`

    Text id, group, icon, metric, base;
    Span span = Span::All;
    Text trait;                                        // whose strong side it is
    double start = 0, tau = 1, linear = 0, most = 0;   // at first, days to grow, what comes each day, and the best one's score
};
const std::vector<Board>& boards();
const Board& board(const Text& id);                    // empty when there is none

struct Person {
    Text public_id, nick, server;
    Text who;                                          // the rival's id in the league, of others the public id
    Text title;                                        // a key, "" for none
    bool is_bot = false;
};
struct Captain : Person {
    Record traits;                                     // trait -> factor
    std::optional<RatingLogic::Rival> rival;           // of those in the league
    double strength = 0, head_start = 0;               // head start in days
};

const std::vector<Captain>& all();
Text made_for();                                       // the game, player, worlds and language that they belong to
std::vector<int64_t> scores(const Board& board, double base_seconds);         // in the order of `all`

struct Group { Text id, icon; };                       // of boards
const std::vector<Group>& groups();

}

template <> inline constexpr std::array WORDS<BoardCaptains::Board::Span>{"all", "week", "season"};
