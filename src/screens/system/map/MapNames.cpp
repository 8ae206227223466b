#include "screens/system/map/MapNames.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/moons/MoonLogic.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/system/map/MapStrokes.h"

#include <algorithm>
#include <optional>

namespace {

constexpr float MOON_GLOBE = 7;                        // a moon this large needs no dot
constexpr float MARKED_GLOBE = 6;                      // an unknown world this large bears its question mark
constexpr float RETICLE_ROOM = 9, RETICLE_REACH = 1.26f;   // its corners turn through this circle
constexpr float SURFACE_MARK = 8;                      // its radius at a large world
constexpr float BADGE_REACH = 8;                       // of taps, around the number of moons
constexpr float NAME_REACH = 5;                        // a name is taken for its body, this far around it
constexpr float FULL_SIZE = 860, LARGEST_NAMES = 1.25f;   // the shorter side of a view with room for larger names
constexpr float HOUSE = 1.25f;                         // width of the mark before the name of a home, in text sizes
constexpr Colour SHADOW = {0, 0, 0, 0.7f}, HOME = {1, 0.88f, 0.66f};

void outlined(Canvas& canvas, Vec2 at, const Text& text, float size, const Colour& colour, float shadow = 0.7f,
              const Font& font = UiKit::FONT_REGULAR) {
    canvas.text_outline(font, at, text, size, 3, SHADOW.with_alpha(shadow));
    canvas.text(font, at, text, size, colour);
}

float name_size(const MapScene& scene) {
    const Rect view = scene.camera.view_area();
    return map_text_size() * clamp(std::min(view.w, view.h) / FULL_SIZE * LARGEST_NAMES, 1.0f, LARGEST_NAMES);
}

// A roof over a lit door.
void draw_house(Canvas& canvas, Vec2 at, float size, const Colour& colour) {
    const float half = 0.46f * size;
    const Vec2 middle = at + Vec2{half, -0.36f * size};
    canvas.disc(middle, 1.7f * half, SHADOW, SHADOW.with_alpha(0));
    const Vec2 house[] = {middle + Vec2{0, -half},           middle + Vec2{half, 0},        middle + Vec2{0.72f, 0} * half,
                          middle + Vec2{0.72f, 0.9f} * half, middle + Vec2{-0.72f, 0.9f} * half, middle + Vec2{-0.72f, 0} * half,
                          middle + Vec2{-half, 0}};
    canvas.polygon(house, colour);
    canvas.rect({middle.x - 0.2f * half, middle.y + 0.2f * half, 0.4f * half, 0.7f * half}, SHADOW);
}


// --- Marks at one body

// Too small for a globe of its own, but lit by the star like one.
void draw_moon(Canvas& canvas, const MapBody& moon, Vec2 star) {
    const Colour colour = moon.scanned() ? moon.moon_colour : UNKNOWN_GLOW;
    const Vec2 toward = (star - moon.at).normalized();
    canvas.disc(moon.at, 2.6f * moon.radius, colour.with_alpha(0.3f), colour.with_alpha(0));
    canvas.disc(moon.at, moon.radius, colour.darkened(0.72f));
    canvas.disc(moon.at + toward * (0.3f * moon.radius), 0.72f * moon.radius, colour.with_alpha(0.95f));
    canvas.disc(moon.at + toward * (0.45f * moon.radius), 0.4f * moon.radius, colour.lightened(0.6f));
}

void draw_question_mark(Canvas& canvas, const MapBody& body) {
    float size = clamp(std::floor(1.1f * body.radius), UiKit::on_phone(11, 10), 18.0f);
    canvas.text(UiKit::FONT_REGULAR, body.at + Vec2{-0.3f, 0.36f} * size, "?", size, palette::WHITE.with_alpha(0.8f));
}

// Marks never outgrow the world that they belong to by much.
float mark_scale(const MapBody& body) { return clamp(body.radius / 10, 0.6f, 1.0f); }

void draw_terminal(Canvas& canvas, const MapBody& body) {
    const float scale = mark_scale(body);
    Vec2 at = body.at + Vec2{1, -1} * (body.radius + 4 * scale);
    canvas.disc(at, 3.5f * scale, palette::ORANGE.with_alpha(0.95f));
    canvas.circle(at, 5.5f * scale, palette::ORANGE, 1.2f);
}

Vec2 surface_mark(const MapBody& body) {
    const float radius = std::max(body.radius, 5.0f);
    return body.at + Vec2{radius, -radius} + Vec2{9, -7} * mark_scale(body);
}

void draw_surface_mark(Canvas& canvas, const MapBody& body) {
    const float scale = mark_scale(body);
    const Vec2 at = surface_mark(body);
    canvas.disc(at, SURFACE_MARK * scale, Colour::hex(0x09192a, 0.94f));
    canvas.circle(at, SURFACE_MARK * scale, palette::CYAN, 1.4f);
    canvas.disc(at + Vec2{0, -2.2f} * scale, 2 * scale, palette::WHITE);
    canvas.line(at + Vec2{-3.5f, 3.2f} * scale, at + Vec2{3.5f, 3.2f} * scale, palette::WHITE, 2 * scale);
}

void draw_reticle(Canvas& canvas, const MapBody& body, double time) {
    const float half = body.radius + RETICLE_ROOM, turn = float(std::fmod(0.9 * time, TAU)), back = float(std::fmod(-1.26 * time, TAU));
    std::vector<Vec2> frame = UiKit::chamfer({-half, -half, 2 * half, 2 * half}, 0.45f * half);
    for (Vec2& corner : frame) corner = body.at + corner.rotated(turn);
    UiKit::draw_glow_outline(canvas, frame, palette::CYAN, 1.6f, 1.2f, 3);
    for (int quarter = 0; quarter < 4; ++quarter) {
        Vec2 out = Vec2::from_angle(back + float(quarter) * float(PI) / 2);
        canvas.line(body.at + out * (half + 3), body.at + out * (half + 9), palette::WHITE, 1.5f);
    }
}


// --- A comet strikes a worn-out world, and it glows until it is another one

// Under the world, or beside the Vessa, who would hide it, unless a wheel's orders would cut it there. Returns its room.
Rect draw_countdown(Canvas& canvas, const MapScene& scene, const MapBody& body, const PlanetRenewLogic::Renewal& renewal) {
    const bool hot = renewal.is_hot();
    const double seconds = hot ? renewal.cool_left() : renewal.hit_at() - Clock::base_seconds();
    const Text text = fill(tr(hot ? "renew.cooling" : "renew.incoming"), {{"t", Clock::format_duration(seconds)}});
    const float radius = std::max(body.radius, 5.0f), size = UiKit::readable(clamp(std::floor(0.9f * radius), 11.0f, 15.0f));
    const float width = UiKit::FONT_REGULAR.width(text, size);
    const float left = clamp(body.at.x - width / 2, 4.0f, std::max(scene.size.x - width - 4, 4.0f));
    Rect room = {left, body.at.y + 1.6f * radius + 2, width, size};
    if (scene.vessa.overlaps(room)) {
        if (scene.wheel.reaches(room)) return {};
        room.x = scene.vessa.center().x < body.at.x ? scene.vessa.right() : scene.vessa.x - width;
    }
    outlined(canvas, {room.x, room.bottom()}, text, size, hot ? palette::ORANGE : palette::CYAN, 0.8f);
    return room;
}

void draw_incoming_comet(Canvas& canvas, const MapScene& scene, const MapBody& body, const PlanetRenewLogic::Renewal& renewal) {
    constexpr int PIECES = 22;
    const float angle = float(body.phase) + 2.2f, left = 1 - float(renewal.incoming_progress());
    const Vec2 from = Vec2{std::cos(angle), -std::fabs(std::sin(angle)) - 0.2f}.normalized();
    const float distance = std::max(scene.size.length() / 2, 260.0f);
    const Vec2 head = body.at + from * (distance * std::pow(left, 1.6f) + 0.6f * std::max(body.radius, 5.0f));

    draw_tail<PIECES>(canvas, [&](int i) {
        const float u = float(i) / PIECES;
        const Colour light = palette::CYAN.mix_rgb({1, 1, 1}, 0.4f).with_alpha(0.8f * (1 - u));
        return TailPart{head + from * (110 * u), light, std::max(5 * (1 - u), 0.8f)};
    });
    UiKit::draw_glow_circle(canvas, head, 4, {1, 1, 1, 0.95f}, 1.4f);
}

void draw_glowing_world(Canvas& canvas, const MapBody& body, const PlanetRenewLogic::Renewal& renewal, double time) {
    const float radius = std::max(body.radius, 5.0f), t = float(renewal.since_hit()) / 3;
    if (t < 1) {
        canvas.disc(body.at, radius * (1 + 7 * t), {1, 1, 1, 0.55f * (1 - t) * (1 - t)});
        canvas.circle(body.at, radius * (1.2f + 9 * t), palette::ORANGE.with_alpha(0.9f * (1 - t)), 2);
    }
    const float pulse = 0.5f + 0.5f * float(std::sin(2.2 * time));
    canvas.circle(body.at, 1.18f * radius, palette::ORANGE.with_alpha(0.35f + 0.35f * pulse), 2);
    canvas.circle(body.at, 1.45f * radius, palette::RED.with_alpha(0.12f + 0.18f * pulse), 1.5f);
}


// --- Labels

MapLabel label_of(const MapBody& body, Vec2 at, bool selected, float size) {
    const bool known = body.scanned();
    MapLabel label;
    label.at = at;
    label.text = known ? body.record.name() : Text("?");
    label.colour = selected ? palette::CYAN.mix_rgb(palette::WHITE, 0.55f) : palette::WHITE.with_alpha(known ? 0.88f : 0.5f);
    label.home = body.town > 0;
    if (label.home && !selected) label.colour = HOME;
    label.width = label.home ? UiKit::FONT_BOLD.width(label.text, size) + HOUSE * size : UiKit::FONT_REGULAR.width(label.text, size);
    label.rank = selected ? MapLabel::Selected : !known ? MapLabel::Unknown : body.moon ? MapLabel::Moon : MapLabel::World;
    return label;
}

void draw_label(Canvas& canvas, const MapLabel& label, float size) {
    const Font& font = label.home ? UiKit::FONT_BOLD : UiKit::FONT_REGULAR;
    const Vec2 at = label.at + Vec2{label.home ? HOUSE * size : 0, 0};
    if (label.rank == MapLabel::Selected) {
        Rect pill = {label.at.x - 5, label.at.y - size - 2, label.width + 10, size + 6};
        canvas.rect(pill, {0, 0, 0, 0.55f});
        canvas.rect_outline(pill, palette::CYAN.with_alpha(0.7f));
        canvas.text(font, at, label.text, size, label.colour);
    } else {
        outlined(canvas, at, label.text, size, label.colour, 0.7f, font);
    }
    if (label.home) draw_house(canvas, label.at, size, HOME);
}

bool is_marked(const MapScene& scene, const MapBody& body) {
    return !body.belt && !body.devoured() && body.mode != MoonMode::Hidden && scene.in_view(body.at, 40);
}

// Moons are named only when selected. A large unknown world bears its question mark instead.
bool is_named(const MapBody& body, bool selected) { return selected || (!body.moon && (body.scanned() || body.radius < MARKED_GLOBE)); }

// Beside or on a world, a belt's name would pass for its own.
bool names_a_world(const MapScene& scene, const Rect& name) {
    return std::any_of(scene.bodies.begin(), scene.bodies.end(), [&](const MapBody& body) {
        return is_marked(scene, body) && !body.moon && Rect(body.at, {}).grown(body.radius * body.look.label + 16).overlaps(name);
    });
}

// Where a belt is named: at its own place, or the next one along its ring that lies in the view and away from worlds.
std::optional<Vec2> named_part(const MapScene& scene, const MapBody& belt, Vec2 name) {
    constexpr int STEPS = 90;
    const Rect view = scene.camera.view_area().grown(-30);
    const Vec2 place = scene.camera.flat(belt.at - scene.camera.star());
    for (int i = 0; i <= STEPS; ++i) {
        for (float side : {1.0f, -1.0f}) {
            const Vec2 at = scene.on_orbit(place.length(), place.angle() + side * float(PI) * float(i) / STEPS);
            if (view.has(at) && !names_a_world(scene, {at + Vec2{8, -6 - name.y}, name})) return at;
        }
    }
    return {};
}

std::vector<MapLabel> labels_of(const MapScene& scene, float size) {
    std::vector<MapLabel> labels;
    auto add = [&](size_t i, Vec2 at) {
        labels.push_back(label_of(scene.bodies[i], at, int64_t(i) == scene.selected(), size));
        labels.back().body = int64_t(i);
    };
    const int64_t moored = Sim::started() ? VessaOrbit::body_in(scene.system) : -1;
    for (size_t i = 0; i < scene.bodies.size(); ++i) {
        const MapBody& body = scene.bodies[i];
        const bool selected = int64_t(i) == scene.selected();
        if (body.belt && !body.devoured()) {
            const float wide = label_of(body, {}, selected, size).width;
            if (auto at = named_part(scene, body, {wide, size})) {
                add(i, *at + Vec2{8, -6});
                const Rect outside = {at->x - 8 - wide, at->y - 6 - size, wide, size};
                if (!names_a_world(scene, outside)) labels.back().left = outside.x;
            }
        }
        if (!is_marked(scene, body) || !is_named(body, selected)) continue;

        float beside = body.radius * (body.scanned() ? body.look.label : 1) + 7;
        if (selected) beside = std::max(beside, RETICLE_REACH * (body.radius + RETICLE_ROOM) + 12);
        add(i, body.at + Vec2{beside, 4});
        labels.back().left = body.at.x - beside - labels.back().width;
        if (int64_t(i) == moored && labels.back().rank == MapLabel::World) labels.back().rank = MapLabel::Moored;
    }
    return labels;
}

void draw_marks(Canvas& canvas, const MapScene& scene, size_t index) {
    const MapBody& body = scene.bodies[index];
    const bool known = body.scanned();
    if (known && scene.surfaces.count(int64_t(index))) draw_surface_mark(canvas, body);
    if (!known && body.radius >= MARKED_GLOBE && !scene.wheel.has(body.at)) draw_question_mark(canvas, body);
    const PlanetRenewLogic::Renewal renewal = PlanetRenewLogic::renew_of(body.record);
    if (renewal.is_incoming()) draw_incoming_comet(canvas, scene, body, renewal);
    if (renewal.is_hot()) draw_glowing_world(canvas, body, renewal, scene.time);
    if (MoonLogic::terminal_level({scene.system, int64_t(index)}) > 0) draw_terminal(canvas, body);
}

}


