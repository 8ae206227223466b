// What lies below the star and the worlds of the system map: small stars, the habitable zone, orbits, belts and the halos of
// worlds.
#pragma once
#include "platform/canvas/Canvas.h"
#include "screens/system/MapScene.h"

class MapGround {
public:
    MapGround();

    void read(const MapScene& scene);                  // makes the rocks of its belts
    void draw_stars(Canvas& canvas, const MapScene& scene) const;
    void draw_habitable_zone(Canvas& canvas, const MapScene& scene) const;
    void draw_orbits(Canvas& canvas, const MapScene& scene) const;
    void draw_halos(Canvas& canvas, const MapScene& scene) const;   // so that small worlds are seen from afar
    void draw_belts(Canvas& canvas, const MapScene& scene) const;

private:
    struct Star {
        Vec2 place;                                    // in shares of the map
        float radius, opacity;
    };
    struct Rock {
        float angle, offset;                           // from the belt's orbit, in world units
        float size, shade;
    };

    static std::vector<Rock> rocks_of(const MapScene& scene, size_t index);
    void draw_belt(Canvas& canvas, const MapScene& scene, size_t index) const;
    void draw_rocks(Canvas& canvas, const MapScene& scene, size_t index, float spread) const;   // units for one of the world

    std::vector<Star> stars_;
    std::vector<std::vector<Rock>> rocks_;             // by body
    float zone_from_ = 0, zone_to_ = 0;                // world units
};
