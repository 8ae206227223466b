// The comet that crosses the system, with both its tails, on a path about the star that does not follow the zoom.
#pragma once
#include "screens/system/map/MapOverlay.h"

class CometView : public MapOverlay {
public:
    using MapOverlay::MapOverlay;

    MapSpot comet_screen() const { return head_; }     // as last drawn
    const Rect& name_place() const { return name_; }   // empty for none
    static Vec2 world_pos(int64_t seed, float u, float nearest);   // from the star; u from 0 to 1, nearest at 0.5

    struct Look {
        Vec2 head, away;                               // from the star
        float length, scale = 1, bend = 0.28f, time = 0;
    };
    static void draw_comet(Canvas& canvas, const Look& look);

protected:
    bool paint(Canvas& canvas) override;

private:
    MapSpot head_;
    Rect name_;
};
