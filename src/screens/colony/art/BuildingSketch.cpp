#include "screens/colony/art/BuildingSketch.h"

#include <cmath>

namespace {

constexpr Colour CYL_LIT = Colour::hex(0x3f4653), CYL_DARK = Colour::hex(0x14171d), CYL_SHINE = Colour::hex(0x5d6676);

}

using std::abs, std::cos, std::pow, std::sin;

Colour BuildingSketch::dim(const Colour& c, double k) {
    float by = float(k);
    return {c.r * (1 - by), c.g * (1 - 0.97f * by), c.b * (1 - 0.87f * by), c.a};
}

Colour BuildingSketch::sun(const Colour& c, double k) { return mix(c, {1, 0.97f, 0.9f, c.a}, k); }

Vec2 BuildingSketch::at(double x, double y, double z) const {
    return xy((x - y) * size_ * 0.5, (x + y) * size_ * 0.25 - z * size_ * 0.5);
}


BuildingMark& BuildingSketch::add(BuildingMark::Kind kind, Outline points, Shades colours) {
    return marks_.emplace_back(BuildingMark{.kind = kind, .points = std::move(points), .colours = std::move(colours)});
}

void BuildingSketch::poly(Outline points, const Colour& colour) {
    add(BuildingMark::Fill, std::move(points), {colour});
}

void BuildingSketch::shaded(Outline points, Shades colours) {
    add(BuildingMark::Shaded, std::move(points), std::move(colours));
}

void BuildingSketch::stroke(Outline points, const Colour& colour, double width) {
    add(BuildingMark::Stroke, std::move(points), {colour}).width = float(width);
}

void BuildingSketch::strokes(Outline pairs, const Colour& colour, double width) {
    add(BuildingMark::Strokes, std::move(pairs), {colour}).width = float(width);
}

void BuildingSketch::disc(Vec2 centre, double radius, const Colour& colour) {
    add(BuildingMark::Disc, {centre}, {colour}).radius = float(radius);
}

void BuildingSketch::oval(Vec2 centre, double radius, const Colour& colour) {
    add(BuildingMark::Oval, {centre}, {colour}).radius = float(radius);
}

void BuildingSketch::arc(Vec2 centre, double radius, double from, double to, const Colour& colour, double width,
                         double turn) {
    BuildingMark& mark = add(BuildingMark::Arc, {centre}, {colour});
    mark.radius = float(radius);
    mark.width = float(width);
    mark.from = float(from + turn);
    mark.to = float(to + turn);
}

void BuildingSketch::flicker(Outline pairs, const Colour& colour, double width, double phase, double speed) {
    BuildingMark& mark = add(BuildingMark::Flicker, std::move(pairs), {colour});
    mark.width = float(width);
    mark.phase = float(phase);
    mark.speed = float(speed);
}

void BuildingSketch::pulse(Outline points, const Colour& colour, double phase, double speed, double least) {
    BuildingMark& mark = add(BuildingMark::Pulse, std::move(points), {colour});
    mark.phase = float(phase);
    mark.speed = float(speed);
    mark.more = float(least);
}

void BuildingSketch::pulse_arc(Vec2 centre, double radius, double from, double to, const Colour& colour, double width,
                               double phase, double speed, double turn) {
    arc(centre, radius, from, to, colour, width, turn);
    BuildingMark& mark = marks_.back();
    mark.kind = BuildingMark::PulseArc;
    mark.phase = float(phase);
    mark.speed = float(speed);
}

void BuildingSketch::pulse_oval(Vec2 centre, double radius, const Colour& colour, double phase, double speed) {
    glow(centre, radius, colour, phase, speed);
    marks_.back().kind = BuildingMark::PulseOval;
}

void BuildingSketch::blink(Vec2 centre, double radius, const Colour& colour, double phase, double speed) {
    glow(centre, radius, colour, phase, speed);
    marks_.back().kind = BuildingMark::Blink;
}

void BuildingSketch::glow(Vec2 centre, double radius, const Colour& colour, double phase, double speed) {
    BuildingMark& mark = add(BuildingMark::Glow, {centre}, {colour});
    mark.radius = float(radius);
    mark.phase = float(phase);
    mark.speed = float(speed);
}

void BuildingSketch::haze(Vec2 origin, double radius, double rise, const Colour& colour, double speed) {
    BuildingMark& mark = add(BuildingMark::Haze, {origin}, {colour});
    mark.radius = float(radius);
    mark.more = float(rise);
    mark.speed = float(speed);
}

