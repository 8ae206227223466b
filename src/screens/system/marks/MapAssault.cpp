#include "screens/system/marks/MapAssault.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/Type.h"
#include "rules/core/Clock.h"
#include "screens/system/map/MapLabels.h"
#include "screens/system/map/MapScene.h"
#include "screens/system/map/MapStrokes.h"

#include <algorithm>

namespace {

constexpr Colour WAY = Colour::hex(0x4cd9ff), BRIGHT = Colour::hex(0x8eeaf4), PALE = Colour::hex(0xd7f4ff);
constexpr float EDGE = 36;
constexpr float APART = 5.6f, HALF = 1.6f;             // between the middles of both fleets; half the length of one, in units
constexpr float WHOLE = 2 * HALF + APART + 3.2f;       // with a way to be flown
constexpr double QUIET = -18;                          // decibels of the first hit

Vec2 direction(Vec2 from, Vec2 to) { return from.distance(to) < 0.1f ? Vec2{1, 0} : (to - from).normalized(); }

}

MapAssault::MapAssault(const Attack& attack, BattleSide enemy, double arrives, double ends)
    : attack_(attack), player_(BattleSide::of_player(attack.group())), enemy_(std::move(enemy)), arrives_(arrives), ends_(ends) {}

void MapAssault::follow(const Attack& attack, const SystemMap& map, const MapSpot& target, float time) {
    attack_ = attack;                                  // another one after loading
    system_ = map.scene().system;
    const MapSpot vessa = map.vessa_screen();
    view_ = map.scene().camera.view_area();
    home_ = vessa.shown() ? vessa.at : view_.center();
    home_reach_ = vessa.radius;
    target_ = target;
    marks_ = map.marks_hook ? map.marks_hook() : std::vector<Rect>();
    time_ = time;
    now_ = Clock::base_seconds();
}

// Machines fight where they are, pirates before their lair, and the fleet stops within range, clear of the Vessa. Both are
// smaller where the way is short, and pirates closer to their lair.
void MapAssault::draw(Canvas& canvas) const {
    const Vec2 heading = direction(home_, target_.at);
    const float wanted = clamp(0.95f * target_.radius, 16.0f, 23.0f), way = home_.distance(target_.at) - home_reach_;
    const float unit = clamp((way - 1.3f * target_.radius) / WHOLE, 10.0f, wanted);
    const float before_lair = enemy_.turns ? clamp(way - WHOLE * unit, 0.0f, 1.3f * target_.radius + HALF * unit) : 0;
    const BattlePlace there = {target_.at - heading * before_lair, -heading, unit},
                      here = {there.at - heading * (APART * unit), heading, unit};
    if (arrived()) return draw_contact(canvas, here, there);
    ContactFx::once(attack_, "depart", "vessa_departure");
    draw_battle(canvas, {}, enemy_, here, there, {.time = time_});
    draw_flight(canvas, here.at, unit);
}


void MapAssault::draw_flight(Canvas& canvas, Vec2 to, float unit) const {
    const float share = eased(float(clamp((now_ - attack_.started_at()) / std::max(arrives_ - attack_.started_at(), 0.01), 0.0, 1.0)));
    const Vec2 at = home_.lerp(to, share), heading = direction(home_, to);
    const FleetFormation::EdgeAim aim = FleetFormation::edge_aim(view_, home_, to, EDGE);
    if (!aim.clipped || view_.has(at)) draw_way(canvas, at, aim.clipped ? aim.at : to, share);
    if (view_.grown(-8).has(at))
        FleetFormation::paint_flight(canvas, attack_.group(), at, heading, unit,
                                     UiKit::reduce_motion() ? 1 : 0.85f + 0.15f * std::sin(19 * time_));
    if (aim.clipped) draw_arrow(canvas, aim);
    write_time(canvas, aim.clipped ? aim.at - aim.heading * 18 + Vec2{0, -10} : at + Vec2{1.9f * unit, -1.2f * unit},
               Rect(at, {}).grown(HALF * unit));
}

