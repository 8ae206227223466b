#include "screens/research/BranchTile.h"

#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Surfaces.h"
#include "kit/Type.h"
#include "kit/widgets/NeonEmoji.h"
#include "screens/research/ResearchStrokes.h"
#include "screens/research/TechFacts.h"

using namespace palette;

namespace {

constexpr float SMALLEST = 9;                          // letters of what hardly fits
constexpr float LETTERS = 15, HIGH = 140, LEAST_WIDE = 120, SIDE = 13, CUT = 14, ART_SHAPE = 1.45f, ART_LIGHT = 0.6f;

}

BranchTile::BranchTile(const Text& section, const Text& icon, const Colour& dot)
    : section_(section), icon_(icon), art_(TechBranch::picture(section)), dot_(dot) {
    pointer(Pointer::Pass).expand_x();
    name(section);
}

void BranchTile::build() { RovidezeGlass::behind_paint(*this, 6); }

void BranchTile::show_content(const Content& content, const TextScale& scale) {
    content_ = content;
    scale_ = scale;
    float letters = scale.font(LETTERS), whole = 32 * scale.unit() + 6 * letters;    // ring, title and line below each other
    min_size(LEAST_WIDE, std::max({scale.height(HIGH, 44), 7.4f * letters, whole}));
    accessible(content.title, fmt("%d / %d · %s", content.done, content.total, content.line));
    redraw();
}

float BranchTile::ring_radius() const { return std::min(1.7f * scale_.font(LETTERS), 30 * scale_.unit()); }

void BranchTile::draw(Canvas& canvas) {
    draw_plate(canvas);
    draw_art(canvas);
    draw_icon(canvas);
    draw_progress(canvas);
    draw_texts(canvas);
}

void BranchTile::draw_plate(Canvas& canvas) {
    ResearchStrokes::Plate plate;
    plate.cut = CUT;
    if (content_.glows) {
        plate.fill = plate.fill.over(NEON_BLUE.with_alpha(0.08f));
        plate.edge = NEON_BLUE.with_alpha(0.95f);
        plate.width = 1.4f;
        plate.glow = 0.55f;
    }
    if (content_.running) {
        plate.edge = CYAN.with_alpha(0.85f);
        plate.glow = std::max(plate.glow, 0.5f);
    }
    if (hovered()) {
        plate.fill = plate.fill.lightened(0.05f);
        plate.edge = plate.edge.mix(CYAN, 0.35f);
    }
    ResearchStrokes::plate(canvas, area(), plate);
}

// The middle of the picture, faint, in the room between icon and ring.
void BranchTile::draw_art(Canvas& canvas) {
    float u = scale_.unit(), letters = scale_.font(LETTERS);
    float left = SIDE * u + 2.5f * letters, right = width() - (SIDE + 4) * u - 2 * ring_radius();
    float high = std::min({0.54f * height(), 76 * u, height() - 25 * u - 2.6f * letters});    // ends above the title
    float wide = std::min(right - left, ART_SHAPE * high);
    if (!art_ || wide <= 0) return;

    // It fades out to both sides.
    const float shown = high * art_.size().x / art_.size().y, x = (left + right - wide) / 2, y = 8 * u;
    constexpr float AT[] = {0, 0.25f, 0.75f, 1}, LIGHT[] = {0, ART_LIGHT, ART_LIGHT, 0};
    for (int i = 0; i < 3; ++i) {
        const float from = wide * AT[i], until = wide * AT[i + 1];
        auto across = [&](float at) { return 0.5f + (at - wide / 2) / shown; };
        const Vec2 corners[] = {{x + from, y}, {x + until, y}, {x + until, y + high}, {x + from, y + high}};
        const Vec2 uvs[] = {{across(from), 0}, {across(until), 0}, {across(until), 1}, {across(from), 1}};
        const Colour begins = {1, 1, 1, LIGHT[i]}, ends = {1, 1, 1, LIGHT[i + 1]}, colours[] = {begins, ends, ends, begins};
        canvas.polygon(corners, colours, uvs, art_);
    }
}

void BranchTile::draw_icon(Canvas& canvas) {
    float side = 2.1f * scale_.font(LETTERS), edge = SIDE * scale_.unit();
    Rect icon = {edge, edge, side, side};
    canvas.disc(icon.center(), 0.62f * side, GRAPHITE_3.with_alpha(0.95f));
    canvas.circle(icon.center(), 0.62f * side, dot_.with_alpha(0.55f), 1.2f * scale_.unit());
    NeonEmoji::draw(canvas, icon_, icon.grown(-0.12f * side), 0, false);
}

void BranchTile::draw_progress(Canvas& canvas) {
    float u = scale_.unit(), radius = ring_radius();
    Vec2 center = {width() - SIDE * u - radius - 1, SIDE * u + radius + 1};
    bool begun = content_.done > 0;
    double share = content_.total > 0 ? double(content_.done) / double(content_.total) : 0;
    ResearchStrokes::ring(canvas, center, radius, share, begun ? CYAN : NEON_BLUE, 3 * u);

    Text count = content_.total > 0 ? fmt("%d/%d", content_.done, content_.total) : Text("—");
    float size = std::max(std::floor(0.62f * radius), 10.0f);
    while (size > 9 && UiKit::FONT_MONO.width(count, size) > 1.7f * radius) --size;
    Vec2 baseline = {center.x - radius, center.y + 0.36f * size};
    canvas.text(UiKit::FONT_MONO, baseline, count, size, begun ? WHITE : MUTED, Align::Center, 2 * radius);
}

void BranchTile::draw_texts(Canvas& canvas) {
    float u = scale_.unit(), letters = scale_.font(LETTERS), small = std::max(letters - 3, scale_.font(11));
    float edge = SIDE * u, room = width() - 2 * edge;
    float baseline = height() - edge - 1.5f * letters - 4;
    float dot_room = content_.running ? letters + 6 : 0;
    float title = letters;                             // a long one gets smaller before it is cut
    while (title > UiKit::touchable(SMALLEST) && UiKit::FONT_DISPLAY.width(content_.title, title) > room - dot_room) --title;
    canvas.text(UiKit::FONT_DISPLAY, {edge, baseline}, content_.title, title, WHITE, Align::Begin, room - dot_room);
    while (small > UiKit::touchable(SMALLEST) && UiKit::FONT_REGULAR.width(content_.line, small) > room) --small;
    canvas.text(UiKit::FONT_REGULAR, {edge, height() - 14 * u}, content_.line, small, content_.hot ? CYAN : MUTED, Align::Begin, room);
    if (!content_.running) return;

    UiKit::draw_glow_circle(canvas, {width() - edge - 3.5f * u, baseline - 0.35f * letters}, 3.5f * u, CYAN);
    ResearchStrokes::bar(canvas, {14 * u, height() - 5 * u, width() - 28 * u, 2 * u}, content_.progress);
}
