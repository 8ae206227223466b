#include "kit/widgets/HoverTip.h"

#include "base/numbers.h"
#include "kit/Motion.h"
#include "kit/Type.h"
#include "kit/widgets/Menus.h"
#include "platform/layout/Containers.h"
#include "platform/tree/Stage.h"

namespace {

constexpr int ABOVE_ALL = 200;
constexpr float WIDEST = 360, NARROWEST = 80, STEP = 8, EDGE = 6;
constexpr Vec2 BESIDE = {14, 20};                      // of the pointer's tip, so that its arrow hides nothing
constexpr float FINGER = 44;                           // hides what lies so near

// As wide as its longest line, until that would be too long to read. Then no wider than its lines need, so that no word
// stands alone in the last one.
float reading_width(const TextStyle& style, const Text& text) {
    auto lines = [&](float width) { return break_text(style.font, style.size, text, width).lines.size(); };
    float width = std::min(std::ceil(break_text(style.font, style.size, text, 0).width), WIDEST);
    const size_t needed = lines(width);
    while (width > NARROWEST && lines(width - STEP) == needed) width -= STEP;
    return width;
}

// Below the pointer, or above where there is no room, and inside the window in any case.
Vec2 place_beside(Vec2 pointer, Vec2 size, Vec2 window) {
    float below = pointer.y + BESIDE.y, above = pointer.y - size.y - EDGE;
    float y = below + size.y <= window.y - EDGE ? below : above;
    return {clamp(pointer.x + BESIDE.x, EDGE, std::max(EDGE, window.x - size.x - EDGE)), std::max(y, EDGE)};
}

// Over the finger's middle, or under it at the upper edge.
Vec2 place_over(Vec2 finger, Vec2 size, Vec2 window) {
    float above = finger.y - size.y - FINGER;
    float y = above >= EDGE ? above : finger.y + FINGER;
    return {clamp(finger.x - size.x / 2, EDGE, std::max(EDGE, window.x - size.x - EDGE)), y};
}

}

HoverTip::HoverTip() : Fluent(ABOVE_ALL) { name("HoverTip"); }

void HoverTip::build() {
    stage().tooltip_changed.connect(this, [this](const Text& text, Vec2 pointer) { say(text, pointer); });
}

void HoverTip::say(const Text& text, Vec2 pointer) {
    free_children();
    if (text.empty()) return;

    StyleBox box = UiKit::menu_style().box;
    box.margin[0] = box.margin[2] = 10;
    box.margin[1] = box.margin[3] = 7;
    TextStyle style = UiKit::text_style(UiKit::Role::Body);
    auto& plate = add<Panel>(box).pointer(Pointer::Ignore);
    plate.add<Label>(text).style(style).wrap().min_width(reading_width(style, text));
    Vec2 size = plate.minimum_size();
    size.y = plate.least_height(size.x);
    auto place = stage().holds(Mouse::Left) ? place_over : place_beside;   // only a finger touches while it asks
    plate.rect({place(pointer, size, stage().size()), size});
    UiKit::fade(plate, 0, 1, UiKit::D_FAST);
}
