// Which painted maps a world wears: seeded, spread evenly over the worlds of a system, with stand-ins for maps
// that are missing. Owner of the section `tex_used` and of `tex` and `tex_p` in body records.
#pragma once
#include "base/catalogue.h"
#include "base/geometry.h"
#include "rules/galaxy/StarSystem.h"

#include <vector>

namespace PlanetTextures {

// The painted maps of one world, as paths for `picture`.
struct Maps {
    Text id;
    Text albedo, height, roughness, emissive, clouds;  // "" for those that it lacks
    bool packed = false;                               // every game has them
    Record ground, apart;                              // of its surface: what it shares with others, and what is its own

    explicit operator bool() const { return !id.empty(); }

    // The numbers from which the body screen's shaders have painted it, and could draw the same world anew at any size.
    // Empty for maps that were made in another way.
    Record surface() const;
};

// Where the pixels of a map lie.
struct Picture {
    Text file;                                         // empty: there is no such map
    Rect part{0, 0, 1, 1};                             // as shares of the picture

    explicit operator bool() const { return !file.empty(); }
};

Catalogue& set_index();                                // tests replace both
Catalogue& variant_index();
Maps pick(const Text& preset, int64_t seed, const Text& forced_id = {});
Maps render_pick(const Text& preset, int64_t seed, const Text& forced_id = {});     // one that can be drawn now

Text known_id(const Body& body, const Text& preset);
Text assigned_id(Body body, const Text& preset);       // the least used maps of the game, written into the body
Text assigned_id(Body body, const Text& preset, int64_t seed);
Text system_id(const Bodies& bodies, int64_t index, const Text& preset);

Picture picture(const Text& path);

}
