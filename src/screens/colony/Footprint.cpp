#include "screens/colony/Footprint.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "kit/Type.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/materials/MaterialsLogic.h"

#include <cmath>
#include <numbers>

namespace {

using Motion = Footprint::Motion;

constexpr double PI = std::numbers::pi;
constexpr Vec2 SHADOW_WAY = {0.85f, 0.55f};
constexpr Colour SHADOW = {0, 0, 0.02f, 0.42f}, WHITE = {1, 1, 1, 1}, CLEAR_BLACK = {0, 0, 0, 0.5f};

constexpr Colour shade(uint32_t rrggbb) { return Colour::hex(rrggbb); }
constexpr Colour CONCRETE = shade(0x8f949b), PALE = shade(0xd3d6da), HOLE = shade(0x0c0e11), YARD = shade(0x3b5a2b), TREE = shade(0x5b8a3a),
                 WATER = shade(0x0d3442), SOLAR = shade(0x1b2f5c), WING = shade(0xa29d95), AMBER = shade(0xffb04a), RED = shade(0xff3b30), CYAN = shade(0x58d0ff),
                 EMBER = shade(0xff7a2e), VIOLET = shade(0xb07aff);

// Places are shares of the room, lengths and heights shares of its shorter side.
class Sketch {
public:
    Sketch(const Rect& room, const Colour& accent, int64_t seed) : room_(room), size_(std::min(room.w, room.h)), accent_(accent), seed_(seed) {}

    Footprint finish() { return {body_.finish(), shadow_.finish(), std::move(items_)}; }

    void building(const Text& id);

private:
    Vec2 at(double u, double v) const { return {room_.x + float(u) * room_.w, room_.y + float(v) * room_.h}; }
    Rect part(double ua, double va, double ub, double vb) const { return {at(ua, va), at(ub, vb) - at(ua, va)}; }
    float far(double share) const { return float(share) * size_; }
    float thin(double share, double least = 1) const { return std::max(float(least), far(share)); }
    float chance(int64_t a, int64_t b) const { return float(std::abs(hash_numbers({a, b, seed_}) % 1000)) / 1000; }
    void move(Motion motion, Vec2 where, double radius, const Colour& colour, double phase = 0) { items_.push_back({motion, where, float(radius), colour, float(phase)}); }

    // Shapes.
    void cast(const Rect& rect, double height);
    void cast(Vec2 centre, float radius, double height);
    void disc(double u, double v, double radius, const Colour& colour) { body_.disc(at(u, v), far(radius), colour); }
    void ring(double u, double v, double radius, const Colour& colour, double width) { body_.circle(at(u, v), far(radius), colour, thin(width)); }
    Rect box(double ua, double va, double ub, double vb, double height, const Colour& colour);
    Vec2 cylinder(double u, double v, double radius, double height, const Colour& colour);
    void cooling_tower(double u, double v, double radius, double height);
    void chimney(double u, double v, double radius, double height);
    void roof_units(const Rect& roof, int count, const Colour& colour);
    void lights(Vec2 a, Vec2 b, int count, const Colour& colour);
    struct Place { double u, v; };
    void pipe(std::initializer_list<Place> points, const Colour& colour = shade(0x8a9099));
    void pit(double u, double v, double radius);
    void heap(double u, double v, double radius, const Colour& colour);
    void rig(double u, double v, double radius);
    void courtyard(double ua, double va, double ub, double vb, double height);
    void platform(double radius, const Colour& colour);
    void helipad(double u, double v, double radius);
    void containers(double u, double v, int rows, int columns, double wide, double high);

    // Buildings.
    void command();
    void mine();
    void water_intake();
    void gas_siphon();
    void he3();
    void exotic();
    void smelter();
    void settlement();
    void habitat();
    void cyborg();
    void hydroponics();
    void recycler();
    void atmo();
    void med();
    void life_dome();
    void research();
    void observatory();
    void dish();
    void landing();
    void depot();
    void port();
    void turret();
    void shield();
    void bunker();
    void solar();
    void geothermal();
    void power_he3();
    void fusion();
    void plasma();
    void school();
    void council_hall();
    void plain();
    void metal_mine(const Text& id, const Text& material);

    struct Plan {
        const char* id;
        void (Sketch::*draw)();
    };
    static const Plan PLANS[];

