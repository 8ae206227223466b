// All that lies flat on the ground: light, tracks, scars, sites and the deposit. And the rival's lane.
#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/planetary_ops/FieldCombat.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/WorldKinds.h"
#include "screens/planetary_ops/FieldBrush.h"

using namespace FieldColours;
using namespace Landing;
using Lane = SupplyLane;

namespace {

float faded(float age, float life) { return 1 - float(smoothstep(0, double(life), double(age))); }

// Lamps of everything that stands, headlights of everything that drives.
void lamps(const FieldBrush& b) {
    if (b.look.day >= 1) return;
    const Field& f = b.field;
    const Colour cool = {0.82f, 0.96f, 1}, amber = {1, 0.84f, 0.58f};
    b.pool(b.at(Field::BASE), 2.1f * b.span, amber);
    b.pool(b.at(Field::REFINERY), 1.2f * b.span, amber);
    if (f.workshop_done) b.pool(b.at(Field::WORKSHOP) + Vec2{0.15f, 0.1f} * b.span, 1.4f * b.span, amber);
    if (f.turret_done) b.pool(b.at(Field::TURRET), 1.2f * b.span, cool);
    if (f.relay_done) b.pool(b.at(Field::RELAY), 1.5f * b.span, {0.86f, 1, 0.74f});
    if (b.knows(Field::DEPOSIT)) b.pool(b.at(Field::DEPOSIT), 1.1f * b.span, {0.62f, 0.9f, 1, 0.7f});
    if (f.drone_state == Drones::Building) b.pool(b.at(f.drone_site), 1.5f * b.span, cool);
    for (Unit unit : {Unit::Harvester, Unit::Engineer, Unit::Guard, Unit::Reserve, Unit::Specialist}) {
        const FieldMotion::Pose* pose = b.motion.pose(unit);
        if (!pose) continue;
        b.pool(b.at(pose->visual), 0.62f * b.span, {1, 0.95f, 0.85f, 0.7f});
        b.beam(b.at(pose->visual), pose->heading, 2.1f * b.span);
    }
    for (const Field::Hostile& hostile : f.hostiles)
        if (b.sees(hostile.pos)) b.pool(b.at(hostile.pos), 0.8f * b.span, {1, 0.42f, 0.50f, 0.9f});
    for (const FieldMotion::Burst& burst : b.motion.bursts) {
        const float left = 1 - (b.field.elapsed - burst.time) / burst.duration;
        const float wide = burst.kind == FieldMotion::Sight::Shot ? 0.9f : 1.8f;
        if (left > 0 && b.sees(burst.destination)) b.pool(b.at(burst.destination), wide * b.span, {1, 0.82f, 0.58f, left});
    }
}

void tracks(const FieldBrush& b) {
    const bool sand = b.field.biome == WorldKinds::MARS;
    const float life = sand ? 9.0f : 15.0f;
    for (size_t i = 0; i < b.motion.tracks.size(); ++i) {
        const FieldMotion::Track& track = b.motion.tracks[i];
        const float age = b.field.elapsed - track.time;
        if (age >= life) continue;
        const float alpha = faded(age, life) * (sand ? 0.34f : 0.38f);
        const Vec2 at = b.at(track.position), along = (track.direction * b.size).normalized(), across = along.across();
        const float length = b.span * (track.heavy ? 0.78f : 0.72f), gauge = length * (track.heavy ? 0.14f : 0.11f);
        const Colour ink = Colour::hex(0x120d0c, alpha);
        const float rest = clamp(b.size.y * 0.02f, 4.0f, 9.0f) / 2;        // half way to the next print
        b.canvas.joints(Joint::Mitred);
        for (float side : {-1.0f, 1.0f}) {
            const Vec2 middle = at + across * Vec2{1, 0.8f} * (gauge * side);
            const float wide = length * (track.wheels ? 0.035f : track.heavy ? 0.10f : 0.075f);
            b.canvas.line(middle - along * rest, middle + along * rest, ink.faded(0.38f), wide);
            if (track.wheels) continue;
            const Vec2 half = across * (0.5f * wide), slant = along * (0.012f * length * side);
            b.canvas.line(middle - half - slant, middle + half + slant, ink.faded(0.75f), track.heavy ? 2.2f : 1.8f);
        }
        b.canvas.joints(Joint::Round);
        if (age < 0 || age >= 0.85f || b.still) continue;
        const float puff = age / 0.85f, radius = length * (0.06f + 0.17f * puff);
        const Vec2 rise = at - along * (0.14f * length) + Vec2{0.13f, -0.19f} * (b.span * puff);
        const float thick = 0.24f * (1 - puff) * float(smoothstep(0, 0.15, double(puff)));
        b.canvas.ellipse(rise, radius, 0.46f * radius, (b.look.dust * b.look.ground).with_alpha(thick));
        b.lay(4, rise, {3 * radius, 1.5f * radius}, 0.9f * thick, along.angle());
    }
}

void works(const FieldBrush& b) {
    const Field& f = b.field;
    for (const FieldMotion::Mark& mark : b.motion.ground_marks)
        b.lay(2, b.at(mark.position), Vec2{1.1f, 0.55f} * b.span, 0.55f * faded(f.elapsed - mark.time, 12));
    if (f.job != Building::None && f.drone_state != Drones::Docked) {
        const float prepared = clamp(f.construction_site_prep, 0.0f, 1.0f);
        b.lay(0, b.at(f.drone_site), Vec2{1.75f, 0.86f} * b.span, 0.42f * prepared);
        b.lay(6, b.at(f.drone_site), Vec2{1.15f, 0.58f} * b.span, 0.45f * prepared);
    }
    if (f.training) b.lay(5, b.at(Field::WORKSHOP_GATE), Vec2{1, 0.46f} * b.span, 0.5f);
    if (f.base_hp < 100 && FieldCombat::foundry_near(f)) b.lay(7, b.at(f.reserve), Vec2{0.9f, 0.4f} * b.span, 0.35f);
}

void vein(const FieldBrush& b, bool charted) {
    const float tile = 1.15f * b.span;
    const Vec2 corner = b.at(Field::DEPOSIT) + Vec2{-0.5f * tile, 0.14f * b.span - 0.7f * tile};
    std::vector<Vec2> points = b.look.vein;
    for (Vec2& point : points) point = corner + point * tile;
    const float strength = charted ? 0.52f : 0.88f;
    b.canvas.polyline(points, Colour::hex(0x58d0ff, 0.23f * strength), 3.6f);
    b.canvas.polyline(points, Colour::hex(0xd4f6ff, strength), 1.35f);
    if (charted || b.still) return;
    const double phase = posmod(0.52 * double(b.field.elapsed) + 0.25, double(points.size() - 1));
    const size_t piece = size_t(phase);
    const Vec2 fleck = points[piece].lerp(points[piece + 1], float(phase - double(piece)));
    b.canvas.disc(fleck, 7, Colour::hex(0x7fe0ff, 0.5f), Colour::hex(0x7fe0ff, 0));
    b.canvas.disc(fleck, 2, Colour::hex(0xf2fdff));
}

void deposit(const FieldBrush& b) {
    const Vec2 at = b.at(Field::DEPOSIT);
    if (!b.knows(Field::DEPOSIT)) return;
    b.lay(3, at, Vec2{1.5f, 0.76f} * b.span, 0.36f);
    b.stand(b.art.deposits.cell(b.field.biome), at + Vec2{0, 0.14f * b.span}, 1.15f * b.span);
    vein(b, !b.sees(Field::DEPOSIT));
    if (b.field.mining) b.canvas.dashed(b.at(Field::REFINERY), at, 6, GOLD.with_alpha(0.42f), 1.3f);
}

// The rival's sign: an arrow to the right, near white.
void faction(const FieldBrush& b, Vec2 at) { b.chevron(at + Vec2{4, 2}, {1, 0}, 8, Colour::hex(0xfff0e0), 2); }

void rival_site(const FieldBrush& b, int cell, Vec2 point) {
    if (!b.knows(point)) return;
    const Vec2 at = b.at(point);
    b.shadow(at, 0.38f * b.span);
    b.stand(b.art.rival.cell(cell), at, 0.98f * b.span, 0.76f);
    faction(b, at + Vec2{0.2f, -0.4f} * b.span);
}

void rival_sites(const FieldBrush& b, const Lane& lane) {
    using Gate = Lane::Gate;
    const Gate gate = lane.gate_state();
    const bool hurt = lane.node_hp < Lane::NODE_HP;
    rival_site(b, 4, Lane::DEPOSIT);
    rival_site(b, 3, Lane::PAD);
    const Vec2 pad = b.at(Lane::PAD);
    if (lane.reserve_marker && b.knows(Lane::PAD)) b.canvas.rect({pad.x + 8, pad.y - 14, 10, 8}, GOLD);
    rival_site(b, gate == Gate::Closed ? 0 : gate == Gate::Exit ? 2 : 1, Lane::SHOP);
    rival_site(b, hurt ? 6 : 5, Lane::NODE);
    if (hurt && b.knows(Lane::NODE)) b.bar(b.at(Lane::NODE) + Vec2{0, 0.24f * b.span}, 0.62f * b.span, lane.node_hp / Lane::NODE_HP, PLUM);
}

void collector(const FieldBrush& b) {
    const Lane& lane = *b.field.supply;
    const bool out = lane.phase == Lane::Phase::Outbound || lane.phase == Lane::Phase::Mining, unloads = lane.phase == Lane::Phase::Unload;
    const Vec2 at = b.at(lane.pos), way = (out ? Lane::DEPOSIT : Lane::PAD) - lane.pos;
    const int column = way.length() < 0.001f ? 0 : int(posmod(double(way.angle()), TAU) / (PI / 4)) % 8;
    int row = unloads ? (lane.unload_left > Lane::UNLOAD_TIME / 2 ? 4 : 5) : lane.cargo > 0 ? 2 : 0;
    if (!b.still && !unloads) row += int(4 * lane.clock) % 2;
    b.shadow(at, 0.34f * b.span);
    b.stand(b.art.collector.cell(column, row), at, 1.15f * b.span, 0.76f);
    faction(b, at - Vec2{0, 0.46f * b.span});
    if (b.field.selection == Unit::Rival) b.ring(at, 0.44f * b.span, 0, float(TAU), PLUM);
}

}

