#include "screens/hub/HubNavScroll.h"

#include "base/numbers.h"
#include "kit/Motion.h"
#include "platform/tree/Stage.h"

namespace {

constexpr float THRESHOLD = 7, FASTEST = 2000;         // units, units per second
constexpr double STILL_SECONDS = 0.1, FLING_SHARE = 0.12, FLING_SECONDS = 0.24;

}

// Fingers are the scroll area's own business.
bool HubNavScroll::input_first(const Event& event) {
    if (event.emulated || event.touch()) return false;
    if (event.press(Mouse::Left) && !tracking_) {
        Node* under = stage().node_at(event.window);
        if (under && contains(*under)) begin(event.at);
        return false;
    }
    if (!tracking_) return false;
    if (event.release(Mouse::Left)) release();
    return event.kind == Event::Move && drag(event);
}

void HubNavScroll::begin(Vec2 at) {
    glide(value(), 0);
    tracking_ = true;
    dragging_ = false;
    origin_ = last_ = along(at);
    Vec2 now = value();
    scroll_at_origin_ = along(now);
    last_seconds_ = stage().seconds();
    speed_ = 0;
}

bool HubNavScroll::drag(const Event& event) {
    if (!event.holds(Mouse::Left)) {
        tracking_ = dragging_ = false;
        return false;
    }
    Vec2 at = event.at, to = value();
    float place = along(at);
    if (!dragging_ && std::fabs(place - origin_) >= THRESHOLD) {
        dragging_ = true;
        broadcast(Notice::DragScrollBegan);            // what was pressed is void
    }
    if (!dragging_) return true;

    double now = stage().seconds(), passed = now - last_seconds_;
    if (passed > 0) speed_ = clamp(float((last_ - place) / passed), -FASTEST, FASTEST);
    along(to) = scroll_at_origin_ + origin_ - place;
    value(to);
    last_ = place;
    last_seconds_ = now;
    return true;
}

void HubNavScroll::release() {
    bool thrown = dragging_ && stage().seconds() - last_seconds_ < STILL_SECONDS;
    if (dragging_) broadcast(Notice::DragScrollEnded);
    tracking_ = dragging_ = false;
    if (!thrown) return;
    Vec2 to = value();
    along(to) += speed_ * float(FLING_SHARE);
    if (UiKit::reduce_motion()) value(to);
    else glide(to, FLING_SECONDS);
}

void HubNavScroll::notified(Notice notice) {
    Scroll::notified(notice);
    if (notice == Notice::Shown || notice == Notice::Hidden) tracking_ = dragging_ = false;
}
