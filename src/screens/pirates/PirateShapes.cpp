#include "screens/pirates/PirateShapes.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "rules/vessa/FleetSkins.h"
#include "screens/fleet/FleetFormation.h"

using namespace palette;

namespace PirateShapes {

namespace {

constexpr int64_t SMALL_TIER = 2, LARGE_TIER = 4;

}

void draw_lair(Canvas& canvas, Vec2 at, float radius, float spin, const PirateLogic::Siege& lair) {
    constexpr float THIRD = float(TAU) / 3;
    const Colour colour = ORANGE.with_alpha(lair.cleared ? 0.35f : 1);
    for (int i = 0; i < 3; ++i) {
        const float from = spin + THIRD * float(i);
        canvas.arc(at, radius, from, from + THIRD - 0.7f, colour, 2);
    }
    if (!lair.cleared) UiKit::draw_glow_circle(canvas, at, 0.28f * radius, RED, 0.7f);
    const float arm = 0.46f * radius;
    canvas.line(at - Vec2{arm, arm}, at + Vec2{arm, arm}, colour.lightened(0.4f), 1.6f);
    canvas.line(at + Vec2{-arm, arm}, at + Vec2{arm, -arm}, colour.lightened(0.4f), 1.6f);

    const int level = int(clamp<int64_t>(lair.level, 1, 5));
    for (int i = 0; i < level; ++i) canvas.disc(at + Vec2{5.5f * (float(i) - float(level - 1) / 2), radius + 6}, 1.8f, colour);
}

Texture ship_of(const Text& faction, bool large) {
    return Texture::load(FleetSkins::enemy_texture(faction, large ? LARGE_TIER : SMALL_TIER));
}

void draw_group(Canvas& canvas, Vec2 at, Vec2 along, const Text& faction, const Colour& light, bool large) {
    const float length = UiKit::touchable(large ? 36 : 28);
    const FleetFormation::Ship ship = {{}, ship_of(faction, large), {}, {1, 1}};
    canvas.disc(at, 0.7f * length, light.with_alpha(0.3f * light.a), light.with_alpha(0));
    FleetFormation::draw_ship(canvas, ship, at, along, length, 0);
}

}