void BuildingSketch::circling(Vec2 centre, double radius, const Colour& colour, double width, double speed, bool front,
                              double turn) {
    BuildingMark& mark = add(BuildingMark::Orbit, {centre}, {colour});
    mark.radius = float(radius);
    mark.width = float(width);
    mark.speed = float(speed);
    mark.from = float(front ? 0 : PI);
    mark.to = float(front ? PI : TAU);
    mark.phase = float(turn);
}

void BuildingSketch::ripple(Vec2 centre, double radius, const Colour& colour, double width, double speed) {
    BuildingMark& mark = add(BuildingMark::Ripple, {centre}, {colour});
    mark.radius = float(radius);
    mark.width = float(width);
    mark.speed = float(speed);
}

void BuildingSketch::bob(std::vector<BuildingMark> parts, double reach, double speed) {
    BuildingMark& mark = add(BuildingMark::Bob, {}, {});
    mark.parts = std::move(parts);
    mark.more = float(reach);
    mark.speed = float(speed);
}

void BuildingSketch::dish(Vec2 centre, double radius, const Colour& face, const Colour& rim, double width, double speed,
                          double phase) {
    BuildingMark& mark = add(BuildingMark::Dish, {centre}, {face, rim});
    mark.radius = float(radius);
    mark.width = float(width);
    mark.speed = float(speed);
    mark.phase = float(phase);
}

void BuildingSketch::wheel(Vec2 centre, double radius, const Colour& colour, double width, double speed) {
    ripple(centre, radius, colour, width, speed);
    marks_.back().kind = BuildingMark::Wheel;
}

void BuildingSketch::gun(Vec2 pivot, double length, const Colour& colour, double width, double speed, int barrels,
                         const Colour& tip, std::vector<BuildingMark> head, double phase) {
    BuildingMark& mark = add(BuildingMark::Gun, {pivot}, {colour, tip});
    mark.radius = float(length);
    mark.width = float(width);
    mark.speed = float(speed);
    mark.phase = float(phase);
    mark.more = float(barrels);
    mark.parts = std::move(head);
}

void BuildingSketch::slit(Vec2 centre, double half_width, double height, double width, double speed, const Colour& slit,
                          const Colour& glint) {
    BuildingMark& mark = add(BuildingMark::Slit, {centre}, {slit, glint});
    mark.radius = float(half_width);
    mark.more = float(height);
    mark.width = float(width);
    mark.speed = float(speed);
}

void BuildingSketch::sheen(Vec2 a, Vec2 b, Vec2 d, Vec2 e, double width, double speed, double phase) {
    BuildingMark& mark = add(BuildingMark::Sheen, {a, b, d, e}, {});
    mark.width = float(width);
    mark.speed = float(speed);
    mark.phase = float(phase);
}


void BuildingSketch::ground(double r) {
    oval(at(0.02, 0.02, 0), 1.18 * wide(r), fade(accent_, 0.09));
    oval(at(0.05, 0.05, 0), 0.95 * wide(r), fade(BLACK, 0.45));
}

void BuildingSketch::box(double cx, double cy, double hx, double hy, double z0, double z1, double inset, bool rim,
                         const Colour& top_c) {
    const double ix = hx - inset;
    const double iy = hy - inset;
    const auto L0 = at(cx - hx, cy + hy, z0);
    const auto A0 = at(cx + hx, cy + hy, z0);
    const auto R0 = at(cx + hx, cy - hy, z0);
    const auto L1 = at(cx - ix, cy + iy, z1);
    const auto A1 = at(cx + ix, cy + iy, z1);
    const auto R1 = at(cx + ix, cy - iy, z1);
    const auto B1 = at(cx - ix, cy - iy, z1);
    const auto lc = tint(LEFT, 0.07);
    const auto rc = tint(RIGHT, 0.05);
    const auto tc = top_c.a > 0 ? top_c : tint(TOP, 0.09);
    const auto lb = mix(darken(lc, 0.2), accent_, 0.1);
    const auto rb = mix(darken(rc, 0.1), accent_, 0.08);
    const auto lt = lighten(lc, 0.08);
    const auto rt = lighten(rc, 0.05);
    shaded({L0, A0, A1, L1}, {lb, lb, lt, lt});
    shaded({A0, R0, R1, A1}, {rb, rb, rt, rt});
    shaded({B1, R1, A1, L1}, {lighten(tc, 0.12), tc, darken(tc, 0.06), lighten(tc, 0.03)});
    if (rim) stroke({A0, A1, L1, B1, R1, A1}, fade(accent_, 0.95), width_);
    raise_to(z1);
}

