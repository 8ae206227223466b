#include "screens/system/map/MapGestures.h"

#include "base/clock.h"

#include <algorithm>

namespace {

constexpr float SLOP = 8;                              // a press that travels farther is a drag
constexpr float WHEEL_STEP = 1.1f, PINCH_POWER = 0.75f;
constexpr double DOUBLE_TAP_SECONDS = 0.38;
constexpr float DOUBLE_TAP_REACH = 36;

}


bool MapGestures::hear(const Event& event, MapCamera& camera) {
    if (event.touch()) hear_finger(event, camera);
    else if (event.kind == Event::Magnify) camera.zoom_at(event.at, std::pow(event.factor, PINCH_POWER));
    else if (event.kind == Event::Move) hear_motion(event, camera);
    else if (event.kind == Event::Press || event.kind == Event::Release || event.kind == Event::Wheel) hear_mouse(event, camera);
    else return false;
    return true;
}

void MapGestures::hear_mouse(const Event& event, MapCamera& camera) {
    if (event.mouse == Mouse::WheelUp) camera.zoom_at(event.at, std::pow(WHEEL_STEP, event.factor));
    if (event.mouse == Mouse::WheelDown) camera.zoom_at(event.at, std::pow(WHEEL_STEP, -event.factor));
    if (event.press(Mouse::Left)) {
        camera.stop();
        pressed_ = true;
        dragged_ = false;
        press_at_ = event.at;
        if (fingers_.size() < 2) no_tap_ = false;
    }
    if (!event.release(Mouse::Left)) return;

    bool tap = pressed_ && !dragged_ && !no_tap_ && !event.cancelled;
    pressed_ = false;
    if (tap) tapped(event.at);
}

void MapGestures::hear_motion(const Event& event, MapCamera& camera) {
    if (no_tap_ || fingers_.size() > 1) return;
    if (event.holds(Mouse::Middle) || event.holds(Mouse::Right)) return camera.pan(event.by);
    if (!pressed_ || !event.holds(Mouse::Left)) return;

    dragged_ = dragged_ || event.at.distance(press_at_) > SLOP;
    if (dragged_) camera.pan(event.by);
}

void MapGestures::hear_finger(const Event& event, MapCamera& camera) {
    auto known = std::find_if(fingers_.begin(), fingers_.end(), [&](const Finger& finger) { return finger.index == event.finger; });
    if (event.kind == Event::TouchPress) {
        if (known == fingers_.end()) fingers_.push_back({event.finger, event.at});
        if (fingers_.size() < 2) return;
        no_tap_ = true;
        pressed_ = pinching_ = false;
    } else if (event.kind == Event::TouchMove) {
        if (known == fingers_.end()) return;
        known->at = event.at;
        if (fingers_.size() == 2) pinch(camera);
    } else {
        if (known != fingers_.end()) fingers_.erase(known);
        pressed_ = pinching_ = false;
    }
}

// The point of the world that was between the fingers stays there: two fingers also pan.
void MapGestures::pinch(MapCamera& camera) {
    const Vec2 middle = (fingers_[0].at + fingers_[1].at) / 2;
    const float distance = fingers_[0].at.distance(fingers_[1].at);
    if (!pinching_) {
        pinching_ = true;
        pinch_distance_ = std::max(distance, 1.0f);
        pinch_zoom_ = camera.zoom();
        pinch_world_ = camera.to_world(middle);
        camera.pan({});
        return;
    }
    camera.pinch(pinch_world_, middle, pinch_zoom_ * std::pow(distance / pinch_distance_, PINCH_POWER));
}


bool DoubleTap::completed_by(Vec2 point) {
    const double now = wall::seconds();
    const bool completed = since_ >= 0 && now - since_ <= DOUBLE_TAP_SECONDS && point.distance(at_) < DOUBLE_TAP_REACH;
    since_ = completed ? -1 : now;
    at_ = point;
    return completed;
}
