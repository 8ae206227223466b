#include "screens/system/map/MapVessa.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/vessa/SkinLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/system/map/MapLabels.h"
#include "screens/system/map/MapStrokes.h"
#include "screens/vessa/VessaHullArt.h"

namespace {

constexpr double LAP = 420;                            // seconds
constexpr float EARTHS = 2.5f;                         // so many of her lengths make an Earth
constexpr double LEAST_WIDTH = 48, SMALL = 12;         // pixels; where she is recognised
constexpr float LARGEST_SHARE = 0.095f;                // of the map's shorter side, from afar
constexpr float LIFT = 0.35f;                          // she circles nearly level, so that her shape is known at once
constexpr float EARLY = 0.5f, BEHIND = 0.8f;           // radians before the side away from the star; opacity beyond her world
constexpr float FAST = 20;                             // units a second
constexpr float FROM_AFAR = 0.7f;                      // of the first look: from farther away she has no name
constexpr float TILT = -0.35f, SQUASH = 0.42f, EDGE_SQUASH = 0.78f;
constexpr float EDGE_ANGLE = -0.7f, UPRIGHT_EDGE_ANGLE = 2.36f, EDGE_ROOM = 34;
constexpr int DASHES = 56, TRAIL = 14;

float lap_angle(const MapScene& scene, double start) { return float(std::fmod(scene.orbit_time * TAU / LAP + start, TAU)); }

// An open wheel hides it: nothing shines through between its buttons.
void draw_shadowed(Canvas& canvas, const MapScene& scene, Vec2 middle, const Text& text, float size, const Colour& colour) {
    const float width = UiKit::FONT_REGULAR.width(text, size);
    const Vec2 at = middle - Vec2{width / 2, 0};
    if (scene.wheel.reaches({at.x, at.y - size, width, size})) return;

    canvas.text(UiKit::FONT_REGULAR, at + Vec2{1, 1}, text, size, {0, 0, 0, 0.7f * colour.a});
    canvas.text(UiKit::FONT_REGULAR, at, text, size, colour);
}

}


Vec2 MapVessa::Orbit::at(float angle) const {
    return center + Vec2{std::cos(angle), squash * std::sin(angle)}.rotated(TILT) * radius;
}

float MapVessa::Orbit::towards(Vec2 way) const {
    const Vec2 level = way.rotated(-TILT);
    return std::atan2(level.y / squash, level.x);
}

Vec2 MapVessa::Orbit::along(float angle) const { return Vec2{-std::sin(angle), squash * std::cos(angle)}.rotated(TILT).normalized(); }

Vec2 MapVessa::Path::at(float share) const { return on_bow(from, bend, to, share); }


// Clear of rings and moons; without a body just outside of the system.
MapVessa::Orbit MapVessa::orbit_of(const MapScene& scene, int64_t index) const {
    if (!scene.has(index) || scene.bodies[size_t(index)].devoured() || scene.bodies[size_t(index)].belt) {
        float angle = scene.upright() ? UPRIGHT_EDGE_ANGLE : EDGE_ANGLE;
        Vec2 edge = scene.camera.world_to_screen(Vec2::from_angle(angle, scene.orbits.world_radius + EDGE_ROOM));
        return {edge, 0.35f * width_, EDGE_SQUASH, true};
    }
    const MapBody& body = scene.bodies[size_t(index)];
    float reach = body.radius;
    if (!body.moon) {
        reach *= body.look.rings * 1.12f;
        for (const MapBody& moon : scene.bodies) {
            if (moon.parent != index || moon.devoured() || moon.mode != MoonMode::Full) continue;
            reach = std::max(reach, body.at.distance(moon.at) + moon.radius);
        }
    }
    return {body.at, reach + std::max(clamp(0.5f * body.radius, 6.0f, 16.0f), 0.55f * width_), SQUASH, false};
}

double MapVessa::ship_time(double dt) {
    since_ = Clock::ship_seconds() == ship_seconds_ ? since_ + dt : 0;
    ship_seconds_ = Clock::ship_seconds();
    return ship_seconds_ + since_ * Clock::time_scale() / std::max(Clock::gamma(), 1.0);
}

double MapVessa::task_share(int64_t id, double dt, double otherwise) {
    const double now = ship_time(dt);
    const Clock::Task task = Clock::task(id);
    if (task.empty()) return otherwise;
    double from = task.real("started_at"), to = task.real("ends_at");
    return clamp((now - from) / std::max(to - from, 0.001), 0.0, 1.0);
}

