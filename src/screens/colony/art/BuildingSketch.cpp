/*
 * Turns simple solids, lights and machines, given in ground units with z upward, into a list of
 * flat marks in pixels. Positions go through one oblique projection, and round bodies become
 * half-height ovals. The upper layer (boxes, domes, tanks, floors) works out outlines and shades
 * and hands them to thin helpers that each record a mark; moving marks carry only a phase and a
 * speed. There is no depth test, so the order of calls is the order of depth: what lies behind or
 * beneath has to be added first. Many solids also report their height through raise_to.
 */
#include "screens/colony/art/BuildingSketch.h"

#include <cmath>

namespace {

constexpr Colour CYL_LIT = Colour::hex(0x3f4653), CYL_DARK = Colour::hex(0x14171d), CYL_SHINE = Colour::hex(0x5d6676);

}

using std::abs, std::cos, std::pow, std::sin;

// Red falls fastest and blue slowest, so a darkened colour drifts toward blue: at k = 1 red is 0,
// while 0.03 of the green and 0.13 of the blue remain. Alpha is kept.
Colour BuildingSketch::dim(const Colour& c, double k) {
    float by = float(k);
    return {c.r * (1 - by), c.g * (1 - 0.97f * by), c.b * (1 - 0.87f * by), c.a};
}

Colour BuildingSketch::sun(const Colour& c, double k) { return mix(c, {1, 0.97f, 0.9f, c.a}, k); }

// On a tile of size 100, one step in x moves 50 right and 25 down, one step in y 50 left and 25
// down, and one unit of z 50 up. So the corner with the largest x and y is the one nearest to the
// viewer.
Vec2 BuildingSketch::at(double x, double y, double z) const {
    return xy((x - y) * size_ * 0.5, (x + y) * size_ * 0.25 - z * size_ * 0.5);
}

// Screen y grows downward, so angles 0 to PI run along the near half of the rim, with PI / 2 as
// its lowest point, and PI to TAU along the far half. The front and back choices below rest on
// this.
Vec2 BuildingSketch::on_rim(Vec2 centre, double radius, double angle) {
    return xy(centre.x + radius * cos(angle), centre.y + 0.5 * radius * sin(angle));
}


void BuildingSketch::poly(Outline points, const Colour& colour) {
    add({.kind = BuildingMark::Fill, .points = std::move(points), .colours = {colour}});
}

void BuildingSketch::shaded(Outline points, Shades colours) {
    add({.kind = BuildingMark::Shaded, .points = std::move(points), .colours = std::move(colours)});
}

void BuildingSketch::stroke(Outline points, const Colour& colour, double width) {
    add({.kind = BuildingMark::Stroke, .points = std::move(points), .colours = {colour}, .width = float(width)});
}

void BuildingSketch::strokes(Outline pairs, const Colour& colour, double width) {
    add({.kind = BuildingMark::Strokes, .points = std::move(pairs), .colours = {colour}, .width = float(width)});
}

void BuildingSketch::disc(Vec2 centre, double radius, const Colour& colour) {
    add({.kind = BuildingMark::Disc, .points = {centre}, .colours = {colour}, .radius = float(radius)});
}

void BuildingSketch::oval(Vec2 centre, double radius, const Colour& colour) {
    add({.kind = BuildingMark::Oval, .points = {centre}, .colours = {colour}, .radius = float(radius)});
}

void BuildingSketch::arc(Vec2 centre, double radius, double from, double to, const Colour& colour, double width) {
    add({.kind = BuildingMark::Arc, .points = {centre}, .colours = {colour},
         .radius = float(radius), .width = float(width), .from = float(from), .to = float(to)});
}

void BuildingSketch::flicker(Outline pairs, const Colour& colour, double width, double phase, double speed) {
    add({.kind = BuildingMark::Flicker, .points = std::move(pairs), .colours = {colour},
         .width = float(width), .phase = float(phase), .speed = float(speed)});
}

// The general field "more" holds the least strength here. Other marks put other things in it, such
// as the rise of a haze, the reach of a bob or the number of barrels, so it can only be read
// together with the kind.
void BuildingSketch::pulse(Outline points, const Colour& colour, double phase, double speed, double least) {
    add({.kind = BuildingMark::Pulse, .points = std::move(points), .colours = {colour},
         .phase = float(phase), .speed = float(speed), .more = float(least)});
}

void BuildingSketch::pulse_arc(Vec2 centre, double radius, double from, double to, const Colour& colour, double width, double phase,
                               double speed) {
    add({.kind = BuildingMark::PulseArc, .points = {centre}, .colours = {colour}, .radius = float(radius), .width = float(width),
         .from = float(from), .to = float(to), .phase = float(phase), .speed = float(speed)});
}

void BuildingSketch::shine(BuildingMark::Kind kind, Vec2 centre, double radius, const Colour& colour, double phase, double speed) {
    add({.kind = kind, .points = {centre}, .colours = {colour}, .radius = float(radius), .phase = float(phase), .speed = float(speed)});
}

