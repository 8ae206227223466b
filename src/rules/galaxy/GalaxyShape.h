// The outline of a galaxy: deals points that together draw its arms, its bar, its rings or its clumps.
// Suns are placed with it, and the map asks the same outline for the faint light between them.
#pragma once
#include "base/random.h"

#include <vector>

struct MapPoint {
    double x = 0, y = 0;

    friend MapPoint operator+(MapPoint a, MapPoint b) { return {a.x + b.x, a.y + b.y}; }
    friend MapPoint operator-(MapPoint a, MapPoint b) { return {a.x - b.x, a.y - b.y}; }
    friend MapPoint operator*(MapPoint a, double k) { return {a.x * k, a.y * k}; }
    double length() const;
    MapPoint turned(double angle) const;
    static MapPoint from_angle(double angle);
};

struct GalaxyShape {
    static constexpr MapPoint CENTRE{500, 500};
    static constexpr double RADIUS = 460;

    struct Clump { MapPoint centre; double spread, weight; };

    // `definition` is an entry of galaxy_shapes.json. Draws how this galaxy lies, and its clumps.
    GalaxyShape(const Record& definition, Random& rng);

    MapPoint deal(Random& rng, double widening = 1) const;   // on the map; a wider one strays further from the outline

    Text kind;
    double scatter, core_density;                      // parts of the radius, as all lengths below
    double arms, pitch;                                // pitch: the tangent of the angle
    double bar_len, bar_frac;
    double ring_r, ring_w, inner_r, ring_flat;
    double turn, handedness;
    std::vector<Clump> clumps;
};