Colour BuildingSketch::metal_round(double u) {
    const double k = (u + 1) / 2.0;
    const auto shade = mix(CYL_LIT, CYL_DARK, pow(k, 0.85));
    return mix(mix(shade, CYL_SHINE, 0.5 * clamp(1 - 3.2 * abs(u + 0.5), 0, 1)), accent_, 0.06);
}

void BuildingSketch::frustum(double cx, double cy, double r0, double r1, double z0, double z1, bool rim, bool cap,
                             const Colour& cap_c) {
    const auto c0 = at(cx, cy, z0);
    const auto c1 = at(cx, cy, z1);
    const double rx0 = wide(r0);
    const double rx1 = wide(r1);
    Outline points;
    Shades colours;
    for (int i = 0; i <= 12; i++) {
        const double a = PI - PI * i / 12.0;
        points.push_back(xy(c0.x + rx0 * cos(a), c0.y + 0.5 * rx0 * sin(a)));
        colours.push_back(mix(darken(metal_round(cos(a)), 0.18), accent_, 0.1));
    }
    if (r1 < 0.012) {
        points.push_back(c1);
        colours.push_back(lighten(metal_round(-0.3), 0.08));
    } else {
        for (int i = 0; i <= 12; i++) {
            const double a = -PI * i / 12.0;
            points.push_back(xy(c1.x + rx1 * cos(a), c1.y + 0.5 * rx1 * sin(a)));
            colours.push_back(lighten(metal_round(cos(a)), 0.05));
        }
    }
    shaded(points, colours);
    if (r1 >= 0.012) {
        if (cap) oval(c1, rx1, cap_c.a > 0 ? cap_c : tint(TOP, 0.09));
        if (rim) arc(c1, rx1, 0, TAU, fade(accent_, 0.95), 1.5 * width_, 0);
    }
    raise_to(z1);
}

void BuildingSketch::dome(double cx, double cy, double r, double z0, double h, bool glass, bool rim, double tone) {
    const auto c0 = at(cx, cy, z0);
    const double rx = wide(r);
    const double hs = h * size_ * 0.5;
    const auto gl = darken(accent_, 0.74);
    Outline points;
    Shades colours;
    Outline profile;
    for (int i = 0; i <= 12; i++) {
        const double a = PI - PI * i / 12.0;
        points.push_back(xy(c0.x + rx * cos(a), c0.y + 0.5 * rx * sin(a)));
        colours.push_back(glass ? fade(mix(gl, accent_, 0.1), 0.6) : lighten(darken(metal_round(cos(a)), 0.12), tone));
    }
    for (int i = 0; i <= 24; i++) {
        const double f = PI * i / 24.0;
        const double lift = sin(f);
        const auto point = xy(c0.x + rx * cos(f), c0.y - hs * lift);
        profile.push_back(point);
        if (i == 0 || i == 24) continue;
        points.push_back(point);
        colours.push_back(glass ? fade(mix(gl, accent_, 0.08 + 0.16 * lift * (1 - cos(f))), 0.55)
                                : lighten(metal_round(0.9 * cos(f) - 0.2 * lift), 0.1 * lift + tone));
    }
    shaded(points, colours);
    if (glass) {
        arc(xy(c0.x, c0.y - 0.5 * hs), 0.866 * rx, 0, PI, fade(accent_, 0.4), width_, 0);
        stroke(profile, fade(mix(accent_, WHITE, 0.2), 0.55), width_);
    }
    oval(xy(c0.x - 0.36 * rx, c0.y - 0.62 * hs), 0.24 * rx, fade(WHITE, glass ? 0.2 : 0.08));
    if (rim) arc(c0, rx, 0, PI, fade(accent_, 0.95), 1.5 * width_, 0);
    raise_to(z0 + h);
}

void BuildingSketch::sphere(double cx, double cy, double z, double r, bool emissive) {
    const auto c = at(cx, cy, z);
    const double rr = 0.62 * r * size_;
    if (emissive) {
        glow(c, rr, accent_, 0, 2.2);
        disc(c, rr, darken(accent_, 0.25));
        disc(xy(c.x - 0.22 * rr, c.y - 0.22 * rr), 0.68 * rr, mix(accent_, WHITE, 0.25));
        disc(xy(c.x - 0.35 * rr, c.y - 0.38 * rr), 0.25 * rr, fade(WHITE, 0.75));
    } else {
        disc(c, rr, tint(RIGHT, 0.08));
        disc(xy(c.x - 0.2 * rr, c.y - 0.2 * rr), 0.74 * rr, lighten(tint(LEFT, 0.08), 0.05));
        disc(xy(c.x - 0.36 * rr, c.y - 0.38 * rr), 0.3 * rr, lighten(tint(TOP, 0.1), 0.12));
        arc(c, rr, 0.15, PI - 0.15, fade(accent_, 0.85), 1.2 * width_, 0);
    }
    raise_to(z + r);
}

