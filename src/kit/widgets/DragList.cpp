#include "kit/widgets/DragList.h"

#include "platform/tree/Stage.h"

namespace {

constexpr float BAR = 14;
constexpr double STILL_SECONDS = 0.1;                  // a hand that rests before it lets go throws nothing

}


// The innermost list hears first, and keeps the movement from those around it.
bool DragList::input_first(const Event& event) {
    if (event.emulated || event.touch() || !event.pointer()) return false;
    Vec2 at = event.at, now = value();
    if (event.press(Mouse::Left)) {
        armed_ = is_on_content(event);
        pressed_at_ = last_ = along(at);
        value_then_ = along(now);
        speed_ = 0;
        return false;
    }
    if (event.release(Mouse::Left) || (event.kind == Event::Move && !event.holds(Mouse::Left))) return end();
    return event.kind == Event::Move && armed_ && drag(along(at));
}

// Not on its bar, nor on a window that lies over it.
bool DragList::is_on_content(const Event& press) {
    Vec2 most = furthest();
    const Node* under = along(most) > 1 && !(scrolls_y() && press.at.x >= width() - BAR) ? stage().node_at(press.window) : nullptr;
    return under && contains(*under);
}

bool DragList::drag(float place) {
    if (!dragging_ && std::abs(place - pressed_at_) < slop()) return false;
    if (!std::exchange(dragging_, true)) broadcast(Notice::DragScrollBegan);

    const double now = stage().seconds(), passed = now - std::exchange(last_seconds_, now);
    if (passed > 0) speed_ = (last_ - place) / float(passed);
    last_ = place;
    Vec2 to = value();
    along(to) = std::round(value_then_ + pressed_at_ - place);
    value(to);
    return true;
}

bool DragList::end() {
    armed_ = false;
    if (!std::exchange(dragging_, false)) return false;
    broadcast(Notice::DragScrollEnded);
    if (stage().seconds() - last_seconds_ < STILL_SECONDS) let_go(speed_);
    return true;
}

void DragList::notified(Notice notice) {
    Scroll::notified(notice);
    if (notice == Notice::Hidden) armed_ = dragging_ = false;
}
