#include "screens/economy/HudChipOverlay.h"

#include "base/numbers.h"
#include "kit/PhoneSizes.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"

using namespace palette;

namespace {

constexpr double WORTH_DRAWING = 0.002;
constexpr float STRIP = 10, PLUS = 14, PLUS_REACH = 8;


}

HudChipOverlay& HudChipOverlay::attach(ResourceChip& chip, const Text& resource, bool with_plus) {
    chip.plus_room(with_plus);
    return chip.add<HudChipOverlay>(resource, with_plus);
}

HudChipOverlay::HudChipOverlay(const Text& resource, bool with_plus) : resource_(resource), plus_(with_plus) {
    cover().pointer(Pointer::Ignore);
}

void HudChipOverlay::refresh() {
    double fill = Sim::started() ? StorageLogic::fill(resource_) : -1;
    if (std::fabs(fill - fill_) <= WORTH_DRAWING) return;

    fill_ = fill;
    redraw();
}

bool HudChipOverlay::capacity_hit(Vec2 point) const {
    return fill_ >= StorageLogic::WARN_FILL && area().has(point) && point.y >= height() - UiKit::touchable(STRIP);
}

Rect HudChipOverlay::plus_rect() const {
    float side = UiKit::touchable(PLUS), gap = UiKit::touchable(4);
    return {width() - gap - side, height() - gap - side, side, side};
}

bool HudChipOverlay::plus_hit(Vec2 point) const { return plus_ && plus_rect().grown(UiKit::touchable(PLUS_REACH)).has(point); }

void HudChipOverlay::draw(Canvas& canvas) {
    if (fill_ >= 0) draw_fill(canvas);
    if (plus_) draw_plus(canvas);
}

void HudChipOverlay::draw_fill(Canvas& canvas) const {
    bool warns = fill_ >= StorageLogic::WARN_FILL;
    float thick = std::max(UiKit::touchable(warns ? 4 : 2), 2.0f), inset = UiKit::touchable(3);
    Rect bar = {inset, height() - UiKit::touchable(1.5f) - thick, width() - 2 * inset, thick};
    Colour colour = fill_ >= 1 ? RED : warns ? ORANGE : StorageLogic::tier_color(StorageLogic::tier(resource_));
    canvas.rect(bar, WHITE.with_alpha(0.1f));
    canvas.rect({bar.x, bar.y, bar.w * float(clamp(fill_, 0.0, 1.0)), bar.h}, colour);
    if (!warns) return;
    for (float from_end : {4.0f, 9.0f, 14.0f}) {
        float x = bar.right() - UiKit::touchable(from_end);
        canvas.line({x - UiKit::touchable(2), bar.bottom()}, {x, bar.y}, GRAPHITE, UiKit::touchable(1));
    }
}

void HudChipOverlay::draw_plus(Canvas& canvas) const {
    Rect box = plus_rect();
    Vec2 center = box.center();
    float arm = 0.26f * box.w;
    canvas.rect(box, NEON_BLUE.with_alpha(0.2f));
    canvas.rect_outline(box, NEON_BLUE.with_alpha(0.8f));
    canvas.line(center - Vec2{arm, 0}, center + Vec2{arm, 0}, WHITE, 1.5f);
    canvas.line(center - Vec2{0, arm}, center + Vec2{0, arm}, WHITE, 1.5f);
}
