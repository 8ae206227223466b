// Every battle of the game: fought round by round from a seed, forecast by fighting it many times over, and carried
// into the fleet, the wallet and the debris afterwards.
//
// A side maps ship ids to counts, or any name to a stack of foreign ships {n, atk, siege, def, hull, shield, line, loot}.
#pragma once
#include "base/values.h"

#include <array>

namespace BattleLogic {

inline constexpr std::array KINDS = {"space", "siege"};
inline constexpr std::array LINES = {"heavy", "agile", "lance", "light"};
constexpr int64_t MAX_ROUNDS = 8;

// --- fighting

Record resolve(const Record& attacker, const Record& defender, const Text& kind = "space", int64_t seed = 0,
               const Record& opts = {});
Text line_of(const Text& id);                          // of a ship, one of LINES
double counter_factor(const Text& line, const Text& against, const Text& kind = "space");   // 1 for unknown lines

// --- before a battle

Record player_opts(const Record& fleet, const Text& side = "attacker", int64_t enemy_recon = 0);
Record forecast(const Record& attacker, const Record& defender, const Text& kind = "space", const Record& opts = {},
                int64_t runs = 24, int64_t seed = 0);
Record simulate(const Record& attacker, const Record& defender, const Text& kind = "space", int64_t runs = 16,
                int64_t seed = 0, const Record& opts = {});
Text verdict(double win_chance);
double strength(const Record& side, const Text& kind = "space", bool defender = false);

// --- after a battle

void apply_result(const Record& result, const Text& side = "attacker", int64_t system = -1);
void apply_losses(const Record& result, const Text& side = "attacker");
Record record(const Record& result, const Text& side = "attacker", int64_t system = -1, const Record& extra = {});
void annotate_last(const Record& extra);

struct Lesson { Text foe, answer; };                   // lines of ships, empty when nobody can tell
Lesson lesson(const Record& battle, const Text& foe_side);     // what would do better against them next time
Record fight(const Record& enemy, const Text& kind = "space", int64_t seed = 0, bool as_attacker = true,
             int64_t system = -1, const Record& fleet = {}, int64_t enemy_recon = 0, bool apply = true);

}
