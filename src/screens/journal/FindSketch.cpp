#include "screens/journal/FindSketch.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/text.h"
#include "kit/Motion.h"

namespace {

constexpr Colour SLATE = {0.13f, 0.17f, 0.27f}, OUTLINE = {0.2f, 0.26f, 0.4f, 0.8f};
constexpr Colour PURE = {1, 1, 1}, BLACK = {0, 0, 0}, NIGHT = {0, 0, 0.02f};
constexpr float TURN = float(TAU), HALF = float(PI), SHARE = 0.43f;    // of the smaller side, for the radius
constexpr int HALF_POINTS = 24, ARC_POINTS = 40;

float wave(double t) { return float(std::sin(t)); }

// Draws one find around its middle.
struct Sketch {
    Canvas& canvas;
    Vec2 middle;
    float reach;
    Colour tint;
    bool known;
    int seed;
    double t;

    // Between 0 and 1, always the same for this find.
    float chance(int i) const {
        double x = std::sin(seed * 131.0 + i * 977.0) * 43758.5453;
        return float(x - std::floor(x));
    }

    Colour ink(const Colour& colour, float alpha = 1) const {
        return known ? colour.faded(alpha) : SLATE.with_alpha(0.9f * alpha);
    }

    Colour pale(float by) const { return tint.mix(PURE, by); }

    void glow(Vec2 at, float radius, float strength = 0.5f, int layers = 6) const {
        if (!known) return;
        for (int i = 0; i < layers; ++i) {
            float f = float(i) / float(layers);
            canvas.disc(at, radius * (1 + 0.9f * (1 - f)), tint.with_alpha(strength * 0.16f * (f + 0.15f)));
        }
    }

    void outline(float radius) const {
        if (!known) canvas.circle(middle, radius, OUTLINE, 1.2f);
    }

    void core(float radius, float paleness) const { canvas.disc(middle, radius, ink(pale(paleness))); }

    // A globe half in the dark; the bulge says how far the light reaches round it.
    void globe(float radius, const Colour& colour, float light, float bulge) const {
        canvas.disc(middle, radius, ink(colour.darkened(0.62f)));
        std::vector<Vec2> lit;
        for (int i = 0; i <= HALF_POINTS; ++i) lit.push_back(Vec2::from_angle(-HALF / 2 + HALF * float(i) / HALF_POINTS, radius));
        for (int i = HALF_POINTS - 1; i > 0; --i) lit.push_back(lit[size_t(i)] * Vec2{-bulge, 1});
        for (Vec2& point : lit) point = middle + point.rotated(light);
        canvas.polygon(lit, ink(colour.mix(PURE, 0.12f)));
        outline(radius);
    }

    void ellipse(Vec2 radii, float tilt, float from, float to, const Colour& colour, float width) const {
        std::vector<Vec2> points;
        for (int i = 0; i <= ARC_POINTS; ++i) {
            Vec2 point = Vec2::from_angle(from + (to - from) * float(i) / ARC_POINTS) * radii;
            points.push_back(middle + point.rotated(tilt));
        }
        canvas.polyline(points, colour, width);
    }

    void spots(int count, int first, float radius, float least, float most, float alpha) const {
        if (!known) return;
        for (int i = 0; i < count; ++i) {
            Vec2 at = Vec2::from_angle(TURN * chance(first + i), radius * (least + (most - least) * chance(first + i + 7)));
            canvas.disc(middle + at, radius * (0.1f + 0.085f * chance(first + i + 11)), BLACK.with_alpha(alpha));
        }
    }

    // --- suns and what becomes of them

    void star() const {
        float r = 0.46f * reach * (1 + 0.03f * wave(2 * t));
        glow(middle, r, 0.9f, 7);
        for (int i = 0; known && i < 10; ++i) {
            Vec2 way = Vec2::from_angle(TURN * float(i) / 10 + float(0.15 * t) + chance(1));
            float length = 1.45f + 0.35f * chance(i + 3) + 0.06f * wave(2 * t + i);
            canvas.line(middle + way * (1.15f * r), middle + way * (length * r), tint.with_alpha(0.4f), 1.5f);
        }
        core(r, 0.45f);
        canvas.disc(middle - Vec2{0.18f, 0.18f} * r, 0.62f * r, ink(PURE, 0.55f));
        outline(r);
    }

