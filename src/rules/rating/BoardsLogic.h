// The leaderboards, and the names and titles on them.
#pragma once
#include "base/values.h"

namespace BoardsLogic {

Text player_nick();
Text title_text(const Text& key);
Record score_payload();                    // board -> the player's score

}