void BuildingSketch::haze(Vec2 origin, double radius, double rise, const Colour& colour, double speed) {
    add({.kind = BuildingMark::Haze, .points = {origin}, .colours = {colour},
         .radius = float(radius), .speed = float(speed), .more = float(rise)});
}

void BuildingSketch::ripple(Vec2 centre, double radius, const Colour& colour, double width, double speed) {
    add({.kind = BuildingMark::Ripple, .points = {centre}, .colours = {colour},
         .radius = float(radius), .width = float(width), .speed = float(speed)});
}

// Has the same fields as a ripple, so it lets ripple build the mark and then changes its kind.
// This relies on the new mark being the last one in marks_.
void BuildingSketch::wheel(Vec2 centre, double radius, const Colour& colour, double width, double speed) {
    ripple(centre, radius, colour, width, speed);
    marks_.back().kind = BuildingMark::Wheel;
}

void BuildingSketch::bob(std::vector<BuildingMark> parts, double reach, double speed) {
    add({.kind = BuildingMark::Bob, .speed = float(speed), .more = float(reach), .parts = std::move(parts)});
}

void BuildingSketch::dish(Vec2 centre, double radius, const Colour& face, const Colour& rim, double width, double speed, double phase) {
    add({.kind = BuildingMark::Dish, .points = {centre}, .colours = {face, rim},
         .radius = float(radius), .width = float(width), .phase = float(phase), .speed = float(speed)});
}

// The length of the barrels travels in radius and their number in more; the second colour is that
// of the tip.
void BuildingSketch::gun(Vec2 pivot, double length, const Colour& colour, double width, double speed, int barrels, const Colour& tip,
                         std::vector<BuildingMark> head, double phase) {
    add({.kind = BuildingMark::Gun, .points = {pivot}, .colours = {colour, tip}, .radius = float(length), .width = float(width),
         .phase = float(phase), .speed = float(speed), .more = float(barrels), .parts = std::move(head)});
}

void BuildingSketch::slit(Vec2 centre, double half_width, double height, double width, double speed, const Colour& slit,
                          const Colour& glint) {
    add({.kind = BuildingMark::Slit, .points = {centre}, .colours = {slit, glint},
         .radius = float(half_width), .width = float(width), .speed = float(speed), .more = float(height)});
}

void BuildingSketch::sheen(Vec2 a, Vec2 b, Vec2 d, Vec2 e, double width, double speed, double phase) {
    add({.kind = BuildingMark::Sheen, .points = {a, b, d, e}, .width = float(width), .phase = float(phase), .speed = float(speed)});
}


// The wide faint glow goes down first and the smaller dark patch over it, which leaves the glow
// visible as a fringe. Both belong under the building, so this comes before its solids.
void BuildingSketch::ground(double r) {
    oval(at(0.02, 0.02, 0), 1.18 * wide(r), fade(accent_, 0.09));
    oval(at(0.05, 0.05, 0), 0.95 * wide(r), fade(BLACK, 0.45));
}

// The two walls that one sees, each by the shades of its foot and its head, and the roof, by its corners from the far one on.
void BuildingSketch::solid(const Lot& foot, const Lot& head, double z0, double z1, const Shades& walls, const Shades& roof) {
    // flat gives the corners as left, near, right, far. Wall 0 therefore spans left to near and
    // wall 1 near to right, and the walls list holds foot and head of the first, then foot and
    // head of the second.
    const Outline low = flat(foot, z0), high = flat(head, z1);
    for (size_t i : {0, 1}) {
        const Colour &lower = walls[2 * i], &upper = walls[2 * i + 1];
        shaded({low[i], low[i + 1], high[i + 1], high[i]}, {lower, lower, upper, upper});
    }
    // Drawn after the walls, and in the order far, right, near, left, which the four roof shades
    // have to follow.
    shaded({high[3], high[2], high[1], high[0]}, roof);
    raise_to(z1);
}

// The lot is the foot; the head is the lot shrunk by inset, so a positive inset makes the walls
// lean inward. A top colour with alpha 0 means none was given, and the usual roof tint is taken.
void BuildingSketch::box(const Lot& lot, double z0, double z1, double inset, bool rim, const Colour& top_c) {
    const Colour left = tint(LEFT, 0.07), right = tint(RIGHT, 0.05), top = top_c.a > 0 ? top_c : tint(TOP, 0.09);
    solid(lot, lot.shrunk(inset), z0, z1,
          {mix(darken(left, 0.2), accent_, 0.1), lighten(left, 0.08), mix(darken(right, 0.1), accent_, 0.08), lighten(right, 0.05)},
          {lighten(top, 0.12), top, darken(top, 0.06), lighten(top, 0.03)});
    if (!rim) return;
    const Outline edge = flat(lot.shrunk(inset), z1);
    // One unbroken line: up the near upright edge, then round the roof and back to the near
    // corner. It takes its roof corners from the shrunk lot, or it would float beside a leaning
    // wall.
    stroke({at(lot.x1(), lot.y1(), z0), edge[1], edge[0], edge[3], edge[2], edge[1]}, fade(accent_, 0.95), width_);
}

