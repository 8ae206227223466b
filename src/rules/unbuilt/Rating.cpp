// No rivals and no leaderboards.
#include "rules/rating/BoardsLogic.h"
#include "rules/rating/RatingLogic.h"

List RatingLogic::rivals() { return {}; }
bool RatingLogic::advance() { return false; }

Text BoardsLogic::player_nick() { return {}; }
Text BoardsLogic::title_text(const Text&) { return {}; }
