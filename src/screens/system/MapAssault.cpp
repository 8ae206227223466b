#include "screens/system/MapAssault.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "rules/core/Data.h"
#include "screens/fleet/FleetFormation.h"
#include "screens/system/MapStrokes.h"

void MapAssault::draw(Canvas& canvas) const {
    const Vec2 way = (target.at - home).normalized();
    const Vec2 at = home.lerp(target.at - way * (2.2f * target.radius), float(clamp(gone, 0.0, 1.0)));
    draw_pieces(canvas, at, target.at, clamp(int(at.distance(target.at) / 9), 1, 120), palette::RED.with_alpha(0.45f));
    FleetFormation::paint(canvas, group, at, way, clamp(float(Data::px(10)), 8.0f, 14.0f));
    for (int shot = 0; gone >= 1 && shot < 5; ++shot) {
        const float beat = 1.7f * time + 0.37f * float(shot), age = std::fmod(beat, 1.0f);
        const Vec2 hit = target.at + Vec2::from_angle(2.4f * float(shot) + std::floor(beat), 0.9f * target.radius);
        canvas.line(at.lerp(hit, age), at.lerp(hit, std::min(age + 0.2f, 1.0f)), palette::CYAN.with_alpha(0.9f), 1.4f);
        canvas.disc(hit, 9 * age, palette::ORANGE.with_alpha(0.7f * (1 - age)), palette::ORANGE.with_alpha(0));
    }
}