// u is the place across the body, -1 at its left edge and 1 at its right. The shine peaks at u =
// -0.5 and is gone 0.3125 to either side, so it spans about -0.81 to -0.19. u must not drop below
// -1, since pow with a negative base and a fractional exponent gives NaN.
Colour BuildingSketch::metal_round(double u) const {
    const Colour shade = mix(CYL_LIT, CYL_DARK, pow((u + 1) / 2, 0.85));
    return mix(mix(shade, CYL_SHINE, 0.5 * clamp(1 - 3.2 * abs(u + 0.5), 0, 1)), accent_, 0.06);
}

// The same highlight as on metal, but on a given colour. The dimming grows from 0.04 at the left
// edge to 0.78 at the right, and u has the same lower limit of -1.
Colour BuildingSketch::paint_round(const Colour& c, double u) {
    return dim(sun(c, 0.35 * clamp(1 - 3.2 * abs(u + 0.5), 0, 1)), 0.04 + 0.74 * pow((u + 1) / 2, 1.25));
}

// Half of a rim, from one angle to another; its shade goes by how far to the right it is.
template <class Shade>
void BuildingSketch::add_rim(Skin& skin, Vec2 centre, double radius, double from, double to, Shade shade) {
    // Thirteen points with both ends included, so that the next run of an outline can start
    // straight from the last one. The shade is asked for the cosine of the angle, which is the u
    // of metal_round and paint_round.
    for (int i = 0; i <= 12; i++) {
        const double a = from + (to - from) * i / 12;
        skin.add(on_rim(centre, radius, a), shade(cos(a)));
    }
}

void BuildingSketch::frustum(double cx, double cy, double r0, double r1, double z0, double z1, bool rim, bool cap, const Colour& cap_c) {
    const Vec2 top = at(cx, cy, z1);
    // A head this narrow counts as a point: one tip replaces the upper rim, and the cap and the
    // rim light are left out.
    const bool is_cone = r1 < 0.012;
    Skin skin;
    // The outline goes along the near half of the foot from left to right, then back along the far
    // half of the head from right to left. That is the whole silhouette, and the cap then covers
    // the oval of the head.
    add_rim(skin, at(cx, cy, z0), wide(r0), PI, 0, [&](double u) { return mix(darken(metal_round(u), 0.18), accent_, 0.1); });
    if (is_cone) skin.add(top, lighten(metal_round(-0.3), 0.08));
    else add_rim(skin, top, wide(r1), 0, -PI, [&](double u) { return lighten(metal_round(u), 0.05); });
    shaded(skin.points, skin.colours);
    if (cap && !is_cone) oval(top, wide(r1), cap_c.a > 0 ? cap_c : tint(TOP, 0.09));
    if (rim && !is_cone) arc(top, wide(r1), 0, TAU, fade(accent_, 0.95), 1.5 * width_);
    raise_to(z1);
}

// Of metal, or of glass, which lets through what was drawn before it.
void BuildingSketch::dome(double cx, double cy, double r, double z0, double h, bool glass, bool rim, double tone) {
    const Vec2 foot = at(cx, cy, z0);
    // hs is the height in pixels, at the same half tile for one unit of z that at() uses.
    const double rx = wide(r), hs = h * size_ * 0.5;
    const Colour pane = darken(accent_, 0.74);
    Skin skin;
    Outline profile;
    add_rim(skin, foot, rx, PI, 0, [&](double u) {
        return glass ? fade(mix(pane, accent_, 0.1), 0.6) : lighten(darken(metal_round(u), 0.12), tone);
    });
    // Runs over the top from the right end of the foot to the left. The first and last points are
    // already in the skin from the foot rim, so only the profile, which is stroked as a line of
    // its own, takes them.
    for (int i = 0; i <= 24; i++) {
        const double f = PI * i / 24, lift = sin(f);
        profile.push_back(xy(foot.x + rx * cos(f), foot.y - hs * lift));
        if (i == 0 || i == 24) continue;
        // The mixed argument for metal goes no lower than about -0.92, which keeps it within what
        // metal_round can take. On glass the tint grows with height and toward the left.
        skin.add(profile.back(), glass ? fade(mix(pane, accent_, 0.08 + 0.16 * lift * (1 - cos(f))), 0.55)
                                       : lighten(metal_round(0.9 * cos(f) - 0.2 * lift), 0.1 * lift + tone));
    }
    shaded(skin.points, skin.colours);
    if (glass) {
        // A hoop at half height: there a round dome has sqrt(1 - 0.25) = 0.866 of its foot radius.
        arc(xy(foot.x, foot.y - 0.5 * hs), 0.866 * rx, 0, PI, fade(accent_, 0.4), width_);
        stroke(profile, fade(mix(accent_, WHITE, 0.2), 0.55), width_);
    }
    oval(xy(foot.x - 0.36 * rx, foot.y - 0.62 * hs), 0.24 * rx, fade(WHITE, glass ? 0.2 : 0.08));
    if (rim) arc(foot, rx, 0, PI, fade(accent_, 0.95), 1.5 * width_);
    raise_to(z0 + h);
}

