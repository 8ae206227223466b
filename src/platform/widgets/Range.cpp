#include "platform/widgets/Range.h"

#include "base/numbers.h"

namespace {

constexpr float SLIDES = 8;                            // units that a finger goes sideways before the grip follows

float share_of(float least, float most, float value) {
    return most > least ? clamp((value - least) / (most - least), 0.0f, 1.0f) : 0;
}

}

Slider::Slider(float least, float most, float step) : least_(least), most_(most), step_(step), value_(least) {
    focus(Focus::All);
}

void Slider::value(float value) {
    if (step_ > 0) value = least_ + float(snapped(double(value - least_), double(step_)));
    value = clamp(value, least_, most_);
    if (value == value_) return;

    value_ = value;
    redraw();
    changed(value);
}

Slider& Slider::range(float least, float most, float step) {
    least_ = least;
    most_ = most;
    step_ = step;
    value(value_);
    redraw();
    return *this;
}

Slider& Slider::look(const StyleBox& track, const StyleBox& filled, const Colour& grip, float grip_radius) {
    track_ = track;
    filled_ = filled;
    grip_ = grip;
    grip_radius_ = grip_radius;
    content_changed();
    redraw();
    return *this;
}

float Slider::content_height(float) { return grip_radius_ * 2; }

void Slider::draw(Canvas& canvas) {
    float share = share_of(least_, most_, value_);
    Rect track = {grip_radius_, height() / 2 - 2, width() - 2 * grip_radius_, 4};
    float grip = track.x + track.w * share;
    canvas.box(track_, track);
    canvas.box(filled_, {track.x, track.y, track.w * share, track.h});
    canvas.disc({grip, height() / 2}, grip_radius_ * (dragged_ || has_focus() ? 1.0f : 0.85f), grip_);
}

void Slider::follow(float x) {
    float room = width() - 2 * grip_radius_;
    if (room > 0) value(least_ + (most_ - least_) * clamp((x - grip_radius_) / room, 0.0f, 1.0f));
}

bool Slider::input(const Event& event) {
    if (event.press(Mouse::Left)) {
        dragged_ = true;
        waits_ = event.emulated;
        touched_ = event.at.x;
        if (!waits_) follow(event.at.x);
        redraw();
        return true;
    }
    if (event.kind == Event::Move && dragged_) {
        if (waits_ && std::fabs(event.at.x - touched_) < SLIDES) return true;
        if (std::exchange(waits_, false)) own_drag(true);
        follow(event.at.x);
        return true;
    }
    if (event.release(Mouse::Left) && dragged_) {
        if (waits_ && !event.cancelled) follow(event.at.x);
        own_drag(false);
        dragged_ = waits_ = false;
        redraw();
        drag_ended();
        return true;
    }
    float step = step_ > 0 ? step_ : (most_ - least_) / 20;
    if (event.pressed(Keys::Left)) return value(value_ - step), true;
    if (event.pressed(Keys::Right)) return value(value_ + step), true;
    return false;
}

void ProgressBar::value(float value) {
    value = clamp(value, least_, most_);
    if (value == value_) return;

    value_ = value;
    redraw();
    changed(value);
}

float ProgressBar::share() const { return share_of(least_, most_, value_); }

ProgressBar& ProgressBar::range(float least, float most) {
    if (least == least_ && most == most_) return *this;

    least_ = least;
    most_ = most;
    redraw();
    range_changed();
    value(value_);
    return *this;
}

ProgressBar& ProgressBar::look(const StyleBox& track, const StyleBox& filled) {
    track_ = track;
    filled_ = filled;
    redraw();
    return *this;
}

void ProgressBar::draw(Canvas& canvas) {
    canvas.box(track_, area());
    canvas.box(filled_, {0, 0, width() * share(), height()});
}
