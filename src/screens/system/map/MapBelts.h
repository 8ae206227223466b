// The rocks and the dust of the system map's belts.
#pragma once
#include "platform/canvas/Canvas.h"
#include "screens/system/map/MapScene.h"

class MapBelts {
public:
    void read(const MapScene& scene);                  // makes their rocks
    void draw(Canvas& canvas, const MapScene& scene) const;

private:
    struct Rock {
        float angle, offset;                           // from the belt's orbit, in world units
        float size, shade;
    };

    static std::vector<Rock> rocks_of(const MapScene& scene, size_t index);
    void draw_belt(Canvas& canvas, const MapScene& scene, size_t index) const;
    void draw_rocks(Canvas& canvas, const MapScene& scene, size_t index, float spread) const;   // units for one of the world

    std::vector<std::vector<Rock>> rocks_;             // by body
};