// A ball of light, or of dark metal.
void BuildingSketch::sphere(double cx, double cy, double z, double r, bool emissive) {
    const Vec2 c = at(cx, cy, z);
    const double rr = 0.62 * r * size_;
    if (emissive) {
        // The glow goes under the ball, and each smaller, brighter disc is shifted further up and
        // left, toward the light. The dark ball below is built in the same way.
        glow(c, rr, accent_, 0, 2.2);
        disc(c, rr, darken(accent_, 0.25));
        disc(xy(c.x - 0.22 * rr, c.y - 0.22 * rr), 0.68 * rr, mix(accent_, WHITE, 0.25));
        disc(xy(c.x - 0.35 * rr, c.y - 0.38 * rr), 0.25 * rr, fade(WHITE, 0.75));
    } else {
        disc(c, rr, tint(RIGHT, 0.08));
        disc(xy(c.x - 0.2 * rr, c.y - 0.2 * rr), 0.74 * rr, lighten(tint(LEFT, 0.08), 0.05));
        disc(xy(c.x - 0.36 * rr, c.y - 0.38 * rr), 0.3 * rr, lighten(tint(TOP, 0.1), 0.12));
        arc(c, rr, 0.15, PI - 0.15, fade(accent_, 0.85), 1.2 * width_);
    }
    raise_to(z + r);
}

void BuildingSketch::beam(const Spot& a, const Spot& b, const Colour& c, double w) {
    stroke({at(a.x, a.y, a.z), at(b.x, b.y, b.z)}, c, w);
    raise_to(max(a.z, b.z));
}

void BuildingSketch::mast(double x, double y, double z0, double z1, double ph) {
    beam({x, y, z0}, {x, y, z1}, lighten(STEEL, 0.1), width_);
    // The lamp scales with the tile but stays at least 1.5 pixels in size, a floor that applies to
    // tiles smaller than 62.5.
    blink(at(x, y, z1), max(1.5, 0.024 * size_), mix(accent_, WHITE, 0.2), ph, 2.6);
}

void BuildingSketch::windows(int face, const Lot& lot, double z0, double z1, double rows, double cols, double ph) {
    // Here u is measured in ground units from the middle of the face, unlike the 0 to 1 of
    // on_face.
    const double span = face == 0 ? 2 * lot.hx : 2 * lot.hy;
    Outline groups[2];
    for (int r = 0; r < rows; r++) {
        const double z = z0 + (z1 - z0) * (r + 1) / (rows + 1);
        for (int c = 0; c < cols; c++) {
            // Each window starts 0.22 into its column and takes 0.56 of it, which leaves equal
            // gaps on both sides. With a span of 1 and two columns, the first runs from -0.39 to
            // -0.11.
            const double u0 = -span / 2 + span * (c + 0.22) / cols, u1 = u0 + 0.56 * span / cols;
            for (double u : {u0, u1})
                groups[(r + c) % 3 == 0].push_back(face == 0 ? at(lot.x + u, lot.y1() + 0.002, z) : at(lot.x1() + 0.002, lot.y - u, z));
        }
    }
    const Colour colour = fade(mix(accent_, WHITE, 0.35), face == 0 ? 0.9 : 0.7);
    // A group can be empty: a single window falls into the second one and leaves the first without
    // points.
    if (!groups[0].empty()) flicker(groups[0], colour, thin(0.02), ph, 1.3);
    if (!groups[1].empty()) flicker(groups[1], colour, thin(0.02), ph + 2, 2.1);
}

void BuildingSketch::round_windows(double cx, double cy, double r, double z, double count, double ph) {
    const Vec2 c = at(cx, cy, z);
    const double rx = 1.01 * wide(r);
    Outline pairs;
    for (int i = 0; i < count; i++) {
        // The windows share the near part of the rim, from 0.12 to 0.88 of PI, and so keep away
        // from the edges of the body. Each fills 0.55 of its share: with four, the first runs from
        // 0.158 PI to about 0.263 PI.
        const double a = PI * (0.12 + 0.76 * (i + 0.2) / count);
        append(pairs, {on_rim(c, rx, a), on_rim(c, rx, a + PI * 0.76 * 0.55 / count)});
    }
    flicker(pairs, fade(mix(accent_, WHITE, 0.35), 0.85), thin(0.02), ph, 1.6);
}

void BuildingSketch::ring(double cx, double cy, double r, double z, const Colour& c, double w, Part part, double turn) {
    arc(at(cx, cy, z), wide(r), turn, turn + (part == Front ? PI : TAU), c, w);
}

