// Neutral answers until the rules stand.
#include "rules/mega/MegaLogic.h"

namespace MegaLogic {

Record data() { return {}; }
List rivals() { return {}; }
List rival_ids() { return {}; }
// Zero here and zero from held_count() would satisfy a "held >= required" test, but
// core_unlocked() is a fixed false and does not compare them.
int64_t core_requires() { return {}; }
List objects() { return {}; }
Record get_object(const Text&) { return {}; }
Record at_system(int64_t) { return {}; }
bool is_core(const Text&) { return {}; }
double distance_ly(const Text&) { return {}; }
Record section() { return {}; }
Text owner(const Text&) { return {}; }
double holder_strength(const Text&) { return {}; }
bool is_player(const Text&) { return {}; }
int64_t held_count() { return {}; }
int64_t held_regular() { return {}; }
bool core_unlocked() { return {}; }
bool core_held() { return {}; }
Text display_name(const Text&) { return {}; }
Text rival_name(const Text&) { return {}; }
Text owner_label_key(const Text&) { return {}; }
Colour rival_color(const Text&) { return {}; }
// Whatever a default Colour holds, the same for each owner, so colours cannot tell owners apart.
Colour owner_color(const Text&) { return {}; }
bool is_known(const Text&) { return {}; }
List known_objects() { return {}; }
// Stores nothing: is_known() is still false for the same text afterwards.
void reveal(const Text&) {}
void reveal_all() {}
// Zero is neutral for a bonus that is added, or used as 1 + bonus; a caller that multiplied by it
// directly would lose the whole amount.
double bonus(const Text&) { return {}; }
Record bonuses() { return {}; }
List bonus_lines(const Text&) { return {}; }
List lines_of(const Record&, const Text&) { return {}; }
double attack_power() { return {}; }
double fleet_defense() { return {}; }
double citadel_bonus() { return {}; }
double defense_of(const Text&) { return {}; }
double system_defense(int64_t) { return {}; }
// Returns empty text for any target. Even if a caller goes on from here, start_assault() creates
// no task and active_assault() stays empty.
Text check_assault(const Text&) { return {}; }
double chance_against(double) { return {}; }
double win_chance(const Text&) { return {}; }
double assault_seconds(const Text&) { return {}; }
Record active_assault() { return {}; }
Record assault_task_of(const Text&) { return {}; }
Record start_assault(const Text&, double) { return {}; }
// Drops the record it is given, so a finished task handed in changes no owner and writes no log.
void handle_task_finished(const Record&) {}
void reconcile() {}
// Zero whichever way the bool is set, so a fleet multiplied by this fraction loses nothing: 80 * 0
// is 0.
double losses_fraction(bool, double) { return {}; }
double holder_strength_for_player(const Text&) { return {}; }
List log_of(const Text&, int64_t) { return {}; }
List rival_schedule() { return {}; }
int64_t advance() { return {}; }
double counter_strength(const Text&, int64_t) { return {}; }
bool shielded(const Text&) { return {}; }

}
