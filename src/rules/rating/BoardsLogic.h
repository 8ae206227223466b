// The leaderboards: the player among the captains of one world or of all. Captains of the game are never stored; each weighs
// what the seed, the board and the time of the game say. With a connection real players stand among them.
#pragma once
#include "base/terms.h"
#include "rules/rating/BoardCaptains.h"

#include <vector>

namespace BoardsLogic {

enum class Scope : uint8_t { World, AllWorlds };

struct Row : BoardCaptains::Person {
    int64_t score = 0, rank = 0;
    Text avatar;                                       // of real players
    bool is_player = false;
};

using BoardCaptains::board, BoardCaptains::boards, BoardCaptains::groups;
List boards_of(const Text& group);                     // ids

int64_t player_score(const Text& board);
int64_t player_rank(const Text& board, Scope scope = Scope::World);     // 0 when there is no such board
std::vector<Row> full(const Text& board, Scope scope);           // the best first, the player among them
int64_t participants(Scope scope);

Text face_of(const Row& row);                          // the id of the portrait
Text title_text(const Text& key);                      // "" for what is no title
Record score_payload();                                // board -> the player's score, for the backend

}

template <> inline constexpr std::array WORDS<BoardsLogic::Scope>{"server", "cross"};
