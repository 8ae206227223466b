// Every battle of the game: fought round by round from a seed, forecast by fighting it many times over, and carried
// into the fleet, the wallet and the debris afterwards.
//
// A side maps ship ids to counts, or any name to a stack of foreign ships {n, atk, siege, def, hull, shield, line, loot}.
#pragma once
#include "rules/battle/BattleReport.h"

namespace BattleLogic {

using Battle::Side, Battle::Line;

// --- fighting

Battle::Report resolve(const Record& attacker, const Record& defender, const Battle::Terms& terms = {}, int64_t seed = 0);
Line line_of(const Text& ship);
double counter_factor(Line line, Line against);        // in space

// --- before a battle

Battle::Terms player_opts(const Record& fleet, Side side = Battle::ATTACKER, Battle::Kind kind = Battle::Kind::Space);
inline constexpr int64_t RUNS = 48;                    // battles behind the odds that players are told
Battle::Forecast forecast(const Record& attacker, const Record& defender, const Battle::Terms& terms = {}, int64_t runs = 24,
                          int64_t seed = 0);
double strength(const Record& side, Battle::Kind kind = Battle::Kind::Space, Side as = Battle::ATTACKER);

// --- after a battle

void apply_result(const Battle::Report& result, Side side = Battle::ATTACKER, int64_t system = -1);
void apply_losses(const Battle::Report& result, Side side = Battle::ATTACKER);    // without a field of debris
Battle::Report fight(const Record& enemy, Side as = Battle::ATTACKER, int64_t seed = 0, int64_t system = -1);   // all ready ships
Battle::Report record(const Battle::Report& result, Side side, int64_t system, const Record& extra = {});
Battle::Report last();                                 // the fleet's; empty before the first
void annotate_last(const Record& extra);
Text source_text(const Battle::Report& battle);        // "Lair, level 3: … · The Yard"; empty when nothing is known

struct Lesson { Line foe, answer; };                   // OTHER when nobody can tell
Lesson lesson(const Battle::Report& battle, Side foe);         // what would do better against them next time

}
