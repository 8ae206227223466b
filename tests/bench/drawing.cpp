// What drawing costs our own code (the graphics driver muted), and the whole frame with the software renderer.
#include "base/numbers.h"
#include "base/random.h"
#include "platform/canvas/Compositor.h"
#include "platform/graphics/Graphics.h"
#include "platform/graphics/Offscreen.h"
#include "tests/bench/bench.h"

namespace {

constexpr Vec2 VIEW = {1920, 1080};
const Colour WHITE = {1, 1, 1, 1}, CYAN = Colour::hex(0x3fd0ff), VIOLET = Colour::hex(0xa080ff);
const Glow NEON = {{1.6f, 5, 9, 14}, {1, 0.3f, 0.14f, 0.07f}};

using Nodes = std::vector<Drawn>;

Drawn node(Vec2 at, const std::function<void(Canvas&)>& draw, const std::shared_ptr<Material>& material = nullptr) {
    static Canvas canvas;                              // as the scene tree does
    draw(canvas);
    Drawn made;
    made.recording = canvas.take();
    made.transform.at = at;
    made.material = material;
    return made;
}

struct Muted {
    Muted() { graphics::mute(true); }
    ~Muted() { graphics::mute(false); }
};


// A page of 40 glowing panels with 200 icons and 200 texts.
struct Page {
    static constexpr int ACROSS = 8, DOWN = 5, ROWS = 5;
    static constexpr Vec2 PANEL = {224, 200}, STEP = {238, 214};

    std::vector<std::shared_ptr<Material>> materials;

    Page() {
        for (int i = 0; i < ACROSS * DOWN; ++i) {
            auto glass = Material::of("rovideze_glass"), plate = Material::of("ui_plate");
            glass->set("strength", 1.0f);
            glass->set("panel_size", PANEL);
            plate->set("plate_size", PANEL);
            plate->set("accent", CYAN);
            plate->set("cut", 16.0f);
            materials.insert(materials.end(), {glass, plate});
        }
    }

    static void frame(Canvas& canvas) {
        const Vec2 outline[] = {{16, 0}, {224, 0}, {224, 184}, {208, 200}, {0, 200}, {0, 16}};
        canvas.glow_line(outline, CYAN, NEON, true);
        for (int i = 0; i < 5; ++i) canvas.line({12, 30 + 34.0f * float(i)}, {212, 30 + 34.0f * float(i)}, CYAN.with_alpha(0.2f));
        for (float x : {8.0f, 196.0f}) {
            canvas.push({x, 8});
            for (int i = 0; i < 6; ++i) {
                const Vec2 mark[] = {{0, float(i) * 2}, {8, float(i) * 2 + 3}, {14, float(i)}, {20, 8}};
                canvas.polyline(mark, VIOLET, 1.2f);
            }
            canvas.pop();
        }
    }

    static void icon(Canvas& canvas, int kind) {
        Vec2 hull[12], sweep[9];
        for (int i = 0; i < 12; ++i) hull[i] = Vec2{12, 12} + Vec2::from_angle(float(i) * 0.55f, 6 + float((i + kind) % 4));
        for (int i = 0; i < 9; ++i) sweep[i] = {3 + 2.2f * float(i), 12 + 6 * std::sin(float(i + kind))};
        canvas.glow_line(hull, CYAN, NEON, true);
        canvas.glow_line(sweep, CYAN, NEON);
        canvas.glow_arc({12, 12}, 4, 0, float(TAU), CYAN, NEON);
        if (kind % 2) canvas.disc({12, 12}, 1.5f, WHITE);
    }

