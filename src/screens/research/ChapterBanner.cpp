#include "screens/research/BiocodePanel.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/Shapes.h"
#include "rules/research/BiocodeLogic.h"
#include "screens/research/TechFacts.h"

using namespace palette;

namespace {

constexpr Colour NIGHT = {0.01f, 0.02f, 0.05f}, BARE = Colour::hex(0x10141c);
constexpr double SCAN_PERIOD = 4;
constexpr float SIDE = 14, LOWEST = 84, HIGHEST = 190;

void shade_across(Canvas& canvas, const Rect& rect, float left, float right) {
    Vec2 corners[] = {rect.position(), {rect.right(), rect.y}, rect.end(), {rect.x, rect.bottom()}};
    Colour from = NIGHT.with_alpha(left), to = NIGHT.with_alpha(right), colours[] = {from, to, to, from};
    canvas.polygon(corners, colours);
}

}

ChapterBanner::ChapterBanner(const Chapter& chapter)
    : chapter_(chapter), picture_(TechBranch::chapter_picture(BiocodeLogic::chapters().find(chapter.id))) {
    pointer(Pointer::Ignore).min_height(96).clip(true, SIDE);
    steps(chapter.active && !UiKit::reduce_motion());
}

void ChapterBanner::resized() { min_height(std::round(clamp(0.3f * width(), LOWEST, HIGHEST))); }

void ChapterBanner::step(double dt) {
    time_ += dt;
    if (visible_in_tree()) redraw();
}

void ChapterBanner::draw(Canvas& canvas) {
    bool finished = chapter_.total > 0 && chapter_.done >= chapter_.total, bright = chapter_.active || finished;
    draw_picture(canvas, bright ? 1 : 0.45f);
    if (chapter_.active) draw_scan(canvas);
    canvas.polyline(UiKit::chamfer(area().grown(-0.75f), SIDE), NEON_BLUE.with_alpha(chapter_.active ? 0.9f : 0.4f), 1, true);
    draw_title(canvas, bright);
    for (int64_t i = 0; i < chapter_.total; ++i) {
        canvas.rect({SIDE + 22 * float(i), height() / 2 + 12, 16, 5}, i < chapter_.done ? CYAN : Colour{1, 1, 1, 0.14f});
    }
    if (finished) canvas.text(UiKit::FONT_BOLD, {width() - 30, 24}, "✓", 20, LIME);
}

// The picture stands at the right, whole, and melts into the dark below the title.
void ChapterBanner::draw_picture(Canvas& canvas, float light) {
    canvas.rect(area(), BARE);
    if (picture_) {
        Vec2 size = picture_.size() * (height() / picture_.size().y);
        canvas.texture(picture_, {std::max(width() - size.x, 0.3f * width()), 0, size.x, size.y}, {light, light, light});
    }
    shade_across(canvas, {0, 0, 0.82f * width(), height()}, 0.86f, 0);
    canvas.rect(area(), CYAN.with_alpha(0.04f));
}

void ChapterBanner::draw_scan(Canvas& canvas) {
    float y = height() * float(std::fmod(time_, SCAN_PERIOD) / SCAN_PERIOD);
    canvas.rect({0, y - 10, width(), 10}, CYAN.with_alpha(0.06f));
    canvas.line({0, y}, {width(), y}, CYAN.with_alpha(0.55f), 1.5f);
}

void ChapterBanner::draw_title(Canvas& canvas, bool bright) {
    Text title = capitals(tr("bc.chapter." + chapter_.id));
    float least = TextScale::now().font(11), room = 0.7f * width();
    float size = std::max(std::floor(clamp(0.2f * height(), 15.0f, 26.0f)), least);
    while (size > least && UiKit::FONT_LOGO.width(title, size) > room) --size;
    Vec2 at = {SIDE, height() / 2};
    canvas.text_outline(UiKit::FONT_LOGO, at, title, size, 5, {0, 0, 0, 0.7f}, Align::Begin, room);
    canvas.text(UiKit::FONT_LOGO, at, title, size, bright ? CYAN.mix(WHITE, 0.35f) : MUTED, Align::Begin, room);
}