void BuildingSketch::beam(const Spot& a, const Spot& b, const Colour& c, double w) {
    stroke({at(a.x, a.y, a.z), at(b.x, b.y, b.z)}, c, w);
    raise_to(max(a.z, b.z));
}

void BuildingSketch::mast(double x, double y, double z0, double z1, double ph) {
    beam({x, y, z0}, {x, y, z1}, lighten(STEEL, 0.1), max(1, 0.016 * size_));
    blink(at(x, y, z1), max(1.5, 0.024 * size_), mix(accent_, WHITE, 0.2), ph, 2.6);
}

void BuildingSketch::windows(int face, double cx, double cy, double hx, double hy, double z0, double z1, double rows,
                             double cols, double ph) {
    const double span = face == 0 ? 2 * hx : 2 * hy;
    Outline first;
    Outline second;
    for (int r = 0; r < rows; r++) {
        const double z = z0 + (z1 - z0) * (r + 1) / (rows + 1);
        for (int c = 0; c < cols; c++) {
            const double u0 = -span / 2.0 + span * (c + 0.22) / cols;
            const double u1 = u0 + 0.56 * span / cols;
            Outline& group = (r + c) % 3 == 0 ? second : first;
            if (face == 0)
                append(group, {at(cx + u0, cy + hy + 0.002, z), at(cx + u1, cy + hy + 0.002, z)});
            else
                append(group, {at(cx + hx + 0.002, cy - u0, z), at(cx + hx + 0.002, cy - u1, z)});
        }
    }
    const auto colour = fade(mix(accent_, WHITE, 0.35), face == 0 ? 0.9 : 0.7);
    const double width = max(1, 0.02 * size_);
    if (!first.empty()) flicker(first, colour, width, ph, 1.3);
    if (!second.empty()) flicker(second, colour, width, ph + 2, 2.1);
}

void BuildingSketch::round_windows(double cx, double cy, double r, double z, double count, double ph) {
    const auto c = at(cx, cy, z);
    const double rx = 1.01 * wide(r);
    Outline pairs;
    for (int i = 0; i < count; i++) {
        const double a = PI * (0.12 + 0.76 * (i + 0.2) / count);
        const double b = a + PI * 0.76 * 0.55 / count;
        append(pairs, {xy(c.x + rx * cos(a), c.y + 0.5 * rx * sin(a)), xy(c.x + rx * cos(b), c.y + 0.5 * rx * sin(b))});
    }
    flicker(pairs, fade(mix(accent_, WHITE, 0.35), 0.85), max(1, 0.02 * size_), ph, 1.6);
}

void BuildingSketch::ring(double cx, double cy, double r, double z, const Colour& c, double w, bool front, double rot) {
    arc(at(cx, cy, z), wide(r), 0, front ? PI : TAU, c, w, rot);
}

void BuildingSketch::pulse_ring(double cx, double cy, double r, double z, bool front, double ph, double sp) {
    pulse_arc(at(cx, cy, z), 1.01 * wide(r), 0, front ? PI : TAU, accent_, max(1.2, 0.022 * size_), ph, sp, 0);
}

void BuildingSketch::orbit(double cx, double cy, double r, double z, bool front, double speed, double rot) {
    circling(at(cx, cy, z), wide(r), mix(accent_, WHITE, 0.15), max(1, 0.016 * size_), speed, front, rot);
    raise_to(z);
}

void BuildingSketch::quad(const Spot& a, const Spot& b, const Spot& c, const Spot& d, const Colour& col) {
    poly({at(a.x, a.y, a.z), at(b.x, b.y, b.z), at(c.x, c.y, c.z), at(d.x, d.y, d.z)}, col);
}

// A point on a face of a block: u runs 0..1 from left to right on screen. Face 0 looks to the lower left, 1 to the lower right.
Vec2 BuildingSketch::on_face(int face, double cx, double cy, double hx, double hy, double u, double z) {
    return face == 0 ? at(cx - hx + 2 * hx * u, cy + hy + 0.002, z) : at(cx + hx + 0.002, cy + hy - 2 * hy * u, z);
}

