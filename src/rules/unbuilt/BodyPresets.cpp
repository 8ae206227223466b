// Not built yet: answers as if there were none.
#include "rules/body/BodyPresets.h"

namespace BodyPresets {

// The name does not come from preset_for(), which returns a default Record for each body.
Text preset_name(const Record&) { return "barren"; }
Record preset_for(const Record&) { return {}; }
void attach_moons(Record, const List&) {}
List preview_moons(const Record&) { return {}; }
Colour blackbody(double) { return {1, 1, 1}; }
Colour star_display_color(double) { return {1, 1, 1}; }
// Neither argument matters: the answer is the SUN_K constant for any body.
double entry_temperature(const Record&, double) { return SUN_K; }
bool is_stellar(const Record&) { return {}; }

}