namespace FieldDrawing {

void ground(const FieldBrush& b) {
    lamps(b);
    tracks(b);
    works(b);
    deposit(b);
}

// Its road is drawn too: who reads the road can lie in wait beside it.
void rival(const FieldBrush& b) {
    if (!b.field.supply) return;
    const Lane& lane = *b.field.supply;
    const Vec2 from = b.at(Lane::DEPOSIT), to = b.at(Lane::PAD);
    if (b.knows(Lane::DEPOSIT) && b.knows(Lane::PAD)) {
        b.canvas.line(from, to, Colour::hex(0x1a1010, 0.20f), 0.34f * b.span);
        b.canvas.dashed(from, to, 7, PLUM.with_alpha(0.55f), 1.6f);
    }
    rival_sites(b, lane);

    if (lane.seen_now) {
        collector(b);
    } else if (lane.last_seen.x >= 0 && b.knows(lane.last_seen)) {
        const Vec2 at = b.at(lane.last_seen);
        const Vec2 rhombus[] = {at - Vec2{0, 8}, at + Vec2{7, 0}, at + Vec2{0, 8}, at - Vec2{7, 0}};
        b.canvas.polyline(rhombus, PLUM.with_alpha(0.7f), 1.4f, true);
    }
    if (lane.light_alive && b.sees(lane.light_pos)) {
        const Vec2 at = b.at(lane.light_pos);
        b.shadow(at, 0.26f * b.span);
        b.stand(FieldArt::drive(Unit::Reserve, Vehicle::Scout).cell(4, 0), at, 0.68f * b.span, 0.76f);
        faction(b, at - Vec2{0, 0.4f * b.span});
    }
}

// Where the engineer may build and where the relay belongs, with what it costs; bright once it can be paid.
void sites(const FieldBrush& b) {
    const bool wanted = FieldSim::goal_of(b.field.mission).seconds > 0, engineer = b.field.selection == Unit::Engineer;
    for (const FieldOrders::Plan& plan : FieldOrders::STRUCTURES) {
        const bool asked = wanted && plan.building == Building::Relay;
        if (b.field.has(plan.building) || !(asked || engineer)) continue;
        const Colour colour = b.field.balance < plan.price ? STONE.with_alpha(0.8f) : asked ? LIME : CYAN;
        const Vec2 at = b.at(plan.site);
        const float beat = b.still ? 0.5f : 0.5f + 0.5f * std::sin(2.6f * b.field.elapsed);
        b.canvas.ellipse(at, 0.32f * b.span, 0.32f * FieldBrush::SQUASH * b.span, colour.with_alpha(0.07f + 0.06f * beat));
        for (float turn : {0.1f, 0.6f, 1.1f, 1.6f}) b.ring(at, 0.32f * b.span, float(PI) * turn, float(PI) * (turn + 0.3f), colour, 2);
        b.canvas.disc(at, 3, colour);
        b.caption(at + Vec2{0, 0.32f * b.span + 6}, tr("surface.item." + word_of(plan.building)) + fmt(" · %d", plan.price), colour);
    }
}

// What the specialist has left on the field.
void help(const FieldBrush& b) {
    const Vec2 relay = b.at(Field::RELAY);
    if (b.field.crossing) b.dashed(b.at(Field::REFINERY), b.at(Field::DEPOSIT), 6, Colour::hex(0xd5f2ff, 0.8f), 3);
    const bool shield = b.field.shielded();
    if (b.field.beacon || shield) b.ring(relay, 0.5f * b.span, 0, float(TAU), CYAN, 1.5f);
    if (shield && !b.still) b.stamp(3, relay - Vec2{0, 0.2f * b.span}, 1.3f * b.span, 0.4f);
    else if (b.field.beacon) b.stand(b.art.raiders.cell(5), relay + Vec2{0.3f, 0.07f} * b.span, 0.52f * b.span);
}

}
