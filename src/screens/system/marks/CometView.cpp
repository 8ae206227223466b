#include "screens/system/marks/CometView.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "screens/system/map/MapLabels.h"
#include "screens/system/map/MapStrokes.h"

namespace {

constexpr float ECCENTRICITY = 1.5f, SHOWN_ARC = 0.82f;
constexpr float TAP_REACH = 22;
constexpr int PATH_PIECES = 40, TAIL_PIECES = 14;
constexpr Colour ION = Colour::hex(0x7fe9ff), DUST = Colour::hex(0xffc58a);

void draw_path(Canvas& canvas, Vec2 star, int64_t seed, float nearest) {
    for (int i = 2; i <= PATH_PIECES; i += 2)
        canvas.line(star + CometView::world_pos(seed, float(i - 1) / PATH_PIECES, nearest),
                    star + CometView::world_pos(seed, float(i) / PATH_PIECES, nearest), ION.with_alpha(0.16f));
}

// Straight away from the star, blown by its wind.
void draw_ion_tail(Canvas& canvas, Vec2 head, Vec2 away, float length, float scale) {
    const Vec2 aside = away.across() * (5 * scale), tip = head + away * length;
    const Vec2 corners[] = {head - aside, head + aside, tip + aside * 0.15f, tip - aside * 0.15f};
    const Colour colours[] = {ION.with_alpha(0.38f), ION.with_alpha(0.38f), ION.with_alpha(0), ION.with_alpha(0)};
    canvas.polygon(corners, colours);
    canvas.line(head, head + away * (0.55f * length), ION.with_alpha(0.55f), std::max(1.0f, 1.4f * scale));
}

// Heavier grains stay behind: the tail bends.
void draw_dust_tail(Canvas& canvas, Vec2 head, Vec2 away, float length, float scale, float bend) {
    draw_tail<TAIL_PIECES>(canvas, [&](int i) {
        const float t = float(i) / TAIL_PIECES;
        const Vec2 way = (away - away.across() * (1.6f * t * bend)).normalized();
        return TailPart{head + way * (length * t), DUST.with_alpha(0.55f * (1 - t)), (7 - 5 * t) * 0.6f * scale};
    });
}

void draw_coma(Canvas& canvas, Vec2 head, float scale, float time) {
    const float pulse = 1 + 0.08f * std::sin(3 * time);
    for (int ring = 0; ring < 4; ++ring)
        canvas.disc(head, float(14 - 3 * ring) * 0.6f * scale * pulse, ION.with_alpha(0.1f + 0.06f * float(ring)));
    canvas.disc(head, 2.1f * scale, {1, 1, 1, 1});
    canvas.circle(head, (13 + 2 * std::sin(2.2f * time)) * scale, ION.with_alpha(0.3f));
}

// On the map also when the comet has left it.
Rect draw_name(Canvas& canvas, Vec2 map, Vec2 at, const Text& name, double left) {
    const Text text = fill(tr("p3.comet.label"), {{"name", name}, {"t", Clock::format_duration(left)}});
    const float size = map_text_size(), width = UiKit::FONT_REGULAR.width(text, size);
    at.x = std::max(std::min(at.x, map.x - 6 - width), 6.0f);
    at.y = clamp(at.y, size + 4, map.y - 6);
    canvas.text(UiKit::FONT_REGULAR, at + Vec2{1, 1}, text, size, {0, 0, 0, 0.8f});
    canvas.text(UiKit::FONT_REGULAR, at, text, size, ION.lightened(0.5f));
    return {at.x, at.y - size, width, size};
}

}


// A hyperbola about the star. The head is fastest where it is nearest.
Vec2 CometView::world_pos(int64_t seed, float u, float nearest) {
    const float widest = std::acos(-1 / ECCENTRICITY) * SHOWN_ARC;
    const float angle = widest * std::sin((clamp(u, 0.0f, 1.0f) - 0.5f) * float(PI));
    const float distance = nearest * (1 + ECCENTRICITY) / (1 + ECCENTRICITY * std::cos(angle));
    return Vec2::from_angle(angle + float(posmod(seed, 6283)) / 1000, distance);
}

void CometView::draw_comet(Canvas& canvas, const Look& look) {
    draw_dust_tail(canvas, look.head, look.away, 0.72f * look.length, look.scale, look.bend);
    draw_ion_tail(canvas, look.head, look.away, look.length, look.scale);
    draw_coma(canvas, look.head, look.scale, look.time);
}

bool CometView::paint(Canvas& canvas) {
    head_ = {};
    name_ = {};
    const CometLogic::Comet comet = Sim::started() ? CometLogic::active_visible(scene().system) : CometLogic::Comet();
    if (comet.empty()) return false;

    const double now = Clock::base_seconds();
    const int64_t seed = comet.seed;
    const float u = float((now - comet.appear) / (comet.until - comet.appear));
    const float nearest = clamp(0.17f * std::min(width(), height()), 60.0f, 190.0f), scale = UiKit::is_phone() ? 0.85f : 1.25f;
    const Vec2 star = scene().camera.star(), from_star = world_pos(seed, u, nearest), head = star + from_star;
    const Vec2 away = from_star.length() > 0.001f ? from_star.normalized() : Vec2{1, 0};
    const float length = (70 + 150 * clamp(1 - from_star.length() / (4 * nearest + 1), 0.0f, 1.0f)) * scale;
    draw_path(canvas, star, seed, nearest);
    draw_comet(canvas, {head, away, length, scale, u < 0.5f ? 0.28f : -0.28f, clock()});
    name_ = draw_name(canvas, size(), head - away.across() * (12 * scale) - Vec2{0, 6}, comet.name, comet.until - now);
    head_ = area().has(head) ? MapSpot{head, TAP_REACH} : MapSpot{name_.center(), std::max(name_.w / 2, TAP_REACH)};
    return true;
}
