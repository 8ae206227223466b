// A building as a list of drawing operations, and the shapes that buildings are made of: blocks, drums, domes, masts.
// Ground units: one tile is 1 x 1, x runs to the lower right, y to the lower left, z up. Light comes from the upper left.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"
#include "base/numbers.h"
#include "screens/colony/art/Lot.h"

#include <utility>
#include <vector>

using Outline = std::vector<Vec2>;
using Shades = std::vector<Colour>;

// One step of a drawing. Those from Flicker on change with the time.
struct BuildingMark {
    enum Kind : unsigned char {
        Fill, Shaded, Stroke, Strokes, Disc, Oval, Arc,
        Flicker, Pulse, PulseArc, PulseOval, Blink, Glow, Haze, Orbit, Ripple, Bob, Dish, Wheel, Gun, Slit, Sheen,
    };

    Kind kind = Fill;
    Outline points = {};                               // a centre, where one is enough
    Shades colours = {};
    float radius = 0, width = 0, from = 0, to = 0;
    float phase = 0, speed = 0;
    float more = 0;                                    // least strength, height, reach or number of barrels
    std::vector<BuildingMark> parts = {};

    bool moves() const { return kind >= Flicker; }
    bool fills() const { return kind <= Shaded || kind == Disc || kind == Oval || kind == Pulse || kind == PulseOval || kind == Glow; }
};

// What a drawing is replayed from.
struct BuildingShape {
    std::vector<BuildingMark> marks;
    Colour accent;
    double top = 0;                                    // height of all that is solid, in tiles
};

class BuildingSketch {
public:
    BuildingSketch(double size, const Colour& accent) : size_(size), width_(max(1, 0.016 * size)), accent_(accent) {}
    BuildingShape finish() { return {std::move(marks_), accent_, top_}; }

protected:
    struct Spot { double x = 0, y = 0, z = 0; };       // in space
    enum Part { Whole, Front, Back };                  // of a ring: what lies behind a body is drawn before it

    static constexpr Colour WHITE = {1, 1, 1, 1}, BLACK = {0, 0, 0, 1}, NONE = {0, 0, 0, 0};
    static constexpr Colour TOP = Colour::hex(0x3f4654), LEFT = Colour::hex(0x292e37), RIGHT = Colour::hex(0x181b21);
    static constexpr Colour STEEL = Colour::hex(0x525b6a), HOLE = Colour::hex(0x07080b);
    static constexpr Colour PLATE = Colour::hex(0xb4bece), PAVE = Colour::hex(0x353b47), GLASSY = Colour::hex(0x101722);
    static constexpr Colour HAZARD = Colour::hex(0xe8b23c), HOT = Colour::hex(0xff7a2e), MOLTEN = Colour::hex(0xffe09a);
    static constexpr Colour WARM = Colour::hex(0xffd9a0), WATER = Colour::hex(0x1f78b4);
    static constexpr Colour LEAF = Colour::hex(0x3c9150), SPROUT = Colour::hex(0xa8ea78);

    static double max(double a, double b) { return a < b ? b : a; }
    static double clamp(double v, double lo, double hi) { return v < lo ? lo : v > hi ? hi : v; }
    static Vec2 xy(double x, double y) { return {float(x), float(y)}; }
    static void append(Outline& to, std::initializer_list<Vec2> points) { to.insert(to.end(), points); }

    // Colours. Paint in the shade turns cooler, paint in the light warmer.
    static Colour hex(uint32_t rrggbb, double alpha = 1) { return Colour::hex(rrggbb, float(alpha)); }
    static Colour mix(const Colour& a, const Colour& b, double k) { return a.mix(b, float(k)); }
    static Colour lighten(const Colour& c, double k) { return c.lightened(float(k)); }
    static Colour darken(const Colour& c, double k) { return c.darkened(float(k)); }
    static Colour fade(const Colour& c, double alpha) { return c.with_alpha(float(alpha)); }
    static Colour dim(const Colour& c, double k);
    static Colour sun(const Colour& c, double k);
    Colour tint(const Colour& c, double k) const { return mix(c, accent_, k); }