void BuildingSketch::pulse_ring(double cx, double cy, double r, double z, Part part, double sp, double ph) {
    // Back is the far half, Front the near half, and any other part the full circle. To let a ring
    // pass round a body, add the back before the body and the front after it.
    pulse_arc(at(cx, cy, z), 1.01 * wide(r), part == Back ? PI : 0, part == Front ? PI : TAU, accent_, max(1.2, 0.022 * size_), ph, sp);
}

// Lights that run round a body.
void BuildingSketch::orbit(double cx, double cy, double r, double z, Part part, double sp, double turn) {
    add({.kind = BuildingMark::Orbit, .points = {at(cx, cy, z)}, .colours = {mix(accent_, WHITE, 0.15)},
         .radius = float(wide(r)), .width = float(width_), .from = float(part == Back ? PI : 0), .to = float(part == Front ? PI : TAU),
         .phase = float(turn), .speed = float(sp)});
    raise_to(z);
}

// u runs from 0 to 1, left to right on the screen, on both faces: from the left corner to the near
// one on face 0, and from the near corner to the right one on face 1. That is why y counts down
// there.
Vec2 BuildingSketch::on_face(int face, const Lot& lot, double u, double z) const {
    return face == 0 ? at(lot.x0() + 2 * lot.hx * u, lot.y1() + 0.002, z) : at(lot.x1() + 0.002, lot.y1() - 2 * lot.hy * u, z);
}

Vec2 BuildingSketch::between(const Spot& a, const Spot& b, double k) const {
    return at(a.x + (b.x - a.x) * k, a.y + (b.y - a.y) * k, a.z + (b.z - a.z) * k);
}

// Left, near, right, far. solid and box pick corners by index, so this order must stay.
Outline BuildingSketch::flat(const Lot& lot, double z) const {
    return {at(lot.x0(), lot.y1(), z), at(lot.x1(), lot.y1(), z), at(lot.x1(), lot.y0(), z), at(lot.x0(), lot.y0(), z)};
}

// A field of a face, between two places across and two heights.
Outline BuildingSketch::patch(int face, const Lot& lot, double u0, double u1, double z0, double z1) const {
    return {on_face(face, lot, u0, z0), on_face(face, lot, u1, z0), on_face(face, lot, u1, z1), on_face(face, lot, u0, z1)};
}

// A field painted on a face; the face toward the shade takes it darker.
void BuildingSketch::field(int face, const Lot& lot, double u0, double u1, double z0, double z1, const Colour& c) {
    // patch gives two foot corners and then two head corners, and the shades below follow that
    // order.
    const Colour foot = dim(c, face == 0 ? 0.25 : 0.6), head = dim(c, face == 0 ? 0.08 : 0.5);
    shaded(patch(face, lot, u0, u1, z0, z1), {foot, foot, head, head});
}

// A lit opening: a door, a shop front, a furnace.
void BuildingSketch::lit(int face, const Lot& lot, double u0, double u1, double z0, double z1, const Colour& c, double ph, double sp,
                         double least) {
    pulse(patch(face, lot, u0, u1, z0, z1), c, ph, sp, least);
}

// A round opening in a face, r in ground units.
void BuildingSketch::port(int face, const Lot& lot, double u, double z, double r, const Colour& c) {
    Outline points;
    const double span = face == 0 ? 2 * lot.hx : 2 * lot.hy;
    // u is a share of the face while z is in ground units, so only the sideways part of r is
    // divided by the span. With a span of 0.5, an r of 0.05 becomes 0.1 of u, and the opening
    // stays round on the wall.
    for (int i = 0; i < 16; i++) points.push_back(on_face(face, lot, u + r * cos(i * PI / 8) / span, z + r * sin(i * PI / 8)));
    poly(points, c);
}

// A dark band of glass round both faces, with its windows lit.
void BuildingSketch::storey(const Lot& lot, double z0, double z1, double rows, double cols, double ph) {
    for (int face : {0, 1}) field(face, lot, 0.05, 0.95, z0, z1, GLASSY);
    // Only the half size along the face is narrowed. Narrowing the other too would pull the
    // windows back behind the wall. The second face gets a shifted phase, so that the two do not
    // flicker in step.
    windows(0, {lot.x, lot.y, 0.95 * lot.hx, lot.hy}, z0, z1, rows, cols, ph);
    windows(1, {lot.x, lot.y, lot.hx, 0.95 * lot.hy}, z0, z1, rows, cols, ph + 1.7);
}

// Upright grooves that divide both faces into plates.
void BuildingSketch::seams(const Lot& lot, double z0, double z1, double nx, double ny) {
    Outline pairs;
    // n plates need n - 1 grooves, so a count of 1 draws none. The counts are doubles, which keeps
    // i / nx a fraction; with whole numbers it would be 0 throughout.
    for (int i = 1; i < nx; i++) append(pairs, {on_face(0, lot, i / nx, z0), on_face(0, lot, i / nx, z1)});
    for (int i = 1; i < ny; i++) append(pairs, {on_face(1, lot, i / ny, z0), on_face(1, lot, i / ny, z1)});
    strokes(pairs, fade(BLACK, 0.35), thin(0.008));
}

