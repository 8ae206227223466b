// Not built yet: answers as if there were none.
#include "rules/vessa/FleetSkins.h"

namespace FleetSkins {

List lines() { return {}; }
Record line(const Text&) { return {}; }
// Empty braces on a bool give false, so no text passes as an existing line, in step with the empty
// List from lines().
bool exists(const Text&) { return {}; }
List player_lines(const Text&) { return {}; }
Text default_line(const Text&) { return {}; }
void reload() {}
Text class_of(const Text&) { return {}; }
// A tier of 1 rather than a default 0, for any text, so a caller that multiplies by the tier does
// not end at zero.
int64_t tier_of(const Text&) { return 1; }
Text selected(const Text&) { return {}; }
Text tier_path(const Text&, int64_t) { return {}; }
Text line_texture(const Text&, int64_t) { return {}; }
Text role_texture(const Text&) { return {}; }
Text texture_for(const Text&) { return {}; }
Text enemy_line(const Text&, int64_t) { return {}; }
Text enemy_texture(const Text&, int64_t) { return {}; }
Rect fit_rect(Vec2, const Rect&) { return {}; }

}
