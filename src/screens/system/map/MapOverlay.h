// A view over the whole system map that draws one kind of object and takes no input: the screen asks it where its
// marker stands. While it has nothing to show, it looks again four times a second only.
#pragma once
#include "screens/system/map/MapScene.h"
#include "screens/system/map/SystemMap.h"

class MapOverlay : public Node {
public:
    explicit MapOverlay(SystemMap& map);

protected:
    void step(double dt) override;
    void draw(Canvas& canvas) final;
    virtual bool paint(Canvas& canvas) = 0;            // false: nothing to show

    // Things without an orbit have a bearing of their own and stand clear of header and card.
    MapSpot berth(double bearing, float distance, float radius) const;   // the distance in shares of the shorter side
    Vec2 beside_controls(Vec2 at, float radius) const; // a marker at the edge isn't hidden by the map's buttons
    Rect name_below(Canvas& canvas, const MapSpot& place, const Text& name, const Colour& colour) const;

    SystemMap& map() const { return *map_; }
    const MapScene& scene() const { return map_->scene(); }
    float clock() const { return float(clock_); }      // stands still while motion is reduced

private:
    SystemMap* map_;                                   // its parent
    double clock_ = 0, waited_ = 0;
    bool idle_ = false;
};