// The bright edge that light draws along the two front edges of a roof.
void BuildingSketch::lip(const Lot& lot, double z, double a) {
    const Outline edge = {at(lot.x0(), lot.y1(), z), at(lot.x1(), lot.y1(), z), at(lot.x1(), lot.y0(), z)};
    stroke(edge, fade(lighten(tint(TOP, 0.3), 0.35), a), thin(0.01));
}

// A roof sunk behind its parapet: the floor, then the two inner walls that look at the viewer.
void BuildingSketch::sunk(const Lot& lot, double z, const Colour& c) {
    const Lot in = lot.shrunk(0.03);
    const double d = 0.035;
    const Vec2 far = at(in.x0(), in.y0(), z), right = at(in.x1(), in.y0(), z), left = at(in.x0(), in.y1(), z);
    const Vec2 foot = at(in.x0() + d, in.y0() + d, z);
    // Everything lies flat at height z; the depth comes from the shades alone. The full floor goes
    // first, and two strips, d wide, cover its far sides and meet along the line from the far
    // corner to foot. The strip on the left is darker, as it faces the same way as the shaded
    // outer wall.
    poly({far, right, at(in.x1(), in.y1(), z), left}, dim(c, 0.3));
    poly({far, right, at(in.x1(), in.y0() + d, z), foot}, dim(c, 0.5));
    poly({far, left, at(in.x0() + d, in.y1(), z), foot}, dim(c, 0.66));
}

// The light round a plot closes with the level: corners, most of each side, the whole outline.
void BuildingSketch::marks(double h, double z, int lv) {
    const Colour c = fade(accent_, 0.85);
    if (lv >= 3) {
        stroke({at(h, h, z), at(-h, h, z), at(-h, -h, z), at(h, -h, z), at(h, h, z)}, c, 0.85 * width_);
        return;
    }
    // Each corner sends a bar along both of its sides, from h to k * h. With h = 0.5 the bars end
    // at 0.2 on level 2 and at 0.36 below it, so they cover 0.6 or 0.28 of each side.
    const double k = lv == 2 ? 0.4 : 0.72, corners[][2] = {{h, h}, {-h, h}, {-h, -h}, {h, -h}};
    Outline pairs;
    for (const auto& [x, y] : corners) append(pairs, {at(x, y, z), at(k * x, y, z), at(x, y, z), at(x, k * y, z)});
    strokes(pairs, c, width_);
}

// The same for round floors: quarter arcs that grow together.
void BuildingSketch::arcs(double r, double z, int lv) {
    if (lv >= 3) {
        ring(0, 0, r, z, fade(accent_, 0.95), 1.4 * width_);
        return;
    }
    // Half the length of each arc, in radians. Four arcs of 1.16 light about 74 percent of the
    // circle on level 2, and four of 0.56 about 36 percent below it.
    const double half = lv == 2 ? 0.58 : 0.28;
    for (int i = 0; i < 4; i++) arc(at(0, 0, z), wide(r), i * PI / 2 - half, i * PI / 2 + half, fade(accent_, 0.95), 1.4 * width_);
}

// The floor of a plot: a low paved slab.
void BuildingSketch::paved_floor(double h, double z, int lv) {
    Outline joints;
    box({h}, 0, z, 0.01, false, tint(PAVE, 0.1));
    for (double u : {-0.5, 0.0, 0.5}) append(joints, {at(-h, u * h, z), at(h, u * h, z), at(u * h, -h, z), at(u * h, h, z)});
    strokes(joints, fade(BLACK, 0.28), thin(0.006));
    // The slab is 0.01 narrower at its head than at its foot, so 0.012 keeps the lights just
    // inside its upper edge.
    marks(h - 0.012, z, lv);
}

// A sloped base, b wide at its foot and h at its head, with the joints of its plates.
void BuildingSketch::slope(double b, double h, double z, double n, const Colour& top_c) {
    Outline joints;
    // An inset of b - h brings the head out at exactly h, which the joints below count on.
    box({b}, 0, z, b - h, false, top_c);
    for (int i = 1; i < n; i++) {
        // Places the joints evenly between the corners: n = 4 gives -0.5, 0 and 0.5. Each runs
        // from b * u at the foot to h * u at the head, so the joints draw together as the slope
        // narrows.
        const double u = -1 + 2 * i / n;
        append(joints, {at(b * u, b, 0), at(h * u, h, z), at(b, b * u, 0), at(h, h * u, z)});
    }
    strokes(joints, fade(BLACK, 0.4), thin(0.009));
    stroke({at(h, h, z), at(b, b, 0)}, fade(lighten(tint(TOP, 0.3), 0.25), 0.5), thin(0.01));
    lip({h}, z, 0.35);
}

// Solids in their own colour: a block, a drum, a dome, a ball.
void BuildingSketch::block(const Lot& lot, double z0, double z1, const Colour& c) {
    // Foot and head are the same lot, so the walls stand upright. The second wall is dimmed far
    // more than the first, which keeps the light on the left as on the round bodies.
    solid(lot, lot, z0, z1, {dim(c, 0.45), dim(c, 0.2), dim(c, 0.74), dim(c, 0.6)}, {sun(c, 0.25), c, dim(c, 0.04), sun(c, 0.12)});
}