    // Where things are in the picture, and how wide.
    Vec2 at(double x, double y, double z) const;
    Vec2 between(const Spot& a, const Spot& b, double k) const;        // on the way from a to b
    Vec2 on_face(int face, const Lot& lot, double u, double z) const;  // of a block: 0 looks to the lower left, 1 to the lower right
    Outline flat(const Lot& lot, double z) const;      // from the left corner on, as one sees it
    double wide(double r) const { return r * size_ * 0.7071; }
    double thin(double share) const { return max(1, share * size_); }  // of a line that can be seen at any size
    void raise_to(double z) { top_ = max(top_, z); }

    // Marks. Widths and radii are in pixels.
    void poly(Outline points, const Colour& colour);
    void shaded(Outline points, Shades colours);
    void stroke(Outline points, const Colour& colour, double width);
    void strokes(Outline pairs, const Colour& colour, double width);
    void disc(Vec2 centre, double radius, const Colour& colour);
    void oval(Vec2 centre, double radius, const Colour& colour);
    void arc(Vec2 centre, double radius, double from, double to, const Colour& colour, double width);
    void flicker(Outline pairs, const Colour& colour, double width, double phase, double speed);
    void pulse(Outline points, const Colour& colour, double phase, double speed, double least);
    void pulse_arc(Vec2 centre, double radius, double from, double to, const Colour& colour, double width, double phase, double speed);
    void pulse_oval(Vec2 centre, double radius, const Colour& c, double ph, double sp) {
        shine(BuildingMark::PulseOval, centre, radius, c, ph, sp);
    }
    void blink(Vec2 centre, double radius, const Colour& c, double ph, double sp) { shine(BuildingMark::Blink, centre, radius, c, ph, sp); }
    void glow(Vec2 centre, double radius, const Colour& c, double ph, double sp) { shine(BuildingMark::Glow, centre, radius, c, ph, sp); }
    void haze(Vec2 origin, double radius, double rise, const Colour& colour, double speed);
    void ripple(Vec2 centre, double radius, const Colour& colour, double width, double speed);
    void bob(std::vector<BuildingMark> parts, double reach, double speed);
    void dish(Vec2 centre, double radius, const Colour& face, const Colour& rim, double width, double speed, double phase);
    void wheel(Vec2 centre, double radius, const Colour& colour, double width, double speed);
    void gun(Vec2 pivot, double length, const Colour& colour, double width, double speed, int barrels, const Colour& tip,
             std::vector<BuildingMark> head, double phase);
    void slit(Vec2 centre, double half_width, double height, double width, double speed, const Colour& slit, const Colour& glint);
    void sheen(Vec2 a, Vec2 b, Vec2 d, Vec2 e, double width, double speed, double phase);

    // What is drawn between these two becomes a part that moves as one.
    std::vector<BuildingMark> begin_part() { return std::exchange(marks_, {}); }
    std::vector<BuildingMark> end_part(std::vector<BuildingMark> before) { return std::exchange(marks_, std::move(before)); }

