// What drawing costs our own code (the graphics driver muted), and the whole frame with the software renderer.
#include "base/numbers.h"
#include "base/random.h"
#include "platform/canvas/Compositor.h"
#include "platform/graphics/Graphics.h"
#include "platform/graphics/Offscreen.h"
#include "tests/bench/bench.h"

#include <cstdlib>
#include <new>

namespace {

int64_t allocations = 0;

}


void* operator new(size_t size) {
    ++allocations;
    if (void* made = std::malloc(size)) return made;
    std::abort();
}

void operator delete(void* old) noexcept { std::free(old); }

void operator delete(void* old, size_t) noexcept { std::free(old); }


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
        nodes.push_back(node(at - Vec2{18, 18}, [](Canvas& c) { c.rect(Rect({}, PANEL + Vec2{36, 36}), WHITE); }, materials[size_t(i) * 2 + 1]));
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

// 110 systems of 14 discs and arcs each, between 220 clouds of haze.
Nodes galaxy_map(float zoom) {
    Random random(7);
    Nodes nodes;
    nodes.push_back(node({}, [&](Canvas& c) {
        for (int i = 0; i < 220; ++i)
            c.disc({float(random.real(0, 1920)), float(random.real(0, 1080))}, 90 * zoom, CYAN.with_alpha(0.05f), CYAN.with_alpha(0));
        for (int i = 0; i < 110; ++i) {
            const Vec2 at = {float(random.real(0, 1920)), float(random.real(0, 1080))};
            for (int ring = 7; ring > 0; --ring) {
                c.disc(at, 3 * float(ring) * zoom, VIOLET.with_alpha(0.06f));
                c.circle(at, 4 * float(ring) * zoom, CYAN.with_alpha(0.2f));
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
    for (int i = 0; i < 14; ++i) nodes.push_back(node({float(i % 5) * 350 + 60, float(i / 5) * 300 + 100}, [&](Canvas& c) { c.picture(ship); }));
    return nodes;
}

void move(Nodes& nodes, float by) {
    for (Drawn& node : nodes) node.transform.at.x += by;
}

double replay(Nodes nodes, bool moving) {
    Muted muted;
    Compositor compositor(false);
    compositor.time(1);
    float step = 1;
    return bench::milliseconds([&] {
        if (moving) move(nodes, step = -step);
        compositor.draw(nodes, VIEW, 1);
    });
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

Compositor::Cost cost(const Nodes& nodes) {
    Muted muted;
    Compositor compositor(false);
    compositor.draw(nodes, VIEW, 1);
    return compositor.cost();
}

double record(const std::function<Nodes()>& make) {
    Muted muted;
    Compositor compositor(false);
    return bench::milliseconds([&] { compositor.draw(make(), VIEW, 1); });
}

double allocations_in_replay() {
    Muted muted;
    Nodes nodes = Page().record();
    Compositor compositor(false);
    for (int i = 0; i < 3; ++i) compositor.draw(nodes, VIEW, 1);
    const int64_t before = allocations;
    compositor.draw(nodes, VIEW, 1);
    return double(allocations - before);
}

const Page& page() {
    static const Page only;
    return only;
}

bench::Measure page_record("page_record_ms", "ms", [] { return record([] { return page().record(); }); });
bench::Measure page_replay("page_replay_ms", "ms", [] { return replay(page().record(), false); });
bench::Measure page_moving("page_moving_ms", "ms", [] { return replay(page().record(), true); });
bench::Measure page_draws("page_draw_calls", "calls", [] { return double(cost(page().record()).draws); });
bench::Measure page_quads("page_quads", "quads", [] { return double(cost(page().record()).quads); });
bench::Measure page_allocations("page_replay_allocations", "calls", allocations_in_replay);
bench::Measure page_frame("page_software_frame_ms", "ms", [] { return whole_frame(page().record()); });

bench::Measure galaxy_record("galaxy_map_record_ms", "ms", [] { return record([] { return galaxy_map(1); }); });
bench::Measure galaxy_moving("galaxy_map_moving_ms", "ms", [] { return replay(galaxy_map(1), true); });
bench::Measure galaxy_frame("galaxy_map_software_frame_ms", "ms", [] { return whole_frame(galaxy_map(1)); });

bench::Measure sector_record("sector_grid_record_ms", "ms", [] { return record(sector_grid); });
bench::Measure sector_replay("sector_grid_moving_ms", "ms", [] { return replay(sector_grid(), true); });
bench::Measure sector_draws("sector_grid_draw_calls", "calls", [] { return double(cost(sector_grid()).draws); });

bench::Measure buildings_record("buildings_record_ms", "ms", [] { return record(buildings); });

bench::Measure ships_replay("ship_meshes_moving_ms", "ms", [] { return replay(fleet(), true); });
bench::Measure ships_draws("ship_meshes_draw_calls", "calls", [] { return double(cost(fleet()).draws); });
bench::Measure ships_frame("ship_meshes_software_frame_ms", "ms", [] { return whole_frame(fleet()); });

}
