// What names and marks the bodies of the system map: labels, moons, badges, terminals, operations on the ground, comets
// that strike, and the reticle of the selected one.
#pragma once
#include "platform/canvas/Canvas.h"
#include "screens/system/map/MapLabels.h"
#include "screens/system/map/MapScene.h"

class MapNames {
public:
    void draw_moons(Canvas& canvas, const MapScene& scene);
    void draw_bodies(Canvas& canvas, const MapScene& scene);
    int64_t badge_at(Vec2 point) const;                // the planet whose count of moons stands there, -1 for none
    int64_t name_at(Vec2 point) const;                 // the body whose name is read there, -1 for none

private:
    struct Spot {
        Rect area;
        int64_t body;
    };

    void draw_badge(Canvas& canvas, const MapScene& scene, int64_t host);

    static int64_t find(const std::vector<Spot>& spots, Vec2 point);

    std::vector<Spot> badges_, names_;
};