void MapNames::draw_moons(Canvas& canvas, const MapScene& scene) {
    badges_.clear();
    for (const MapBody& body : scene.bodies) {
        bool globe = body.mode == MoonMode::Full && body.radius >= MOON_GLOBE;
        if (!body.moon || body.mode == MoonMode::Hidden || globe || !scene.in_view(body.at, 20)) continue;
        draw_moon(canvas, body, scene.camera.star());
    }
    if (int64_t host = scene.focus_host(); host >= 0) {
        for (int64_t i : scene.moons_of(host)) {
            const MapBody& moon = scene.bodies[size_t(i)];
            if (!moon.devoured()) canvas.circle(scene.bodies[size_t(host)].at, scene.moon_orbit(moon), palette::MUTED.with_alpha(0.25f));
        }
    }
    for (int64_t host = 0; host < int64_t(scene.bodies.size()); ++host) draw_badge(canvas, scene, host);
}

void MapNames::draw_badge(Canvas& canvas, const MapScene& scene, int64_t host) {
    const MapBody& body = scene.bodies[size_t(host)];
    const int64_t moons = scene.living_moons(host);
    if (moons < 2 || host == scene.focus_host() || body.devoured() || !scene.in_view(body.at, 40)) return;

    const float radius = std::max(body.radius, 4.0f), size = std::max(11.0f, std::ceil(UiKit::px(11)));
    const Text text = fmt("◦%d", moons);
    const Vec2 at = body.at + Vec2{1.2f * radius + 6, 1.2f * radius + size};
    if (scene.wheel.has(at)) return;
    canvas.text(UiKit::FONT_MONO, at, text, size, palette::WHITE.with_alpha(0.75f));
    const Vec2 reach = {std::max(UiKit::FONT_MONO.width(text, size) + 2 * BADGE_REACH, 44.0f), std::max(size + 2 * BADGE_REACH, 32.0f)};
    badges_.push_back({Rect(at - Vec2{BADGE_REACH, size + BADGE_REACH}, reach), host});
}