// Begins an outline with the near half of the foot, left to right, a little darker than the body.
// The caller has to go on from the right end, or the outline crosses itself.
BuildingSketch::Skin BuildingSketch::front_half(Vec2 foot, double radius, const Colour& c) {
    Skin skin;
    add_rim(skin, foot, radius, PI, 0, [&](double u) { return dim(paint_round(c, u), 0.28); });
    return skin;
}

// Without a cap the oval of the head stays open, for a caller that covers it, as tank does with a
// shell.
void BuildingSketch::drum(double cx, double cy, double r0, double r1, double z0, double z1, const Colour& c, bool cap) {
    const Vec2 top = at(cx, cy, z1);
    Skin skin = front_half(at(cx, cy, z0), wide(r0), c);
    add_rim(skin, top, wide(r1), 0, -PI, [&](double u) { return paint_round(c, u); });
    shaded(skin.points, skin.colours);
    if (cap) oval(top, wide(r1), sun(c, 0.08));
    raise_to(z1);
}

void BuildingSketch::shell(double cx, double cy, double r, double z0, double h, const Colour& c) {
    const Vec2 foot = at(cx, cy, z0);
    const double rx = wide(r), hs = h * size_ * 0.5;
    Skin skin = front_half(foot, rx, c);
    // The foot rim already holds both ends of the curve, so steps 0 and 24 are left out. The shade
    // argument stays above -0.97, within what paint_round can take.
    for (int i = 1; i <= 23; i++) {
        const double f = PI * i / 24;
        skin.add(xy(foot.x + rx * cos(f), foot.y - hs * sin(f)), sun(paint_round(c, 0.9 * cos(f) - 0.35 * sin(f)), 0.1 * sin(f)));
    }
    shaded(skin.points, skin.colours);
    oval(xy(foot.x - 0.34 * rx, foot.y - 0.6 * hs), 0.2 * rx, fade(WHITE, 0.25));
    raise_to(z0 + h);
}

void BuildingSketch::ball(double cx, double cy, double z, double r, const Colour& c) {
    const Vec2 p = at(cx, cy, z);
    const double rr = 0.62 * r * size_;
    disc(p, rr, dim(c, 0.66));
    disc(xy(p.x - 0.1 * rr, p.y - 0.1 * rr), 0.87 * rr, dim(c, 0.42));
    disc(xy(p.x - 0.2 * rr, p.y - 0.22 * rr), 0.66 * rr, dim(c, 0.15));
    disc(xy(p.x - 0.36 * rr, p.y - 0.4 * rr), 0.26 * rr, sun(c, 0.5));
    arc(p, rr, 0.15, PI - 0.15, sun(c, 0.2), width_);
    raise_to(z + r);
}

// A painted band round the front of an upright round body.
void BuildingSketch::collar(double cx, double cy, double r0, double r1, double z0, double z1, const Colour& c) {
    Skin skin = front_half(at(cx, cy, z0), wide(r0) * 1.004, c);
    // Returns along the near half of the upper edge, not the far half as drum does, so only a
    // curved band is filled. The factor 1.004 sets it just outside the body.
    add_rim(skin, at(cx, cy, z1), wide(r1) * 1.004, 0, PI, [&](double u) { return paint_round(c, u); });
    shaded(skin.points, skin.colours);
}

// A slim pulse ring for slim bodies. It stops short of the silhouette, so that its halo does not stand out like a wing.
void BuildingSketch::belt(double cx, double cy, double r, double z, double ph, double w) {
    pulse_arc(at(cx, cy, z), 1.01 * wide(r), 0.22, PI - 0.22, accent_, thin(w), ph, 2.4);
}

// Meridians on a dome.
void BuildingSketch::ribs(double cx, double cy, double r, double z0, double h, const Colour& c) {
    const Vec2 foot = at(cx, cy, z0);
    const double rx = wide(r), hs = h * size_ * 0.5;
    Outline pairs;
    for (double k = 1; k <= 3; k++) {
        const double a = PI * k / 4;
        for (int i = 0; i < 16; i++) {
            // The whole-number division is needed: it gives 0, 1, 1, 2, 2 and so on up to 8, so
            // that each pair of points begins where the last one ended. Eight pieces then lead
            // from the foot to the top at PI / 2.
            const double f = (i + 1) / 2 * PI / 16;
            pairs.push_back(xy(foot.x + rx * cos(a) * cos(f), foot.y + 0.5 * rx * sin(a) * cos(f) - hs * sin(f)));
        }
    }
    strokes(pairs, c, thin(0.006));
}