    void vantor() const {
        Vec2 way = Vec2::from_angle(float(-0.6 + 1.1 * t)), side = way.across() * (0.13f * reach);
        if (!known) canvas.line(middle - way * reach, middle + way * reach, ink(tint), 4);
        else canvas.circle(middle, 0.36f * reach, tint.with_alpha(0.2f), 1);
        for (float end : {-1.0f, 1.0f}) {
            if (!known) break;
            Vec2 beam[] = {middle + side, middle - side, middle + way * (end * reach)};
            Colour light[] = {tint.with_alpha(0.7f), tint.with_alpha(0.7f), tint.with_alpha(0)};
            canvas.polygon(beam, light);
        }
        glow(middle, 0.13f * reach, 1, 5);
        core(0.12f * reach, 0.7f);
    }

    void magnetar() const {
        float tilt = -0.5f + 0.1f * wave(0.7 * t);
        for (int loop = 0; loop < 3; ++loop) {
            float size = reach * (0.55f + 0.32f * float(loop));
            float alpha = 0.75f - 0.18f * float(loop) + (known ? 0.12f * wave(2 * t - loop) : 0);
            for (float side : {-1.0f, 1.0f}) {
                std::vector<Vec2> field;
                for (int i = 0; i <= HALF_POINTS; ++i) {
                    float angle = 0.12f + (HALF - 0.24f) * float(i) / HALF_POINTS, far = size * std::sin(angle) * std::sin(angle);
                    field.push_back(middle + Vec2{side * far * std::sin(angle), -1.25f * far * std::cos(angle)}.rotated(tilt));
                }
                canvas.polyline(field, ink(tint.mix(palette::LILAC, 0.35f), alpha), 1.4f);
            }
        }
        glow(middle, 0.1f * reach, 1, 5);
        core(0.1f * reach, 0.7f);
    }

    void neutron() const {
        glow(middle, 0.22f * reach, 0.9f, 7);
        core(0.2f * reach * (1 + 0.04f * wave(3 * t)), 0.7f);
        canvas.circle(middle, 0.55f * reach, ink(tint, 0.25f), 1);
    }

    void accretion(bool front) const {
        for (int i = 0; i < 4; ++i) {
            float f = float(i) / 3, across = reach * (0.62f + 0.38f * f), from = front ? 0 : HALF;
            Colour colour = ink(pale((front ? 0.55f : 0.5f) - 0.5f * f), (front ? 0.95f : 0.75f) - 0.4f * f);
            ellipse({across, 0.26f * across}, -0.28f, from, from + HALF, colour, (front ? 2.8f : 2.6f) - f);
        }
    }

    void black_hole() const {
        float shadow = 0.3f * reach;
        accretion(false);
        canvas.disc(middle, 1.12f * shadow, known ? tint.with_alpha(0.55f) : OUTLINE);
        canvas.disc(middle, shadow, NIGHT);
        if (known) canvas.arc(middle, 1.25f * shadow, 1.05f * HALF, 1.95f * HALF, tint.with_alpha(0.55f), 1.6f);
        accretion(true);
        Vec2 spot = Vec2::from_angle(float(1.6 * t) + TURN * chance(3));
        bool behind = spot.y < 0 && std::fabs(spot.x) < 0.4f;
        if (known && !behind) canvas.disc(middle + (spot * Vec2{0.8f, 0.208f} * reach).rotated(-0.28f), 2.4f, PURE.with_alpha(0.9f));
    }

    void gravastar() const {
        float r = 0.5f * reach, shell = r * (1 + 0.04f * wave(1.8 * t));
        glow(middle, r, 0.5f, 5);
        canvas.disc(middle, shell, ink({0.02f, 0.03f, 0.08f}));
        canvas.circle(middle, shell, ink(pale(0.4f), 0.9f), 2.4f);
        canvas.circle(middle, 0.78f * shell, ink(tint, 0.35f), 1);
        if (!known) return;

        canvas.disc(middle, 0.32f * r, tint.with_alpha(0.18f));
        for (int i = 0; i < 16; ++i) {
            float from = TURN * float(i) / 16 + float(0.2 * t);
            canvas.arc(middle, 0.86f * reach, from, from + 0.1f, tint.with_alpha(0.35f), 1.2f);
        }
    }

    // --- worlds

    void planet() const {
        float r = 0.62f * reach;
        if (known) canvas.circle(middle, r * (1.08f + 0.015f * wave(1.5 * t)), tint.with_alpha(0.22f), 3);
        globe(r, tint, -2.35f + 0.1f * wave(0.6 * t), 0.25f + 0.08f * wave(0.8 * t));
        spots(3, 0, r, 0.15f, 0.55f, 0.14f);
    }

