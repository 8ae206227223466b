// What stands on the field and what goes up there, stage by stage, with the drones that build it.
#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"
#include "screens/planetary_ops/FieldBrush.h"

using namespace FieldColours;
using namespace Landing;

namespace {

void footing(const FieldBrush& b, Vec2 at, float side) {
    const Vec2 across = {0.40f * side, 0}, down = {0, 0.19f * side};
    const std::vector<Vec2> corners = {at - across, at - down, at + across, at + down};
    b.canvas.polygon(corners, Colour::hex(0x10181d, 0.42f));
    b.canvas.polyline(corners, STONE.with_alpha(0.28f), 1.2f, true);
}

// The site before the first beam: stakes, lines, and a light that runs over the ground.
void survey(const FieldBrush& b, Vec2 at, float side, float progress) {
    const Vec2 u = Vec2{0.32f, 0.13f} * side, v = Vec2{0.29f, -0.13f} * side, middle = at - Vec2{0, 0.055f * side};
    const std::vector<Vec2> frame = {middle - u - v, middle - u + v, middle + u + v, middle + u - v};
    b.canvas.polygon(frame, Colour::hex(0x0c2028, 0.27f + 0.26f * progress));
    b.canvas.polyline(frame, CYAN.with_alpha(0.8f), 1.3f, true);
    for (int i = 0; i < 5; ++i) {
        const float x = float(i) / 4;
        const Vec2 from = middle + u * (2 * x - 1) - v;
        b.canvas.dashed(from, from + v * 2, 4, CYAN.with_alpha(0.35f), 1);
        if (progress >= x) b.canvas.line(from, from + v * 2, CYAN.with_alpha(0.75f), 2);
    }
    const Vec2 beam = middle + u * (2 * progress - 1);
    const Vec2 ends[] = {beam - v, beam + v};
    b.canvas.glow_line(ends, Colour::hex(0xe6fcff), {{1.6f, 5, 11}, {1, 0.3f, 0.14f}});
    for (Vec2 corner : frame) {
        b.canvas.line(corner, corner - Vec2{0, 0.1f * side}, Colour::hex(0xdcefF4), 1.8f);
        b.canvas.disc(corner - Vec2{0, 0.1f * side}, 2, GOLD);
    }
}

void build_stage(const FieldBrush& b, Building building, Vec2 at, float side, int stage, float fraction) {
    const FieldSheet& sheet = FieldArt::stages(word_of(building));
    const int now = clamp(stage - 1, 0, 19);
    float in = 1;
    if (!b.still && now > 0 && fraction < 1) in = float(smoothstep(0, 0.28, double(clamp(20 * fraction - float(now), 0.0f, 1.0f))));
    if (in < 0.995f) b.stand(sheet.cell(now - 1), at, 1.24f * side, 0.76f, 1 - in);
    if (in > 0.005f) b.stand(sheet.cell(now), at, 1.24f * side, 0.76f, in);
}

void assembly(const FieldBrush& b, Vec2 at, float side) {
    const float share = clamp(b.field.training_progress / Field::TRAIN_TIME, 0.0f, 1.0f);
    if (b.sees(Field::WORKSHOP)) {
        const Vec2 a = at + Vec2{0.30f, 0.16f} * side;
        b.stand(FieldArt::drive(Unit::Reserve, b.field.reserve_role).cell(1, 0), a, 0.5f * side, 0.76f, 0.25f + 0.75f * share);
        const float swing = b.still ? 0.5f : 0.5f + 0.5f * std::sin(5 * b.field.elapsed);
        const Vec2 tool = a + Vec2{-0.14f + 0.28f * swing, -0.20f} * side;
        b.canvas.line(tool - Vec2{0, 0.12f * side}, tool, STONE, 2);
        if (!b.still) b.stamp(6, tool + Vec2{0, 0.03f * side}, 0.3f * side, 0.8f);
    }
    b.bar(at + Vec2{0, 0.42f * side}, 0.5f * side, share, LIME);
}

// The headquarters comes down in the first moments of a sortie. Nothing waits for it: the clock of the field alone tells
// how high it still is, so that a sortie taken up again finds it standing.
constexpr float DOWN = 1.5f, SETTLED = 2.6f;

float height_of_landing(const FieldBrush& b) {
    const float left = b.still ? 0 : clamp(1 - b.field.elapsed / DOWN, 0.0f, 1.0f);
    return left * left * 0.62f * b.size.y;
}

void landing(const FieldBrush& b, Vec2 at, float side, float height) {
    const float time = b.field.elapsed, near = clamp(1 - height / (0.5f * b.size.y), 0.0f, 1.0f);
    b.canvas.ellipse(at, 0.5f * side * near, 0.16f * side * near, {0, 0, 0.02f, 0.5f * near});
    b.pool(at, 2.4f * side * near, {1, 0.78f, 0.5f, near});
    b.canvas.disc(at, 1.4f * side * near, Colour::hex(0xffc27a, 0.34f * near), Colour::hex(0xffc27a, 0));
    for (int i = 0; i < 11; ++i) {                     // dust is blown away on all sides
        const float out = std::max(0.0f, time - 0.72f) * (0.9f + 0.25f * float(i % 3)), turn = 2.4f * float(i);
        const float thick = clamp(out * 2.2f, 0.0f, 1.0f) * clamp((SETTLED - time) / 1.1f, 0.0f, 1.0f);
        const Vec2 cloud = at + Vec2{std::cos(turn), FieldBrush::SQUASH * std::sin(turn)} * (side * (0.34f + 0.80f * out));
        b.stamp(2, cloud, side * (0.8f + 0.75f * out), 0.42f * thick, turn);
    }
    const Colour glow = Colour::hex(0xffe3b8, std::max(0.0f, 0.7f * (SETTLED - time)));
    if (time > DOWN) b.ring(at, side * (0.5f + 1.1f * (time - DOWN)), 0, float(TAU), glow, 2.4f);
}

// Where it stands and how large it is. The plant stands a little to the left, so that the harvester has room before it.
struct Stand { Vec2 at; float side; };
Stand stand_of(const FieldBrush& b, Building building, Vec2 point) {
    const Vec2 aside = building == Building::Refinery ? Vec2{0.16f, 0.04f} * b.span : Vec2();
    return {b.at(point) - aside, building == Building::Headquarters ? 1.13f * b.span : b.span};
}

Vec2 name_below(const Stand& stand) { return stand.at + Vec2{0, 0.34f * stand.side + 4}; }

// On low maps the plant stands right beside the headquarters; then its name lies below theirs.
float clear_of_headquarters(const FieldBrush& b, Vec2 baseline, const Text& name) {
    const Vec2 theirs = name_below(stand_of(b, Building::Headquarters, Field::BASE));
    const float letters = b.letters(), apart = baseline.x - theirs.x - 6;
    const bool meet = apart < (UiKit::FONT_BOLD.width(name, letters) + UiKit::FONT_BOLD.width(tr("surface.mark.hq"), letters)) / 2;
    return meet ? std::max(baseline.y, theirs.y + 1.4f * letters) : baseline.y;
}

}

