#include "kit/pictures/AlienGlyphs.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "platform/tree/Stage.h"
#include "platform/window/Device.h"
#include "rules/core/Perf.h"

#include <map>
#include <set>

namespace AlienGlyphs {

namespace {

constexpr float COLUMNS[] = {0.4f, 0.65f, 0.9f}, ROWS[] = {0.1f, 0.3f, 0.5f, 0.7f, 0.9f};

Vec2 inside(Vec2 p) { return {clamp(p.x, 0.0f, 1.0f), clamp(p.y, 0.0f, 1.0f)}; }

Vec2 node(Random& random) {
    float x = COLUMNS[random.raw() % 3];
    return {x, ROWS[random.raw() % 5]};
}

std::vector<Vec2> round(Vec2 center, double radius, double from, double to, int points) {
    std::vector<Vec2> line;
    for (int i = 0; i < points; ++i) {
        double angle = from + (to - from) * i / (points - 1);
        line.push_back(inside(center + Vec2{float(std::cos(angle) * radius), float(std::sin(angle) * radius)}));
    }
    return line;
}

std::vector<Vec2> stroke(Random& random) {
    uint32_t kind = random.raw() % 5;
    Vec2 a = node(random);
    if (kind == 0) {
        Vec2 b = node(random);
        return {a, b == a ? Vec2{a.x, 1 - a.y} : b};
    }
    if (kind == 1) {
        double from = random.real() * TAU, radius = 0.14 + random.real() * 0.08;
        return round(a, radius, from, from + PI * (0.7 + random.real() * 0.8), 9);
    }
    if (kind == 2) return round(a, 0.09, 0, TAU, 13);
    if (kind == 3) {
        double x = random.real(-0.3, 0.3), y = random.real(0.15, 0.4);
        Vec2 b = a + Vec2{float(x), float(y)};
        x = random.real(-0.25, 0.25);
        y = random.real(-0.25, 0.05);
        return {a, inside(b), inside(b + Vec2{float(x), float(y)})};
    }
    return {a, inside(a + Vec2{0.03f, 0.03f})};
}

// The ticks at the left write the number itself, so no two signs are alike.
Strokes make(int id) {
    Random random(hash_text(fmt("alien_glyph_%d", id)) ^ (int64_t(id) * 2654435761));
    Strokes made;
    for (uint32_t count = 2 + random.raw() % 4; count > 0; --count) made.push_back(stroke(random));
    for (int row = 0; row < 5; ++row) {
        int digit = id >> (2 * row) & 3;
        float y = 0.1f + 0.2f * float(row);
        if (digit > 0) made.push_back({{0, y}, {0.06f * float(digit), y}});
    }
    return made;
}

struct Pool {
    std::vector<int> free;                             // the last is next, returned ones wait at the front
    std::set<int> used;

    Pool() {
        for (int id = 0; id < COUNT; ++id) free.push_back(id);
        decoration().shuffle(free);
    }
};

Pool& pool() {
    static Pool pool;
    return pool;
}

}

const Strokes& strokes(int id) {
    static std::map<int, Strokes> made;
    id = clamp(id, 0, COUNT - 1);
    auto known = made.find(id);
    return known != made.end() ? known->second : made.emplace(id, make(id)).first->second;
}

int acquire() {
    if (pool().free.empty()) return -1;

    int id = pool().free.back();
    pool().free.pop_back();
    pool().used.insert(id);
    return id;
}

void release(int id) {
    if (pool().used.erase(id) > 0) pool().free.insert(pool().free.begin(), id);
}

bool is_lite() { return Perf::is_background() || device::phone(); }

}


namespace {

constexpr Colour DIM = {1, 1, 1, 0.15f};
constexpr double READING_PACE = 0.5;                   // seconds between two pictures while nobody is at it
constexpr double CYCLE = 120, FIRST_DELAY = 20, GLOW_TIME = 30;
constexpr float CORNER_LEAST = 160, CORNER_MARGIN = 10;
constexpr const char* GROUP = "alien_glyph";

double eased_share(double edge, double x) { return smoothstep(0, edge, x); }

void light_some() {
    if (Perf::is_background()) return;

    std::vector<GlyphMark*> seen;
    for (Node* node : stage().group(GROUP)) {
        auto* mark = static_cast<GlyphMark*>(node);
        if (mark->visible_in_tree() && !mark->is_glowing() && mark->glyph() >= 0 && !mark->rect_on_screen().empty()) seen.push_back(mark);
    }
    for (const GlyphPulse::Step& step : GlyphPulse::plan(seen, decoration())) {
        step.mark->after(step.delay, [mark = step.mark, colour = step.colour] {
            if (mark->visible_in_tree() && !mark->is_glowing()) mark->ignite(colour, GLOW_TIME);
        });
    }
}

// One for each stage; it goes on while the game is paused.
void keep_pulsing() {
    Node& root = stage().root();
    if (root.find("GlyphPulse")) return;

    auto& service = root.add<Node>();
    service.name("GlyphPulse").runs_in_pause(true);
    service.after(FIRST_DELAY, [&service] {
        light_some();
        service.every(CYCLE, light_some);
    });
}

// Corner marks keep their places on a panel and step aside when it is small.
class GlyphCorners : public Fluent<GlyphCorners> {
public:
    GlyphCorners(int count, float side) : side_(side) {
        name("GlyphCorners").pointer(Pointer::Ignore).cover();
        for (int i = 0; i < count; ++i) add<GlyphMark>(side);
    }

protected:
    void resized() override {
        bool large = std::min(width(), height()) >= CORNER_LEAST;
        Vec2 far = size() - Vec2{CORNER_MARGIN + side_, CORNER_MARGIN + side_};
        const Vec2 places[] = {{far.x, CORNER_MARGIN}, {CORNER_MARGIN, far.y}, far, {CORNER_MARGIN, CORNER_MARGIN}};
        int i = 0;
        for (Node* mark : children()) {
            mark->visible(large);
            mark->position(places[i++]);
        }
    }

private:
    float side_;
};

}

