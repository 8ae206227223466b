// Neutral answers until the rules stand.
#include "rules/factions/FactionLogic.h"

namespace FactionLogic {

// A global that can be written from other files; its value lasts until the next write, and roll()
// returns 0 whatever it holds.
double force_roll = -1;
double force_power = -1;

List factions() { return {}; }
Record faction(const Text&) { return {}; }
Text name_of(const Text&) { return {}; }
Text kind_of(const Text&) { return {}; }
Record first_contact_cfg() { return {}; }
Record threat_cfg() { return {}; }
Text glyph_alphabet() { return {}; }
Record st() { return {}; }
// Every triple of inputs gives the same 0.0, so it cannot be used to vary results between systems
// or days.
double mix(int64_t, int64_t, int64_t) { return {}; }
int64_t day() { return {}; }
int64_t rep(const Text&) { return {}; }
// The change is dropped: after add_rep(id, 10) the returned value and rep(id) are both 0.
int64_t add_rep(const Text&, int64_t) { return {}; }
double truce_left(const Text&) { return {}; }
bool is_truce(const Text&) { return {}; }
// A fixed word, not worked out from rep(), so the two agree only as long as they are edited
// together.
Text stance_of(const Text&) { return "neutral"; }
double infest(int64_t) { return {}; }
bool is_cleared(int64_t, const Text&) { return {}; }
List presence(int64_t) { return {}; }
Record present(int64_t, const Text&) { return {}; }
double threat(int64_t) { return {}; }
double merc_defense() { return {}; }
double fleet_power() { return {}; }
double fleet_defense() { return {}; }
double colony_defense(const Text&) { return {}; }
void note_kill(const Text&) {}
// Loot and spawn factors are 1, so 12 times either is still 12, while threat() as an amount rests
// at 0.
double loot_mult(const Text&) { return 1; }
double spawn_mult(const Text&) { return 1; }
double raid_strength(const Record&) { return {}; }
List raiders(int64_t) { return {}; }
Record raid(const Text&, const Text&) { return {}; }
List raid_log(int64_t) { return {}; }
double roll() { return {}; }
Record bribe_cost(int64_t, const Text&, int64_t, const Text&) { return {}; }
Text check_bribe(int64_t, const Text&, int64_t, const Text&) { return {}; }
// The result is false for this and for start_hire_mercs() and start_trade(): nothing is started,
// whatever the matching check returns.
bool start_bribe(int64_t, const Text&, int64_t, const Text&) { return {}; }
Record mercs_cost(int64_t) { return {}; }
Text check_hire_mercs(const Text&, int64_t) { return {}; }
bool start_hire_mercs(const Text&, int64_t) { return {}; }
// With fleet_power() also 0, a test of power against need passes, 0 being no less than 0.
double hunt_need(int64_t, const Text&) { return {}; }
Record hunt_cost(int64_t, const Text&) { return {}; }
double hunt_seconds(int64_t, const Text&) { return {}; }
Text check_hunt(int64_t, const Text&) { return {}; }
Record start_hunt(int64_t, const Text&) { return {}; }
double cleanse_need(int64_t) { return {}; }
Record cleanse_cost(int64_t) { return {}; }
double cleanse_seconds(int64_t) { return {}; }
Text check_cleanse(int64_t) { return {}; }
Record start_cleanse(int64_t) { return {}; }
Record quest_def(int64_t) { return {}; }
bool quest_done(int64_t) { return {}; }
Text check_quest(int64_t) { return {}; }
Record start_quest(int64_t) { return {}; }
List offers(int64_t) { return {}; }
int64_t offer_price(const Record&) { return {}; }
bool offer_sold(int64_t) { return {}; }
Text check_trade(int64_t, int64_t) { return {}; }
bool start_trade(int64_t, int64_t) { return {}; }
Text glyph_message(int64_t, int64_t) { return {}; }
Record active_task(const Text&, int64_t, const Text&) { return {}; }
Record start_task(const Text&, const Record&, double) { return {}; }
// Has no effect, so raid_log() and infest() do not move when a task ends.
void handle_task_finished(const Record&) {}
void reconcile() {}
int64_t advance() { return {}; }

}