// A thread with arrowheads that run ahead, and a wake that stays lit for a moment.
void MapAssault::draw_way(Canvas& canvas, Vec2 at, Vec2 to, float share) const {
    constexpr float STEP = 34, SPEED = 26;
    const Vec2 heading = direction(home_, to), ahead[] = {at, to}, behind[] = {at, home_.lerp(to, std::max(share - 0.35f, 0.0f))};
    const Colour faint[] = {WAY.with_alpha(0.5f), WAY.with_alpha(0.16f)}, wake[] = {WAY.with_alpha(0.75f), WAY.with_alpha(0)};
    const float widths[] = {5, 0.6f}, far = at.distance(to);
    canvas.polyline(ahead, faint, 1.4f);
    canvas.tapered(behind, wake, widths);
    for (float along = std::fmod(SPEED * time_, STEP) + STEP; along < far - 8; along += STEP) {
        const Vec2 tip = at + heading * along, wing = heading * -4.5f, side = heading.across() * 3.2f,
                   head[] = {tip + wing + side, tip, tip + wing - side};
        canvas.polyline(head, WAY.with_alpha(0.65f * (1 - along / (far + 60))), 1.3f);
    }
}

void MapAssault::draw_arrow(Canvas& canvas, const FleetFormation::EdgeAim& aim) const {
    const Vec2 ahead = aim.heading, side = ahead.across();
    const Vec2 head[] = {aim.at + ahead * 9, aim.at - ahead * 6 + side * 7.5f, aim.at - ahead * 2.5f, aim.at - ahead * 6 - side * 7.5f};
    canvas.disc(aim.at, 20, BRIGHT.with_alpha(0.4f + 0.1f * std::sin(4 * time_)), BRIGHT.with_alpha(0));
    canvas.polygon(head, BRIGHT);
}

void MapAssault::write_time(Canvas& canvas, Vec2 at, const Rect& fleet) const {
    const Text left = fmt(tr("assault.arrival"), std::ceil(std::max(arrives_ - now_, 0.0)));
    const float size = map_text_size() + 1;
    const float wide = UiKit::FONT_BOLD.width(left, size);
    std::vector<Rect> taken = marks_;
    // Where she waits, with her name.
    taken.insert(taken.end(), {fleet, Rect(home_, {}).grown(home_reach_, home_reach_ + 2 * size + 4, home_reach_, home_reach_)});
    auto inside = [&](Vec2 to) {
        return Vec2{clamp(to.x, view_.x + 8, std::max(view_.x + 8, view_.right() - wide - 8)),
                    clamp(to.y, view_.y + 16, view_.bottom() - 8)};
    };
    Vec2 place = inside(at);
    for (const float y : {fleet.y - 6, fleet.bottom() + size + 6})
        if (std::any_of(taken.begin(), taken.end(), [&](const Rect& other) {
                return other.overlaps({place.x, place.y - size, wide, size});
            }))
            place = inside({fleet.center().x - wide / 2, y});
    canvas.text_outline(UiKit::FONT_BOLD, place, left, size, 4, {0, 0.02f, 0.05f, 0.85f});
    canvas.text(UiKit::FONT_BOLD, place, left, size, PALE);
}


void MapAssault::draw_contact(Canvas& canvas, const BattlePlace& here, const BattlePlace& there) const {
    const BattleMoment fight = moment();
    ContactFx::once(attack_, "contact", "timer_complete");
    for (const auto& [middle, light] : {std::pair(here.at, WAY), std::pair(there.at, palette::ORANGE)})
        canvas.disc(middle, 3.6f * here.unit, light.with_alpha(0.20f), light.with_alpha(0));
    draw_battle(canvas, player_, enemy_, here, there, fight);
    if (fight.hits()) ContactFx::once(attack_, "hit", "shield_hold", QUIET);
}
