// What the galaxy map shows, flat and ready to draw. The map fills it, its layers read it.
#pragma once
#include "rules/galaxy/GalaxyGen.h"
#include "screens/galaxy/MapView.h"
#include "screens/galaxy/SunGlyph.h"
#include "screens/system/map/MapHits.h"

#include <limits>
#include <map>
#include <set>

// A sun of the list of all galaxies, at its index.
struct Sun {
    Vec2 at;
    Text name;
    SunGlyph glyph;
    int colonies = 0;                                  // of the player
    bool landmark = false, known = false, visited = false, closed = false;   // closed: beyond our navigation
};

// A great structure, the Nexus or a fortress, drawn around its sun.
struct Marker {
    enum Kind : unsigned char { Structure, Nexus, Fortress };

    Kind kind = Structure;
    Text name;
    Colour colour;
    bool core = false, attacked = false, control = false;
    int sides = 6;
    int64_t system = -1, held = 0, total = 0;
    friend bool operator==(const Marker&, const Marker&) = default;
};

struct Chart {
    struct Wormhole {
        int64_t a = -1, b = -1;
        bool stable = false;
    };

    MapView view;
    Rect window;                                       // around the map, which goes on behind the bars, up to here
    std::vector<Sun> suns;
    GalaxyGen::Range range;                            // of the galaxy on view
    std::map<int64_t, Marker> markers;                 // by system
    std::vector<Wormhole> wormholes;
    std::map<int64_t, float> rings;                    // drawn around suns by others
    std::set<int64_t> raided;                          // suns with a countdown below them
    MapSpot wheel;                                     // the open one: no name shines through it, none is cut by its plate

    int64_t current = 0, selected = -1, gate = -1;     // gate: the way to other galaxies, for those who know it
    int64_t from = -1, to = -1;                        // of the trip; without a departure it is not drawn
    double progress = -1;
    double reach_ly = std::numeric_limits<double>::infinity();
    Text closed_hint;                                  // under the selected sun when it is closed

    float time = 0;                                    // seconds, for all that moves
    bool phone = false;
    float label_size = 13;

    bool has(int64_t index) const { return index >= 0 && index < int64_t(suns.size()); }
    bool on_view(int64_t index) const { return index >= range.from && index < range.to; }
    Vec2 place(int64_t index) const { return view.to_screen(suns[size_t(index)].at); }
    bool near_map(Vec2 place, float margin) const { return Rect({}, view.size).grown(margin).has(place); }
    bool near_screen(Vec2 place, float margin) const { return window.grown(margin).has(place); }
    bool is_trip() const { return on_view(from) && on_view(to); }
    bool is_charted(int64_t index) const { return suns[size_t(index)].known || index == current || index == selected; }
    Vec2 countdown(int64_t index) const { return place(index) + Vec2{0, 30 * view.swell(0.85f, 2)}; }     // the middle of its line
    float dim(int64_t index) const {
        return (is_charted(index) ? 1 : 0.5f) * (suns[size_t(index)].closed && index != selected ? 0.45f : 1);
    }
    float sun_radius(int64_t index) const {
        float radius = suns[size_t(index)].glyph.radius * view.swell(0.85f, 2.4f) * 1.25f;
        return is_charted(index) ? radius : 0.85f * radius;
    }

    // The way that is flown, or would be to the selected sun.
    struct Way { int64_t from = -1, to = -1; };
    Way way() const {
        if (is_trip()) return {from, to};
        return on_view(selected) && on_view(current) && selected != current ? Way{current, selected} : Way{};
    }
};
