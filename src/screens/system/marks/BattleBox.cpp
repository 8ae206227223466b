#include "screens/system/marks/BattleBox.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "kit/pictures/CosmicAtlas.h"
#include "rules/core/Clock.h"
#include "screens/system/map/MapLabels.h"

#include <limits>

namespace {

constexpr float TOP = 12, LEAST_WIDTH = 180, LEAST_HEIGHT = 75, TILT = 0.12f;
constexpr float LEAST_UNIT = 12, MOST_UNIT = 82;
constexpr Colour PLAYER_LIGHT = Colour::hex(0x2f8fd0), ENEMY_LIGHT = Colour::hex(0xd0502f), FRAME = Colour::hex(0x4aa6d2),
    PALE = Colour::hex(0xd7f4ff);

}

BattleBox::BattleBox(Vec2 most, Vec2 share) : most_(most), share_(share) { clip().pointer(Pointer::Ignore).hide(); }

void BattleBox::follow(const MapAssault& assault) {
    const Rect& view = assault.view();
    const Vec2 size = {std::min(most_.x, share_.x * view.w), std::min(most_.y, share_.y * view.h)};
    const BattleMoment moment = assault.arrived() ? assault.moment() : BattleMoment();
    const bool fits = size.x >= LEAST_WIDTH && size.y >= LEAST_HEIGHT;
    const bool was_shown = visible();
    visible(fits && !moment.rounds.empty());
    if (!visible()) return;
    if (!was_shown || !(view == view_)) left_ = clearest(view, size);
    view_ = view;
    rect({Vec2{left_, view.y + TOP}, size});
    show_moment(assault.player(), assault.enemy(), moment, assault.system());
}

// Along the upper edge, where it covers the fewest worlds; in the middle when that makes no difference.
float BattleBox::clearest(const Rect& view, Vec2 size) const {
    const float middle = view.center().x - size.x / 2;
    const auto* map = above<SystemMap>();
    if (!map) return middle;

    float best = middle;
    int fewest = std::numeric_limits<int>::max();
    for (const float left : {middle, view.x + TOP, view.right() - TOP - size.x}) {
        const Rect place = {Vec2{left, view.y + TOP}, size};
        auto hides = [&](const MapSpot& spot) { return spot.shown() && place.overlaps(Rect(spot.at, {}).grown(spot.radius + 1)); };
        int covered = hides(map->star_screen()) + hides(map->vessa_screen());
        for (int64_t body = 0; body < int64_t(map->bodies().size()); ++body) covered += hides(map->body_screen(body));
        if (covered >= fewest) continue;
        fewest = covered;
        best = left;
    }
    return best;
}

void BattleBox::show_moment(const BattleSide& player, const BattleSide& enemy, const BattleMoment& moment, int64_t system) {
    player_ = player;
    enemy_ = enemy;
    moment_ = moment;
    system_ = system;
    redraw();
}

void BattleBox::draw(Canvas& canvas) {
    const float w = width(), h = height(), unit = clamp(std::min(0.115f * w, 0.235f * h), LEAST_UNIT, MOST_UNIT);
    const float sway = moment_.still ? 0 : std::min(0.025f * h, 4.0f) * std::sin(1.1f * moment_.time);
    const Vec2 here = {0.27f * w, 0.49f * h + sway}, there = {0.76f * w, 0.48f * h - sway};
    draw_sky(canvas);
    for (const auto& [at, light] : {std::pair(here, PLAYER_LIGHT), std::pair(there, ENEMY_LIGHT)})
        canvas.disc(at, 3.4f * unit, light.with_alpha(0.26f), light.with_alpha(0));
    draw_battle(canvas, player_, enemy_, {here, Vec2::from_angle(-TILT / 2), unit}, {there, Vec2::from_angle(float(PI) - TILT / 2), unit},
                moment_);
    draw_frame(canvas);
}

// Its system's own sky, and dust that streams by: both fleets are under way.
void BattleBox::draw_sky(Canvas& canvas) const {
    constexpr int DUST = 26;
    canvas.rect(area(), Colour::hex(0x03060d));
    CosmicAtlas::draw_sky(canvas, size(), system_);
    for (int i = 0; i < DUST; ++i) {
        const float near = 0.25f + 0.75f * float((i * 37) % 100) / 100, speed = moment_.still ? 0 : 26 * near * near;
        const float x = width() + 20 -
                        float(posmod(double(float(i * 83 % 101) / 101 * (width() + 40) + speed * moment_.time), double(width() + 40)));
        const float y = height() * float(i * 61 % 97) / 97;
        canvas.line({x, y}, {x + 1 + 6 * near * near, y}, Colour(0.8f, 0.9f, 1, 0.05f + 0.16f * near * near), 0.6f + 0.5f * near);
    }
}

// The rounds stand along the lower edge; each fills while it lasts.
void BattleBox::draw_frame(Canvas& canvas) const {
    const float size = map_text_size() + 1, w = width(), h = height();
    const int64_t count = int64_t(moment_.rounds.size());
    const Vec2 dark[] = {{0, 0}, {w, 0}, {w, 2.6f * size}, {0, 2.6f * size}};
    const Colour shade[] = {{0, 0.02f, 0.05f, 0.75f}, {0, 0.02f, 0.05f, 0.75f}, {0, 0.02f, 0.05f, 0}, {0, 0.02f, 0.05f, 0}};
    canvas.polygon(dark, shade);
    const Text title = fmt(tr("assault.round"), moment_.round + 1, count);
    canvas.text(UiKit::FONT_BOLD, {12, 8 + size}, title, size, PALE);
    const Text left = Clock::format_duration(std::ceil(moment_.left));
    canvas.text(UiKit::FONT_REGULAR, {w / 2, 8 + size}, left, size - 1, PALE.with_alpha(0.75f), Align::End, w / 2 - 12);

    const float gap = 4, each = (w - 24 - gap * float(count - 1)) / float(count);
    const float gone = (float(moment_.salvo) + moment_.beat) / float(moment_.salvos);
    for (int64_t i = 0; i < count; ++i) {
        const float x = 12 + float(i) * (each + gap), full = i < moment_.round ? 1 : i == moment_.round ? gone : 0;
        canvas.rect({x, h - 9, each, 2}, FRAME.with_alpha(0.28f));
        if (full > 0) canvas.rect({x, h - 9, each * full, 2}, PALE.with_alpha(0.9f));
    }
    UiKit::draw_glow_outline(canvas, UiKit::bevel(area().grown(-1), 10, UiKit::CUT_DIAG), FRAME.with_alpha(0.85f), 1.2f, 0.5f);
}
