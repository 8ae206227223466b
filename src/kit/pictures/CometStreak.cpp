#include "kit/pictures/CometStreak.h"

#include "base/numbers.h"
#include "base/random.h"
#include "kit/Motion.h"

namespace {

constexpr double MIN_DELAY = 40, MAX_DELAY = 90, FLIGHT = 5, FADE = 1.2;
constexpr float LONGEST_TAIL = 190, NARROWEST = 50, FARTHEST = 900;

}

CometStreak::CometStreak() { pointer(Pointer::Ignore).cover().clip(); }

double CometStreak::next_delay(double chance) { return lerp(MIN_DELAY, MAX_DELAY, clamp(chance, 0.0, 1.0)); }

void CometStreak::build() { wait(); }

void CometStreak::enabled(bool enabled) {
    enabled_ = enabled;
    if (in_tree()) wait();
}

void CometStreak::wait() {
    timer_.stop();
    if (!enabled_) return;

    timer_ = after(next_delay(decoration().real()), [this] {
        if (visible_in_tree()) fly();
        wait();
    });
}

bool CometStreak::fly() {
    if (UiKit::reduce_motion() || width() < NARROWEST) return false;

    Tween flight = UiKit::tween(*this);
    if (!flight) return false;
    flight_.stop();
    flight_ = flight;

    Random& random = decoration();
    float angle = float(random.real(0.18, 0.42));
    bool left = random.chance(0.5);
    float offset = float(random.real(-0.1, 0.2)), high = float(random.real(0.05, 0.4));
    Vec2 way = {left ? -std::cos(angle) : std::cos(angle), std::sin(angle)};
    Vec2 from = {width() * ((left ? 0.9f : 0.1f) + offset), height() * high};
    float travel = 0.8f * std::min(width(), FARTHEST);
    flight_.run(0, 1, FLIGHT, [this, way, from, travel](float k) {
        head_ = from + way * (travel * k);
        tail_ = head_ - way * std::min(travel * k, LONGEST_TAIL);
        shown_ = std::min(1.0f, (1 - k) * float(FLIGHT / FADE));
        if (k == 1 || UiKit::step_is_due()) redraw();
    });
    return true;
}

void CometStreak::draw(Canvas& canvas) {
    if (shown_ <= 0) return;

    const Vec2 line[] = {tail_, head_};
    const Colour colours[] = {{0.55f, 0.8f, 1, 0}, {0.95f, 0.98f, 1, 0.9f * shown_}};
    const float widths[] = {0.3f, 3};
    canvas.tapered(line, colours, widths);
    canvas.disc(head_, 9, {0.7f, 0.88f, 1, 0.45f * shown_}, {0.7f, 0.88f, 1, 0});
}