// The shadow that a solid throws on a floor at height z, away from the light.
void BuildingSketch::shade(const Lot& lot, double z, double reach, double a) {
    const Colour dark = fade(BLACK, a), gone = fade(BLACK, 0);
    // The shadow leaves the wall on the larger x side and slides back in y by 0.3 of its reach,
    // which turns it to the right on the screen. It fades to nothing at its far edge.
    const double x = lot.x1(), s = 0.3 * reach;
    shaded({at(x, lot.y1(), z), at(x + reach, lot.y1() - s, z), at(x + reach, lot.y0() - s, z), at(x, lot.y0(), z)},
           {dark, gone, gone, dark});
}

void BuildingSketch::shade_round(double cx, double cy, double r, double z, double reach) {
    // The wide pale oval lies further out than the smaller one, so the shadow is darkest near the
    // body, where both overlap.
    oval(at(cx + 0.5 * reach, cy - 0.1 * reach, z), wide(r + 0.2 * reach), fade(BLACK, 0.24));
    oval(at(cx + 0.2 * reach, cy, z), wide(r + 0.05 * reach), fade(BLACK, 0.28));
}

// Light that falls out of a door to the lower left, and light under a lamp.
void BuildingSketch::spill(double x, double y, double half, double z, double reach, const Colour& c) {
    const Colour near = fade(c, 0.55 * c.a), gone = fade(c, 0);
    // The far edge is half as wide again as the door, so the light spreads: a half width of 0.1
    // becomes 0.15.
    const double h = 1.5 * half;
    shaded({at(x - half, y, z), at(x + half, y, z), at(x + h, y + reach, z), at(x - h, y + reach, z)}, {near, near, gone, gone});
}

void BuildingSketch::pool(double x, double y, double z, double r, const Colour& c, double a) {
    // Three nested ovals of the same strength; their overlap makes the light grow in steps toward
    // the middle.
    for (double k : {1.0, 0.78, 0.54}) oval(at(x, y, z), wide(k * r), fade(c, 0.24 * a));
}

// A line of pipe: its dark underside, then the light along it.
void BuildingSketch::pipe(const std::vector<Spot>& points, double w, const Colour& c) {
    Outline under, light;
    for (const auto& q : points) {
        const Vec2 p = at(q.x, q.y, q.z);
        under.push_back(p);
        // The shift is in pixels, as is w. The light is about 0.23 w off the middle line and 0.21
        // w to each side of its own, so it stays within the 0.5 w of the dark line.
        light.push_back(xy(p.x - 0.12 * w, p.y - 0.2 * w));
    }
    stroke(under, dim(c, 0.5), w);
    stroke(light, sun(c, 0.15), 0.42 * w);
}

// Cross-braces between two legs, each given by foot and head.
void BuildingSketch::lattice(const Spot& a0, const Spot& a1, const Spot& b0, const Spot& b1, double n, const Colour& c, double w) {
    Outline pairs;
    for (int i = 0; i < n; i++) {
        // Each panel gets a cross from k to m and a strut at its upper end, so the legs are joined
        // at the very top but not at the foot.
        const double k = i / n, m = (i + 1) / n;
        append(pairs, {between(a0, a1, k), between(b0, b1, m), between(b0, b1, k), between(a0, a1, m)});
        append(pairs, {between(a0, a1, m), between(b0, b1, m)});
    }
    strokes(pairs, c, w);
}

// Machines on a roof: low boxes with a vent each.
void BuildingSketch::units(double z, const std::vector<Spot>& places) {
    Outline vents;
    // The third number of a place is not a height but half the side of the box. Each shadow is
    // added before its own box, and the vents come after all of the boxes in a single mark.
    for (const auto& [x, y, h] : places) {
        shade({x, y, h}, z, 0.04, 0.4);
        block({x, y, h}, z, z + 0.05, tint(STEEL, 0.12));
        for (double k : {-0.4, 0.0, 0.4}) append(vents, {at(x - 0.6 * h, y + k * h, z + 0.05), at(x + 0.6 * h, y + k * h, z + 0.05)});
    }
    strokes(vents, fade(BLACK, 0.5), thin(0.009));
}

void BuildingSketch::tank(double cx, double cy, double r, double z0, double z1, double h, const Colour& wall, const Colour& cap) {
    shade_round(cx, cy, r, z0, 0.09);
    // The drum needs no cap, because the shell begins at z1 with the same radius and closes it.
    // The top of the tank is thus at z1 + h.
    drum(cx, cy, r, r, z0, z1, wall, false);
    shell(cx, cy, r, z1, h, cap);
}

// Ore on top of a bare cone: its upper part k, in the ore's colour.
void BuildingSketch::ore_cap(double cx, double cy, double r, double z, double h, double k, const Colour& ore) {
    // A cone narrows evenly, so at the height where the upper part k begins its radius is r * k.
    // With r = 0.4, h = 0.6 and k = 0.25, the ore starts 0.45 above z with a radius of 0.1 and so
    // lies flush on the cone.
    Skin skin = front_half(at(cx, cy, z + h * (1 - k)), wide(r * k), ore);
    skin.add(at(cx, cy, z + h), lighten(ore, 0.35));
    shaded(skin.points, skin.colours);
}
