#include "screens/colony/art/BuildingArt.h"

#include "base/numbers.h"
#include "screens/colony/art/BuildingPlans.h"
#include "screens/colony/art/BuildingStyle.h"

#include <map>
#include <memory>
#include <tuple>
#include <variant>

namespace {

constexpr float PI = float(::PI), TAU = 2 * PI;
constexpr Colour WHITE = {1, 1, 1, 1};
constexpr Colour STEEL = Colour::hex(0x7d8797), BEACON = Colour::hex(0x3895ff);
constexpr size_t CACHE = 600;
constexpr int64_t DRAWN_LEVELS = 3;

enum class Paint : unsigned char { Solid, Ghost, Wire };

using Mark = BuildingMark;
using Marks = std::vector<BuildingMark>;

// What never moves is kept as pictures; the rest is drawn anew each time, in its place between them.
struct Drawing {
    std::vector<std::variant<Picture, Mark>> steps;
    Colour accent;
    double top = 0;
};

float wave(const Mark& mark, float time) { return 0.5f + 0.5f * std::sin(time * mark.speed + mark.phase); }

float fraction(float value) { return value - std::floor(value); }


// Triangles between the upper and the lower edge of an outline, from left to right. Only so do round bodies shade in
// upright bands; a fan from one corner smears them.
std::vector<uint32_t> upright_triangles(const Outline& points) {
    const uint32_t n = uint32_t(points.size());
    uint32_t left = 0, right = 0;
    for (uint32_t i = 1; i < n; ++i) {
        if (points[i].x < points[left].x - 1e-6f) left = i;
        if (points[i].x > points[right].x + 1e-6f) right = i;
    }

    std::vector<uint32_t> triangles;
    for (uint32_t a = left, b = left; a != right || b != right;) {
        const uint32_t after_a = (a + 1) % n, after_b = (b + n - 1) % n;
        const bool step_a = b == right || (a != right && points[after_a].x <= points[after_b].x);
        const uint32_t next = step_a ? after_a : after_b;
        if (a != b && next != a && next != b) triangles.insert(triangles.end(), {a, b, next});
        (step_a ? a : b) = next;
    }
    return triangles;
}

void fill(Canvas& canvas, const Outline& points, const Shades& colours) {
    if (points.size() < 3) return;

    const Shades all = colours.size() == points.size() ? colours : Shades(points.size(), colours.front());
    canvas.mesh(points, upright_triangles(points), all);
}

void oval(Canvas& canvas, Vec2 centre, float radius, const Colour& colour) {
    canvas.ellipse(centre, radius, radius / 2, colour);
}

// A circle lying on the ground. Its stroke gets thinner in front and behind.
void oval_arc(Canvas& canvas, Vec2 centre, float radius, float from, float to, const Colour& colour, float width) {
    canvas.push(centre, 0, {1, 0.5f});
    canvas.arc({}, radius, from, to, colour, width, 32);
    canvas.pop();
}

void draw_still(Canvas& canvas, const Mark& mark) {
    const Colour& colour = mark.colours.front();
    switch (mark.kind) {
        case Mark::Stroke: canvas.polyline(mark.points, colour, mark.width); break;
        case Mark::Strokes: canvas.segments(mark.points, colour, mark.width); break;
        case Mark::Disc: canvas.disc(mark.points.front(), mark.radius, colour); break;
        case Mark::Oval: oval(canvas, mark.points.front(), mark.radius, colour); break;
        case Mark::Arc: oval_arc(canvas, mark.points.front(), mark.radius, mark.from, mark.to, colour, mark.width); break;
        default: fill(canvas, mark.points, mark.colours);
    }
}


void draw_marks(Canvas& canvas, const Marks& marks, float time);

void draw_flicker(Canvas& canvas, const Mark& mark, float time) {
    float light = 0.62f + 0.38f * std::sin(time * mark.speed + mark.phase);
    if (std::sin(0.37f * time * mark.speed + 5.1f * mark.phase) > 0.92f) light *= 0.3f;
    canvas.segments(mark.points, mark.colours.front().faded(light), mark.width);
}

void draw_pulse_arc(Canvas& canvas, const Mark& mark, float time) {
    const float k = wave(mark, time);
    const Colour& colour = mark.colours.front();
    const Vec2 centre = mark.points.front();
    oval_arc(canvas, centre, mark.radius, mark.from, mark.to, colour.faded(0.08f + 0.2f * k), 4 * mark.width);
    oval_arc(canvas, centre, mark.radius, mark.from, mark.to, colour.mix_rgb(WHITE, 0.25f * k).faded(0.6f + 0.4f * k), mark.width);
}

void draw_blink(Canvas& canvas, const Mark& mark, float time) {
    const float w = wave(mark, time), k = w * w * w;
    const Colour& colour = mark.colours.front();
    canvas.disc(mark.points.front(), 3 * mark.radius, colour.faded(0.25f * k));
    canvas.disc(mark.points.front(), mark.radius, colour.mix_rgb(WHITE, 0.4f * k).faded(0.35f + 0.65f * k));
}

void draw_glow(Canvas& canvas, const Mark& mark, float time) {
    const float w = wave(mark, time);
    const Colour& colour = mark.colours.front();
    canvas.disc(mark.points.front(), 2.3f * mark.radius, colour.faded(0.06f + 0.06f * w));
    canvas.disc(mark.points.front(), 1.5f * mark.radius, colour.faded(0.12f + 0.1f * w));
}

void draw_haze(Canvas& canvas, const Mark& mark, float time) {
    for (int i = 0; i < 3; ++i) {
        const float f = fraction(time * mark.speed + float(i) / 3);
        const float strength = (1 - f) * (1 - f) * std::min(1.0f, 6 * f);
        const Vec2 puff = mark.points.front() + Vec2{0.5f * mark.radius * std::sin(4 * f + 2.1f * float(i)), -f * mark.more};
        canvas.disc(puff, mark.radius * (0.5f + 1.1f * f), mark.colours.front().faded(0.45f * strength));
        canvas.disc(puff, mark.radius * (0.3f + 0.6f * f), mark.colours.front().faded(strength));
    }
}

// Three lights run round; one call draws the half in front of a body or the half behind it.
void draw_orbit(Canvas& canvas, const Mark& mark, float time) {
    const Colour& colour = mark.colours.front();
    canvas.push(mark.points.front(), 0, {1, 0.5f});
    canvas.arc({}, mark.radius, mark.from + mark.phase, mark.to + mark.phase, colour.faded(0.4f), mark.width, 24);
    for (int i = 0; i < 3; ++i) {
        const float start = fraction((time * mark.speed + float(i) * TAU / 3) / TAU) * TAU;
        for (float from : {start, start - TAU}) {
            const float a = std::max(from, mark.from), b = std::min(from + 0.75f, mark.to);
            if (b - a > 0.03f) canvas.arc({}, mark.radius, a + mark.phase, b + mark.phase, colour, 1.7f * mark.width, 8);
        }
    }
    canvas.pop();
}

void draw_ripple(Canvas& canvas, const Mark& mark, float time) {
    for (float offset : {0.0f, 0.5f}) {
        const float f = fraction(time * mark.speed + offset);
        oval_arc(canvas, mark.points.front(), mark.radius * (0.3f + 0.7f * f), 0, TAU, mark.colours.front().faded(1 - f), mark.width);
    }
}

void draw_dish(Canvas& canvas, const Mark& mark, float time) {
    const float turn = std::cos(time * mark.speed + mark.phase);
    const Colour& face = mark.colours.front();
    canvas.push(mark.points.front(), 0, {std::max(0.14f, std::abs(turn)), 1});
    canvas.disc({}, mark.radius, turn > 0 ? face.lightened(0.18f) : face);
    canvas.arc({}, mark.radius, 0, TAU, mark.colours.back(), mark.width, 24);
    canvas.pop();
}

void draw_wheel(Canvas& canvas, const Mark& mark, float time) {
    const Vec2 hub = mark.points.front();
    canvas.arc(hub, mark.radius, 0, TAU, mark.colours.front(), mark.width, 24);
    for (int i = 0; i < 3; ++i) {
        const Vec2 spoke = Vec2::from_angle(time * mark.speed + float(i) * TAU / 3, mark.radius);
        canvas.line(hub, hub + spoke, mark.colours.front(), 0.8f * mark.width);
    }
}

void draw_gun(Canvas& canvas, const Mark& mark, float time) {
    draw_marks(canvas, mark.parts, time);
    const float angle = 1.15f * std::sin(time * mark.speed + mark.phase) + PI / 4;
    const float x = std::cos(angle), y = std::sin(angle), reach = mark.radius * 0.7071f;
    const Vec2 barrel = {(x - y) * reach, 0.5f * (x + y) * reach};
    const Vec2 side = barrel.normalized().across() * (1.15f * mark.width);
    for (float i = 0; i < mark.more; ++i) {
        const Vec2 from = mark.points.front() + side * (i - (mark.more - 1) / 2);
        canvas.line(from, from + barrel, mark.colours.front(), mark.width);
        canvas.disc(from + barrel, 0.55f * mark.width, mark.colours.back().with_alpha(0.75f + 0.25f * std::sin(4 * time)));
    }
}

// The opening of an observatory's dome, while it looks our way.
void draw_slit(Canvas& canvas, const Mark& mark, float time) {
    const float turn = time * mark.speed, facing = std::cos(turn), half = mark.radius, high = mark.more;
    if (facing <= 0.08f) return;

    const Vec2 c = mark.points.front();
    const float x = 0.78f * half * std::sin(turn);
    const float top = -0.96f * high * std::sqrt(std::max(0.0f, 1 - x * x / (half * half)));
    canvas.line(c + Vec2{x, -0.04f * high}, c + Vec2{0.75f * x, top}, mark.colours.front(), mark.width * facing);
    canvas.line(c + Vec2{0.3f * x, -0.55f * high}, c + Vec2{1.15f * x, top - 0.22f * high}, mark.colours.back(), 0.45f * mark.width);
}

void draw_sheen(Canvas& canvas, const Mark& mark, float time) {
    const float f = fraction(time * mark.speed + mark.phase);
    const Outline& p = mark.points;
    canvas.line(p[0].lerp(p[1], f), p[2].lerp(p[3], f), {WHITE, 0.2f * std::sin(PI * f)}, mark.width);
}

void draw_mark(Canvas& canvas, const Mark& mark, float time) {
    switch (mark.kind) {
        case Mark::Flicker: draw_flicker(canvas, mark, time); break;
        case Mark::Pulse:
            fill(canvas, mark.points, {mark.colours.front().faded(mark.more + (1 - mark.more) * wave(mark, time))});
            break;
        case Mark::PulseArc: draw_pulse_arc(canvas, mark, time); break;
        case Mark::PulseOval:
            oval(canvas, mark.points.front(), mark.radius, mark.colours.front().faded(0.45f + 0.55f * wave(mark, time)));
            break;
        case Mark::Blink: draw_blink(canvas, mark, time); break;
        case Mark::Glow: draw_glow(canvas, mark, time); break;
        case Mark::Haze: draw_haze(canvas, mark, time); break;
        case Mark::Orbit: draw_orbit(canvas, mark, time); break;
        case Mark::Ripple: draw_ripple(canvas, mark, time); break;
        case Mark::Bob:
            canvas.push({0, mark.more * std::sin(time * mark.speed)});
            draw_marks(canvas, mark.parts, time);
            canvas.pop();
            break;
        case Mark::Dish: draw_dish(canvas, mark, time); break;
        case Mark::Wheel: draw_wheel(canvas, mark, time); break;
        case Mark::Gun: draw_gun(canvas, mark, time); break;
        case Mark::Slit: draw_slit(canvas, mark, time); break;
        case Mark::Sheen: draw_sheen(canvas, mark, time); break;
        default: draw_still(canvas, mark);
    }
}

void draw_marks(Canvas& canvas, const Marks& marks, float time) {
    for (const Mark& mark : marks) draw_mark(canvas, mark, time);
}


// A preview is pale and seen through; a building site shows the lines of what will stand there.
Colour repaint(const Colour& colour, Paint paint, const Colour& accent, bool fills) {
    if (paint == Paint::Ghost) return colour.mix(accent, 0.3f).lightened(0.08f).with_alpha((fills ? 0.5f : 0.85f) * colour.a);
    return fills ? accent.with_alpha(0.11f * colour.a) : accent.mix(WHITE, 0.3f).with_alpha(0.75f * colour.a);
}

void repaint(Marks& marks, Paint paint, const Colour& accent) {
    for (Mark& mark : marks) {
        for (Colour& colour : mark.colours) colour = repaint(colour, paint, accent, mark.fills());
        repaint(mark.parts, paint, accent);
    }
}

void coat(Marks& marks) {
    for (Mark& mark : marks) {
        for (Colour& colour : mark.colours) colour = BuildingStyle::paint(colour);
        coat(mark.parts);
    }
}

Drawing record(const Text& id, int level, float tile, Paint paint) {
    BuildingShape shape = BuildingPlans::draw(id, level, tile);
    if (!BuildingStyle::is_plain()) coat(shape.marks);
    if (paint != Paint::Solid) repaint(shape.marks, paint, shape.accent);

    Drawing drawing{{}, shape.accent, shape.top};
    Canvas still;
    still.joints(Joint::Mitred);
    bool any = false;
    auto keep = [&] {
        if (any) drawing.steps.emplace_back(still.finish());
        still.joints(Joint::Mitred);
        any = false;
    };
    for (const Mark& mark : shape.marks) {
        if (mark.moves()) {
            keep();
            drawing.steps.emplace_back(mark);
        } else {
            draw_still(still, mark);
            any = true;
        }
    }
    keep();
    return drawing;
}

using CacheKey = std::tuple<std::string, int, int, Paint, bool>;
std::map<CacheKey, std::shared_ptr<const Drawing>>& cache() {
    static std::map<CacheKey, std::shared_ptr<const Drawing>> drawings;
    return drawings;
}

// Shared, since the cache may be emptied while someone still draws with it.
std::shared_ptr<const Drawing> drawing_of(const Text& id, int64_t level, float tile, Paint paint = Paint::Solid) {
    const int step = int(clamp<int64_t>(level, 1, DRAWN_LEVELS)), size = std::max(4, int(tile + 0.5f));
    CacheKey key(std::string(id.view()), step, size, paint, BuildingStyle::is_plain());
    auto found = cache().find(key);
    if (found != cache().end()) return found->second;

    if (cache().size() > CACHE) cache().clear();
    return cache().emplace(std::move(key), std::make_shared<const Drawing>(record(id, step, float(size), paint))).first->second;
}


// Around the foot of what is chosen: the half behind it comes before the building, the half in front after it.
void draw_ring(Canvas& canvas, float tile, const Colour& accent, float time, bool front) {
    const float p = 0.5f + 0.5f * std::sin(3.4f * time), radius = 0.43f * tile, width = std::max(1.5f, 0.022f * tile);
    if (front) {
        oval_arc(canvas, {}, radius, 0, PI, accent.with_alpha(0.15f + 0.2f * p), std::max(5.0f, 0.08f * tile));
        oval_arc(canvas, {}, radius, 0, PI, accent.lightened(0.3f), width);
    } else {
        oval(canvas, {}, radius, accent.with_alpha(0.07f + 0.06f * p));
        oval_arc(canvas, {}, radius, PI, TAU, accent.with_alpha(0.7f), width);
    }
}

Outline diamond(float tile, float share, float lift) {
    const float half = 0.42f * tile * share;
    return {{-half, -lift}, {0, -half / 2 - lift}, {half, -lift}, {0, half / 2 - lift}};
}

void draw_site(Canvas& canvas, float tile, const Colour& accent, float time) {
    const Outline base = diamond(tile, 1, 0);
    canvas.polygon(base, accent.with_alpha(0.08f + 0.03f * std::sin(2 * time)));
    canvas.polyline(base, accent.with_alpha(0.45f), std::max(1.0f, 0.012f * tile), true);
}

// A plane of light climbs as the work goes on, with a spark along its front edges.
void draw_scan(Canvas& canvas, float tile, const Drawing& drawing, float time, float progress) {
    const Colour& accent = drawing.accent;
    const float lift = std::max(float(drawing.top), 0.3f) * tile * 0.5f * progress, thin = std::max(1.0f, 0.012f * tile);
    const Outline base = diamond(tile, 1, 0), plane = diamond(tile, 0.86f, lift);
    canvas.polygon(plane, accent.with_alpha(0.12f + 0.05f * std::sin(6 * time)));
    for (size_t corner : {0, 2, 3}) canvas.line(base[corner], plane[corner], accent.with_alpha(corner == 3 ? 0.5f : 0.35f), thin);
    canvas.polyline(plane, accent.mix(WHITE, 0.3f).with_alpha(0.9f), std::max(1.2f, 0.018f * tile), true);

    const float f = std::fmod(0.8f * time, 2.0f);
    const Vec2 spark = f < 1 ? plane[0].lerp(plane[3], f) : plane[3].lerp(plane[2], f - 1);
    canvas.disc(spark, std::max(2.0f, 0.03f * tile), accent.with_alpha(0.3f));
    canvas.disc(spark, std::max(1.0f, 0.012f * tile), WHITE);
}

// The fourth and fifth level look like the third, with beacons at the corners of the plot.
void draw_beacons(Canvas& canvas, float tile, int64_t level, float time) {
    const Outline plot = diamond(tile, 1.1f, 0);
    const float high = 0.13f * tile, thin = std::max(1.0f, 0.014f * tile);
    for (size_t corner : {0, 2, 3}) {
        if (corner == 3 && level < 5) continue;
        const Vec2 foot = plot[corner], top = foot - Vec2{0, high};
        const float light = 0.65f + 0.35f * std::sin(1.7f * time + float(corner));
        canvas.line(foot, top, STEEL, thin);
        canvas.disc(top, 0.075f * tile, BEACON.with_alpha(0.5f * light), BEACON.with_alpha(0));
        canvas.disc(top, std::max(1.2f, 0.018f * tile), BEACON.lightened(0.5f));
    }
}

void replay(Canvas& canvas, const Drawing& drawing, float time) {
    for (const auto& step : drawing.steps) {
        if (const Picture* still = std::get_if<Picture>(&step)) canvas.picture(*still);
        else draw_mark(canvas, std::get<Mark>(step), time);
    }
}

// The finished building shows through its frame, the more the further the work has come.
void fill_in(Canvas& canvas, const Drawing& finished, float progress) {
    for (const auto& step : finished.steps)
        if (const Picture* still = std::get_if<Picture>(&step)) canvas.picture(*still, {}, {1, 1, 1, 0.9f * progress});
}

}