namespace FieldDrawing {

void structure(const FieldBrush& b, Building building, Vec2 point) {
    const Field& f = b.field;
    const auto [at, side] = stand_of(b, building, point);
    const bool rising = f.job == building;
    const int stage = rising ? f.construction_stage() : 20;
    if (stage == 0) {
        survey(b, at, side, f.construction_site_prep);
        return;
    }
    if (building == Building::Headquarters && b.field.elapsed < SETTLED && !b.still) {
        const float height = height_of_landing(b);
        landing(b, at, side, height);
        if (height > 0) return;                        // still in the air: see `descent`
    }
    footing(b, at, side);
    b.canvas.ellipse(at + Vec2{0.065f, 0.035f} * side, 0.34f * side, 0.095f * side, {0, 0, 0.02f, 0.38f});
    if (building == Building::Headquarters) b.stand(b.art.yard.cell(7), at, side);
    else if (building == Building::Refinery) b.stand(b.art.yard.cell(3), at, side);
    else if (building == Building::Station) b.stand(b.art.roster.cell(5), at, side);
    else build_stage(b, building, at, side, stage, rising ? f.construction_fraction() : 1);
    if (building == Building::Workshop && f.training) assembly(b, at, side);
}

// The headquarters on its way down, above the clouds that it comes through.
void descent(const FieldBrush& b) {
    const float height = height_of_landing(b), time = b.field.elapsed;
    if (height <= 0) return;
    const auto [ground, side] = stand_of(b, Building::Headquarters, Field::BASE);
    const Vec2 at = ground - Vec2{0, height};
    for (float x : {-0.31f, 0.31f, 0.0f}) {
        const float flicker = 0.08f * std::sin(50 * time + 9 * x), deep = x == 0 ? 0.10f : 0.0f;
        const Vec2 nozzle = at + Vec2{x, deep - 0.04f} * side, flame[] = {nozzle + Vec2{0, (0.62f + flicker) * side}, nozzle};
        const Colour shades[] = {Colour::hex(0xff7a2a, 0), Colour::hex(0xffe2a8, 1)}, heart[] = {Colour::hex(0xffffff, 0), {1, 1, 1, 1}};
        const float widths[] = {0.03f * side, 0.20f * side}, core[] = {0.01f * side, 0.09f * side};
        b.glare(nozzle + Vec2{0, 0.15f * side}, 0.5f * side, Colour::hex(0xff9c4c, 0.8f));
        b.canvas.tapered(flame, shades, widths);
        b.canvas.tapered(flame, heart, core);
    }
    b.stand(b.art.yard.cell(7), at, side);
}

// Names stand above all pieces and the fog.
void caption(const FieldBrush& b, Building building, Vec2 point) {
    const Field& f = b.field;
    if (building == Building::Headquarters && height_of_landing(b) > 0) return;
    const auto [at, side] = stand_of(b, building, point);
    Vec2 below = name_below({at, side});
    const Vec2 bar = below + Vec2{0, 9};
    if (building == Building::Refinery && f.selection != Unit::Harvester && f.unloading <= 0) return;

    const bool rising = f.job == building;
    const int stage = rising ? f.construction_stage() : 0;
    Text name = tr((FieldOrders::plan_of(building) ? "surface.item." : "surface.mark.") + word_of(building));
    if (rising) name = stage > 0 ? name + fmt(" · %d/20", stage) : tr("surface.mark.survey");
    if (building == Building::Refinery) below.y = clear_of_headquarters(b, below, name);
    b.caption(below, name, building == Building::Station ? RED : rising ? CYAN : STONE);

    // what is hurt shows how much is left
    auto left = [&, wide = 0.7f * side](float share, const Colour& colour) { b.bar(bar, wide, share, colour); };
    if (building == Building::Headquarters && f.base_hp < 100) left(f.base_hp / 100, health_colour(f.base_hp));
    if (building == Building::Station && f.station_hp < Field::STATION_HP) left(f.station_hp / Field::STATION_HP, RED);
    if (building == Building::Relay && f.captured > 0) left(f.captured / FieldSim::beacon_time(f.mission), f.relay_delay > 0 ? RED : LIME);
}

void builders(const FieldBrush& b) {
    const Field& f = b.field;
    const Vec2 home = b.at(Field::BASE), site = b.at(f.drone_site);
    const std::vector<Vec2> drones = f.construction_drones();
    const float done = f.construction_fraction();
    for (int i = 0; i < 2; ++i) {
        if (drones.empty()) {
            b.stand(b.art.drones.cell(0), home + Vec2{(float(i) - 0.5f) * 0.16f, 0.02f} * b.span, 0.22f * b.span);
            continue;
        }
        const Vec2 ground = b.at(drones[size_t(i)]);
        const float away = ground.distance(home);
        const Vec2 fly = ground - Vec2{0, 0.13f * b.span + std::min(0.31f * b.span, 0.42f * away)};
        int frame = f.drone_state == Drones::Return ? 7 : ground.distance(site) < 0.57f * b.span ? 3 : 2;
        if (f.drone_state == Drones::Building) frame = b.still ? 4 : 4 + (int(4 * f.elapsed) + i) % 3;
        else if (away < 0.45f * b.span) frame = 1;
        b.canvas.ellipse(ground, 0.12f * b.span, 0.045f * b.span, {0, 0, 0, 0.27f});
        if (f.drone_state == Drones::Building) {
            const float turn = done * float(TAU) * 1.4f + float(i) * float(PI);
            const Vec2 tool = site + Vec2{0.22f * std::cos(turn), 0.075f * std::sin(turn) - 0.035f - 0.22f * done} * b.span;
            b.canvas.line(fly, fly.lerp(tool, 0.23f), STONE, 2.4f);
            const Vec2 ray[] = {fly.lerp(tool, 0.23f), tool};
            b.canvas.glow_line(ray, Colour::hex(0xaaf0ff, 0.9f), {{1.1f, 4}, {1, 0.3f}});
            if (!b.still) b.stamp(6, tool, 0.34f * b.span, 0.68f + 0.25f * std::sin(10 * f.elapsed + 2.1f * float(i)));
        }
        b.stand(b.art.drones.cell(frame), fly, 0.36f * b.span);
    }
}

}
