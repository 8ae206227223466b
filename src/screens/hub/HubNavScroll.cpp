#include "screens/hub/HubNavScroll.h"

#include "base/numbers.h"
#include "kit/Motion.h"

void HubNavScroll::let_go(float speed) {
    constexpr float FASTEST = 2000, FLING_SHARE = 0.12f;   // units a second; of a second's way
    constexpr double FLING_SECONDS = 0.24;
    Vec2 to = value();
    along(to) += FLING_SHARE * clamp(speed, -FASTEST, FASTEST);
    if (UiKit::reduce_motion()) value(to);
    else glide(to, FLING_SECONDS);
}
