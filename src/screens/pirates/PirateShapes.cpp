#include "screens/pirates/PirateShapes.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "kit/Shapes.h"

using namespace palette;

namespace PirateShapes {

void draw_lair(Canvas& canvas, Vec2 at, float radius, float spin, const Record& lair) {
    constexpr float THIRD = float(TAU) / 3;
    const bool cleared = lair.flag("cleared");
    const Colour colour = ORANGE.with_alpha(cleared ? 0.35f : 1);
    for (int i = 0; i < 3; ++i) {
        const float from = spin + THIRD * float(i);
        canvas.arc(at, radius, from, from + THIRD - 0.7f, colour, 2);
    }
    if (!cleared) UiKit::draw_glow_circle(canvas, at, 0.28f * radius, RED, 0.7f);
    const float arm = 0.46f * radius;
    canvas.line(at - Vec2{arm, arm}, at + Vec2{arm, arm}, colour.lightened(0.4f), 1.6f);
    canvas.line(at + Vec2{-arm, arm}, at + Vec2{arm, -arm}, colour.lightened(0.4f), 1.6f);

    const int level = int(clamp<int64_t>(lair.whole("lv"), 1, 5));
    for (int i = 0; i < level; ++i) canvas.disc(at + Vec2{5.5f * (float(i) - float(level - 1) / 2), radius + 6}, 1.8f, colour);
}

void draw_group(Canvas& canvas, Vec2 at, Vec2 along, const Colour& colour, bool large) {
    const float size = large ? 6 : 4.5f;
    const Vec2 side = along.across() * (0.9f * size), tail = at - along * (0.9f * size);
    const Vec2 corners[] = {at + along * (1.5f * size), tail + side, tail - side};
    canvas.polygon(corners, colour);
    canvas.polyline(corners, colour.lightened(0.4f), 1.1f, true);
}

}
