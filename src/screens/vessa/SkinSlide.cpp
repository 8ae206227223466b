#include "screens/vessa/SkinSlide.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "platform/widgets/Picture.h"
#include "rules/vessa/FleetSkins.h"
#include "screens/vessa/VessaHullArt.h"

using namespace palette;

namespace {

constexpr int TIERS = 5;
constexpr float STRIP = 0.2f;                          // of the height, for the tiers
constexpr float COVERED = 0.07f;                       // of the width, by the next card
constexpr float CUT = 18, LEAST_LETTERS = 11, MOST_LETTERS = 16;

float letters_in(Vec2 card) { return UiKit::on_phone(11, clamp(0.034f * std::min(card.x, card.y), LEAST_LETTERS, MOST_LETTERS)); }

void draw_padlock(Canvas& canvas, Vec2 at, float radius) {
    canvas.disc(at, radius, GRAPHITE_2.with_alpha(0.9f));
    canvas.circle(at, radius, LINE.lightened(0.3f), 1);
    const float half = 0.42f * radius;
    canvas.arc(at - Vec2{0, 0.15f * radius}, 0.62f * half, float(PI), float(TAU), WHITE, 0.16f * radius);
    canvas.rect({at.x - half, at.y - 0.15f * radius, 2 * half, 1.5f * half}, WHITE);
}

}


SkinSlide::SkinSlide(const Text& kind, const Text& id) : kind_(kind), id_(id), skin_(SkinLogic::item(kind, id)) {
    pointer(Pointer::Ignore);
}

void SkinSlide::build() {
    for (int tier = 1; !skin_.coat() && tier <= TIERS; ++tier) tiers_.push_back(Texture::load(FleetSkins::line_texture(id_, tier)));
    if (!skin_.is_coming) ship_ = &add<TextureRect>(skin_.coat() ? VessaHullArt::in_coat(id_) : tiers_.back());
    add<Drawing>([this](Canvas& canvas, Vec2 size) { draw_standing(canvas, size); }).cover();
    resized();
}

void SkinSlide::resized() {
    if (!ship_) return;
    const float w = width(), h = height();
    ship_->rect(skin_.coat() ? Rect(0.04f * w, 0.06f * h, 0.92f * w, 0.84f * h) : Rect(0.08f * w, 0.1f * h, 0.84f * w, 0.62f * h));
}

SkinSlide& SkinSlide::nearness(float share) {
    if (std::fabs(share - nearness_) <= 0.01f && (share == nearness_ || (share != 0 && share != 1))) return *this;
    nearness_ = share;
    redraw_all();
    return *this;
}

// Ships ride at anchor.
void SkinSlide::step(double dt) {
    if (!time_.passes(*this, dt)) return;
    if (skin_.is_coming) redraw();
    else VessaHullArt::ride(*ship_, time_);
}

void SkinSlide::draw(Canvas& canvas) {
    const Rect frame = card();
    const auto outline = UiKit::bevel(frame, CUT, UiKit::CUT_DIAG);
    const Colour accent = skin_.accent();
    canvas.polygon(outline, GRAPHITE_2.mix(accent, 0.05f).with_alpha(0.94f));
    canvas.disc({frame.center().x, frame.y + 0.45f * frame.h}, 0.48f * std::min(frame.w, frame.h),
                accent.with_alpha(0.1f + 0.1f * nearness_), accent.with_alpha(0));
    const Vec2 ground = {frame.center().x, frame.bottom() - 0.12f * frame.h};
    if (skin_.coat()) {
        canvas.push(ground, 0, {1, 0.12f});
        canvas.disc({}, 0.45f * frame.w, accent.with_alpha(0.25f + 0.2f * nearness_), accent.with_alpha(0));
        canvas.pop();
    }
    if (!tiers_.empty()) draw_tiers(canvas);
    if (skin_.is_coming) draw_sphere(canvas);
    UiKit::draw_glow_outline(canvas, outline, accent.with_alpha(0.35f + 0.55f * nearness_), 1.4f, nearness_);
}

