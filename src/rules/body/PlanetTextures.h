// Which painted maps a world wears: seeded, and spread evenly over the worlds of a system.
#pragma once
#include "base/geometry.h"
#include "rules/galaxy/StarSystem.h"

namespace PlanetTextures {

// Where the pixels of a map lie.
struct Picture {
    Text file;                                         // empty: there is no such map
    Rect part{0, 0, 1, 1};                             // as shares of the picture

    explicit operator bool() const { return !file.empty(); }
    friend bool operator==(const Picture&, const Picture&) = default;
};

struct Maps {
    Text id;
    Picture colour, height, glow;
    Record ground;                                     // the numbers from which the body screen's shaders have painted them
    Record apart;                                      // what sets this world apart from others of its ground

    explicit operator bool() const { return !id.empty(); }
    Record surface() const;                            // from which they could draw the same world anew at any size
};

Maps pick(const Text& preset, int64_t seed, const Text& id = {});      // those of this id, where there are such
Text system_id(const Bodies& bodies, int64_t index, const Text& preset);

}
