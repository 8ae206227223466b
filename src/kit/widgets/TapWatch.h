// Tells a tap from a drag, for whatever is pressed and is no button. Buttons on it keep their own.
#pragma once
#include "platform/input/Event.h"

class TapWatch {
public:
    // True when the press ends near where it began; `inside`: whether it ends on what was pressed.
    bool tapped(const Event& event, bool inside) {
        if (event.press(Mouse::Left)) from_ = event.window;
        const bool was_down = std::exchange(down_, event.press(Mouse::Left) || (down_ && !event.release(Mouse::Left)));
        return was_down && !down_ && !event.cancelled && inside && event.window.distance(from_) < SLOP;
    }
    bool down() const { return down_; }

    static bool hears(const Event& event) { return event.press(Mouse::Left) || event.release(Mouse::Left); }

private:
    static constexpr float SLOP = 14;

    Vec2 from_;
    bool down_ = false;
};
