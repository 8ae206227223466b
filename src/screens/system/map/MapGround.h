// What lies below the star and the worlds of the system map: small stars, the habitable zone, orbits and the halos of worlds.
#pragma once
#include "platform/canvas/Canvas.h"
#include "screens/system/map/MapScene.h"

class MapGround {
public:
    MapGround();

    void read(const MapScene& scene);                  // its habitable zone
    void draw_stars(Canvas& canvas, const MapScene& scene) const;
    void draw_habitable_zone(Canvas& canvas, const MapScene& scene) const;
    void draw_orbits(Canvas& canvas, const MapScene& scene) const;
    void draw_halos(Canvas& canvas, const MapScene& scene) const;   // so that small worlds are seen from afar

private:
    struct Star {
        Vec2 place;                                    // in shares of the map
        float radius, opacity;
    };

    std::vector<Star> stars_;
    float zone_from_ = 0, zone_to_ = 0;                // world units
};
