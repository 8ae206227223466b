#include "screens/body/BodyView.h"

#include "base/numbers.h"
#include "base/random.h"
#include "kit/Motion.h"
#include "platform/tree/Stage.h"

namespace {

constexpr float CLOSEST = 0.4f, FARTHEST = 3, STEEPEST = 1.35f;
constexpr float TURNED_BY_DRAG = 0.006f, NOTCH = 0.9f, PANNED = 0.04f, EASE = 10, AT_REST = 1e-4f;
constexpr float FIELD = 0.56f, MARGIN = 1.08f, SHARE = 0.86f, UPRIGHT = 1.1f;
constexpr float WEAK_FINENESS = 0.6f;
const Vec3 GALAXY_AXIS = glm::normalize(Vec3(-0.431f, 0.877f, 0.213f));   // as the shader of the sky has it

float eased(float now, float target, float share) {
    const float next = now + (target - now) * share;
    return std::abs(target - next) < AT_REST ? target : next;
}

}


BodyView::BodyView() : sky_(Material::of("body_starfield")) {
    pointer(Pointer::Stop);
    sky(sky_);
    camera().field = FIELD;
    follow_strength();
}

void BodyView::follow_strength() {
    weak_ = UiKit::is_weak();
    quality(weak_ ? 0 : 2).smooth(!weak_).fineness(weak_ ? WEAK_FINENESS : 1);
}

// Phones read the ground from a map, four look-ups a pixel where working it out takes dozens of noises; but a map is soft
// from close by. A strong device therefore works out the very ground that was painted, and keeps every world the same.
void BodyView::show_body(const BodyPreset& preset, const PlanetTextures::Maps& maps) {
    const bool anew = quality() == 2 && maps;
    world().clear();
    model_ = BodyModel::make(world(), preset, anew ? PlanetTextures::Maps{.ground = maps.ground, .apart = maps.apart} : maps);
    radius_ = std::max(float(preset.view_radius) * MARGIN, model_->reach() * SHARE);
    sky_->set("lens_r", model_->lens());
    frame_body();
}

// Round the axis of the galaxy, so that its arm always crosses the picture, and leaning a little.
void BodyView::stand_in(int64_t system) {
    Random random(system);
    const float round = float(random.real(0, TAU)), lean = float(random.real(-0.5, 0.5));
    const Turn turn = system == 0 ? NO_TURN : turned(round, GALAXY_AXIS) * turned(lean, Z_AXIS);
    sky_->set("stand", Colour(turn.x, turn.y, turn.z, turn.w));
}

void BodyView::free_room(const Rect& room) {
    room_ = room;
    frame_body();
}

void BodyView::scan(double progress) {
    if (model_) model_->scan_band(progress < 0 ? -3 : float(0.98 - 1.96 * progress));
}

void BodyView::look_from(float yaw, float pitch, float zoom) {
    pose_ = target_ = {yaw, clamp(pitch, -STEEPEST, STEEPEST), clamp(zoom, CLOSEST, FARTHEST)};
    frame_body();
}


void BodyView::step(double dt) {
    if (!model_ || !visible_in_tree()) return;
    if (weak_ != UiKit::is_weak()) follow_strength();
    if (stage().awake() && !UiKit::reduce_motion()) since_beat_ += dt;
    if (stage().beats() || !(pose_ == target_)) model_->step(std::exchange(since_beat_, 0));
    if (pose_ == target_) return;
    const float share = 1 - std::exp(-EASE * float(dt));
    pose_ = {eased(pose_.yaw, target_.yaw, share), eased(pose_.pitch, target_.pitch, share),
             eased(pose_.zoom, target_.zoom, share)};
    frame_body();
}

// The camera moves aside in the plane of its picture, so that the body is seen in the middle of its room, unturned.
void BodyView::frame_body() {
    if (width() < 2 || height() < 2 || room_.empty()) return;

    Camera& lens = camera();
    const bool upright = height() > UPRIGHT * width();
    const float aspect = width() / height(), half = std::tan(FIELD / 2);
    const Vec2 seen =
        upright ? Vec2{half, half / aspect} : Vec2{half * aspect, half};   // half extents, at a distance of 1
    const Vec2 share = room_.size() / size(), aside = (room_.center() - size() / 2) / (size() / 2);
    const float fit = std::max(std::min(seen.x * share.x, seen.y * share.y) * SHARE, 0.05f);
    const float distance = std::max(clamp(radius_ / fit, 1.6f, 40.0f) * pose_.zoom, radius_ * 0.8f + 0.3f);
    lens.lens = upright ? Camera::ByWidth : Camera::ByHeight;
    lens.turn = turned(pose_.yaw, Y_AXIS) * turned(pose_.pitch, X_AXIS);
    lens.at = lens.turn * Vec3(0, 0, distance);
    lens.shift = {-aside.x * distance * seen.x, aside.y * distance * seen.y};
}


bool BodyView::input(const Event& event) {
    if (event.touch()) return touched(event);
    if (event.mouse == Mouse::WheelUp || event.mouse == Mouse::WheelDown)
        zoom_to(target_.zoom * std::pow(NOTCH, event.mouse == Mouse::WheelUp ? event.factor : -event.factor));
    else if (event.kind == Event::Magnify)
        zoom_to(target_.zoom / std::max(event.factor, 0.01f));
    else if (event.kind == Event::Pan)
        zoom_to(target_.zoom * (1 + event.by.y * PANNED));
    else if (event.kind == Event::Move && event.holds(Mouse::Left) && !event.emulated)
        turn_by(event.by);
    return event.pointer();
}

bool BodyView::touched(const Event& event) {
    const auto finger = std::find_if(fingers_.begin(), fingers_.end(),
                                     [&](const Finger& known) { return known.index == event.finger; });
    if (event.kind == Event::TouchMove) {
        if (finger != fingers_.end()) finger->at = event.at;
        if (fingers_.size() > 1)
            pinch();
        else
            turn_by(event.by);
        return true;
    }
    if (finger != fingers_.end()) fingers_.erase(finger);
    if (event.kind == Event::TouchPress) fingers_.push_back({event.finger, event.at});
    pinched_ = -1;
    return true;
}

void BodyView::pinch() {
    const float apart = fingers_[0].at.distance(fingers_[1].at);
    if (pinched_ > 0 && apart > 1) zoom_to(target_.zoom * pinched_ / apart);
    pinched_ = apart;
}

void BodyView::turn_by(Vec2 movement) {
    target_.yaw -= movement.x * TURNED_BY_DRAG;
    target_.pitch = clamp(target_.pitch - movement.y * TURNED_BY_DRAG, -STEEPEST, STEEPEST);
}

void BodyView::zoom_to(float zoom) { target_.zoom = clamp(zoom, CLOSEST, FARTHEST); }
