// The nearest star systems, which appear beyond the edge of the system map when the player looks from afar.
#pragma once
#include "platform/canvas/Canvas.h"
#include "screens/system/map/MapScene.h"

class Neighbours {
public:
    void forget() { known_ = false; }                  // found anew at the next drawing
    void draw(Canvas& canvas, const MapScene& scene);

private:
    struct Neighbour {
        Text label;
        Vec2 way;                                      // toward it
        float distance;                                // from the star, in world units
        Colour colour;
    };

    void find(const MapScene& scene);
    void draw_one(Canvas& canvas, const MapScene& scene, const Neighbour& neighbour, float opacity);

    bool known_ = false;
    std::vector<Neighbour> all_;
    std::vector<Rect> names_;                          // drawn so far
};