// A point on the way from a to b in space.
Vec2 BuildingSketch::between(const Spot& a, const Spot& b, double k) {
    return at(a.x + (b.x - a.x) * k, a.y + (b.y - a.y) * k, a.z + (b.z - a.z) * k);
}

// A flat field on a floor at height z, half-sizes hx and hy.
Outline BuildingSketch::flat(double x, double y, double z, double hx, double hy) {
    return {at(x - hx, y + hy, z), at(x + hx, y + hy, z), at(x + hx, y - hy, z), at(x - hx, y - hy, z)};
}

// A field of a face, between two places across and two heights.
Outline BuildingSketch::patch(int face, double cx, double cy, double hx, double hy, double u0, double u1, double z0,
                              double z1) {
    return {on_face(face, cx, cy, hx, hy, u0, z0), on_face(face, cx, cy, hx, hy, u1, z0),
            on_face(face, cx, cy, hx, hy, u1, z1), on_face(face, cx, cy, hx, hy, u0, z1)};
}

// A field painted on a face; the face toward the shade takes it darker.
void BuildingSketch::field(int face, double cx, double cy, double hx, double hy, double u0, double u1, double z0,
                           double z1, const Colour& c) {
    const auto foot = dim(c, face == 0 ? 0.25 : 0.6);
    const auto head = dim(c, face == 0 ? 0.08 : 0.5);
    shaded(patch(face, cx, cy, hx, hy, u0, u1, z0, z1), {foot, foot, head, head});
}

// A lit opening: a door, a shop front, a furnace.
void BuildingSketch::lit(int face, double cx, double cy, double hx, double hy, double u0, double u1, double z0,
                         double z1, const Colour& c, double ph, double sp, double least) {
    pulse(patch(face, cx, cy, hx, hy, u0, u1, z0, z1), c, ph, sp, least);
}

// A round opening in a face, r in ground units.
void BuildingSketch::port(int face, double cx, double cy, double hx, double hy, double u, double z, double r,
                          const Colour& c) {
    Outline points;
    const double span = face == 0 ? 2 * hx : 2 * hy;
    for (int i = 0; i < 16; i++)
        points.push_back(on_face(face, cx, cy, hx, hy, u + r * cos(i * PI / 8.0) / span, z + r * sin(i * PI / 8.0)));
    poly(points, c);
}

// A dark band of glass round both faces, with its windows lit.
void BuildingSketch::storey(double cx, double cy, double hx, double hy, double z0, double z1, double rows, double cols,
                            double ph) {
    field(0, cx, cy, hx, hy, 0.05, 0.95, z0, z1, GLASSY);
    field(1, cx, cy, hx, hy, 0.05, 0.95, z0, z1, GLASSY);
    windows(0, cx, cy, 0.95 * hx, hy, z0, z1, rows, cols, ph);
    windows(1, cx, cy, hx, 0.95 * hy, z0, z1, rows, cols, ph + 1.7);
}

// Upright grooves that divide both faces into plates.
void BuildingSketch::seams(double cx, double cy, double hx, double hy, double z0, double z1, double nx, double ny) {
    Outline pairs;
    for (int i = 1; i < nx; i++)
        append(pairs, {on_face(0, cx, cy, hx, hy, i / nx, z0), on_face(0, cx, cy, hx, hy, i / nx, z1)});
    for (int i = 1; i < ny; i++)
        append(pairs, {on_face(1, cx, cy, hx, hy, i / ny, z0), on_face(1, cx, cy, hx, hy, i / ny, z1)});
    strokes(pairs, fade(BLACK, 0.35), max(1, 0.008 * size_));
}

// The bright edge that light draws along the two front edges of a roof.
void BuildingSketch::lip(double cx, double cy, double hx, double hy, double z, double a) {
    const Outline edge = {at(cx - hx, cy + hy, z), at(cx + hx, cy + hy, z), at(cx + hx, cy - hy, z)};
    stroke(edge, fade(lighten(tint(TOP, 0.3), 0.35), a), max(1, 0.01 * size_));
}

// A roof sunk behind its parapet: the floor, then the two inner walls that look at the viewer.
void BuildingSketch::sunk(double cx, double cy, double hx, double hy, double z, const Colour& c) {
    const double ix = hx - 0.03;
    const double iy = hy - 0.03;
    const double d = 0.035;
    quad({cx - ix, cy - iy, z}, {cx + ix, cy - iy, z}, {cx + ix, cy + iy, z}, {cx - ix, cy + iy, z}, dim(c, 0.3));
    quad({cx - ix, cy - iy, z}, {cx + ix, cy - iy, z}, {cx + ix, cy - iy + d, z}, {cx - ix + d, cy - iy + d, z},
         dim(c, 0.5));
    quad({cx - ix, cy - iy, z}, {cx - ix, cy + iy, z}, {cx - ix + d, cy + iy, z}, {cx - ix + d, cy - iy + d, z},
         dim(c, 0.66));
}