    Rect room_;
    float size_;
    Colour accent_;
    int64_t seed_;
    Canvas body_, shadow_;
    std::vector<Footprint::Item> items_;
};

const Sketch::Plan Sketch::PLANS[] = {
    {"command_center", &Sketch::command},       {"mine", &Sketch::mine},                   {"water_intake", &Sketch::water_intake},
    {"gas_siphon", &Sketch::gas_siphon},        {"he3_extractor", &Sketch::he3},           {"exotic_probe", &Sketch::exotic},
    {"alloy_smelter", &Sketch::smelter},        {"colony_settlement", &Sketch::settlement}, {"habitat_module", &Sketch::habitat},
    {"cyborg_foundry", &Sketch::cyborg},        {"hydroponics", &Sketch::hydroponics},     {"bio_lab", &Sketch::hydroponics},
    {"water_recycler", &Sketch::recycler},      {"atmo_processor", &Sketch::atmo},         {"med_bay", &Sketch::med},
    {"life_dome", &Sketch::life_dome},          {"research_complex", &Sketch::research},   {"observatory", &Sketch::observatory},
    {"kepler_scope", &Sketch::dish},            {"space_elevator", &Sketch::dish},         {"landing_pad", &Sketch::landing},
    {"depot", &Sketch::depot},                  {"transport_hub", &Sketch::port},          {"turret", &Sketch::turret},
    {"shield_gen", &Sketch::shield},            {"bunker", &Sketch::bunker},               {"fortress", &Sketch::bunker},
    {"power_solar", &Sketch::solar},            {"power_geothermal", &Sketch::geothermal}, {"power_he3", &Sketch::power_he3},
    {"power_fusion", &Sketch::fusion},          {"plasma_condenser", &Sketch::plasma},     {"fuel_separator", &Sketch::recycler},
    {"deep_core_drill", &Sketch::mine},         {"school", &Sketch::school},               {"reading_room", &Sketch::observatory},
    {"council_hall", &Sketch::council_hall},
};


void Sketch::building(const Text& id) {
    const Record materials = ColonyLogic::building(id).record("effect").record("mat_produces");
    if (!materials.empty()) return metal_mine(id, materials.first());
    for (const Plan& plan : PLANS)
        if (id == plan.id) return (this->*plan.draw)();
    plain();
}

void Sketch::cast(const Rect& r, double height) {
    const Vec2 d = SHADOW_WAY * far(height);
    const Vec2 corners[] = {r.position(), {r.right(), r.y}, Vec2{r.right(), r.y} + d, r.end() + d, Vec2{r.x, r.bottom()} + d, {r.x, r.bottom()}};
    shadow_.polygon(corners, SHADOW);
}

void Sketch::cast(Vec2 centre, float radius, double height) {
    const Vec2 d = SHADOW_WAY * far(height);
    const float side = Vec2{d.y, -d.x}.angle();
    std::vector<Vec2> capsule;
    for (int i = 0; i < 10; ++i) capsule.push_back(centre + Vec2::from_angle(side + float(PI + PI * i / 9), radius));
    for (int i = 0; i < 10; ++i) capsule.push_back(centre + d + Vec2::from_angle(side + float(PI * i / 9), radius));
    shadow_.polygon(capsule, SHADOW);
}

Rect Sketch::box(double ua, double va, double ub, double vb, double height, const Colour& colour) {
    const Rect r = part(ua, va, ub, vb);
    cast(r, height);
    body_.rect(r, colour);
    const float front = std::min(0.18f * r.h, std::max(1.0f, 0.1f * far(height)));
    body_.rect({r.x, r.bottom() - front, r.w, front}, colour.darkened(0.34f));
    const Vec2 light[] = {{r.x, r.bottom()}, r.position(), {r.right(), r.y}}, dark[] = {{r.right(), r.y}, r.end(), {r.x, r.bottom()}};
    body_.polyline(light, colour.lightened(0.28f), thin(0.018));
    body_.polyline(dark, colour.darkened(0.4f), thin(0.018));
    return r;
}

Vec2 Sketch::cylinder(double u, double v, double radius, double height, const Colour& colour) {
    const Vec2 c = at(u, v);
    const float r = far(radius);
    cast(c, r, height);
    body_.disc(c, r, colour.darkened(0.35f));
    body_.disc(c - Vec2{0.1f * r, 0.1f * r}, 0.84f * r, colour);
    body_.arc(c, 0.72f * r, float(1.05 * PI), float(1.45 * PI), colour.lightened(0.45f), std::max(1.0f, 0.14f * r));
    return c;
}

void Sketch::cooling_tower(double u, double v, double radius, double height) {
    const Vec2 c = at(u, v);
    const float r = far(radius);
    cast(c, r, height);
    body_.disc(c, r, shade(0xa9a59b));
    body_.disc(c + Vec2{0.06f * r, 0.06f * r}, 0.66f * r, HOLE);
    body_.arc(c, 0.83f * r, float(PI), float(1.6 * PI), shade(0xd8d4ca), std::max(1.0f, 0.16f * r));
    move(Motion::Smoke, c, 0.5f * r, WHITE, 3 * chance(int64_t(c.x), int64_t(c.y)));
}

void Sketch::chimney(double u, double v, double radius, double height) {
    const Vec2 c = at(u, v);
    const float r = far(radius);
    cast(c, r, height);
    body_.disc(c, r, shade(0x6c6f74));
    body_.disc(c, 0.55f * r, HOLE);
    move(Motion::Smoke, c, 0.9f * r, WHITE, 3 * chance(int64_t(c.x), int64_t(c.y)));
}

void Sketch::roof_units(const Rect& roof, int count, const Colour& colour) {
    const float s = 0.16f * std::min(roof.w, roof.h);
    for (int i = 0; i < count; ++i)
        body_.rect({roof.x + roof.w * (0.2f + 0.6f * chance(i, 1)), roof.y + roof.h * (0.2f + 0.6f * chance(i, 2)), s, 0.8f * s}, colour);
}

void Sketch::lights(Vec2 a, Vec2 b, int count, const Colour& colour) {
    std::vector<Vec2> dashes;
    for (int i = 0; i < count; ++i) {
        const Vec2 from = a.lerp(b, (float(i) + 0.5f) / float(count));
        dashes.insert(dashes.end(), {from, from + (b - a).normalized() * 2});
    }
    body_.segments(dashes, colour, thin(0.025, 1.5));
}

void Sketch::pipe(std::initializer_list<Place> points, const Colour& colour) {
    std::vector<Vec2> way;
    for (Place p : points) way.push_back(at(p.u, p.v));
    body_.polyline(way, CLEAR_BLACK, thin(0.05, 2));
    body_.polyline(way, colour, thin(0.028));
}

void Sketch::pit(double u, double v, double radius) {
    const Colour terraces[] = {shade(0x575349), shade(0x48443c), shade(0x3a3731), shade(0x2b2925)};
    for (int i = 0; i < 4; ++i) body_.disc(at(u, v) + Vec2{1, 1} * far(0.01 * i), far(radius * (1 - 0.22 * i)), terraces[i]);
}

void Sketch::heap(double u, double v, double radius, const Colour& colour) {
    const Vec2 c = at(u, v);
    const float r = far(radius);
    cast(c, r, 0.25);
    body_.disc(c, r, colour.darkened(0.3f));
    body_.disc(c - Vec2{0.2f * r, 0.2f * r}, 0.6f * r, colour);
    body_.disc(c - Vec2{0.35f * r, 0.35f * r}, 0.22f * r, colour.lightened(0.35f));
}

void Sketch::rig(double u, double v, double radius) {
    const Vec2 c = at(u, v);
    const float r = far(radius);
    const Rect frame(c - Vec2{r, r}, {2 * r, 2 * r});
    cast(frame, 0.55);
    body_.rect(frame, shade(0x3f444b));
    body_.line(frame.position(), frame.end(), shade(0xb9a060), thin(0.02));
    body_.line({frame.right(), frame.y}, {frame.x, frame.bottom()}, shade(0xb9a060), thin(0.02));
    body_.rect_outline(frame, shade(0xd8b860), thin(0.022));
    body_.disc(c, 0.4f * r, shade(0x22252a));
    move(Motion::Rotor, c, 0.7f * r, accent_.mix(WHITE, 0.4f).with_alpha(0.95f), 7 * u);
}

// Homes round a lawn; some leave one side open.
void Sketch::courtyard(double ua, double va, double ub, double vb, double height) {
    const Rect r = part(ua, va, ub, vb);
    const float t = 0.26f * std::min(r.w, r.h);
    cast(r, height);
    body_.rect(r.grown(-t / 2), YARD);
    const float right = (r.h - 2 * t) * (chance(int64_t(r.x), int64_t(r.y)) < 0.35f ? 0.45f : 1);
    body_.rect({r.x, r.y, r.w, t}, WING);
    body_.rect({r.x, r.bottom() - t, r.w, t}, WING.darkened(0.08f));
    body_.rect({r.x, r.y + t, t, r.h - 2 * t}, WING);
    body_.rect({r.right() - t, r.y + t, t, right}, WING.darkened(0.08f));
    body_.rect_outline(r, WING.darkened(0.3f));

    const Rect lawn = r.grown(-t);
    body_.rect_outline(lawn, accent_.with_alpha(0.75f));
    for (int i = 0; i < 3; ++i)
        body_.disc({lawn.x + lawn.w * (0.25f + 0.5f * chance(i, 5 + int64_t(r.x))), lawn.y + lawn.h * (0.25f + 0.5f * chance(i, 6 + int64_t(r.x)))}, std::max(1.5f, 0.32f * t), TREE);
    lights(r.position() + Vec2{t / 2, t / 2}, {r.right() - t / 2, r.y + t / 2}, 5, accent_.with_alpha(0.85f));
}

void Sketch::platform(double radius, const Colour& colour) {
    std::vector<Vec2> corners;
    for (int i = 0; i < 6; ++i) corners.push_back(at(0.5, 0.5) + Vec2::from_angle(float(i * PI / 3), far(radius)));
    cast(at(0.5, 0.5), far(0.9 * radius), 0.15);
    body_.polygon(corners, colour);
    body_.polyline(corners, colour.lightened(0.3f), thin(0.02), true);
}

void Sketch::helipad(double u, double v, double radius) {
    const Vec2 c = at(u, v);
    const float r = far(radius), x = 0.31f * r, y = 0.38f * r;
    body_.disc(c, r, shade(0x2a2e34));
    body_.circle(c, 0.85f * r, shade(0xe0c040), thin(0.015));
    const Vec2 letter[] = {c + Vec2{-x, -y}, c + Vec2{-x, y}, c + Vec2{x, -y}, c + Vec2{x, y}, c - Vec2{x, 0}, c + Vec2{x, 0}};
    body_.segments(letter, shade(0xe8e8e8), thin(0.02));
}

void Sketch::containers(double u, double v, int rows, int columns, double wide, double high) {
    const Colour colours[] = {shade(0x8a8f96), shade(0xd9772e), shade(0x3b6ea8), shade(0xb4b8be), shade(0x5a8a6a)};
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            box(u + wide * column, v + high * row, u + wide * (column + 0.88), v + high * (row + 0.8), 0.12, colours[int(5 * chance(row, column)) % 5]);
}


void Sketch::command() {
    box(0.04, 0.06, 0.96, 0.94, 0.06, shade(0x5b6068));
    const Rect hall = box(0.1, 0.12, 0.6, 0.56, 0.42, shade(0x9aa0a8));
    roof_units(hall, 4, shade(0xc3c8ce));
    lights({hall.x + 3, hall.bottom() - 3}, hall.end() - Vec2{3, 3}, 6, accent_.with_alpha(0.9f));
    box(0.1, 0.62, 0.42, 0.9, 0.18, shade(0x7d838b));
    const Vec2 tower = cylinder(0.72, 0.36, 0.17, 0.85, shade(0xc4c9cf));
    disc(0.72, 0.36, 0.1, shade(0x1c2a33));
    ring(0.72, 0.36, 0.13, accent_.with_alpha(0.9f), 0.02);
    move(Motion::Rotor, tower, far(0.08), shade(0xe6edf3));
    helipad(0.72, 0.76, 0.13);
    move(Motion::Blink, at(0.06, 0.08), 1.6, RED);
    move(Motion::Blink, at(0.94, 0.92), 1.6, RED, 1.5);
    move(Motion::Blink, tower, 1.8, accent_, 0.7);
}

void Sketch::mine() {
    pit(0.38, 0.42, 0.34);
    disc(0.4, 0.44, 0.06, HOLE);
    std::vector<Vec2> ramp;
    for (int i = 0; i < 24; ++i) ramp.push_back(at(0.38, 0.42) + Vec2::from_angle(float(i * 0.42), far(0.32 - 0.011 * i)));
    body_.polyline(ramp, shade(0x8a7a5a), thin(0.025));
    move(Motion::Rotor, at(0.4, 0.44), far(0.1), accent_.lightened(0.3f));
    box(0.7, 0.1, 0.94, 0.44, 0.5, CONCRETE);
    pipe({{0.58, 0.6}, {0.82, 0.6}, {0.82, 0.74}});
    cylinder(0.8, 0.78, 0.13, 0.35, shade(0xb9a584));
    move(Motion::Blink, at(0.72, 0.13), 1.8, AMBER);
}

void Sketch::water_intake() {
    disc(0.36, 0.4, 0.28, shade(0x6a7078));
    disc(0.36, 0.4, 0.24, WATER);
    body_.arc(at(0.36, 0.4), far(0.18), float(PI), float(1.5 * PI), CYAN.with_alpha(0.6f), thin(0.02));
    move(Motion::Pulse, at(0.36, 0.4), far(0.18), CYAN);
    box(0.66, 0.12, 0.92, 0.36, 0.3, CONCRETE);
    pipe({{0.5, 0.56}, {0.5, 0.74}, {0.66, 0.74}});
    cylinder(0.7, 0.56, 0.11, 0.6, shade(0x7fa6c8));
    cylinder(0.76, 0.82, 0.12, 0.6, shade(0x7fa6c8));
}

void Sketch::gas_siphon() {
    pipe({{0.2, 0.34}, {0.8, 0.34}});
    for (double u : {0.2, 0.5, 0.8}) cylinder(u, 0.34, 0.13, 0.5, PALE);
    box(0.1, 0.62, 0.56, 0.88, 0.2, CONCRETE);
    chimney(0.76, 0.74, 0.09, 0.9);
    move(Motion::Blink, at(0.76, 0.74), 2, EMBER);
}

void Sketch::he3() {
    const Vec2 c = cylinder(0.4, 0.5, 0.32, 0.35, shade(0x8f969f));
    disc(0.4, 0.5, 0.2, shade(0x151b24));
    ring(0.4, 0.5, 0.22, accent_, 0.025);
    move(Motion::Glow, c, far(0.18), CYAN);
    pipe({{0.7, 0.5}, {0.85, 0.5}});
    for (double v : {0.16, 0.38, 0.62, 0.84}) cylinder(0.86, v, 0.08, 0.3, PALE);
}

void Sketch::exotic() {
    platform(0.4, shade(0x3a3f4a));
    disc(0.5, 0.5, 0.2, HOLE);
    move(Motion::Glow, at(0.5, 0.5), far(0.2), shade(0xd87dff));
    move(Motion::Pulse, at(0.5, 0.5), far(0.2), shade(0xd87dff));
    for (Vec2 p : {Vec2{0.5f, 0.1f}, Vec2{0.14f, 0.76f}, Vec2{0.86f, 0.76f}}) cylinder(p.x, p.y, 0.05, 0.8, shade(0xa9a0b8));
}

void Sketch::smelter() {
    const Rect hall = box(0.06, 0.1, 0.66, 0.56, 0.4, shade(0x6e6a68));
    body_.line({hall.x, hall.center().y}, {hall.right(), hall.center().y}, shade(0x8e8a86), thin(0.02));
    body_.rect({hall.x + 0.1f * hall.w, hall.y + 0.66f * hall.h, 0.8f * hall.w, 0.14f * hall.h}, EMBER);
    move(Motion::Glow, at(0.36, 0.43), far(0.16), EMBER);
    chimney(0.78, 0.2, 0.08, 0.9);
    chimney(0.78, 0.44, 0.08, 0.9);
    pipe({{0.2, 0.56}, {0.2, 0.68}, {0.9, 0.68}, {0.9, 0.5}});
    pipe({{0.5, 0.56}, {0.5, 0.74}});
    for (double u : {0.16, 0.38, 0.6, 0.82}) cylinder(u, 0.84, 0.08, 0.3, shade(0x9aa0a8));
}

void Sketch::settlement() {
    courtyard(0.04, 0.06, 0.48, 0.48, 0.3);
    courtyard(0.54, 0.06, 0.96, 0.44, 0.45);
    courtyard(0.04, 0.54, 0.44, 0.94, 0.38);
    const Rect park = part(0.52, 0.52, 0.96, 0.94);
    body_.rect(park, YARD);
    body_.line(park.position(), park.end(), shade(0xb0a488), thin(0.03));
    body_.line({park.right(), park.y}, {park.x, park.bottom()}, shade(0xb0a488), thin(0.03));
    disc(0.74, 0.73, 0.08, WATER.lightened(0.15f));
    for (Vec2 p : {Vec2{0.6f, 0.72f}, Vec2{0.88f, 0.7f}, Vec2{0.74f, 0.58f}, Vec2{0.73f, 0.88f}}) disc(p.x, p.y, 0.05, TREE);
}

void Sketch::habitat() {
    courtyard(0.05, 0.05, 0.47, 0.47, 0.3);
    courtyard(0.53, 0.05, 0.95, 0.47, 0.45);
    courtyard(0.05, 0.53, 0.47, 0.95, 0.4);
    courtyard(0.53, 0.53, 0.95, 0.95, 0.25);
    move(Motion::Blink, at(0.5, 0.5), 1.8, accent_, 6 * chance(1, 1));
}

void Sketch::cyborg() {
    const Rect hall = box(0.06, 0.08, 0.94, 0.44, 0.4, shade(0x70747c));
    for (int i = 0; i < 6; ++i) body_.rect({hall.x + hall.w * (0.04f + 0.16f * float(i)), hall.y + 0.2f * hall.h, 0.06f * hall.w, 0.5f * hall.h}, EMBER.with_alpha(0.85f));
    box(0.06, 0.5, 0.34, 0.92, 0.2, CONCRETE);
    for (double v : {0.62, 0.82}) {
        body_.line(at(0.4, v), at(0.94, v), shade(0x2a2e34), thin(0.07));
        body_.line(at(0.4, v), at(0.94, v), shade(0x8a9099), thin(0.02));
    }
    for (double u : {0.5, 0.68, 0.86}) move(Motion::Arm, at(u, 0.72), far(0.12), shade(0xe8b23c), 5 * u);
    move(Motion::Glow, at(0.5, 0.26), far(0.2), EMBER);
}

void Sketch::hydroponics() {
    for (int i = 0; i < 3; ++i) {
        const double u = 0.07 + 0.3 * i;
        const Rect house = box(u, 0.08, u + 0.26, 0.92, 0.15, shade(0x5f8f86));
        for (int strut = 1; strut < 8; ++strut) body_.line({house.x, house.y + house.h * float(strut) / 8}, {house.right(), house.y + house.h * float(strut) / 8}, WHITE.with_alpha(0.3f));
        body_.rect({house.center().x - 0.14f * house.w, house.y + 3, 0.28f * house.w, house.h - 6}, shade(0x8be05a).with_alpha(0.75f));
    }
}

void Sketch::recycler() {
    for (double u : {0.28, 0.74}) {
        disc(u, 0.34, 0.21, shade(0x767c84));
        disc(u, 0.34, 0.18, WATER);
        move(Motion::Rotor, at(u, 0.34), far(0.17), PALE, 4 * u);
    }
    const Rect hall = box(0.08, 0.68, 0.92, 0.9, 0.2, CONCRETE);
    lights({hall.x + 4, hall.center().y}, {hall.right() - 4, hall.center().y}, 7, accent_);
}

void Sketch::atmo() {
    box(0.08, 0.08, 0.92, 0.92, 0.35, shade(0x858b93));
    for (double u : {0.31, 0.69})
        for (double v : {0.31, 0.69}) {
            disc(u, v, 0.15, HOLE);
            ring(u, v, 0.15, PALE, 0.02);
            move(Motion::Rotor, at(u, v), far(0.13), PALE, 3 * u + v);
        }
    move(Motion::Glow, at(0.5, 0.5), far(0.2), CYAN);
}

void Sketch::med() {
    box(0.08, 0.1, 0.62, 0.9, 0.35, PALE);
    body_.rect(part(0.29, 0.32, 0.41, 0.68), shade(0xe0455a));
    body_.rect(part(0.17, 0.43, 0.53, 0.57), shade(0xe0455a));
    helipad(0.8, 0.5, 0.15);
    move(Motion::Blink, at(0.8, 0.28), 1.8, RED);
}

void Sketch::life_dome() {
    cast(at(0.5, 0.5), far(0.42), 0.3);
    disc(0.5, 0.5, 0.43, shade(0x8d949c));
    disc(0.5, 0.5, 0.39, YARD);
    disc(0.62, 0.56, 0.1, WATER.lightened(0.2f));
    for (int i = 0; i < 9; ++i) {
        const Vec2 tree = at(0.5, 0.5) + Vec2::from_angle(float(i) * 2.4f, far(0.1 + 0.025 * i));
        body_.disc(tree, far(0.05), TREE.darkened(0.2f * chance(i, 9)));
    }
    for (int i = 0; i < 6; ++i) {
        const Vec2 rib = Vec2::from_angle(float(i * PI / 6), far(0.39));
        body_.line(at(0.5, 0.5) - rib, at(0.5, 0.5) + rib, WHITE.with_alpha(0.22f));
    }
    disc(0.4, 0.36, 0.16, WHITE.with_alpha(0.14f));
    ring(0.5, 0.5, 0.41, accent_, 0.025);
}

void Sketch::research() {
    box(0.06, 0.06, 0.44, 0.94, 0.4, shade(0xa4a9b4));
    const Rect wing = box(0.44, 0.58, 0.94, 0.94, 0.3, shade(0x8f95a2));
    lights({wing.x + 4, wing.center().y}, {wing.right() - 4, wing.center().y}, 6, accent_);
    body_.rect(part(0.48, 0.4, 0.62, 0.54), shade(0x2f6ea8));
    cylinder(0.76, 0.28, 0.17, 0.25, PALE);
    move(Motion::Sweep, at(0.76, 0.28), far(0.15), accent_.lightened(0.3f));
}

void Sketch::observatory() {
    const Vec2 dome = cylinder(0.44, 0.46, 0.34, 0.5, PALE);
    body_.line(dome, dome + Vec2::from_angle(-0.7f, far(0.3)), HOLE, thin(0.08));
    box(0.74, 0.62, 0.95, 0.92, 0.2, CONCRETE);
    move(Motion::Blink, dome, 2, accent_);
}

void Sketch::dish() {
    const Vec2 c = cylinder(0.5, 0.5, 0.42, 0.4, shade(0xb9c2ce));
    for (int i = 0; i < 12; ++i) body_.line(c, c + Vec2::from_angle(float(i * PI / 6), far(0.36)), shade(0x6c7684), thin(0.012));
    ring(0.5, 0.5, 0.24, shade(0x6c7684), 0.015);
    disc(0.5, 0.5, 0.08, shade(0x1c222b));
    move(Motion::Sweep, c, far(0.34), accent_);
    move(Motion::Blink, c, 2, accent_.lightened(0.4f));
}

void Sketch::landing() {
    box(0.06, 0.06, 0.94, 0.94, 0.05, shade(0x454b54));
    ring(0.5, 0.5, 0.38, shade(0xe0c040), 0.018);
    ring(0.5, 0.5, 0.3, WHITE.with_alpha(0.5f), 0.012);
    const Vec2 craft[] = {at(0.5, 0.22), at(0.58, 0.5), at(0.76, 0.66), at(0.56, 0.66), at(0.5, 0.74), at(0.44, 0.66), at(0.24, 0.66), at(0.42, 0.5)};
    std::vector<Vec2> cast_shape;
    for (Vec2 p : craft) cast_shape.push_back(p + SHADOW_WAY * far(0.08));
    body_.polygon(cast_shape, SHADOW);
    body_.polygon(craft, PALE);
    move(Motion::Glow, at(0.5, 0.74), far(0.06), CYAN);
    for (int i = 0; i < 4; ++i) move(Motion::Blink, at(i % 2 ? 0.9 : 0.1, i / 2 ? 0.9 : 0.1), 1.8, accent_, i * 1.2);
}

void Sketch::depot() {
    body_.rect(part(0.04, 0.04, 0.96, 0.96), shade(0x4a4f57));
    containers(0.1, 0.08, 5, 3, 0.24, 0.17);
    for (double u : {0.07, 0.88}) body_.line(at(u, 0.06), at(u, 0.94), shade(0xc9a23c), thin(0.02));
    const Rect gantry = box(0.05, 0.46, 0.91, 0.54, 0.5, shade(0xe8b23c));
    move(Motion::Trolley, gantry.center(), far(0.4), shade(0x2a2e34));
}

void Sketch::port() {
    body_.rect(part(0.04, 0.04, 0.62, 0.96), WATER);
    for (double v : {0.1, 0.54}) {
        const Vec2 hull[] = {at(0.14, v + 0.06), at(0.2, v), at(0.4, v), at(0.4, v + 0.34), at(0.2, v + 0.34), at(0.14, v + 0.28)};
        body_.polygon(hull, shade(0x7c828b));
        body_.rect(part(0.22, v + 0.05, 0.37, v + 0.16), shade(0xd9772e));
        body_.rect(part(0.22, v + 0.19, 0.37, v + 0.29), shade(0x3b6ea8));
    }
    body_.rect(part(0.62, 0.04, 0.96, 0.96), shade(0x565b63));
    containers(0.7, 0.1, 4, 1, 0.22, 0.21);
    for (double v : {0.28, 0.72}) box(0.42, v - 0.03, 0.72, v + 0.03, 0.4, shade(0xe8b23c));
}

void Sketch::turret() {
    const Vec2 c = cylinder(0.5, 0.5, 0.38, 0.2, shade(0x666c75));
    for (int i = 0; i < 12; ++i) body_.disc(c + Vec2::from_angle(float(i * PI / 6), far(0.33)), far(0.022), shade(0xb4b8be));
    cylinder(0.5, 0.5, 0.2, 0.3, shade(0x8a9099));
    move(Motion::Arm, c, far(0.36), PALE);
    move(Motion::Blink, c, 2, RED);
}

void Sketch::shield() {
    platform(0.42, shade(0x49525e));
    const Vec2 c = cylinder(0.5, 0.5, 0.16, 0.7, PALE);
    disc(0.5, 0.5, 0.08, CYAN);
    move(Motion::Pulse, c, far(0.3), CYAN);
    move(Motion::Glow, c, far(0.2), CYAN);
}

void Sketch::bunker() {
    box(0.08, 0.14, 0.92, 0.78, 0.16, shade(0x7a7a74));
    for (double u : {0.18, 0.42, 0.66}) body_.rect(part(u, 0.4, u + 0.16, 0.46), HOLE);
    for (int i = 0; i < 9; ++i) disc(0.12 + 0.095 * i, 0.87, 0.05, shade(i % 2 ? 0x9a8f70 : 0x8a8064));
}

void Sketch::solar() {
    for (int i = 0; i < 4; ++i) {
        const double v = 0.07 + 0.23 * i;
        const Rect row = box(0.06, v, 0.94, v + 0.17, 0.08, SOLAR);
        for (int cell = 1; cell < 9; ++cell) body_.line({row.x + row.w * float(cell) / 9, row.y}, {row.x + row.w * float(cell) / 9, row.bottom()}, shade(0x4a70b8).with_alpha(0.7f));
        body_.line({row.x + 2, row.y + 0.25f * row.h}, {row.right() - 2, row.y + 0.25f * row.h}, WHITE.with_alpha(0.35f));
    }
}

void Sketch::geothermal() {
    cooling_tower(0.36, 0.38, 0.29, 0.6);
    box(0.7, 0.1, 0.94, 0.42, 0.3, CONCRETE);
    pipe({{0.5, 0.62}, {0.5, 0.78}, {0.7, 0.78}});
    disc(0.8, 0.76, 0.12, shade(0x1c1210));
    disc(0.8, 0.76, 0.08, EMBER);
    move(Motion::Glow, at(0.8, 0.76), far(0.13), EMBER);
    move(Motion::Smoke, at(0.8, 0.76), far(0.06), WHITE, 1.3);
}

void Sketch::power_he3() {
    const Vec2 c = cylinder(0.38, 0.56, 0.31, 0.4, shade(0x8a93a4));
    for (int i = 0; i < 8; ++i) body_.line(c, c + Vec2::from_angle(float(i * PI / 4), far(0.26)), shade(0x4a5262), thin(0.018));
    disc(0.38, 0.56, 0.1, shade(0x5f7dff));
    move(Motion::Glow, c, far(0.18), shade(0x5f7dff));
    cooling_tower(0.82, 0.24, 0.14, 0.5);
    cooling_tower(0.82, 0.64, 0.14, 0.5);
}

void Sketch::fusion() {
    for (double u : {0.2, 0.8})
        for (double v : {0.2, 0.8}) cooling_tower(u, v, 0.14, 0.5);
    disc(0.5, 0.5, 0.2, shade(0x3f4450));
    ring(0.5, 0.5, 0.16, VIOLET, 0.035);
    move(Motion::Glow, at(0.5, 0.5), far(0.2), VIOLET);
}

void Sketch::plasma() {
    for (double k : {0.2, 0.5, 0.8}) {
        pipe({{0.08, k}, {0.92, k}});
        pipe({{k, 0.08}, {k, 0.92}});
    }
    for (Vec2 p : {Vec2{0.2f, 0.2f}, Vec2{0.8f, 0.5f}, Vec2{0.2f, 0.8f}}) {
        box(p.x - 0.13, p.y - 0.12, p.x + 0.13, p.y + 0.12, 0.3, shade(0x6f7480));
        disc(p.x, p.y, 0.06, VIOLET);
    }
    body_.line(at(0.2, 0.2), at(0.8, 0.5), VIOLET.with_alpha(0.7f), thin(0.025));
    move(Motion::Pulse, at(0.8, 0.5), far(0.15), VIOLET);
}

void Sketch::school() {
    courtyard(0.06, 0.06, 0.94, 0.94, 0.3);
    move(Motion::Blink, at(0.5, 0.12), 1.8, accent_);
}

void Sketch::council_hall() {
    disc(0.5, 0.5, 0.46, shade(0x8f8a84));
    disc(0.5, 0.5, 0.41, shade(0xa9a49c));
    const Vec2 c = cylinder(0.5, 0.5, 0.34, 0.4, PALE);
    for (int i = 0; i < 12; ++i) body_.disc(c + Vec2::from_angle(float(i * PI / 6), far(0.3)), far(0.03), WING);
    disc(0.5, 0.5, 0.18, accent_.mix(AMBER, 0.4f));
    move(Motion::Glow, c, far(0.2), AMBER);
}

void Sketch::plain() { box(0.15, 0.15, 0.85, 0.85, 0.3, CONCRETE); }

void Sketch::metal_mine(const Text& id, const Text& material) {
    const Colour metal = MaterialsLogic::color(material), ore = metal.darkened(0.2f);
    pit(0.36, 0.44, 0.3);
    rig(0.36, 0.44, 0.11);
    if (id == "titanium_mine") {
        rig(0.56, 0.26, 0.09);
        box(0.74, 0.1, 0.94, 0.4, 0.6, CONCRETE);
    } else if (id == "tungsten_mine") {
        const Rect hall = box(0.7, 0.08, 0.92, 0.56, 0.35, CONCRETE);
        body_.rect({hall.center().x - 2, hall.y + 4, 4, hall.h - 8}, EMBER);
        chimney(0.6, 0.12, 0.06, 0.9);
    } else if (id == "neodymium_mine") {
        const Vec2 c = cylinder(0.78, 0.28, 0.15, 0.4, PALE);
        ring(0.78, 0.28, 0.15, metal, 0.03);
        move(Motion::Glow, c, far(0.14), metal);
    } else {
        disc(0.36, 0.44, 0.07, HOLE);
        box(0.72, 0.12, 0.92, 0.42, 0.6, CONCRETE);
        for (int i = 0; i < 4; ++i) move(Motion::Blink, at(i % 2 ? 0.62 : 0.1, i / 2 ? 0.74 : 0.16), 1.6, metal, i);
    }
    for (double u : {0.2, 0.42, 0.62}) heap(u, 0.86, 0.07 + 0.02 * chance(int64_t(10 * u), 4), ore);
    pipe({{0.4, 0.55}, {0.4, 0.66}, {0.72, 0.66}}, shade(0x8a7a5a));

    static const Record SYMBOLS = {{"titanium", "Ti"}, {"tungsten", "W"}, {"neodymium", "Nd"}, {"iridium", "Ir"}};
    const Rect tag = part(0.02, 0.02, 0.24, 0.15);
    const float size = std::floor(clamp(far(0.11), 7.0f, 13.0f));
    body_.rect(tag, {0.02f, 0.03f, 0.05f, 0.85f});
    body_.rect_outline(tag, metal.with_alpha(0.9f));
    body_.text(UiKit::FONT_BOLD, {tag.x, tag.center().y + 0.36f * size}, SYMBOLS.text(material, "?").view(), size, metal.lightened(0.3f), Align::Center, tag.w);
}

}