void BuildingArt::draw(Canvas& canvas, Vec2 centre, float tile, const Text& id, int64_t level, double time, State state, double progress) {
    if (tile < 4) return;

    const Paint paint = state == State::Preview ? Paint::Ghost : state == State::Rising ? Paint::Wire : Paint::Solid;
    const auto drawing = drawing_of(id, level, tile, paint);
    const float t = float(time);
    canvas.push(centre);
    canvas.joints(Joint::Mitred);
    if (state == State::Selected) draw_ring(canvas, tile, drawing->accent, t, false);
    if (state == State::Rising) draw_site(canvas, tile, drawing->accent, t);
    replay(canvas, *drawing, t);
    if (paint == Paint::Solid && level > DRAWN_LEVELS) draw_beacons(canvas, tile, level, t);
    if (state == State::Rising) fill_in(canvas, *drawing_of(id, level, tile), float(clamp(progress, 0.0, 1.0)));
    if (state == State::Rising) draw_scan(canvas, tile, *drawing, t, float(clamp(progress, 0.0, 1.0)));
    if (state == State::Selected) draw_ring(canvas, tile, drawing->accent, t, true);
    canvas.joints(Joint::Round);
    canvas.pop();
}

float BuildingArt::height(const Text& id, int64_t level, float tile) {
    return float(drawing_of(id, level, tile)->top) * tile * 0.5f;
}

void BuildingArt::forget() { cache().clear(); }