// The light round a plot closes with the level: corners, most of each side, the whole outline.
void BuildingSketch::marks(double h, double z, int lv) {
    const auto c = fade(accent_, 0.85);
    Outline pairs;
    if (lv >= 3) {
        stroke({at(h, h, z), at(-h, h, z), at(-h, -h, z), at(h, -h, z), at(h, h, z)}, c, 0.85 * width_);
        return;
    }
    const double k = lv == 2 ? 0.4 : 0.72;
    const double corners[][2] = {{h, h}, {-h, h}, {-h, -h}, {h, -h}};
    for (const auto& [x, y] : corners) append(pairs, {at(x, y, z), at(k * x, y, z), at(x, y, z), at(x, k * y, z)});
    strokes(pairs, c, width_);
}

// The same for round floors: quarter arcs that grow together.
void BuildingSketch::arcs(double cx, double cy, double r, double z, int lv) {
    if (lv >= 3) {
        ring(cx, cy, r, z, fade(accent_, 0.95), 1.4 * width_);
        return;
    }
    const double half = lv == 2 ? 0.58 : 0.28;
    for (int i = 0; i < 4; i++)
        arc(at(cx, cy, z), wide(r), i * PI / 2.0 - half, i * PI / 2.0 + half, fade(accent_, 0.95), 1.4 * width_, 0);
}

// The floor of a plot: a low paved slab.
void BuildingSketch::paved_floor(double h, double z, int lv) {
    Outline joints;
    box(0, 0, h, h, 0, z, 0.01, false, tint(PAVE, 0.1));
    for (double u : {-0.5, 0.0, 0.5})
        append(joints, {at(-h, u * h, z), at(h, u * h, z), at(u * h, -h, z), at(u * h, h, z)});
    strokes(joints, fade(BLACK, 0.28), max(1, 0.006 * size_));
    marks(h - 0.012, z, lv);
}

// A sloped base, b wide at its foot and h at its head, with the joints of its plates.
void BuildingSketch::slope(double b, double h, double z, double n, const Colour& top_c) {
    Outline joints;
    box(0, 0, b, b, 0, z, b - h, false, top_c);
    for (int i = 1; i < n; i++) {
        const double u = -1 + 2 * i / n;
        append(joints, {at(b * u, b, 0), at(h * u, h, z), at(b, b * u, 0), at(h, h * u, z)});
    }
    strokes(joints, fade(BLACK, 0.4), max(1, 0.009 * size_));
    stroke({at(h, h, z), at(b, b, 0)}, fade(lighten(tint(TOP, 0.3), 0.25), 0.5), max(1, 0.01 * size_));
    lip(0, 0, h, h, z, 0.35);
}

// Solids in their own colour: a block, a drum, a dome, a ball.
void BuildingSketch::block(double cx, double cy, double hx, double hy, double z0, double z1, const Colour& c) {
    const auto L0 = at(cx - hx, cy + hy, z0);
    const auto A0 = at(cx + hx, cy + hy, z0);
    const auto R0 = at(cx + hx, cy - hy, z0);
    const auto L1 = at(cx - hx, cy + hy, z1);
    const auto A1 = at(cx + hx, cy + hy, z1);
    const auto R1 = at(cx + hx, cy - hy, z1);
    const auto B1 = at(cx - hx, cy - hy, z1);
    const auto l0 = dim(c, 0.45);
    const auto l1 = dim(c, 0.2);
    const auto r0 = dim(c, 0.74);
    const auto r1 = dim(c, 0.6);
    shaded({L0, A0, A1, L1}, {l0, l0, l1, l1});
    shaded({A0, R0, R1, A1}, {r0, r0, r1, r1});
    shaded({B1, R1, A1, L1}, {sun(c, 0.25), c, dim(c, 0.04), sun(c, 0.12)});
    raise_to(z1);
}

Colour BuildingSketch::paint_round(const Colour& c, double u) {
    const double k = (u + 1) / 2.0;
    return dim(sun(c, 0.35 * clamp(1 - 3.2 * abs(u + 0.5), 0, 1)), 0.04 + 0.74 * pow(k, 1.25));
}