void MapNames::draw_bodies(Canvas& canvas, const MapScene& scene) {
    for (size_t i = 0; i < scene.bodies.size(); ++i)
        if (is_marked(scene, scene.bodies[i])) draw_marks(canvas, scene, i);

    const float size = name_size(scene);
    std::vector<Rect> taken = scene.marks;
    taken.insert(taken.end(), {Rect(scene.camera.star(), {}).grown(1.15f * scene.star_radius), scene.controls, scene.vessa});
    taken.insert(taken.end(), scene.panels.begin(), scene.panels.end());
    for (const Spot& badge : badges_) taken.push_back(badge.area.grown(-BADGE_REACH));
    for (size_t i = 0; i < scene.bodies.size(); ++i) {
        const MapBody& body = scene.bodies[i];
        if (scene.surfaces.count(int64_t(i))) taken.push_back(Rect(surface_mark(body), {}).grown(SURFACE_MARK));
        const PlanetRenewLogic::Renewal renewal = PlanetRenewLogic::renew_of(body.record);
        if (!renewal.empty() && is_marked(scene, body)) taken.push_back(draw_countdown(canvas, scene, body, renewal));
    }
    names_.clear();
    for (const MapLabel& label : spread_labels(labels_of(scene, size), scene.size, size, std::move(taken))) {
        if (scene.wheel.reaches({label.at.x, label.at.y - size, label.width, size})) continue;
        draw_label(canvas, label, size);
        names_.push_back({Rect(label.at.x, label.at.y - size, label.width, size + 3).grown(NAME_REACH), label.body});
    }

    if (!scene.has(scene.selected())) return;
    const MapBody& selected = scene.bodies[size_t(scene.selected())];
    if (is_marked(scene, selected) && selected.radius > 0) draw_reticle(canvas, selected, scene.time);
}

int64_t MapNames::badge_at(Vec2 point) const { return find(badges_, point); }

int64_t MapNames::name_at(Vec2 point) const { return find(names_, point); }

int64_t MapNames::find(const std::vector<Spot>& spots, Vec2 point) {
    for (const Spot& spot : spots)
        if (spot.area.has(point)) return spot.body;
    return -1;
}
