// A star and the bodies of its system as the map draws them: colours, looks, sizes. Lengths of drawn bodies count in
// body units; an Earth has a radius of five.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"
#include "rules/body/PlanetStyle.h"
#include "rules/galaxy/StarSystem.h"

#include <vector>

constexpr float EARTH_SIZE = 5;
constexpr Colour UNKNOWN_GLOW = {0.46f, 0.62f, 1};     // nobody knows what unknown worlds are made of: all shine alike

struct BodyLook : PlanetStyle {
    float rings = 1;                                   // what moons and ships keep clear of
    float room = 1;                                    // what neighbouring orbits keep clear of
    Colour glow;                                       // what it looks like from afar
};

enum class MoonMode : unsigned char { Hidden, Dot, Full };   // whatever is no moon is drawn in full

struct MapBody {
    Body record;                                       // the living one: scans and losses are read from it
    BodyLook look;
    int64_t parent = -1;                               // -1 also where the record names none that exists
    bool moon = false, belt = false, outer_belt = false, shares_orbit = false;
    double au = 1, phase = 0, separation = 0;          // of a moon from its planet, in radii of the planet
    float size = 0;                                    // radius in body units
    int64_t moon_class = 0;                            // 1 to 5
    Colour moon_colour;
    double dot_angle = 0;                              // where a moon stays while it is a dot

    // A scan shows its face when the wave reaches it.
    bool known = false;
    double shown_at = -1;                              // in the map's time; -1: known all along, or not yet

    // What goes on there, as last looked up.
    float town = 0;                                    // 0 where nobody of ours lives, 1 where a large colony shines
    float work = -1;                                   // how far its next work is, 0 to 1; -1 for none
    bool threatened = false;

    // Where it stands in this frame, in units of the map.
    MoonMode mode = MoonMode::Full;
    Vec2 at;
    float radius = 0;

    bool devoured() const { return record.devoured(); }
    bool scanned() const { return known; }
};

std::vector<MapBody> map_bodies(const Bodies& bodies);
BodyLook look_of(const Body& body, int64_t index);

Colour star_colour(double kelvin);
Colour star_colour(const Star& star);
float star_size(const Star& star);                   // radius in body units
