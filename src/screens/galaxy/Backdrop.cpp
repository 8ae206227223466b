#include "screens/galaxy/Backdrop.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/text.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "platform/textures/Image.h"

using namespace palette;

namespace {

constexpr int64_t FAR_SEED = 20281108;
constexpr int FAR_STARS = 90, SECTORS = 10;
constexpr float DRIFT = 0.04f, LINKED_WITHIN = 120, SECTOR = MapView::SIDE / SECTORS;
constexpr const char* LETTERS[] = {"A", "B", "C", "D", "E", "F", "G", "H", "I", "J"};

float wrapped(float at, float size) { return float(posmod(double(at), double(size))); }

// A puff of haze: bright in the middle, then a long faint skirt.
const Texture& puff() {
    static const Texture made = [] {
        constexpr int SIDE = 128;
        Image image(SIDE, SIDE);
        for (int y = 0; y < SIDE; ++y)
            for (int x = 0; x < SIDE; ++x) {
                float r = Vec2{float(x) + 0.5f, float(y) + 0.5f}.distance({SIDE / 2, SIDE / 2}) / (SIDE / 2);
                float light = r >= 1 ? 0 : r < 0.45f ? 1 - 0.68f * r / 0.45f : 0.32f * (1 - (r - 0.45f) / 0.55f);
                image.set(x, y, {1, 1, 1, light});
            }
        return Texture::from(image);
    }();
    return made;
}

void draw_puff(Canvas& canvas, Vec2 at, float half, const Colour& colour) {
    canvas.texture(puff(), {at.x - half, at.y - half, 2 * half, 2 * half}, colour);
}

void draw_lines(Canvas& canvas, const Chart& chart, Vec2 corner, float side, float step) {
    Colour colour = LINE.mix(MUTED, 0.15f).with_alpha(0.25f);
    for (int i = 1; i < SECTORS; ++i) {
        float by = step * float(i);
        canvas.line(corner + Vec2{by, 0}, corner + Vec2{by, side}, colour);
        canvas.line(corner + Vec2{0, by}, corner + Vec2{side, by}, colour);
    }
    for (int i = 1; i < SECTORS; ++i)
        for (int j = 1; j < SECTORS; ++j) {
            Vec2 at = corner + Vec2{float(i), float(j)} * step;
            if (!chart.near_screen(at, 4)) continue;
            canvas.line(at - Vec2{3, 0}, at + Vec2{3, 0}, MUTED.with_alpha(0.22f));
            canvas.line(at - Vec2{0, 3}, at + Vec2{0, 3}, MUTED.with_alpha(0.22f));
        }
}

}

Backdrop::Backdrop() {
    Random random(FAR_SEED);
    for (int i = 0; i < FAR_STARS; ++i) {
        FarStar star;
        star.at.x = float(random.real());
        star.at.y = float(random.real());
        star.radius = float(random.real(0.5, 1.2));
        star.alpha = float(random.real(0.08, 0.3));
        far_stars.push_back(star);
    }
}

void Backdrop::survey(const Chart& chart) {
    links.clear();
    heart = {};
    for (int64_t a = chart.range.from; a < chart.range.to; ++a) {
        Vec2 at = chart.suns[size_t(a)].at;
        heart += at / float(chart.range.to - chart.range.from);
        int found = 0;
        for (int64_t b = a + 1; b < chart.range.to && found < 3; ++b) {
            if (at.distance(chart.suns[size_t(b)].at) > LINKED_WITHIN) continue;
            links.push_back({a, b});
            ++found;
        }
    }
}

void Backdrop::draw_far_stars(Canvas& canvas, const Chart& chart) const {
    const Vec2 size = chart.window.size(), drift = chart.view.offset * DRIFT;
    for (const FarStar& star : far_stars) {
        const Vec2 far = star.at * size + drift, at = {wrapped(far.x, size.x), wrapped(far.y, size.y)};
        canvas.disc(chart.window.position() + at, star.radius, {0.8f, 0.88f, 1, star.alpha});
    }
}

void Backdrop::draw_chart(Canvas& canvas, const Chart& chart) const {
    draw_haze(canvas, chart);
    draw_links(canvas, chart);
    draw_sectors(canvas, chart);
}

void Backdrop::draw_haze(Canvas& canvas, const Chart& chart) const {
    if (chart.range.from >= chart.range.to) return;

    float scale = clamp(chart.view.closeness(), 0.5f, 3.0f) * (chart.phone ? 0.75f : 1), half = 70 * scale;
    draw_puff(canvas, chart.view.to_screen(heart), 150 * scale, {1, 0.82f, 0.55f, 0.08f});
    for (int64_t i = chart.range.from; i < chart.range.to; ++i) {
        Vec2 at = chart.place(i);
        if (!chart.near_screen(at, half)) continue;
        Colour tint = (i % 3 == 0 ? LILAC : COSMIC).mix(chart.suns[size_t(i)].glyph.colour, 0.45f);
        draw_puff(canvas, at, half, tint.with_alpha(0.085f));
        draw_puff(canvas, at, 0.45f * half, tint.with_alpha(0.07f));
    }
}

void Backdrop::draw_links(Canvas& canvas, const Chart& chart) const {
    for (const Link& link : links) {
        Vec2 a = chart.place(link.a), b = chart.place(link.b);
        Rect around = {std::min(a.x, b.x) - 1, std::min(a.y, b.y) - 1, std::abs(a.x - b.x) + 2, std::abs(a.y - b.y) + 2};
        if (!around.overlaps(chart.window)) continue;
        bool known = chart.suns[size_t(link.a)].known && chart.suns[size_t(link.b)].known;
        canvas.line(a, b, known ? COSMIC.with_alpha(0.22f) : LINE.with_alpha(0.09f));
    }
}

void draw_sectors(Canvas& canvas, const Chart& chart) {
    Vec2 corner = chart.view.offset;
    float side = MapView::SIDE * chart.view.zoom, step = SECTOR * chart.view.zoom;
    draw_lines(canvas, chart, corner, side, step);
    canvas.polyline(UiKit::chamfer({corner.x, corner.y, side, side}, 18), NEON_BLUE.with_alpha(0.4f), 1, true);
}

// Held inside the map when the square reaches beyond it.
std::vector<SectorSign> sector_signs(const Chart& chart) {
    std::vector<SectorSign> signs;
    const Vec2 size = chart.view.size, corner = chart.view.offset;
    const float step = SECTOR * chart.view.zoom, top = clamp(corner.y - 7, 13.0f, size.y - 6),
                left = clamp(corner.x - 8, 14.0f, size.x - 6);
    for (int i = 0; i < SECTORS && !chart.phone; ++i) {
        const Vec2 middle = corner + Vec2{1, 1} * (step * (float(i) + 0.5f));
        if (middle.x > left + 10 && middle.x < size.x - 8) signs.push_back({LETTERS[i], {middle.x - 4, top}});
        if (middle.y > top + 8 && middle.y < size.y - 4) signs.push_back({fmt("%02d", i + 1), {left - 9, middle.y + 4}});
    }
    return signs;
}

void draw_sector_signs(Canvas& canvas, const Chart& chart) {
    for (const SectorSign& sign : sector_signs(chart))
        canvas.text(UiKit::FONT_REGULAR, sign.baseline, sign.text, 11, MUTED.with_alpha(0.75f));
}
