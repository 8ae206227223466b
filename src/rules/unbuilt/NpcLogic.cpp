/*
 * Knows no characters: lookups and texts are empty, and nobody counts as met, even after
 * mark_met(). Relations stay at 0 in the neutral band, whatever is added.
 */
#include "rules/npc/NpcLogic.h"

// Not built yet.
namespace NpcLogic {

List all() { return {}; }
Record get_npc(const Text&) { return {}; }
List races() { return {}; }
List of_race(const Text&) { return {}; }
// The declared fallback instead of a default Colour, the same for each race.
Colour race_color(const Text&) { return FALLBACK_COLOR; }
Text display_name(const Record&) { return {}; }
Text gender(const Record&) { return "n"; }
Text role_text(const Record&) { return {}; }
Text race_text(const Text&) { return {}; }
Text temperament_text(const Record&) { return {}; }
Text bio_text(const Record&) { return {}; }
Record section() { return {}; }
int64_t relation(const Text&) { return 0; }
// Ignores the change and returns 0, which agrees with what relation() gives next.
int64_t add_relation(const Text&, int64_t) { return 0; }
Band relation_band(int64_t) { return Band::Neutral; }
Text relation_key(int64_t) { return {}; }
Text relation_text(const Text&) { return {}; }
bool is_met(const Text&) { return false; }
void mark_met(const Text&) {}
List met_ids() { return {}; }
int64_t met_count(const Text&) { return 0; }

}