    void gas_giant() const {
        float r = 0.52f * reach;
        Vec2 rings = {reach, 0.26f * reach};
        ellipse(rings, -0.35f, HALF, TURN, ink(tint.lightened(0.2f), 0.55f), 2);
        globe(r, tint, -2.35f + 0.1f * wave(0.6 * t), 0.25f + 0.08f * wave(0.8 * t));
        for (float height : {-0.42f, 0.0f, 0.42f}) {
            if (!known) break;
            float half = 0.92f * r * std::sqrt(1 - height * height);
            canvas.line(middle + Vec2{-half, height * r}, middle + Vec2{half, height * r}, BLACK.with_alpha(0.18f), 0.14f * r);
        }
        ellipse(rings, -0.35f, 0, HALF, ink(tint.lightened(0.3f), 0.85f), 2.4f);
    }

    void moon() const {
        float r = 0.46f * reach, orbit = 0.92f * reach;
        canvas.circle(middle, orbit, PURE.with_alpha(0.07f), 1);
        if (known) canvas.disc(middle + Vec2::from_angle(float(0.5 * t) + TURN * chance(2), orbit), 2.2f, tint.with_alpha(0.8f));
        globe(r, tint.mix({0.7f, 0.74f, 0.82f}, 0.6f), -2.2f, 0.1f);
        spots(4, 20, r, 0, 0.55f, 0.2f);
    }

    // --- small things and strange ones

    void rock(Vec2 at, float radius, double turn, int first) const {
        std::vector<Vec2> edge, lit;
        for (int i = 0; i < 10; ++i) {
            Vec2 corner = Vec2::from_angle(TURN * float(i) / 10 + float(turn), radius * (0.72f + 0.34f * chance(first + i)));
            edge.push_back(at + corner);
            if (i < 6) lit.push_back(at + corner * 0.9f - Vec2{0.05f, 0.05f} * radius);
        }
        lit.push_back(at);
        canvas.polygon(edge, ink(tint.mix({0.5f, 0.52f, 0.58f}, 0.65f).darkened(0.35f)));
        if (known) canvas.polygon(lit, PURE.with_alpha(0.12f));
        canvas.polyline(edge, ink(pale(0.3f), 0.5f), 1, true);
        if (known) canvas.disc(at + Vec2{0.2f, 0.1f} * radius, 0.14f * radius, BLACK.with_alpha(0.22f));
    }

    void asteroid() const {
        rock(middle, 0.5f * reach, 0.4 * t, 5);
        rock(middle + Vec2{-0.7f, 0.45f} * reach, 0.17f * reach, -0.6 * t, 40);
        rock(middle + Vec2{0.72f, -0.4f} * reach, 0.14f * reach, 0.5 * t, 60);
        rock(middle + Vec2{0.55f, 0.62f} * reach, 0.1f * reach, 0.7 * t, 80);
    }

    void comet() const {
        Vec2 head = middle + Vec2{0.5f, -0.4f} * reach, way = Vec2{-1, 0.8f}.normalized(), side = way.across() * reach;
        float length = 1.5f * reach * (1 + 0.06f * wave(5 * t));
        if (known) {
            Vec2 dust[] = {head + side * 0.22f, head + way * length + side * 0.34f, head + way * (0.9f * length) - side * 0.12f,
                           head - side * 0.22f};
            Colour light[] = {tint.with_alpha(0.4f), tint.with_alpha(0), tint.with_alpha(0), tint.with_alpha(0.4f)};
            canvas.polygon(dust, light);
            canvas.line(head, head + (way - way.across() * 0.08f).normalized() * (1.05f * length), {0.6f, 0.85f, 1, 0.5f}, 1.6f);
        } else {
            canvas.line(head, head + way * (0.9f * length), ink(tint), 4);
        }
        glow(head, 0.15f * reach, 0.9f, 5);
        canvas.disc(head, 0.14f * reach, ink(pale(0.75f)));
    }

    void nebula() const {
        const Colour gases[] = {tint, tint.mix(palette::LILAC, 0.55f), tint.mix(palette::CYAN, 0.5f),
                                tint.mix(palette::EGGPLANT_LIGHT, 0.5f)};
        for (int i = 0; i < 7; ++i) {
            float turn = TURN * chance(i) + float(i % 2 ? -0.08 * t : 0.08 * t), size = reach * (0.3f + 0.25f * chance(i + 17));
            Vec2 at = middle + Vec2::from_angle(turn, 0.5f * reach * chance(i + 9)) * Vec2{1, 0.75f};
            for (int layer = 0; layer < 6; ++layer) {
                float f = float(layer) / 6;
                canvas.disc(at, size * (1 - 0.75f * f), ink(gases[i % 4], 0.07f + 0.03f * f));
            }
        }
        for (int i = 0; i < 9; ++i) {
            Vec2 at = Vec2::from_angle(TURN * chance(i + 50), 0.95f * reach * std::sqrt(chance(i + 60)));
            canvas.disc(middle + at, 1.2f, PURE.with_alpha(0.6f * (known ? 0.6f + 0.4f * wave(2 * t + i) : 0.6f)));
        }
    }

