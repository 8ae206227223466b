// Which painted maps a world wears: seeded, spread evenly over the worlds of a system, with stand-ins for maps
// that are missing. Owner of the section `tex_used` and of `tex` and `tex_p` in body records.
#pragma once
#include "base/catalogue.h"
#include "base/geometry.h"
#include "rules/galaxy/StarSystem.h"

namespace PlanetTextures {

// Where the pixels of a map lie.
struct Picture {
    Text file;                                         // empty: there is no such map
    Rect part{0, 0, 1, 1};                             // as shares of the picture

    explicit operator bool() const { return !file.empty(); }
};

Catalogue& set_index();                                // tests replace both
Catalogue& variant_index();
List candidates(const Text& preset);
Record pick(const Text& preset, int64_t seed, const Text& forced_id = {});
Record render_pick(const Text& preset, int64_t seed, const Text& forced_id = {});   // one that can be drawn now

Text known_id(const Body& body, const Text& preset);
Text assigned_id(Record body, const Text& preset);     // the least used set of the game, written into the body
Text assigned_id(Record body, const Text& preset, int64_t seed);
Text system_id(const List& bodies, int64_t index, const Text& preset);

Picture picture(const Text& path);                     // of a path in a set record

// The numbers from which the body screen's shaders have painted a set, and could draw the same world anew at any size.
// Empty for sets that were made in another way.
Record surface(const Record& set);

}
