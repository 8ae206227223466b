// Above the fog: where the chosen unit goes, what comes for us and when, what must be found.
#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"
#include "screens/planetary_ops/FieldBrush.h"
#include "screens/planetary_ops/FieldNews.h"

using namespace FieldColours;
using namespace Landing;

namespace {

constexpr Colour ALARM = Colour::hex(0xffa486);

// Chevrons run along a way, so that its direction is seen without looking for its end.
void flow(const FieldBrush& b, Vec2 from, Vec2 to, const Colour& colour, float arm) {
    const float length = from.distance(to), moved = b.still ? 0 : std::fmod(0.45f * b.field.elapsed, 1.0f);
    const int count = clamp(int(length / 115), 1, 4);
    for (int i = 0; i < count; ++i) {
        const float share = (float(i) + std::fmod(0.55f + moved, 1.0f)) / float(count);
        const float ends = std::min(1.0f, std::min(share, 1 - share) * 9);
        b.chevron(from.lerp(to, share), (to - from).normalized(), arm, colour.faded(ends), 2.2f);
    }
}

void raid_warning(const FieldBrush& b) {
    const Field& f = b.field;
    const Vec2 from = b.at(f.raid_origin()), to = b.at(f.raid_target());
    const float beat = b.still ? 0.6f : 0.6f + 0.4f * std::sin(6 * f.elapsed), scale = std::max(1.0f, b.span / 90);
    b.canvas.disc(from, 1.7f * b.span, palette::RED.with_alpha(0.34f * beat), palette::RED.with_alpha(0));
    b.dashed(from, to, 8, ALARM.with_alpha(0.55f), 1.8f);
    flow(b, from, to, ALARM, 9 * scale);
    for (float side : {0.0f, float(PI)}) b.ring(to, 0.56f * b.span, side - 0.8f, side + 0.8f, ALARM, 2.4f);   // names stand below

    b.canvas.disc(from, 15 * scale, INK.with_alpha(0.92f));
    b.canvas.circle(from, 15 * scale, ALARM, 2);
    b.threat(f.raid_kind(), from, ALARM, 1.5f * scale);
    const Text name = tr("surface.raid." + word_of(f.raid_kind()));
    b.caption(from - Vec2{0, 15 * scale + 7}, name + fmt(" · %d", FieldNews::whole_up(std::max(f.wave_timer, 0.0f))), ALARM);
}

void orders(const FieldBrush& b) {
    const Field& f = b.field;
    const Unit unit = f.selection;
    const Vec2 goal = f.laden ? Field::REFINERY : Field::DEPOSIT;
    Vec2 from, to;
    if (unit == Unit::Harvester && f.mining && b.knows(goal)) from = f.carrier, to = goal;
    else if (unit == Unit::Engineer) from = f.engineer, to = f.engineer_target;
    else if (unit == Unit::Guard) from = f.guard, to = f.guard_target;
    else if (unit == Unit::Reserve && f.reserve_ready) from = f.reserve, to = f.reserve_target;
    else if (unit == Unit::Specialist && f.specialist_hired) from = f.specialist, to = f.specialist_target;
    if (from == to) return;
    if (const FieldMotion::Pose* pose = b.motion.pose(unit)) from = pose->stand;
    from = b.at(from), to = b.at(to);
    const float length = from.distance(to);
    if (length < 18) return;

    const Vec2 way = (to - from).normalized(), start = from + way * std::min(0.42f * b.span, 0.3f * length), end = to - way * 10;
    b.dashed(start, end, 7, ROUTE.with_alpha(0.8f), 1.5f);
    flow(b, start, end, Colour::hex(0xdff4fa), 7);
    const Vec2 rhombus[] = {to - Vec2{11, 0}, to - Vec2{0, 6}, to + Vec2{11, 0}, to + Vec2{0, 6}};
    b.canvas.polyline(rhombus, INK.with_alpha(0.8f), 4.4f, true);
    b.canvas.polyline(rhombus, LIME, 2, true);
}

void charted(const FieldBrush& b) {
    const Field& f = b.field;
    if (b.knows(Field::DEPOSIT) && !b.sees(Field::DEPOSIT)) b.caption(b.at(Field::DEPOSIT) + Vec2{0, 0.26f * b.span}, "D₂", GOLD);
    if (f.supply || FieldSim::goal_of(f.mission).seconds == 0 || f.has(Building::Relay)) return;
    const Vec2 at = b.at(Field::RELAY);
    const float beat = b.still ? 0 : std::fmod(0.5f * f.elapsed, 1.0f);
    b.ring(at, (0.32f + 0.34f * beat) * b.span, 0, float(TAU), LIME.with_alpha(0.8f * (1 - beat)), 1.6f);
    b.caption(at - Vec2{0, 0.26f * b.span}, tr("surface.mark.objective"), LIME);
}

// The relay under a jammer: the signal tears.
void jammed(const FieldBrush& b) {
    const Field& f = b.field;
    if (f.relay_delay <= 0 || !f.has(Building::Relay)) return;
    const Vec2 at = b.at(Field::RELAY), head = at - Vec2{0, 0.62f * b.span};
    for (int i = 0; i < 3; ++i) {
        const float turn = b.still ? float(i) : float(i) * 2.1f + std::floor(9 * f.elapsed) * 1.7f;
        const float radius = (0.24f + 0.13f * float(i)) * b.span;
        b.canvas.arc(head, radius, turn, turn + 1.5f, INK.with_alpha(0.6f), 5);
        b.canvas.arc(head, radius, turn, turn + 1.5f, palette::RED, 2.4f);
    }
    b.ring(at, 0.52f * b.span, 0, float(TAU), palette::RED.with_alpha(0.8f), 2);
}

// The frame tells the state of the field to the corner of the eye.
void frame(const FieldBrush& b) {
    const Field& f = b.field;
    auto breach = [](const FieldMotion::Burst& burst) { return burst.kind == FieldMotion::Sight::Breach; };
    const bool struck = std::any_of(b.motion.bursts.begin(), b.motion.bursts.end(), breach);
    const bool raided = f.raid_announced || !f.hostiles.empty();
    const Colour colour = struck ? palette::RED : raided ? ALARM.with_alpha(0.85f) : Colour::hex(0x4f9aa0, 0.62f);
    if (struck || f.raid_announced) {
        const float deep = struck ? 70.0f : 34.0f, alpha = struck ? 0.30f : 0.14f;
        const Colour in = colour.with_alpha(alpha), out = colour.with_alpha(0);
        const Vec2 a, c = b.size, d = {deep, deep};
        const Vec2 outer[] = {a, {c.x, 0}, c, {0, c.y}}, inner[] = {a + d, {c.x - deep, deep}, c - d, {deep, c.y - deep}};
        const Colour shades[] = {in, in, out, out};
        for (size_t i = 0; i < 4; ++i) {
            const Vec2 side[] = {outer[i], outer[(i + 1) % 4], inner[(i + 1) % 4], inner[i]};
            b.canvas.polygon(side, shades);
        }
    }
    b.canvas.rect_outline({{}, b.size}, colour, struck ? 3.0f : 1.5f);
}

void paused(const FieldBrush& b) {
    b.canvas.rect({{}, b.size}, INK.with_alpha(0.42f));
    const Vec2 middle = b.size * Vec2{0.5f, 0.42f};
    const float high = 0.5f * b.span;
    const Colour white = Colour::hex(0xeaf6fa, 0.9f);
    for (float side : {-0.24f, 0.10f}) b.canvas.rect({middle.x + side * high, middle.y - high / 2, 0.14f * high, high}, white);
    const bool leaving = b.field.evacuating;
    const Text words = tr(leaving ? "surface.field.leaving" : "surface.field.pause");
    b.caption(middle + Vec2{0, 0.5f * high + 2 * b.letters()}, words, leaving ? GOLD : Colour::hex(0xeaf6fa));
}

void names(const FieldBrush& b) {
    const Field& f = b.field;
    if (b.sees(Field::DEPOSIT)) b.caption(b.at(Field::DEPOSIT) + Vec2{0, 0.34f * b.span}, tr("surface.mark.deposit") + " · D₂", GOLD);
    FieldDrawing::caption(b, Building::Headquarters, Field::BASE);
    if (!b.still && f.elapsed < FieldBrush::ROLL_OUT) return;
    FieldDrawing::caption(b, Building::Refinery, Field::REFINERY - Vec2{0, 0.15f * b.span / b.size.y});
    if (f.has(Building::Station) && b.knows(Field::GATE)) FieldDrawing::caption(b, Building::Station, Field::GATE);
    for (const FieldOrders::Plan& plan : FieldOrders::STRUCTURES)
        if (f.has(plan.building)) FieldDrawing::caption(b, plan.building, plan.site);
}

}

namespace FieldDrawing {

void signs(const FieldBrush& b) {
    sites(b);
    names(b);
    charted(b);
    jammed(b);
    orders(b);
    if (b.field.raid_announced) raid_warning(b);
    descent(b);
    frame(b);
    if (b.field.paused && !b.field.ended) paused(b);
}

}
