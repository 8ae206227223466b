// All that lies flat on the ground: light, tracks, scars, sites and the deposit. And the rival's lane.
#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "screens/planetary_ops/FieldBrush.h"

using namespace FieldColours;

namespace {

constexpr Colour DUST[] = {Colour::hex(0xc89972), Colour::hex(0xbed9e8), Colour::hex(0x899981), Colour::hex(0x88acb8),
                           Colour::hex(0xa69585), Colour::hex(0x9c8ba9), Colour::hex(0xabb1a6)};

// The veins of deuterium in the picture of each world's deposit.
const std::vector<Vec2> VEINS[] = {
    {{0.11f, 0.73f}, {0.25f, 0.7f}, {0.32f, 0.66f}, {0.35f, 0.58f}, {0.46f, 0.55f}, {0.61f, 0.52f}, {0.68f, 0.48f}, {0.71f, 0.41f}, {0.85f, 0.35f}},
    {{0.17f, 0.72f}, {0.28f, 0.65f}, {0.35f, 0.62f}, {0.41f, 0.55f}, {0.57f, 0.48f}, {0.64f, 0.4f}, {0.73f, 0.36f}, {0.83f, 0.31f}},
    {{0.22f, 0.63f}, {0.32f, 0.63f}, {0.43f, 0.65f}, {0.48f, 0.61f}, {0.58f, 0.58f}, {0.65f, 0.52f}, {0.76f, 0.48f}, {0.8f, 0.46f}},
    {{0.61f, 0.72f}, {0.7f, 0.66f}, {0.73f, 0.61f}, {0.69f, 0.56f}, {0.55f, 0.53f}, {0.43f, 0.52f}, {0.38f, 0.47f}, {0.53f, 0.44f}},
    {{0.17f, 0.72f}, {0.28f, 0.66f}, {0.35f, 0.59f}, {0.47f, 0.57f}, {0.56f, 0.55f}, {0.61f, 0.48f}, {0.71f, 0.42f}, {0.73f, 0.37f}},
    {{0.23f, 0.65f}, {0.34f, 0.59f}, {0.44f, 0.56f}, {0.53f, 0.47f}, {0.63f, 0.44f}, {0.7f, 0.38f}},
    {{0.17f, 0.66f}, {0.26f, 0.6f}, {0.31f, 0.53f}, {0.43f, 0.48f}, {0.47f, 0.43f}, {0.54f, 0.4f}, {0.59f, 0.34f}},
};

float faded(float age, float life) { return 1 - float(smoothstep(0, double(life), double(age))); }

// Lamps of everything that stands, headlights of everything that drives.
void lamps(const FieldBrush& b) {
    if (b.light.day >= 1) return;
    const Field& f = b.field;
    const Colour cool = {0.82f, 0.96f, 1}, amber = {1, 0.84f, 0.58f};
    b.pool(b.at(Field::BASE), 2.1f * b.span, amber);
    b.pool(b.at(Field::REFINERY), 1.2f * b.span, amber);
    if (f.workshop_done) b.pool(b.at(Field::WORKSHOP) + Vec2{0.15f, 0.1f} * b.span, 1.4f * b.span, amber);
    if (f.turret_done) b.pool(b.at(Field::TURRET), 1.2f * b.span, cool);
    if (f.relay_done) b.pool(b.at(Field::RELAY), 1.5f * b.span, {0.86f, 1, 0.74f});
    if (b.knows(Field::DEPOSIT)) b.pool(b.at(Field::DEPOSIT), 1.1f * b.span, {0.62f, 0.9f, 1, 0.7f});
    if (f.drone_state == "building") b.pool(b.at(f.drone_site), 1.5f * b.span, cool);
    for (const char* unit : {"harvester", "engineer", "guard", "reserve", "specialist"}) {
        const FieldMotion::Pose* pose = b.motion.pose(unit);
        if (!pose) continue;
        b.pool(b.at(pose->visual), 0.62f * b.span, {1, 0.95f, 0.85f, 0.7f});
        b.beam(b.at(pose->visual), pose->heading, 2.1f * b.span);
    }
    for (const Field::Hostile& hostile : f.hostiles)
        if (b.sees(hostile.pos)) b.pool(b.at(hostile.pos), 0.8f * b.span, {1, 0.42f, 0.50f, 0.9f});
    for (const FieldMotion::Burst& burst : b.motion.bursts) {
        const float left = 1 - (b.field.elapsed - burst.time) / burst.duration;
        if (left > 0 && b.sees(burst.destination)) b.pool(b.at(burst.destination), (burst.kind == "shot" ? 0.9f : 1.8f) * b.span, {1, 0.82f, 0.58f, left});
    }
}

void tracks(const FieldBrush& b) {
    const bool sand = b.field.biome == 0;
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
        b.canvas.ellipse(rise, radius, 0.46f * radius, (DUST[clamp(b.field.biome, 0, 6)] * b.light.ground).with_alpha(thick));
        b.lay(4, rise, {3 * radius, 1.5f * radius}, 0.9f * thick, along.angle());
    }
}

