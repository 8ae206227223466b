// The half-ring station on its way around the star, and the progress of its next level.
#pragma once
#include "screens/system/map/MapOverlay.h"

class HalfRingView : public MapOverlay {
public:
    using MapOverlay::MapOverlay;
    static HalfRingView& attach(SystemMap& map);       // above the star's arcs, below everything named

    MapSpot station_screen() const { return station_; }

    // Pictures of a station by its level, for this map and for panels.
    static int64_t tier_for_level(int64_t level);      // 0 to 3
    static Texture texture_for(int64_t tier);
    static Texture hero_texture(int64_t tier, int64_t level = 0);      // of the level, if it has one

    static float orbit_radius(float star, float innermost_orbit, float width);

protected:
    bool paint(Canvas& canvas) override;

private:
    float picture_width() const;
    float angle() const;

    MapSpot station_;
};