GlyphMark::GlyphMark(float side) {
    pointer(Pointer::Ignore).size({side, side});
    join_group(GROUP);
    steps(false);
}

void GlyphMark::entered() {
    if (glyph_ < 0) glyph_ = AlienGlyphs::acquire();
    redraw();
    later([] { keep_pulsing(); });
}

void GlyphMark::leaving() {
    AlienGlyphs::release(glyph_);
    glyph_ = -1;
    strength_ = 0;
    glowing_ = false;
    steps(false);
}

double GlyphMark::envelope(double time, double whole, double rise, double fall) {
    if (time <= 0 || time >= whole) return 0;
    return std::min(eased_share(rise, time), eased_share(fall, whole - time));
}

void GlyphMark::ignite(const Colour& colour, double seconds) {
    if (glyph_ < 0) return;

    colour_ = colour;
    whole_ = std::max(1.0, seconds);
    time_ = 0;
    phase_ = float(decoration().real(0, TAU));
    still_ = UiKit::reduce_motion();
    glowing_ = true;
    steps(true);
}

void GlyphMark::step(double dt) {
    time_ += dt;
    if (time_ >= whole_) {
        strength_ = 0;
        glowing_ = false;
        steps(false);
        redraw();
        return;
    }
    double rise = still_ ? 0.4 * whole_ : std::min(7.0, 0.25 * whole_), fall = still_ ? 0.4 * whole_ : std::min(9.0, 0.3 * whole_);
    auto wave = [&](double speed, double shift) { return 0.5 + 0.5 * std::sin(speed * time_ + shift * double(phase_)); };
    double flicker = still_ ? 1 : 1 - 0.14 * wave(2.3, 1) - 0.08 * wave(5.7, 1.7) - 0.05 * wave(11.3, 0.6);
    strength_ = float(clamp(envelope(time_, whole_, rise, fall) * flicker, 0.0, 1.0));
    const double pace = UiKit::pictures_move() ? 0 : READING_PACE;
    waited_ += dt;
    if (!stage().beats() || waited_ < pace || !visible_in_tree()) return;
    waited_ = 0;
    redraw();
}

void GlyphMark::draw(Canvas& canvas) {
    if (glyph_ < 0) return;

    float inset = 0.08f * width(), span = width() - 2 * inset;
    Colour colour = strength_ > 0.01f ? DIM.mix(colour_.with_alpha(0.95f), strength_) : DIM;
    int halos = strength_ > 0.01f ? (AlienGlyphs::is_lite() ? 1 : 3) : 0;
    std::vector<Vec2> points;
    for (const auto& line : AlienGlyphs::strokes(glyph_)) {
        points.clear();
        for (Vec2 p : line) points.push_back(Vec2{inset, inset} + p * span);
        for (int i = halos; i > 0; --i) canvas.polyline(points, colour_.with_alpha(0.12f * strength_ / float(i)), 1 + 1.7f * float(i));
        canvas.polyline(points, colour);
    }
}

void GlyphMark::attach_corners(Node& panel, int count, float side) {
    for (Node* child : panel.children())
        if (child->name() == "GlyphCorners") return;
    panel.adopt_internal(make<GlyphCorners>(clamp(count, 1, 4), side));
}

void GlyphMark::scatter(Node& background, int count, float side) {
    Random& random = decoration();
    for (int tries = 30 * count; tries > 0 && count > 0; --tries) {
        float x = float(random.real(0.04, 0.94)), y = float(random.real(0.05, 0.93));
        if (std::fabs(x - 0.5f) < 0.26f && std::fabs(y - 0.5f) < 0.22f) continue;

        float s = side * float(random.real(0.8, 1.2));
        background.add<GlyphMark>(s).anchors({x, y, 0, 0}, 0, 0, s, s);
        --count;
    }
}


namespace {

int cycle = 0;

}

Colour GlyphPulse::next_color() {
    constexpr Colour COLOURS[] = {palette::LIME, palette::MAGENTA, palette::NEON_BLUE, palette::RED};
    return COLOURS[cycle++ % 4];
}

std::vector<GlyphPulse::Step> GlyphPulse::plan(std::vector<GlyphMark*> candidates, Random& random) {
    if (candidates.empty()) return {};

    Colour colour = next_color();
    size_t count = std::min<size_t>(1 + random.raw() % 3, candidates.size());
    std::vector<Step> steps;
    double delay = 0;
    while (steps.size() < count) {
        size_t chosen = random.raw() % candidates.size();
        steps.push_back({candidates[chosen], colour, delay});
        candidates.erase(candidates.begin() + long(chosen));
        delay += random.real(5, 15);
    }
    return steps;
}
