#include "screens/galaxy/MapView.h"

namespace {

constexpr float LEAST_ROOM = 160, RIM = 80, BEYOND = 100;          // map units around the square, and how far one may pan
constexpr float LEAST_ZOOM = 0.7f, MOST_ZOOM = 10;                 // of the fit
constexpr float GLIDE = 14, FRICTION = 5, SLOWEST = 6, FASTEST = 3200;

}

void MapView::fit(bool phone) {
    if (size.x < 2 || size.y < 2) return;

    Vec2 room = {std::max(size.x - covered.x, LEAST_ROOM), std::max(size.y - covered.y, LEAST_ROOM)};
    float side = std::min(room.x, room.y);
    if (phone) side = std::clamp(0.92f * std::max(room.x, room.y), side, 1.25f * side);
    float before = fit_zoom;
    fit_zoom = side / (SIDE + RIM);
    if (fitted_ && moved) {
        zoom = within_limits(zoom * fit_zoom / before);
        return center_on(middle_);
    }
    fitted_ = true;
    zoom = fit_zoom;
    goal_ = -1;
    center_on({SIDE / 2, SIDE / 2});
}

void MapView::fit_anew(bool phone) {
    fitted_ = moved = false;
    speed_ = {};
    fit(phone);
}

void MapView::center_on(Vec2 point) {
    offset = focus() - point * zoom;
    settle();
}

// The point under the middle of the free area never leaves the square by more than its margin.
void MapView::settle() {
    Vec2 middle = to_map(focus());
    middle.x = std::clamp(middle.x, -BEYOND, SIDE + BEYOND);
    middle.y = std::clamp(middle.y, -BEYOND, SIDE + BEYOND);
    middle_ = middle;
    offset = focus() - middle * zoom;
}

void MapView::pan(Vec2 by) {
    moved = true;
    offset += by;
    settle();
}

float MapView::within_limits(float zoom) const { return std::clamp(zoom, LEAST_ZOOM * fit_zoom, MOST_ZOOM * fit_zoom); }

void MapView::set_zoom(Vec2 point, float to) {
    offset = point - (point - offset) * (to / zoom);
    zoom = to;
    settle();
}

void MapView::zoom_at(Vec2 point, float factor) {
    stop();
    moved = true;
    set_zoom(point, within_limits(zoom * factor));
}

void MapView::glide_at(Vec2 point, float factor) {
    speed_ = {};
    moved = true;
    goal_ = within_limits((goal_ > 0 ? goal_ : zoom) * factor);
    anchor_ = point;
}

void MapView::stop() {
    goal_ = -1;
    speed_ = {};
}

void MapView::fling(Vec2 speed) { speed_ = speed.length() > FASTEST ? speed.normalized() * FASTEST : speed; }

bool MapView::step(float dt, bool held) {
    bool moving = false;
    if (goal_ > 0 && std::abs(goal_ - zoom) > 0.0005f * std::max(zoom, 0.01f)) {
        set_zoom(anchor_, zoom + (goal_ - zoom) * (1 - std::exp(-GLIDE * dt)));
        moving = true;
    } else {
        goal_ = -1;
    }
    if (held) return moving;
    if (speed_.length() <= SLOWEST) {
        speed_ = {};
        return moving;
    }
    offset += speed_ * dt;
    speed_ *= std::exp(-FRICTION * dt);
    settle();
    return true;
}