    void anomaly() const {
        float ring = 0.56f * reach, pulse = 1 + 0.03f * wave(1.6 * t), turn = float(0.5 * t) + TURN * chance(1);
        canvas.circle(middle, ring * pulse, ink(pale(0.3f), 0.9f), 2.2f);
        canvas.circle(middle, 0.74f * reach * pulse, ink(tint, 0.3f), 1);
        canvas.circle(middle, 0.95f * reach, ink(tint, 0.14f), 1);
        for (float at : {turn, turn + HALF}) canvas.arc(middle, ring * pulse, at - 0.45f, at + 0.45f, ink(PURE, 0.95f), 4);
        glow(middle, 0.1f * reach, 0.8f, 5);
        core(0.08f * reach, 0.6f);
    }
};

struct Shape { const char* id; void (Sketch::*draw)() const; };
constexpr Shape SHAPES[] = {{"star", &Sketch::star}, {"planet", &Sketch::planet}, {"gas", &Sketch::gas_giant}, {"moon", &Sketch::moon},
                            {"vantor", &Sketch::vantor}, {"magnetar", &Sketch::magnetar}, {"neutron", &Sketch::neutron},
                            {"blackhole", &Sketch::black_hole}, {"gravastar", &Sketch::gravastar}, {"asteroid", &Sketch::asteroid},
                            {"comet", &Sketch::comet}, {"nebula", &Sketch::nebula}, {"anomaly", &Sketch::anomaly}};

struct Word { const char *word, *shape; };
constexpr Word ICONS[] = {{"sun", "star"}, {"ring", "gravastar"}, {"wormhole", "anomaly"}, {"lens", "anomaly"}};

// What a kind or its category is called tells its shape. The first word that is found does.
constexpr Word WORDS[] = {{"magnetar", "magnetar"}, {"vantor", "vantor"}, {"neutron", "neutron"}, {"dwarf", "neutron"},
                          {"compact", "neutron"}, {"black", "blackhole"}, {"hole", "blackhole"}, {"grav", "gravastar"},
                          {"comet", "comet"}, {"nebula", "nebula"}, {"asteroid", "asteroid"}, {"belt", "asteroid"},
                          {"debris", "asteroid"}, {"small", "asteroid"}, {"lens", "anomaly"}, {"anomal", "anomaly"},
                          {"ruin", "anomaly"}, {"mega", "anomaly"}, {"rogue", "anomaly"}, {"moon", "moon"}};

const Shape* find_shape(const Text& id) {
    auto* found = std::find_if(std::begin(SHAPES), std::end(SHAPES), [&](const Shape& shape) { return id == shape.id; });
    return found == std::end(SHAPES) ? nullptr : found;
}

}


Text FindSketch::shape_of(const JournalLogic::Find& find) {
    if (find_shape(find.icon)) return find.icon;
    for (const Word& known : ICONS)
        if (find.icon == known.word) return known.shape;

    const Text words = text::lower(find.kind + " " + find.category);
    for (const Word& known : WORDS)
        if (text::has(words, known.word)) return known.shape;
    if (find.category == "planets") return text::has(words, "gas") || text::has(words, "giant") ? "gas" : "planet";
    return text::has(words, "star") ? "star" : "planet";
}

Colour FindSketch::tint_of(const Text& category) {
    const Text colour = JournalLogic::category_def(category).colour();
    return Colour::valid(colour) ? Colour::from(colour).mix(palette::COSMIC, 0.2f) : palette::COSMIC;
}

Text FindSketch::shape_of_category(const Text& category) {
    JournalLogic::Find any;
    any.category = category;
    return category == "compact" ? Text("vantor") : shape_of(any);
}


FindSketch::FindSketch(const Text& shape, const Colour& tint, bool known, int seed)
    : shape_(shape), tint_(tint), known_(known), seed_(seed) {
    min_size(40, 40).pointer(Pointer::Ignore);
    steps(false);
}

FindSketch& FindSketch::lively(bool lively) {
    steps(lively && !UiKit::reduce_motion());
    return *this;
}

void FindSketch::step(double dt) {
    if (!visible_in_tree()) return;

    time_ += dt;
    redraw();
}

void FindSketch::draw(Canvas& canvas) {
    const Shape* shape = find_shape(shape_);
    Sketch sketch{canvas, area().center(), SHARE * std::min(width(), height()), tint_, known_, seed_, time_};
    (sketch.*(shape ? shape->draw : &Sketch::anomaly))();
}