    // Shapes, in ground units. `ph` and `sp` are the phase and speed of their lights, `lv` the level of the building.
    void ground(double r);
    void box(const Lot& lot, double z0, double z1, double inset = 0, bool rim = true, const Colour& top_c = NONE);
    void frustum(double cx, double cy, double r0, double r1, double z0, double z1, bool rim = true, bool cap = true,
                 const Colour& cap_c = NONE);
    void dome(double cx, double cy, double r, double z0, double h, bool glass = true, bool rim = true, double tone = 0);
    void sphere(double cx, double cy, double z, double r, bool emissive = true);
    void beam(const Spot& a, const Spot& b, const Colour& c, double w);
    void mast(double x, double y, double z0, double z1, double ph = 0);
    void windows(int face, const Lot& lot, double z0, double z1, double rows, double cols, double ph);
    void round_windows(double cx, double cy, double r, double z, double count, double ph);
    void ring(double cx, double cy, double r, double z, const Colour& c, double w, Part part = Whole, double turn = 0);
    void pulse_ring(double cx, double cy, double r, double z, Part part, double sp = 2.4, double ph = 0);
    void orbit(double cx, double cy, double r, double z, Part part, double sp, double turn = 0);
    void field(int face, const Lot& lot, double u0, double u1, double z0, double z1, const Colour& c);
    void lit(int face, const Lot& lot, double u0, double u1, double z0, double z1, const Colour& c, double ph = 0, double sp = 1.7,
             double least = 0.8);
    void port(int face, const Lot& lot, double u, double z, double r, const Colour& c);
    void storey(const Lot& lot, double z0, double z1, double rows, double cols, double ph);
    void seams(const Lot& lot, double z0, double z1, double nx, double ny);
    void lip(const Lot& lot, double z, double a);
    void sunk(const Lot& lot, double z, const Colour& c);
    void marks(double h, double z, int lv);
    void arcs(double r, double z, int lv);
    void paved_floor(double h, double z, int lv);
    void slope(double b, double h, double z, double n, const Colour& top_c = NONE);
    void block(const Lot& lot, double z0, double z1, const Colour& c);
    void drum(double cx, double cy, double r0, double r1, double z0, double z1, const Colour& c, bool cap = true);
    void shell(double cx, double cy, double r, double z0, double h, const Colour& c);
    void ball(double cx, double cy, double z, double r, const Colour& c);
    void collar(double cx, double cy, double r0, double r1, double z0, double z1, const Colour& c);
    void belt(double cx, double cy, double r, double z, double ph, double w = 0.011);
    void ribs(double cx, double cy, double r, double z0, double h, const Colour& c);
    void shade(const Lot& lot, double z, double reach, double a = 0.5);
    void shade_round(double cx, double cy, double r, double z, double reach);
    void spill(double x, double y, double half, double z, double reach, const Colour& c);
    void pool(double x, double y, double z, double r, const Colour& c, double a);
    void pipe(const std::vector<Spot>& points, double w, const Colour& c);
    void lattice(const Spot& a0, const Spot& a1, const Spot& b0, const Spot& b1, double n, const Colour& c, double w);
    void units(double z, const std::vector<Spot>& places);
    void tank(double cx, double cy, double r, double z0, double z1, double h, const Colour& wall, const Colour& cap);
    void ore_cap(double cx, double cy, double r, double z, double h, double k, const Colour& ore);

    double size_, width_;                              // of a tile and of an outline, in pixels
    Colour accent_;

private:
    // What one sees of a round body: its outline, and a shade for each corner.
    struct Skin {
        Outline points;
        Shades colours;

        void add(Vec2 point, const Colour& colour) {
            points.push_back(point);
            colours.push_back(colour);
        }
    };

    void add(BuildingMark mark) { marks_.push_back(std::move(mark)); }
    void shine(BuildingMark::Kind kind, Vec2 centre, double radius, const Colour& colour, double phase, double speed);
    void solid(const Lot& foot, const Lot& head, double z0, double z1, const Shades& walls, const Shades& roof);
    Outline patch(int face, const Lot& lot, double u0, double u1, double z0, double z1) const;
    Colour metal_round(double u) const;
    static Colour paint_round(const Colour& c, double u);
    static Vec2 on_rim(Vec2 centre, double radius, double angle);
    template <class Shade> static void add_rim(Skin& skin, Vec2 centre, double radius, double from, double to, Shade shade);
    static Skin front_half(Vec2 foot, double radius, const Colour& c);

    std::vector<BuildingMark> marks_;
    double top_ = 0;
};
