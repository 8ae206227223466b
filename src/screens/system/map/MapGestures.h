// Hands on the system map: drags, pinches and wheels move its view; what is none of these is a tap.
#pragma once
#include "platform/input/Event.h"
#include "screens/system/map/MapCamera.h"

#include <functional>
#include <vector>

class MapGestures {
public:
    std::function<void(Vec2)> tapped;

    bool hear(const Event& event, MapCamera& camera);  // true: taken
    bool busy() const { return pressed_ || !fingers_.empty(); }

private:
    struct Finger {
        int index;
        Vec2 at;
    };

    void hear_mouse(const Event& event, MapCamera& camera);
    void hear_motion(const Event& event, MapCamera& camera);
    void hear_finger(const Event& event, MapCamera& camera);
    void pinch(MapCamera& camera);

    std::vector<Finger> fingers_;                      // in the order they came down
    bool pressed_ = false, dragged_ = false;
    bool no_tap_ = false;                              // a second finger came down: not before the next press
    Vec2 press_at_;

    bool pinching_ = false;
    float pinch_distance_ = 1, pinch_zoom_ = 1;
    Vec2 pinch_world_;
};

// Tells the second of two quick taps in one place.
class DoubleTap {
public:
    bool completed_by(Vec2 point);
    void forget() { since_ = -1; }

private:
    double since_ = -1;                                // seconds of a steady clock; below 0 for no tap
    Vec2 at_;
};