void MapVessa::follow(const MapScene& scene, double dt) {
    state_ = State::Away;
    if (!Sim::started() || !scene.shown()) return;

    find_sister(scene, dt);
    const Text skin = SkinLogic::current("vessa");
    if (!dressed_ || skin != skin_) {
        skin_ = skin;
        dressed_ = true;
        picture_ = VessaPicture(skin);
    }

    const VessaOrbit::Orbit orbit = VessaOrbit::now();
    if (orbit.system != scene.system) return;
    true_width_ = scene.earth_width() / EARTHS;
    width_ = std::max(true_width_, std::min(UiKit::px(LEAST_WIDTH), LARGEST_SHARE * std::min(scene.size.x, scene.size.y)));

    const bool busy = orbit.task > 0, deploys = orbit.phase == VessaOrbit::Phase::Deploy;
    state_ = deploys ? State::Deploying : busy ? State::Flying : State::Parked;
    progress_ = busy ? float(task_share(orbit.task, dt, deploys ? 0 : 1)) : 0;
    const Vec2 before = at_;
    if (state_ == State::Flying) fly(scene, orbit.from, orbit.target);
    else park(scene, deploys ? orbit.target : orbit.body);
    fast_ = at_.distance(before) > FAST * float(dt);
}

void MapVessa::park(const MapScene& scene, int64_t body) {
    orbit_ = orbit_of(scene, body);
    // First seen clear of the star.
    const float angle = lap_angle(scene, double(orbit_.towards(orbit_.center - scene.camera.star()) - EARLY));
    at_ = orbit_.at(angle);
    const Vec2 along = orbit_.along(angle);
    heading_ = Vec2{along.x < 0 ? -1.0f : 1.0f, LIFT * along.y}.normalized();
    in_front_ = orbit_.at_edge || std::sin(angle) > -0.05f;
}

// From one orbit to the other, in a bow away from the star.
void MapVessa::fly(const MapScene& scene, int64_t from, int64_t to) {
    const Orbit start = orbit_of(scene, from);
    orbit_ = orbit_of(scene, to);
    Vec2 way = orbit_.center - start.center;
    way = way.length() < 0.5f ? Vec2{1, 0} : way.normalized();
    path_.from = start.center + way * start.radius;
    path_.to = orbit_.center - way * orbit_.radius;

    const Vec2 middle = (path_.from + path_.to) / 2;
    const float side = way.across().dot(middle - scene.camera.star()) >= 0 ? 1.0f : -1.0f;
    path_.bend = middle + way.across() * (side * 0.3f * path_.from.distance(path_.to));

    const float share = eased(progress_);
    const Vec2 ahead = path_.at(std::min(share + 0.01f, 1.0f)) - path_.at(std::max(share - 0.01f, 0.0f));
    at_ = path_.at(share);
    heading_ = ahead.length() < 0.001f ? way : ahead.normalized();
    in_front_ = true;
}

void MapVessa::find_sister(const MapScene& scene, double dt) {
    sister_age_ -= dt;
    if (sister_system_ == scene.system && sister_age_ > 0) return;

    sister_system_ = scene.system;
    sister_age_ = 0.5;
    sister_ = VessaFleetLogic::vessa_for_system(scene.system);
    if (sister_.main) sister_ = {};
}

MapSpot MapVessa::spot() const { return shown() ? MapSpot{at_, std::max(22.0f, 0.6f * width_)} : MapSpot(); }


void MapVessa::draw_orbit(Canvas& canvas, const Orbit& orbit, const Colour& colour) const {
    constexpr float STEP = float(TAU) / DASHES;
    for (int i = 0; i < DASHES; i += 2) canvas.line(orbit.at(STEP * float(i)), orbit.at(STEP * float(i + 1)), colour);
}

void MapVessa::draw_progress(Canvas& canvas) const {
    const int pieces = std::max(int(float(DASHES) * progress_), 1);
    std::vector<Vec2> points;
    for (int i = 0; i <= pieces; ++i) points.push_back(orbit_.at(float(TAU) * (progress_ * float(i) / float(pieces) - 0.25f)));
    canvas.polyline(points, palette::LIME.with_alpha(0.75f), 2);
}

void MapVessa::draw_below(Canvas& canvas, const MapScene& scene) const {
    if (!shown()) return;
    if (state_ == State::Flying) {
        draw_course(canvas);
        draw_orbit(canvas, orbit_, palette::CYAN.with_alpha(0.28f + 0.1f * float(std::sin(4 * scene.time))));
        return;
    }
    draw_orbit(canvas, orbit_, palette::CYAN.with_alpha(0.22f));
    if (state_ == State::Deploying) draw_progress(canvas);
    if (!in_front_) draw_vessa(canvas, scene, BEHIND);
}

void MapVessa::draw_above(Canvas& canvas, const MapScene& scene) {
    draw_sister(canvas, scene);
    if (!shown()) return;

    if (state_ == State::Flying) draw_trail(canvas);
    if (in_front_) draw_vessa(canvas, scene, 1);
    if (state_ != State::Deploying) return;
    const Text percent = fmt(tr("ui.radial.map_deploy"), int64_t(100 * progress_));
    draw_shadowed(canvas, scene, {orbit_.center.x, progress_line(scene)}, percent, map_text_size(), palette::LIME);
}

