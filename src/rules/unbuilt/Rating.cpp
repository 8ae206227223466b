// No rivals and no leaderboards.
#include "rules/profile/ProfileLogic.h"
#include "rules/rating/BoardsLogic.h"
#include "rules/rating/RatingLogic.h"

List RatingLogic::rivals() { return {}; }
bool RatingLogic::advance() { return false; }

// Forwards to the profile rather than giving an answer of its own, so the boards and the profile
// agree on the nick, including when it is empty.
Text BoardsLogic::player_nick() { return ProfileLogic::nick(); }
Text BoardsLogic::title_text(const Text&) { return {}; }
Record BoardsLogic::score_payload() { return {}; }
