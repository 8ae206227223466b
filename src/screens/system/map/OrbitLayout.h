// Where the orbits of a system run on its map. They follow the logarithm of their real size, and keep apart as far as
// the drawn worlds with their rings and moons need. Lengths count in world units, the star is their origin.
#pragma once
#include "screens/system/map/MapBody.h"

struct OrbitLayout {
    std::vector<float> radius, extent;                 // of each orbit, and of what is drawn on it, by body
    std::vector<int64_t> order;                        // those that circle the star, from the inside out
    float world_radius = 560;

    static OrbitLayout of(const std::vector<MapBody>& bodies, const Star& star);

    // Shares the room of the system out anew, so that the innermost orbits are seen as well as those of giants.
    void spread(const std::vector<MapBody>& bodies, float star_room);   // for the star: a share of the system

    float at(double au) const;                         // of an orbit that no body has
    float innermost() const;                           // 0 without orbits

private:
    struct Anchor { double au, radius; };
    std::vector<Anchor> anchors_;

    void anchor(const std::vector<MapBody>& bodies);
};

float body_scale(double zoom);                         // units of the screen for a body unit, as far as orbits allow
