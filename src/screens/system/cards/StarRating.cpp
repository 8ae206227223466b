#include "screens/system/cards/StarRating.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "kit/Shapes.h"
#include "platform/canvas/Canvas.h"

StarRating& StarRating::value(double value) {
    value = clamp(value, 0.0, 5.0);
    if (value != value_) redraw();
    value_ = value;
    return *this;
}

void StarRating::draw(Canvas& canvas) {
    const float r = std::min(height() / 2, 11.0f);
    for (int i = 0; i < 5; ++i) {
        Vec2 center = {r + 1 + float(i) * (2 * r + 5), height() / 2};
        std::vector<Vec2> tips;
        for (int k = 0; k < 10; ++k) {
            float angle = float(TAU) * (float(k) / 10 - 0.25f);
            tips.push_back(center + Vec2{std::cos(angle), std::sin(angle)} * (k % 2 ? 0.45f * r : r));
        }
        bool lit = value_ >= i + 0.5;
        if (lit) UiKit::draw_glow_circle(canvas, center, 0.45f * r, palette::LIME.with_alpha(0.5f), 0.8f);
        canvas.polygon(tips, lit ? palette::LIME : palette::WHITE.with_alpha(0.14f));
    }
}
