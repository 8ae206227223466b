#include "screens/system/marks/HalfRingView.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/palette.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/space/HalfRingLogic.h"

namespace {

constexpr double LAP = 1500;                           // seconds of the wall clock
constexpr float WIDENED = 3, INSIDE_ORBITS = 0.88f;    // the innermost world's orbit stays free
constexpr float LEAST_WIDTH = 14, MOST_BOOST = 9, TAP_REACH = 22;

Texture existing(const Text& file) { return Texture::exists(file) ? Texture::load(file) : Texture(); }

void draw_trail(Canvas& canvas, Vec2 star, float radius, float angle) {
    constexpr int PIECES = 12;
    for (int i = 0; i < PIECES; ++i) {
        float fresh = float(i) / PIECES, from = angle - 0.7f * (1 - fresh);
        canvas.arc(star, radius, from - 0.02f, from + 0.06f, palette::CYAN.with_alpha(0.28f * fresh * fresh), 1.6f);
    }
}

void draw_halo(Canvas& canvas, Vec2 at, float width, float pulse) {
    const Colour light = palette::CYAN.with_alpha(0.03f * (0.8f + 0.4f * pulse));
    for (int ring = 0; ring < 4; ++ring) canvas.disc(at, width * (0.95f - 0.17f * float(ring)), light);
    canvas.circle(at, 0.62f * width, palette::CYAN.with_alpha(0.16f + 0.1f * pulse));
}

void draw_running_lights(Canvas& canvas, Vec2 at, float width, float angle, float time) {
    const Vec2 inward = -Vec2::from_angle(angle), along = -inward.across();
    for (int light = 0; light < 3; ++light) {
        float u = std::fmod(0.35f * time + float(light) / 3, 1.0f);
        Vec2 place = at + inward * (0.28f * width) + along * ((u - 0.5f) * 0.9f * width);
        canvas.disc(place, std::max(1.0f, 0.035f * width), {1, 1, 1, 0.85f * std::sin(u * float(PI))});
    }
}

void draw_construction(Canvas& canvas, Vec2 at, float width, double progress) {
    const float radius = 0.5f * width + 6, top = -float(PI) / 2, share = float(clamp(progress, 0.0, 1.0));
    canvas.circle(at, radius, {1, 1, 1, 0.14f}, 2);
    if (share > 0.005f) canvas.arc(at, radius, top, top + float(TAU) * share, palette::CYAN, 2);
}

}


HalfRingView& HalfRingView::attach(SystemMap& map) {
    auto& view = map.add<HalfRingView>(map);
    view.next_to(map.arc_layer());
    return view;
}

int64_t HalfRingView::tier_for_level(int64_t level) { return level <= 0 ? 0 : level <= 2 ? 1 : level <= 4 ? 2 : 3; }

Texture HalfRingView::texture_for(int64_t tier) { return existing(fmt("assets/space/halfring_t%d.webp", clamp<int64_t>(tier, 1, 3))); }

Texture HalfRingView::hero_texture(int64_t tier, int64_t level) {
    Texture own = level > 0 ? existing(fmt("assets/space/halfring_hero_l%d.webp", clamp<int64_t>(level, 1, HalfRingLogic::MAX_LEVEL)))
                            : Texture();
    if (!own) own = existing(fmt("assets/space/halfring_hero_t%d.webp", clamp<int64_t>(tier, 1, 3)));
    return own ? own : texture_for(tier);
}


// Between star and worlds, and never over the star.
float HalfRingView::orbit_radius(float star, float innermost_orbit, float width) {
    const float base = std::max(star, 14.0f);
    float outer = 3.45f * base;
    if (innermost_orbit > 0) outer = std::min(outer, 0.84f * innermost_orbit);
    const float inner = std::max(std::min(2.55f * base, outer - 0.55f * base), 1.3f * base);
    outer = std::max(outer, inner + 0.3f * base);
    float radius = (inner + outer) / 2 * WIDENED;
    if (innermost_orbit > 0) radius = std::min(radius, INSIDE_ORBITS * innermost_orbit);
    return std::max(radius, 1.25f * star + 0.6f * width);
}

float HalfRingView::angle() const {
    const double start = HalfRingLogic::angle(scene().system, 0);
    if (UiKit::reduce_motion()) return float(start);
    return float(std::fmod(start + TAU * std::fmod(wall::now(), LAP) / LAP, TAU));
}

// A third of an Earth, but easy to see when the player looks closer.
float HalfRingView::picture_width() const {
    const bool zoomed = scene().camera.zoom() > 0.0001f && scene().camera.start_zoom() > 0.0001f;
    const float boost = zoomed ? clamp(scene().camera.zoom() / scene().camera.start_zoom(), 1.0f, MOST_BOOST) : 1;
    return std::max(scene().earth_width() / 3, LEAST_WIDTH * boost);
}

bool HalfRingView::paint(Canvas& canvas) {
    station_ = {};
    const int64_t system = scene().system, level = Sim::started() ? HalfRingLogic::level(system) : 0;
    const float star_radius = scene().star_radius;
    if (level < 1 || star_radius <= 1) return false;

    const float width = picture_width(), radius = orbit_radius(star_radius, scene().innermost_orbit(), width);
    const float angle = this->angle(), turn = angle + float(PI) / 2, pulse = 0.5f + 0.5f * std::sin(1.6f * clock());
    const Vec2 star = scene().camera.star(), at = star + Vec2::from_angle(angle, radius);
    station_ = {at, std::max(width / 2, TAP_REACH)};

    canvas.circle(star, radius, palette::CYAN.with_alpha(0.05f));
    draw_trail(canvas, star, radius, angle);
    draw_halo(canvas, at, width, pulse);
    if (const Texture picture = texture_for(tier_for_level(level))) {
        const Vec2 size = {width, width * picture.size().y / picture.size().x};
        canvas.push(at, turn);
        canvas.texture(picture, {size / -2, size});
        canvas.pop();
        if (width >= 12) draw_running_lights(canvas, at, width, angle, clock());
    } else {
        canvas.arc(at, width / 2, turn - float(PI), turn, palette::CYAN, 2);
    }
    if (HalfRingLogic::building_segment(system) > 0)
        draw_construction(canvas, at, width, Clock::task_progress(HalfRingLogic::active_task(system)));
    return true;
}