std::pair<Outline, Shades> BuildingSketch::front_half(Vec2 c0, double x0, const Colour& foot) {
    Outline points;
    Shades colours;
    for (int i = 0; i <= 12; i++) {
        const double a = PI - PI * i / 12.0;
        points.push_back(xy(c0.x + x0 * cos(a), c0.y + 0.5 * x0 * sin(a)));
        colours.push_back(dim(paint_round(foot, cos(a)), 0.28));
    }
    return {points, colours};
}

void BuildingSketch::drum(double cx, double cy, double r0, double r1, double z0, double z1, const Colour& c, bool cap) {
    const auto c1 = at(cx, cy, z1);
    const double x1 = wide(r1);
    auto [points, colours] = front_half(at(cx, cy, z0), wide(r0), c);
    for (int i = 0; i <= 12; i++) {
        const double a = -PI * i / 12.0;
        points.push_back(xy(c1.x + x1 * cos(a), c1.y + 0.5 * x1 * sin(a)));
        colours.push_back(paint_round(c, cos(a)));
    }
    shaded(points, colours);
    if (cap) oval(c1, x1, sun(c, 0.08));
    raise_to(z1);
}

void BuildingSketch::shell(double cx, double cy, double r, double z0, double h, const Colour& c) {
    const auto c0 = at(cx, cy, z0);
    const double rx = wide(r);
    const double hs = h * size_ * 0.5;
    auto [points, colours] = front_half(c0, rx, c);
    for (int i = 1; i <= 23; i++) {
        const double f = PI * i / 24.0;
        points.push_back(xy(c0.x + rx * cos(f), c0.y - hs * sin(f)));
        colours.push_back(sun(paint_round(c, 0.9 * cos(f) - 0.35 * sin(f)), 0.1 * sin(f)));
    }
    shaded(points, colours);
    oval(xy(c0.x - 0.34 * rx, c0.y - 0.6 * hs), 0.2 * rx, fade(WHITE, 0.25));
    raise_to(z0 + h);
}

void BuildingSketch::ball(double cx, double cy, double z, double r, const Colour& c) {
    const auto p = at(cx, cy, z);
    const double rr = 0.62 * r * size_;
    disc(p, rr, dim(c, 0.66));
    disc(xy(p.x - 0.1 * rr, p.y - 0.1 * rr), 0.87 * rr, dim(c, 0.42));
    disc(xy(p.x - 0.2 * rr, p.y - 0.22 * rr), 0.66 * rr, dim(c, 0.15));
    disc(xy(p.x - 0.36 * rr, p.y - 0.4 * rr), 0.26 * rr, sun(c, 0.5));
    arc(p, rr, 0.15, PI - 0.15, sun(c, 0.2), width_, 0);
    raise_to(z + r);
}

// A painted band round the front of an upright round body.
void BuildingSketch::collar(double cx, double cy, double r0, double r1, double z0, double z1, const Colour& c) {
    const auto a1 = at(cx, cy, z1);
    const double x1 = wide(r1) * 1.004;
    auto [points, colours] = front_half(at(cx, cy, z0), wide(r0) * 1.004, c);
    for (int i = 0; i <= 12; i++) {
        const double a = PI * i / 12.0;
        points.push_back(xy(a1.x + x1 * cos(a), a1.y + 0.5 * x1 * sin(a)));
        colours.push_back(paint_round(c, cos(a)));
    }
    shaded(points, colours);
}

// A slim pulse ring for slim bodies. It stops short of the silhouette, so that its halo does not stand out like a wing.
void BuildingSketch::belt(double cx, double cy, double r, double z, double ph, double w, double sp) {
    pulse_arc(at(cx, cy, z), 1.01 * wide(r), 0.22, PI - 0.22, accent_, max(1, w * size_), ph, sp, 0);
}

// The same arc on the far side, for a ring that lies round a body's foot.
void BuildingSketch::pulse_ring_back(double cx, double cy, double r, double z, double ph, double sp) {
    pulse_arc(at(cx, cy, z), 1.01 * wide(r), PI, TAU, accent_, max(1.2, 0.022 * size_), ph, sp, 0);
}

// Meridians on a dome.
void BuildingSketch::ribs(double cx, double cy, double r, double z0, double h, const Colour& c) {
    const auto c0 = at(cx, cy, z0);
    const double rx = wide(r);
    const double hs = h * size_ * 0.5;
    Outline pairs;
    for (double k = 1; k <= 3; k++) {
        const double a = PI * k / 4.0;
        for (int i = 0; i < 16; i++) {
            const double f = (i + 1) / 2 * PI / 16.0;
            pairs.push_back(xy(c0.x + rx * cos(a) * cos(f), c0.y + 0.5 * rx * sin(a) * cos(f) - hs * sin(f)));
        }
    }
    strokes(pairs, c, max(1, 0.006 * size_));
}

