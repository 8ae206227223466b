// The lines in which heavy and agile ships are painted, and the picture that each ship of the game wears. Pictures are
// paths; an empty one means that there is none and the ship is drawn.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

namespace FleetSkins {

List lines();
Record line(const Text& id);
bool exists(const Text& id);
List player_lines(const Text& cls = {});
void reload();

Text class_of(const Text& ship_id);                    // "heavy", "agile" or empty
int64_t tier_of(const Text& ship_id);
Text selected(const Text& cls);                        // the line that the class wears

Text line_texture(const Text& line_id, int64_t tier);
Text texture_for(const Text& ship_id);
Text enemy_line(const Text& faction_id, int64_t tier = 1);
Text enemy_texture(const Text& faction_id, int64_t tier);

Rect fit_rect(Vec2 texture, const Rect& box);          // the largest of that shape, in the middle of the box

}
