#include "kit/widgets/DragList.h"

namespace {

constexpr float SLOP = 9, BAR = 14;

}


// The innermost list hears first, and keeps the movement from those around it.
bool DragList::input_first(const Event& event) {
    if (event.emulated || event.touch() || !event.pointer()) return false;
    if (event.press(Mouse::Left)) {
        armed_ = overflows() && event.at.x < width() - BAR && rect_on_screen().has(event.window);
        pressed_at_ = event.at.y;
        value_then_ = value().y;
        return false;
    }
    if (event.release(Mouse::Left) || (event.kind == Event::Move && !event.holds(Mouse::Left))) return end();
    if (event.kind != Event::Move || !armed_) return false;

    const float way = event.at.y - pressed_at_;
    if (!dragging_ && std::abs(way) < SLOP) return false;
    if (!dragging_) begin();
    value_y(std::round(value_then_ - way));
    return true;
}

void DragList::begin() {
    dragging_ = true;
    broadcast(Notice::DragScrollBegan);
}

bool DragList::end() {
    armed_ = false;
    if (!std::exchange(dragging_, false)) return false;
    broadcast(Notice::DragScrollEnded);
    return true;
}