// The shadow that a solid throws on a floor at height z, away from the light.
void BuildingSketch::shade(double cx, double cy, double hx, double hy, double z, double reach, double a) {
    const auto dark = fade(BLACK, a);
    const auto gone = fade(BLACK, 0);
    const double x = cx + hx;
    const double s = 0.3 * reach;
    const Outline cast = {at(x, cy + hy, z), at(x + reach, cy + hy - s, z), at(x + reach, cy - hy - s, z),
                          at(x, cy - hy, z)};
    shaded(cast, {dark, gone, gone, dark});
}

void BuildingSketch::shade_round(double cx, double cy, double r, double z, double reach, double a) {
    oval(at(cx + 0.5 * reach, cy - 0.1 * reach, z), wide(r + 0.2 * reach), fade(BLACK, 0.6 * a));
    oval(at(cx + 0.2 * reach, cy, z), wide(r + 0.05 * reach), fade(BLACK, 0.7 * a));
}

// Light that falls out of a door, and light under a lamp.
void BuildingSketch::spill(int face, double x, double y, double half, double z, double reach, const Colour& c) {
    const auto near = fade(c, 0.55 * c.a);
    const auto gone = fade(c, 0);
    const double h = 1.5 * half;
    const Outline light =
        face == 0 ? Outline{at(x - half, y, z), at(x + half, y, z), at(x + h, y + reach, z), at(x - h, y + reach, z)}
                  : Outline{at(x, y + half, z), at(x, y - half, z), at(x + reach, y - h, z), at(x + reach, y + h, z)};
    shaded(light, {near, near, gone, gone});
}

void BuildingSketch::pool(double x, double y, double z, double r, const Colour& c, double a) {
    for (double k : {1.0, 0.78, 0.54}) oval(at(x, y, z), wide(k * r), fade(c, 0.24 * a));
}

// A line of pipe: its dark underside, then the light along it.
void BuildingSketch::pipe(const std::vector<Spot>& points, double w, const Colour& c) {
    Outline under;
    Outline light;
    for (const auto& q : points) {
        const auto p = at(q.x, q.y, q.z);
        under.push_back(p);
        light.push_back(xy(p.x - 0.12 * w, p.y - 0.2 * w));
    }
    stroke(under, dim(c, 0.5), w);
    stroke(light, sun(c, 0.15), 0.42 * w);
}

// Cross-braces between two legs, each given by foot and head.
void BuildingSketch::lattice(const Spot& a0, const Spot& a1, const Spot& b0, const Spot& b1, double n, const Colour& c,
                             double w) {
    Outline pairs;
    for (int i = 0; i < n; i++) {
        const double k = i / n;
        const double m = (i + 1) / n;
        append(pairs, {between(a0, a1, k), between(b0, b1, m), between(b0, b1, k), between(a0, a1, m)});
        append(pairs, {between(a0, a1, m), between(b0, b1, m)});
    }
    strokes(pairs, c, w);
}

// Machines on a roof: low boxes with a vent each.
void BuildingSketch::units(double z, const std::vector<Spot>& places) {
    Outline vents;
    for (const auto& [x, y, h] : places) {
        shade(x, y, h, h, z, 0.04, 0.4);
        block(x, y, h, h, z, z + 0.05, tint(STEEL, 0.12));
        for (double k : {-0.4, 0.0, 0.4})
            append(vents, {at(x - 0.6 * h, y + k * h, z + 0.05), at(x + 0.6 * h, y + k * h, z + 0.05)});
    }
    strokes(vents, fade(BLACK, 0.5), max(1, 0.009 * size_));
}

void BuildingSketch::tank(double cx, double cy, double r, double z0, double z1, double h, const Colour& wall,
                          const Colour& cap) {
    shade_round(cx, cy, r, z0, 0.09);
    drum(cx, cy, r, r, z0, z1, wall, false);
    shell(cx, cy, r, z1, h, cap);
}

// Ore on top of a bare cone: its upper part k, in the ore's colour.
void BuildingSketch::ore_cap(double cx, double cy, double r, double z, double h, double k, const Colour& ore) {
    auto [points, colours] = front_half(at(cx, cy, z + h * (1 - k)), wide(r * k), ore);
    points.push_back(at(cx, cy, z + h));
    colours.push_back(lighten(ore, 0.35));
    shaded(points, colours);
}
