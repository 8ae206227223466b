#include "platform/window/Strength.h"

namespace {

constexpr double SLOW = 1.0 / 24, QUICK = 1.0 / 45, HICCUP = 0.4;   // seconds a picture; longer ones were something else
constexpr double LONGEST_WAIT = 3600;

}

void Strength::picture(double seconds) {
    if (for_good_ || seconds > HICCUP) return;

    rested_ += seconds;
    slow_ += seconds > SLOW;
    quick_ += seconds < QUICK;
    if (++seen_ < PICTURES) return;
    const bool mostly_slow = slow_ * 3 > PICTURES * 2, mostly_quick = quick_ * 3 > PICTURES * 2;
    seen_ = slow_ = quick_ = 0;
    if (!weak_ && mostly_slow) {
        weak_ = true;
        rested_ = 0;
    } else if (weak_ && mostly_quick && rested_ > wait_) {
        weak_ = false;
        wait_ = wait_ * 4 < LONGEST_WAIT ? wait_ * 4 : LONGEST_WAIT;
    }
}
