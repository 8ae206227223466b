// The lines in which heavy and agile ships are painted, and the picture that each ship of the game wears. Pictures are
// paths; an empty one means that there is none.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

#include <vector>

namespace FleetSkins {

struct Line {
    Text id, cls, owner;                               // cls: "heavy" or "agile"; owner: who flies it, "player" for one's own
    int64_t price = 0;
    bool standard = false;                             // worn from the beginning
    bool trophy = false;                               // can be won from who flies it
    bool coming = false;
    Text rarity;                                       // where it doesn't follow from the price
    List tiers;                                        // a picture for each

    bool empty() const { return id.empty(); }
};

const std::vector<Line>& lines();
const Line& line(const Text& id);                      // empty when unknown
bool exists(const Text& id);
std::vector<Line> player_lines(const Text& cls = {});  // that players can have
Text default_line(const Text& cls);

Text class_of(const Text& ship_id);                    // "heavy", "agile" or empty
int64_t tier_of(const Text& ship_id);
Text selected(const Text& cls);                        // the line that the class wears

Text tier_path(const Text& line_id, int64_t tier);      // whether or not there is such a picture
Text line_texture(const Text& line_id, int64_t tier);
Text texture_for(const Text& ship_id);
Text enemy_line(const Text& faction_id, int64_t tier = 1);
Text enemy_texture(const Text& faction_id, int64_t tier);

Rect fit_rect(Vec2 texture, const Rect& box);          // the largest of that shape, in the middle of the box

}