void works(const FieldBrush& b) {
    const Field& f = b.field;
    for (const FieldMotion::Mark& mark : b.motion.ground_marks) b.lay(2, b.at(mark.position), Vec2{1.1f, 0.55f} * b.span, 0.55f * faded(f.elapsed - mark.time, 12));
    if (!f.job.empty() && f.drone_state != "docked") {
        const float prepared = clamp(f.construction_site_prep, 0.0f, 1.0f);
        b.lay(0, b.at(f.drone_site), Vec2{1.75f, 0.86f} * b.span, 0.42f * prepared);
        b.lay(6, b.at(f.drone_site), Vec2{1.15f, 0.58f} * b.span, 0.45f * prepared);
    }
    if (f.training) b.lay(5, b.at(Field::WORKSHOP_GATE), Vec2{1, 0.46f} * b.span, 0.5f);
    if (f.reserve_ready && f.reserve_role == "foundry" && f.base_hp < 100 && f.reserve.distance(Field::BASE) < 0.22f)
        b.lay(7, b.at(f.reserve), Vec2{0.9f, 0.4f} * b.span, 0.35f);
}

void vein(const FieldBrush& b, bool charted) {
    const float tile = 1.15f * b.span;
    const Vec2 corner = b.at(Field::DEPOSIT) + Vec2{-0.5f * tile, 0.14f * b.span - 0.7f * tile};
    std::vector<Vec2> points = VEINS[clamp(b.field.biome, 0, 6)];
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

void rival_site(const FieldBrush& b, const Text& kind, Vec2 point) {
    if (!b.knows(point)) return;
    const Field::Lane& lane = *b.field.supply;
    const Vec2 at = b.at(point);
    const Text gate = lane.gate_state();
    const int shop = gate == "closed" ? 0 : gate == "exit" ? 2 : 1;
    const int cell = kind == "deposit" ? 4 : kind == "pad" ? 3 : kind == "shop" ? shop : lane.node_hp < Field::Lane::NODE_HP ? 6 : 5;
    b.shadow(at, 0.38f * b.span);
    b.stand(b.art.rival.cell(cell), at, 0.98f * b.span, 0.76f);
    faction(b, at + Vec2{0.2f, -0.4f} * b.span);
    if (kind == "pad" && lane.reserve_marker) b.canvas.rect({at.x + 8, at.y - 14, 10, 8}, GOLD);
    if (kind == "node" && lane.node_hp < Field::Lane::NODE_HP) b.bar(at + Vec2{0, 0.24f * b.span}, 0.62f * b.span, lane.node_hp / Field::Lane::NODE_HP, PLUM);
}

void collector(const FieldBrush& b) {
    const Field::Lane& lane = *b.field.supply;
    const Vec2 at = b.at(lane.pos), goal = lane.phase == "outbound" || lane.phase == "mining" ? Field::Lane::DEPOSIT : Field::Lane::PAD;
    const Vec2 way = goal - lane.pos;
    const int column = way.length() < 0.001f ? 0 : int(posmod(double(way.angle()), TAU) / (PI / 4)) % 8;
    int row = lane.phase == "unload" ? (lane.unload_left > Field::Lane::UNLOAD_TIME / 2 ? 4 : 5) : lane.cargo > 0 ? 2 : 0;
    if (!b.still && lane.phase != "unload") row += int(4 * lane.clock) % 2;
    b.shadow(at, 0.34f * b.span);
    b.stand(b.art.collector.cell(column, row), at, 1.15f * b.span, 0.76f);
    faction(b, at - Vec2{0, 0.46f * b.span});
    if (b.field.selection == "rival") b.ring(at, 0.44f * b.span, 0, float(TAU), PLUM);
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
    if (b.field.mission != "supply" || !b.field.supply) return;
    const Field::Lane& lane = *b.field.supply;
    const Vec2 from = b.at(Field::Lane::DEPOSIT), to = b.at(Field::Lane::PAD);
    if (b.knows(Field::Lane::DEPOSIT) && b.knows(Field::Lane::PAD)) {
        b.canvas.line(from, to, Colour::hex(0x1a1010, 0.20f), 0.34f * b.span);
        b.canvas.dashed(from, to, 7, PLUM.with_alpha(0.55f), 1.6f);
    }
    rival_site(b, "deposit", Field::Lane::DEPOSIT);
    rival_site(b, "pad", Field::Lane::PAD);
    rival_site(b, "shop", Field::Lane::SHOP);
    rival_site(b, "node", Field::Lane::NODE);

    if (lane.seen_now) {
        collector(b);
    } else if (lane.last_seen.x >= 0 && b.knows(lane.last_seen)) {
        const Vec2 at = b.at(lane.last_seen);
        b.canvas.polyline(std::vector<Vec2>{at - Vec2{0, 8}, at + Vec2{7, 0}, at + Vec2{0, 8}, at - Vec2{7, 0}}, PLUM.with_alpha(0.7f), 1.4f, true);
    }
    if (lane.light_alive && b.sees(lane.light_pos)) {
        const Vec2 at = b.at(lane.light_pos);
        b.shadow(at, 0.26f * b.span);
        b.stand(FieldArt::drive("reserve", "scout").cell(4, 0), at, 0.68f * b.span, 0.76f);
        faction(b, at - Vec2{0, 0.4f * b.span});
    }
}

// Where the engineer may build and where the relay belongs, with what it costs; bright once it can be paid.
void sites(const FieldBrush& b) {
    auto mark = [&](const Text& id, Vec2 point, const Colour& lit) {
        if (b.field.has(id)) return;
        const int price = FieldOrders::price(id);
        const Colour colour = b.field.balance >= price ? lit : STONE.with_alpha(0.8f);
        const Vec2 at = b.at(point);
        const float beat = b.still ? 0.5f : 0.5f + 0.5f * std::sin(2.6f * b.field.elapsed);
        b.canvas.ellipse(at, 0.32f * b.span, 0.32f * FieldBrush::SQUASH * b.span, colour.with_alpha(0.07f + 0.06f * beat));
        for (int i = 0; i < 4; ++i) b.ring(at, 0.32f * b.span, float(PI) * (0.5f * float(i) + 0.1f), float(PI) * (0.5f * float(i) + 0.4f), colour, 2);
        b.canvas.disc(at, 3, colour);
        b.caption(at + Vec2{0, 0.32f * b.span + 6}, tr("surface.item." + id) + fmt(" · %d", price), colour);
    };
    const bool engineer = b.field.selection == "engineer";
    if (engineer) mark("turret", Field::TURRET, CYAN);
    if (engineer) mark("workshop", Field::WORKSHOP, CYAN);
    const bool wanted = b.field.mission != "convoy" && b.field.mission != "relief" && b.field.mission != "siege";
    if (wanted || engineer) mark("relay", Field::RELAY, wanted ? LIME : CYAN);
}

// What the specialist has left on the field.
void help(const FieldBrush& b) {
    const Vec2 relay = b.at(Field::RELAY);
    if (b.field.crossing) b.dashed(b.at(Field::REFINERY), b.at(Field::DEPOSIT), 6, Colour::hex(0xd5f2ff, 0.8f), 3);
    const bool shield = b.field.biome == 3 && b.field.assistance_timer > 0;
    if (b.field.beacon || shield) b.ring(relay, 0.5f * b.span, 0, float(TAU), CYAN, 1.5f);
    if (shield && !b.still) b.stamp(3, relay - Vec2{0, 0.2f * b.span}, 1.3f * b.span, 0.4f);
    else if (b.field.beacon) b.stand(b.art.raiders.cell(5), relay + Vec2{0.3f, 0.07f} * b.span, 0.52f * b.span);
}

}
