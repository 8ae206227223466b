// Tells taps on a whole card from drags of the list that it lies in. Buttons on the card keep their own.
#pragma once
#include "platform/input/Event.h"

class TapWatch {
public:
    // True when the press ends near where it began, inside the card.
    bool tapped(const Event& event, const Rect& card) {
        if (event.press(Mouse::Left)) {
            from_ = event.window;
            armed_ = true;
        }
        if (!event.release(Mouse::Left)) return false;
        const bool was_armed = armed_;
        armed_ = false;
        return was_armed && !event.cancelled && card.has(event.at) && event.window.distance(from_) < SLOP;
    }

private:
    static constexpr float SLOP = 14;

    Vec2 from_;
    bool armed_ = false;
};
