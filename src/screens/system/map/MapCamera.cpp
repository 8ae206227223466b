#include "screens/system/map/MapCamera.h"

#include "base/numbers.h"
#include "screens/system/map/OrbitLayout.h"

namespace {

constexpr float LEAST_ZOOM = 0.32f, MOST_ZOOM = 32, MOST_START_ZOOM = 5;
constexpr float CLOSE = 2.5f;                          // times the fit zoom: from here on worlds grow like orbits
constexpr float MARGIN = 60, SIGHT_MARGIN = 120;
constexpr double GLIDE_RATE = 7;
constexpr float MOST_STRETCH = 1.75f, SIDES = 130;      // room for names beside the outermost worlds
constexpr float TILT = -0.13f, UPRIGHT_TILT = -1.36f;  // of the longer axis of the orbits

bool nearly_equal(Vec2 a, Vec2 b) { return nearly(double(a.x), double(b.x)) && nearly(double(a.y), double(b.y)); }

}


void MapCamera::look_at(float world_radius) {
    world_radius_ = world_radius;
    by_hand_ = false;
    stop();
    fit();
    reset();
}

void MapCamera::fit() {
    if (!ready()) return;
    const Rect view = view_area();
    const float longer = std::max(view.w, view.h), shorter = std::min(view.w, view.h);
    fit_ = shorter / (2 * (world_radius_ + MARGIN));
    stretch_ = leans_ ? clamp((longer - SIDES) / shorter, 1.0f, MOST_STRETCH) : 1;
    along_ = Vec2::from_angle(view.w >= view.h ? TILT : UPRIGHT_TILT);
}

void MapCamera::lean(bool on) {
    leans_ = on;
    fit();
}

Transform MapCamera::plane() const {
    const Vec2 x = leant({1, 0}), y = leant({0, 1});
    return {x.x, x.y, y.x, y.y, offset_};
}

void MapCamera::reset() {
    start_ = first_zoom ? first_zoom() : fit_;
    zoom_ = start_;
    offset_ = center();
}

void MapCamera::resize(Vec2 size) {
    if (size.x < 2 || size.y < 2) return;

    const Vec2 middle = to_world(center());
    const float old = fit_;
    size_ = size;
    fit();
    if (!fitted_ || !by_hand_) {
        fitted_ = true;
        reset();
        return;
    }
    zoom_ = clamp(zoom_ * fit_ / old, least_zoom(), most_zoom());
    center_on(middle);
}

void MapCamera::set_view_area(const Rect& area) {
    if (nearly_equal(area.position(), area_.position()) && nearly_equal(area.size(), area_.size())) return;

    const Vec2 middle = to_world(center());
    const float old = fit_;
    area_ = area;
    if (!ready() || !fitted_) return;
    fit();
    if (!by_hand_) return reset();
    float& zoom = gliding_ ? goal_zoom_ : zoom_;
    if (zoom < old || nearly(zoom, old)) zoom *= fit_ / old;       // who sees everything goes on seeing everything
    center_on(middle);
    anchored_ = anchored_ && view_area().has(anchor_); // a window that was turned has other places
}

Rect MapCamera::view_area() const { return area_.w > 1 && area_.h > 1 ? area_ : Rect({}, size_); }

float MapCamera::least_zoom() const { return LEAST_ZOOM * fit_; }

float MapCamera::most_zoom() const { return std::max(MOST_ZOOM * fit_, MOST_START_ZOOM * start_); }

float MapCamera::body_scale(float zoom) const {
    float close = std::max(CLOSE * fit_, 0.001f);
    return ::body_scale(double(std::min(zoom, close))) * std::max(1.0f, zoom / close);
}

// The middle of the view never leaves the neighbouring systems behind.
Vec2 MapCamera::in_reach(Vec2 world) const {
    float reach = world_radius_ * FARTHEST_SIGHT + SIGHT_MARGIN;
    return {clamp(world.x, -reach, reach), clamp(world.y, -reach, reach)};
}

void MapCamera::center_on(Vec2 world) { offset_ = center() - leant(in_reach(world) * zoom_); }


void MapCamera::zoom_at(Vec2 point, float factor) {
    by_hand_ = true;
    stop();
    Vec2 world = to_world(point);
    zoom_ = clamp(zoom_ * factor, least_zoom(), most_zoom());
    offset_ = point - leant(world * zoom_);
    center_on(to_world(center()));
}

void MapCamera::pan(Vec2 by) {
    by_hand_ = true;
    stop();
    offset_ += by;
    center_on(to_world(center()));
}

void MapCamera::pinch(Vec2 world, Vec2 point, float zoom) {
    constexpr float SOFT = 0.6f;
    by_hand_ = true;
    stop();
    zoom_ += SOFT * (clamp(zoom, least_zoom(), most_zoom()) - zoom_);
    offset_ = point - leant(world * zoom_);
    center_on(to_world(center()));
}

void MapCamera::stop() { gliding_ = false; }

void MapCamera::show_all() {
    by_hand_ = true;
    stop();
    zoom_ = fit_;
    offset_ = center();
}


void MapCamera::glide_to(Vec2 world, float zoom, int64_t follow) {
    by_hand_ = true;
    gliding_ = true;
    anchored_ = false;
    goal_ = world;
    follow_ = follow;
    change_goal(zoom);
}

void MapCamera::change_goal(float zoom) { goal_zoom_ = clamp(zoom, least_zoom(), most_zoom()); }

void MapCamera::step(double dt, Vec2 followed) {
    if (!gliding_) return;

    Vec2 goal = follow_ >= 0 ? followed : goal_;
    if (anchored_) goal += flat(center() - anchor_) / zoom_;
    goal = in_reach(goal);
    float t = float(smoothing(GLIDE_RATE, dt));
    Vec2 middle = to_world(center()).lerp(goal, t);
    zoom_ *= std::pow(goal_zoom_ / zoom_, t);
    center_on(middle);
    if (std::fabs(std::log(goal_zoom_ / zoom_)) < 0.004f && middle.distance(goal) * zoom_ < 1) gliding_ = false;
}
