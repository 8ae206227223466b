#include "screens/fleet/ShipView.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "kit/hub/HubKit.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/vessa/FleetSkins.h"
#include "screens/fleet/FleetFormation.h"

namespace {

constexpr float NUMBER = 13, FAR = 0.4f, FIRST_OUTLINE = 0.35f, CHEVRON = 6, BETWEEN_CHEVRONS = 5;
constexpr Colour ENGINES = Colour::hex(0x8fe4ff);
constexpr double SMALLEST_STEP = 0.004;                // of progress that anybody can see

}


ShipView::ShipView(const Text& ship, int64_t count, int64_t rank)
    : ship_(ship), count_(count), rank_(rank), picture_(Texture::load(FleetSkins::texture_for(ship))),
      glow_(FleetLogic::tier_color(FleetSkins::tier_of(ship))) {
    pointer(Pointer::Ignore);
}

ShipView& ShipView::building(double progress) {
    if (std::abs(progress - progress_) <= SMALLEST_STEP && (progress < 1 || progress_ >= 1)) return *this;
    progress_ = progress;
    redraw();
    return *this;
}

// Ships that can fly rise and sink a little, each in its own time, and their engines flicker.
void ShipView::step(double dt) {
    if (!far_ && progress_ >= 1 && time_.passes(*this, dt)) redraw();
}

void ShipView::draw(Canvas& canvas) {
    const float foot = count_ > 0 ? HubKit::fs(NUMBER) : 0;
    const Rect room = {0, 0, width(), height() - foot};
    const float reach = std::min(room.w, room.h * 1.6f) / 2;
    canvas.disc(room.center(), reach, glow_.with_alpha(far_ ? 0.05f : 0.17f), glow_.with_alpha(0));
    if (picture_) {
        const float phase = float(hash_text(ship_) % 628) / 100, lift = float(std::sin(1.1 * time_ + phase) - std::sin(phase));
        const Rect place = FleetSkins::fit_rect(picture_.size(), room).moved({0, 0.012f * room.h * lift});
        const float solid = progress_ < 1 ? FIRST_OUTLINE + (1 - FIRST_OUTLINE) * float(progress_) : 1;
        const Colour tint = far_ ? Colour{0.6f, 0.7f, 0.9f, FAR} : Colour{1, 1, 1, solid};
        canvas.texture(picture_, place, tint);
        const float flicker = float(0.5 + 0.3 * std::sin(13 * time_) + 0.2 * std::sin(29 * time_ + phase));
        const Vec2 stern = place.center() + FleetFormation::STERN * place.w;
        if (time_ > 0) canvas.disc(stern, 0.14f * place.w, ENGINES.with_alpha(0.3f * flicker), ENGINES.with_alpha(0));
        const float seam = place.y + place.h * float(1 - progress_);
        if (progress_ < 1) canvas.line({place.x, seam}, {place.x + place.w, seam}, glow_.with_alpha(0.9f), 2);
    }
    draw_rank(canvas);
    if (count_ > 0) draw_count(canvas);
}

void ShipView::draw_rank(Canvas& canvas) const {
    for (int64_t i = 0; i < rank_; ++i) {
        const float right = width() - 4, top = 4 + BETWEEN_CHEVRONS * float(i);
        const Vec2 chevron[] = {{right - 2 * CHEVRON, top + 4}, {right - CHEVRON, top}, {right, top + 4}};
        canvas.polyline(chevron, glow_, 2);
    }
}

void ShipView::draw_count(Canvas& canvas) const {
    const float size = HubKit::fs(NUMBER);
    HubKit::draw_centered(canvas, UiKit::FONT_MONO, {width() / 2, height() - size / 2}, fmt("×%d", count_), size, palette::WHITE);
}