// What is still to come hides in a dark sphere.
void SkinSlide::draw_sphere(Canvas& canvas) const {
    const Rect frame = card();
    const Colour& light = skin_.light;
    const float pulse = 0.75f + 0.25f * float(std::sin(2 * time_)), radius = 0.24f * std::min(frame.w, frame.h);
    const float thick = 0.018f * radius + 1;
    const Vec2 at = {frame.center().x, frame.y + 0.42f * frame.h};
    auto half_ring = [&](float from) {
        std::vector<Vec2> points;
        for (int i = 0; i <= 32; ++i) {
            const float angle = from + float(PI) * float(i) / 32;
            points.push_back(at + Vec2{1.75f * std::cos(angle), 0.42f * std::sin(angle)} * radius);
        }
        canvas.glow_line(points, light.with_alpha(pulse), {{thick, 4 * thick, 9 * thick}, {0.9f, 0.25f, 0.1f}});
    };
    canvas.disc(at, 1.9f * radius, light.with_alpha(0.22f * pulse), light.with_alpha(0));
    half_ring(float(PI));
    canvas.disc(at, radius, Colour::hex(0x05070d));
    canvas.circle(at, radius, light.with_alpha(0.25f * pulse), 5 * thick);
    canvas.circle(at, radius, light.with_alpha(pulse), thick);
    const float size = 0.9f * radius;
    canvas.text(UiKit::FONT_DISPLAY, at + Vec2{-radius, 0.35f * size}, "?", size, light.with_alpha(pulse), Align::Center, 2 * radius);
    half_ring(0);
}

void SkinSlide::draw_tiers(Canvas& canvas) const {
    const Rect frame = card();
    const float top = frame.bottom() - STRIP * frame.h, each = (frame.w - 2 * CUT) / TIERS;
    const float letters = letters_in(frame.size());
    canvas.rect({frame.x + 2, top, frame.w - 4, 1}, LINE.lightened(0.15f));
    for (int tier = 1; tier <= TIERS; ++tier) {
        const Texture& picture = tiers_[size_t(tier - 1)];
        const Rect cell = {frame.x + CUT + each * float(tier - 1), top, each, STRIP * frame.h};
        const Colour colour = of_tier(tier);
        canvas.rect({cell.x + 0.3f * each, top, 0.4f * each, 2}, colour);
        if (picture)
            canvas.texture(picture, FleetSkins::fit_rect(picture.size(),
                                                         {cell.x + 3, cell.y + 6, cell.w - 6, cell.h - 1.7f * letters - 6}));
        canvas.text(UiKit::FONT_MONO, {cell.x, cell.bottom() - 0.7f * letters}, fmt("T%d", tier), letters,
                    colour.lightened(0.3f), Align::Center, each);
    }
}

// Above the ship, in the upper corners that the card before it leaves free: what it is to the player, and a lock on what can
// still be had.
void SkinSlide::draw_standing(Canvas& canvas, Vec2 size) const {
    const float letters = letters_in(size), edge = 14 + COVERED * (1 - nearness_) * size.x;
    const bool owned = SkinLogic::owned(kind_, id_);
    if (!skin_.is_coming && !owned) draw_padlock(canvas, {edge + 1.5f * letters, edge + 1.2f * letters}, 1.2f * letters);

    struct Standing { bool holds; const char* text; Colour colour; };
    const Standing standings[] = {{skin_.is_coming, "skins.coming", MUTED},
                                  {SkinLogic::is_applied(kind_, id_), "skins.applied", CYAN},
                                  {owned, "skins.owned", CYAN},
                                  {skin_.is_trophy, "skins.trophy_label", CYAN},
                                  {skin_.coat(), "skins.tryon", NEON_BLUE}};
    const Standing* standing = std::find_if(std::begin(standings), std::end(standings), [](const Standing& one) { return one.holds; });
    if (standing == std::end(standings)) return;       // a line that is for sale
    const Text words = capitals(tr(standing->text));
    const float wide = UiKit::FONT_BOLD.width(words, letters) + 1.6f * letters, high = 2.1f * letters;
    const Rect plate = {size.x - edge - wide, edge, wide, high};
    UiKit::draw_bevel_box(canvas, plate, GRAPHITE_2.with_alpha(0.92f), standing->colour, 6, 1.2f, 0, UiKit::CUT_DIAG);
    canvas.text(UiKit::FONT_BOLD, {plate.x, plate.y + 0.5f * high + 0.36f * letters}, words, letters,
                standing->colour.lightened(0.25f), Align::Center, wide);
}