Footprint Footprint::of(const Text& building, const Rect& room, const Colour& accent, int64_t seed) {
    Sketch sketch(room, accent, seed);
    sketch.building(building);
    return sketch.finish();
}

void Footprint::draw(Canvas& canvas, const Item& item, double time) {
    const float t = float(time), r = item.radius, ph = item.phase;
    const Vec2 p = item.at;
    const Colour& c = item.colour;
    auto turn = [](float value) { return value - std::floor(value); };
    switch (item.motion) {
        case Motion::Smoke:
            for (int j = 0; j < 3; ++j) {
                const float k = turn(0.35f * t + ph + float(j) / 3);
                canvas.disc(p + Vec2{4 * k * r, -1.2f * k * r + 0.3f * r * std::sin(t + float(j))}, r * (0.5f + 1.3f * k), {0.85f, 0.87f, 0.9f, 0.32f * (1 - k)});
            }
            break;
        case Motion::Blink:
            if (const float a = clamp(2 * std::sin(3 * t + ph) - 0.6f, 0.0f, 1.0f); a > 0) {
                canvas.disc(p, 2.4f * r, c.with_alpha(0.22f * a));
                canvas.disc(p, r, c.lightened(0.4f).with_alpha(a));
            }
            break;
        case Motion::Rotor: {
            const Vec2 d = Vec2::from_angle(2.6f * t + ph, r);
            canvas.line(p - d, p + d, c, std::max(1.2f, 0.22f * r));
            canvas.line(p - d.across(), p + d.across(), c.darkened(0.2f), std::max(1.2f, 0.22f * r));
            break;
        }
        case Motion::Arm: canvas.line(p, p + Vec2::from_angle(0.8f * t + ph, r), c, std::max(1.0f, 0.12f * r)); break;
        case Motion::Sweep: canvas.arc(p, r, 1.4f * t + ph, 1.4f * t + ph + 0.9f, c.with_alpha(0.55f), std::max(1.0f, 0.25f * r), 8); break;
        case Motion::Pulse: {
            const float k = turn(0.6f * t + ph);
            canvas.circle(p, r * (0.4f + 0.8f * k), c.with_alpha(0.7f * (1 - k)), 1.5f);
            break;
        }
        case Motion::Glow: {
            const float wave = std::sin(2.2f * t + ph);
            canvas.disc(p, r * (0.9f + 0.15f * wave), c.with_alpha(0.18f + 0.1f * wave));
            break;
        }
        case Motion::Trolley: canvas.rect({p.x - 3, p.y - 2 + 0.5f * r * std::sin(0.5f * t + ph), 6, 4}, c); break;
    }
}