    void add_panel(Nodes& nodes, int i) const {
        static const char* const LINES[] = {"Fleet at station", "Колония растёт", "1 204 units", "Überlicht bereit", "Next step: 08:42"};
        const Vec2 at = Vec2{10, 6} + STEP * Vec2{float(i % ACROSS), float(i / ACROSS)};
        nodes.push_back(node(at, [](Canvas& c) { c.rect(Rect({}, PANEL), WHITE); }, materials[size_t(i) * 2]));
        nodes.push_back(node(at - Vec2{18, 18}, [](Canvas& c) { c.rect(Rect({}, PANEL + Vec2{36, 36}), WHITE); },
                             materials[size_t(i) * 2 + 1]));
        nodes.push_back(node(at, frame));
        for (int row = 0; row < ROWS; ++row) {
            const Vec2 line = at + Vec2{14, 34 + 32 * float(row)};
            nodes.push_back(node(line, [&](Canvas& c) { icon(c, i + row); }));
            nodes.push_back(node(line + Vec2{34, 0}, [&](Canvas& c) { c.text({}, {0, 16}, LINES[row], 14, WHITE); }));
        }
    }

    Nodes record() const {
        Nodes nodes;
        nodes.push_back(node({}, [](Canvas& c) { c.rect(Rect({}, VIEW), Colour::hex(0x0a1020)); }));
        for (int i = 0; i < ACROSS * DOWN; ++i) add_panel(nodes, i);
        return nodes;
    }
};

// A galaxy map: 110 systems of 14 discs and arcs each, between 220 clouds of haze.
Nodes systems() {
    Random random(7);
    Nodes nodes;
    nodes.push_back(node({}, [&](Canvas& c) {
        for (int i = 0; i < 220; ++i)
            c.disc({float(random.real(0, 1920)), float(random.real(0, 1080))}, 90, CYAN.with_alpha(0.05f), CYAN.with_alpha(0));
        for (int i = 0; i < 110; ++i) {
            const Vec2 at = {float(random.real(0, 1920)), float(random.real(0, 1080))};
            for (int ring = 7; ring > 0; --ring) {
                c.disc(at, 3 * float(ring), VIOLET.with_alpha(0.06f));
                c.circle(at, 4 * float(ring), CYAN.with_alpha(0.2f));
            }
        }
    }));
    return nodes;
}

// 4,000 primitives of a sector that stand still, under a cursor that moves.
Nodes sector_grid() {
    Nodes nodes;
    nodes.push_back(node({}, [](Canvas& c) {
        for (int i = 0; i < 1000; ++i) {
            const Vec2 at = {float(i % 40) * 48, float(i / 40) * 43};
            const Vec2 cell[] = {at + Vec2{24, 0}, at + Vec2{48, 21}, at + Vec2{24, 43}, at + Vec2{0, 21}};
            c.polygon(cell, Colour::hex(0x14243c, 0.8f));
            c.polyline(cell, CYAN.with_alpha(0.3f), 1, true);
            c.line(cell[0], cell[2], CYAN.with_alpha(0.1f));
            c.disc(at + Vec2{24, 21}, 2, WHITE);
        }
    }));
    nodes.push_back(node({}, [](Canvas& c) { c.circle({}, 20, WHITE, 2); }));
    return nodes;
}

// 36 buildings of 90 strokes, walls and lights each, as they are drawn anew while they work.
Nodes buildings() {
    Nodes nodes;
    nodes.push_back(node({}, [](Canvas& c) {
        for (int i = 0; i < 36; ++i) {
            c.push({float(i % 9) * 200 + 100, float(i / 9) * 240 + 120});
            for (int part = 0; part < 30; ++part) {
                const Vec2 at = {float(part % 6) * 20 - 60, float(part / 6) * -14};
                const Vec2 wall[] = {at, at + Vec2{18, 5}, at + Vec2{18, -9}, at + Vec2{9, -13}, at + Vec2{0, -9}};
                const Colour shades[] = {CYAN, VIOLET, WHITE, CYAN, VIOLET};
                c.polygon(wall, shades);
                c.polyline(wall, CYAN, 1, true);
                c.ellipse(at, 6, 3, WHITE.with_alpha(0.3f));
            }
            c.pop();
        }
    }));
    return nodes;
}

// A ship of 10,000 points, flying in 14 places.
Nodes fleet() {
    constexpr uint32_t POINTS = 10'000;
    std::vector<Vec2> points;
    std::vector<Colour> colours;
    std::vector<uint32_t> triangles;
    for (uint32_t i = 0; i < POINTS; ++i) {
        points.push_back({float(i / 2) * 0.04f, (i % 2 ? 30.0f : -30.0f) * std::sin(float(i) * 0.0003f)});
        colours.push_back(Colour::hsv(float(i) / POINTS, 0.5f, 0.8f));
        if (i > 1) triangles.insert(triangles.end(), {i - 2, i - 1, i});
    }
    Canvas canvas;
    canvas.mesh(points, triangles, colours);
    const Picture ship = canvas.finish();
    Nodes nodes;
    for (int i = 0; i < 14; ++i)
        nodes.push_back(node({float(i % 5) * 350 + 60, float(i / 5) * 300 + 100}, [&](Canvas& c) { c.picture(ship); }));
    return nodes;
}

void move(Nodes& nodes, float by) {
    for (Drawn& node : nodes) node.transform.at.x += by;
}

// Drawn anew each time, as after a change.
double record(Nodes (*make)()) {
    Muted muted;
    Compositor compositor(false);
    return bench::milliseconds([&] { compositor.draw(make(), VIEW, 1); });
}

// The same drawings as in the frame before, at rest or each of them somewhere else.
double replay(Nodes nodes, bool moving) {
    Muted muted;
    Compositor compositor(false);
    float step = 1;
    return bench::milliseconds([&] {
        if (moving) move(nodes, step = -step);
        compositor.draw(nodes, VIEW, 1);
    });
}

double allocations_in_replay(Nodes nodes) {
    Muted muted;
    Compositor compositor(false);
    float step = 1;
    auto frame = [&] {
        move(nodes, step = -step);
        compositor.draw(nodes, VIEW, 1);
    };
    for (int i = 0; i < 4; ++i) frame();
    const int64_t before = bench::allocations();
    frame();
    return double(bench::allocations() - before);
}

double whole_frame(Nodes nodes) {
    if (!graphics::start_offscreen()) return 0;
    Compositor compositor(false);
    float step = 1;
    return bench::milliseconds([&] {
        move(nodes, step = -step);
        compositor.draw(nodes, VIEW, 1);
        compositor.image();                            // waits until it is drawn
    });
}

// One line of text that changes, as a countdown does.
double ticking_frame(Nodes nodes) {
    if (!graphics::start_offscreen()) return 0;
    Compositor compositor;
    int64_t second = 0;
    return bench::milliseconds([&] {
        nodes.back() = node({100, 100}, [&](Canvas& c) { c.text({}, {0, 16}, std::to_string(++second), 14, WHITE); });
        compositor.draw(nodes, VIEW, 1);
        compositor.image();
    });
}

Compositor::Cost cost(const Nodes& nodes) {
    Muted muted;
    Compositor compositor(false);
    compositor.draw(nodes, VIEW, 1);
    return compositor.cost();
}

Nodes page() {
    static const Page only;
    return only.record();
}

// The heaviest drawings of the game, each measured in the same ways.
struct Load {
    Load(const std::string& name, Nodes (*make)()) {
        auto measure = [&](const char* what, const char* unit, std::function<double()> value) {
            bench::Measure((name + what).c_str(), unit, std::move(value));
        };
        measure("_record_ms", "ms", [=] { return record(make); });
        measure("_replay_ms", "ms", [=] { return replay(make(), false); });
        measure("_moving_ms", "ms", [=] { return replay(make(), true); });
        measure("_moving_allocations", "calls", [=] { return allocations_in_replay(make()); });
        measure("_draw_calls", "calls", [=] { return double(cost(make()).draws); });
        measure("_quads", "quads", [=] { return double(cost(make()).quads); });
        measure("_software_frame_ms", "ms", [=] { return whole_frame(make()); });
        measure("_ticking_software_frame_ms", "ms", [=] { return ticking_frame(make()); });
    }
};

const Load LOADS[] = {{"page", page}, {"systems", systems}, {"sector_grid", sector_grid}, {"buildings", buildings}, {"ship_meshes", fleet}};

}