// Below the ring, her and her name; at the lower edge of the map above them.
float MapVessa::progress_line(const MapScene& scene) const {
    const float line = map_text_size() + 3, name = name_line(scene);
    const float below = std::max(orbit_.center.y + orbit_.radius * orbit_.squash + UiKit::px(16), at_.y + std::max(name, reach()) + line);
    return below < scene.size.y - 6 ? below : at_.y + std::min(name, -reach()) - line;
}

// The way that is left, as she will fly it.
void MapVessa::draw_course(Canvas& canvas) const {
    const int pieces = clamp(int(path_.to.distance(at_) / 7), 2, 200);
    const float here = eased(progress_);
    std::vector<Vec2> way;
    for (int i = 0; i <= pieces; ++i) way.push_back(path_.at(here + (1 - here) * float(i) / float(pieces)));
    canvas.polyline(way, palette::CYAN.with_alpha(0.13f), 5);
    for (size_t i = 0; i + 1 < way.size(); i += 2) canvas.line(way[i], way[i + 1], palette::CYAN.with_alpha(0.75f), 1.4f);
}

void MapVessa::draw_trail(Canvas& canvas) const {
    draw_tail<TRAIL>(canvas, [&](int i) {
        const float left = 1 - float(i) / (TRAIL + 1);
        return TailPart{path_.at(eased(std::max(progress_ - 0.012f * float(i), 0.0f))), palette::CYAN.with_alpha(0.55f * left),
                        0.6f + 2.2f * left};
    });
}

void MapVessa::draw_sister(Canvas& canvas, const MapScene& scene) {
    sister_spot_ = {};
    const int64_t body = sister_.post.body;
    if (sister_.empty() || !scene.has(body)) return;
    const Texture hull = VessaHullArt::for_type(sister_.type);
    if (!hull) return;

    const float angle = lap_angle(scene, 1.5);
    const Orbit orbit = orbit_of(scene, body);
    const Vec2 at = orbit.at(angle), heading = orbit.along(angle), size = Vec2{1, hull.size().y / hull.size().x} * UiKit::px(30);
    canvas.push(at, heading.angle(), {1, heading.x < 0 ? -1.0f : 1.0f});
    canvas.texture(hull, {size / -2, size});
    VessaHullArt::draw_wake(canvas, {size / -2, size}, scene.time + 1.6, palette::CYAN);
    canvas.pop();
    sister_spot_ = {at, std::max(size.x / 2, UiKit::px(20))};
}

void MapVessa::draw_vessa(Canvas& canvas, const MapScene& scene, float opacity) const {
    picture_.draw(canvas, {at_, heading_, width_, state_ == State::Flying}, scene.time, opacity);
    draw_name(canvas, scene, opacity);
}

Rect MapVessa::room() const {
    if (!shown()) return {};
    const float half = std::max(0.78f * width_, UiKit::px(8)), name = map_text_size() + 6;
    return {at_.x - half, at_.y - half - name, 2 * half, 2 * half + 2 * name};
}

// Then brackets show where she is.
bool MapVessa::is_small() const { return true_width_ < UiKit::px(SMALL); }

float MapVessa::reach() const { return is_small() ? std::max(0.78f * width_, UiKit::px(8)) : 0.62f * width_; }

// Clear of the engines, but first of all of the star.
float MapVessa::name_line(const MapScene& scene) const {
    const float size = map_text_size(), above = -reach() - 4, below = reach() + 2 + size;
    const float line = heading_.y > 0.4f ? below : above;
    const bool on_star = scene.camera.star().distance(at_ + Vec2{0, line - size / 2}) < scene.star_radius + size;
    return on_star ? above + below - line : line;
}

void MapVessa::draw_name(Canvas& canvas, const MapScene& scene, float opacity) const {
    if (!scene.in_view(at_, 0) || (!is_small() && scene.camera.zoom() < FROM_AFAR * scene.camera.start_zoom())) return;

    for (int quarter = 0; is_small() && quarter < 4; ++quarter) {
        float from = float(quarter) * float(PI) / 2 + 0.35f;
        canvas.arc(at_, reach(), from, from + float(PI) / 2 - 0.7f, palette::CYAN.with_alpha(0.75f * opacity), 1.2f);
    }
    const float size = map_text_size(), beside = name_line(scene);
    const Text name = tr("ui.ship.default_name");
    const float half = UiKit::FONT_REGULAR.width(name, size) / 2 + 4;
    const Vec2 middle = {clamp(at_.x, half, std::max(scene.size.x - half, half)), at_.y + beside};
    draw_shadowed(canvas, scene, middle, name, size, {0.75f, 0.9f, 1, 0.95f * opacity});
}
