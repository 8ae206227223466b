#include "screens/system/map/MapScene.h"

#include "base/numbers.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/system/StellarArchitecture.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>

namespace {

constexpr double UNVEILED_WITHIN = 2.5;                // seconds after a scan
constexpr double ORBIT_SPEED = 0.003;                  // radians per second at one AU
constexpr size_t DOTS = 3;                             // moons of a world that is not in focus
constexpr float WIDE_DOTS = 13;                        // they keep together, however large their world is
constexpr float LEAST_RADIUS = 4.5f;
constexpr float FACE = 0.0195f, LEAST_FACE = 10.5f, MOST_FACE = 27;   // radius of an Earth: a share of the view, and its limits
constexpr float SMALLER = 0.7f, LARGER = 0.36f;        // powers of the size, so that dwarfs are seen and giants leave room
constexpr float HOME = 1.25f;                          // where our people live is dearer than it is large
constexpr float CLOSE_UP = 8, SLOWER = 0.4f;           // so many times closer than everything, worlds fill the view and grow more slowly
constexpr float FEW_ORBITS = 6;                        // with more of them all worlds are smaller
constexpr float STAR_ROOM = 0.27f, SUNS_ROOM = 0.36f;  // of the innermost orbit, in shares of the system
constexpr float ROOMY = 13;                            // units between orbits at the first look
constexpr float NEARER = 0.14f;                        // so much larger are worlds at the near side of the system
constexpr size_t START_ORBITS = 2;
constexpr float START_SHARE = 0.94f, MOONS_SHARE = 0.34f;   // of the shorter side
constexpr float BODY_REACH = 22, DOT_REACH = 18, BELT_REACH = 14;   // of taps

// How far out a moon is drawn: real distances would leave the view.
double spread(double separation) { return std::log(std::max(separation, 2.5) / 2.5); }

float orbit_share(double separation) { return float(1.6 + 0.9 * spread(separation)); }

}


void MapScene::show(int64_t index, const Star& shown_star, const Bodies& list) {
    system = index;
    star = shown_star;
    records = list;
    multiple_ = StellarArchitecture::is_multiple(star.id());
    selected_ = -1;
    orbits = {};
    read_bodies();
    camera.look_at(orbits.world_radius);
}

void MapScene::read_bodies() {
    bodies = map_bodies(records);
    if (orbits.radius.size() != bodies.size()) {
        orbits = OrbitLayout::of(bodies, star);
        const bool built = star.built();    // its builders drew the orbits
        if (!built) orbits.spread(bodies, multiple_ ? SUNS_ROOM : STAR_ROOM);
        camera.lean(!built);
    }
    order_moons();
    select(has(selected_) ? selected_ : -1);
}

void MapScene::select(int64_t body) {
    selected_ = body;
    focus_host_ = !has(body) ? -1 : bodies[size_t(body)].moon ? bodies[size_t(body)].parent : moons_of(body).empty() ? -1 : body;
}


float MapScene::face(float size) const {
    const Rect view = camera.view_area();
    const float earth = clamp(FACE * std::sqrt(view.w * view.h), LEAST_FACE, MOST_FACE);
    const float crowd = std::sqrt(std::min(FEW_ORBITS / std::max(float(orbits.order.size()), 1.0f), 1.0f));
    return earth * crowd * std::pow(size / EARTH_SIZE, size < EARTH_SIZE ? SMALLER : LARGER);
}

float MapScene::shown_size(float size) const {
    const float closer = std::max(camera.zoom() / std::max(camera.fit_zoom() * CLOSE_UP, 1e-6f), 1.0f);
    return std::max(size, face(size) / camera.body_scale(camera.fit_zoom()) * std::pow(closer, -SLOWER));
}

float MapScene::body_radius(const MapBody& body) const { return shown_size(body.size) * (body.town > 0 ? HOME : 1); }

float MapScene::earth_width() const { return 2 * shown_size(EARTH_SIZE) * body_scale(); }

float MapScene::orbit_radius(int64_t body) const {
    return orbits.radius[size_t(body)] * camera.zoom();
}


void MapScene::order_moons() {
    moons_.assign(bodies.size(), {});
    for (size_t i = 0; i < bodies.size(); ++i)
        if (bodies[i].moon) moons_[size_t(bodies[i].parent)].push_back(int64_t(i));

    auto larger = [this](int64_t a, int64_t b) {
        return bodies[size_t(a)].record.radius() > bodies[size_t(b)].record.radius();
    };
    for (auto& moons : moons_) {
        std::stable_sort(moons.begin(), moons.end(), larger);
        for (size_t k = 0; k < moons.size(); ++k) {    // about a third of a turn apart, but never evenly
            MapBody& moon = bodies[size_t(moons[k])];
            moon.dot_angle = bodies[size_t(moons[0])].phase + 2.1 * double(k) + 0.4 * std::sin(7 * moon.phase);
        }
    }
}

void MapScene::choose_modes() {
    for (size_t host = 0; host < moons_.size(); ++host) {
        size_t dots = 0;
        for (int64_t i : moons_[host]) {
            MapBody& moon = bodies[size_t(i)];
            if (moon.devoured()) moon.mode = MoonMode::Hidden;
            else if (int64_t(host) == focus_host_) moon.mode = MoonMode::Full;
            else moon.mode = dots++ < DOTS ? MoonMode::Dot : MoonMode::Hidden;
        }
    }
}

int64_t MapScene::living_moons(int64_t host) const {
    const auto& moons = moons_of(host);
    return std::count_if(moons.begin(), moons.end(), [this](int64_t i) { return !bodies[size_t(i)].devoured(); });
}

float MapScene::moon_orbit(const MapBody& moon) const {
    const MapBody& host = bodies[size_t(moon.parent)];
    return body_radius(host) * body_scale() * host.look.rings * orbit_share(moon.separation);
}

float MapScene::moons_reach(int64_t host) const {
    double widest = 3;
    for (int64_t i : moons_of(host)) widest = std::max(widest, bodies[size_t(i)].separation);
    const MapBody& body = bodies[size_t(host)];
    return body_radius(body) * body.look.rings * orbit_share(widest) + 8;
}


double MapScene::game_time() const { return Sim::started() ? Clock::base_seconds() - (time - orbit_time) : orbit_time; }

double MapScene::orbit_angle(double phase, double au) const {
    if (multiple_)
        return StellarArchitecture::planet_angle(star.id(), phase, au, game_time(), UiKit::reduce_motion(), star.mass());
    return phase + orbit_time * ORBIT_SPEED / std::sqrt(std::max(au, 0.001));
}

double MapScene::moon_angle(const MapBody& moon) const {
    if (multiple_) return StellarArchitecture::moon_angle(moon.dot_angle, moon.separation, game_time(), UiKit::reduce_motion());
    if (moon.mode != MoonMode::Full) return moon.dot_angle;
    double period = clamp(20 + 24 * spread(moon.separation), 20.0, 90.0);
    return std::fmod(moon.phase + orbit_time * TAU / period, TAU);
}

float MapScene::moon_distance(const MapBody& moon) const {
    if (moon.mode == MoonMode::Hidden) return 0;
    if (moon.mode == MoonMode::Full) return moon_orbit(moon);
    const MapBody& host = bodies[size_t(moon.parent)];
    const float radius = body_radius(host) * body_scale(), room = std::min(radius, WIDE_DOTS);
    return radius * host.look.rings + room * (0.7f + 0.2f * float(moon.moon_class)) + 5;
}

Vec2 MapScene::spot(int64_t index) const {
    const MapBody& body = bodies[size_t(index)];
    if (body.parent >= 0) return spot(body.parent) + Vec2::from_angle(float(moon_angle(body)), moon_distance(body));
    return on_orbit(orbit_radius(index), float(std::fmod(orbit_angle(body.phase, body.au), TAU)));
}

float MapScene::nearness(Vec2 at) const {
    constexpr float STEPS = 12;                        // globes are made anew for each size
    const float depth = camera.near_side().dot(at - camera.star()) / std::max(orbits.world_radius * camera.zoom(), 1.0f);
    return 1 + NEARER * std::round(STEPS * clamp(depth, -1.0f, 1.0f)) / STEPS;
}

Vec2 MapScene::swallowed(Vec2 at) const {
    float share = pull.progress * pull.progress;
    return pull.mouth + (at - pull.mouth).rotated(5 * share) * (1 - share);
}

float MapScene::drawn_radius(int64_t index) const {
    const MapBody& body = bodies[size_t(index)];
    float radius = body_radius(body) * body_scale() * nearness(body.at);
    if (body.mode == MoonMode::Hidden) return 0;
    if (body.mode == MoonMode::Dot) return std::min(3 + 0.5f * float(body.moon_class), 5.0f);
    if (body.moon) return std::max(radius, LEAST_RADIUS);
    if (!body.belt) radius = std::max(radius, UiKit::px(LEAST_RADIUS));
    return index == pull.body ? radius * (1 - 0.75f * pull.progress) : radius;
}

void MapScene::place() {
    choose_modes();
    for (size_t i = 0; i < bodies.size(); ++i) {
        if (bodies[i].devoured()) continue;
        if (!bodies[i].known && bodies[i].record.scanned()) unveil(bodies[i], int64_t(i));
        Vec2 at = spot(int64_t(i));
        bodies[i].at = int64_t(i) == pull.body && pull.progress > 0 ? swallowed(at) : at;
        bodies[i].radius = drawn_radius(int64_t(i));
    }
}


// One after the other, from the star outward.
void MapScene::unveil(MapBody& body, int64_t index) {
    const float first = orbits.innermost(), way = std::max(orbits.world_radius - first, 1.0f);
    if (body.shown_at < 0) body.shown_at = time + UNVEILED_WITHIN * double((orbits.radius[size_t(index)] - first) / way);
    body.known = time >= body.shown_at || resting || UiKit::reduce_motion();
}


int64_t MapScene::body_at(Vec2 point) const {
    int64_t found = -1;
    float nearest = 1e9f;
    auto consider = [&](size_t index, float distance, float reach) {
        if (distance >= reach || distance >= nearest) return;
        nearest = distance;
        found = int64_t(index);
    };
    for (size_t i = 0; i < bodies.size(); ++i) {
        const MapBody& body = bodies[i];
        if (body.devoured() || body.belt || body.mode == MoonMode::Hidden) continue;
        float drawn = body_radius(body) * body_scale();
        consider(i, point.distance(body.at), body.mode == MoonMode::Dot ? DOT_REACH : std::max(BODY_REACH, drawn + 12));
    }
    if (found >= 0) return found;

    const float from_star = camera.flat(point - camera.star()).length();
    for (size_t i = 0; i < bodies.size(); ++i)
        if (bodies[i].belt && !bodies[i].devoured())
            consider(i, std::fabs(from_star - orbit_radius(int64_t(i))), BELT_REACH);
    return found;
}

int64_t MapScene::next_body(int64_t from, int step) const {
    std::vector<int64_t> way;
    auto add = [&](int64_t body) {
        if (!bodies[size_t(body)].devoured()) way.push_back(body);
    };
    for (int64_t world : orbits.order) {
        add(world);
        for (int64_t moon : moons_of(world)) add(moon);
    }
    if (way.empty()) return -1;

    const int64_t count = int64_t(way.size());
    const int64_t at = std::find(way.begin(), way.end(), from) - way.begin();
    if (at == count) return step > 0 ? way.front() : way.back();
    return way[size_t((at + step + count) % count)];
}

float MapScene::first_zoom() const {
    if (DebugArgs::has("--sysmap-out")) return camera.least_zoom();
    if (orbits.order.empty() || !camera.ready()) return std::max(camera.fit_zoom(), 0.01f);

    const bool vessa_outside = Sim::started() && VessaOrbit::now().system == system && VessaOrbit::body_in(system) < 0;
    if (vessa_outside) return 0.98f * camera.fit_zoom();

    // Everything, unless the orbits would lie too close together.
    const float fit = camera.fit_zoom(), room = orbits.world_radius * fit / float(orbits.order.size());
    if (room >= ROOMY) return fit;

    const size_t last = size_t(orbits.order[std::min(START_ORBITS, orbits.order.size()) - 1]);
    const float reach = orbits.radius[last] + orbits.extent[last];
    const Rect view = camera.view_area();
    return clamp(std::min(view.w, view.h) / 2 * START_SHARE / std::max(reach, 1.0f), fit, fit * ROOMY / room);
}

float MapScene::zoom_for_moons(int64_t host) const {
    const float room = MOONS_SHARE * std::min(size.x, size.y), reach = moons_reach(host);
    float far = camera.least_zoom(), close = camera.most_zoom();
    for (int i = 0; i < 24; ++i) {
        float middle = std::sqrt(far * close);
        (reach * camera.body_scale(middle) > room ? close : far) = middle;
    }
    return far;
}


double MapScene::inner_planet_au() const {
    double least = 0;
    for (const MapBody& body : bodies) {
        bool planet = body.parent < 0 && body.record.is_planet();
        if (planet && body.au > 0 && (least == 0 || body.au < least)) least = body.au;
    }
    return least > 0 ? least : 1;
}

std::vector<MapScene::Sun> MapScene::stellar_components() const {
    if (!multiple_) return {};

    const bool three = star.id() == "triple_system";
    float extent = three ? std::max(86.0f, 112 * body_scale()) : std::max(64.0f, 84 * body_scale());
    if (float inner = innermost_orbit(); inner > 0) extent = clamp(extent, 0.5f * inner, 0.58f * inner);

    std::vector<Sun> suns;
    for (const auto& part : StellarArchitecture::components(star.id(), Sim::seed(), system, game_time(), double(extent),
                                                            UiKit::reduce_motion(), true, inner_planet_au(), star.mass()))
        suns.push_back({part.id, camera.star() + part.offset});
    return suns;
}

int64_t MapScene::stellar_component_at(Vec2 point) const {
    const std::vector<Sun> all = stellar_components();
    float nearest = std::max(12.0f, 0.75f * star_radius);
    int64_t found = -1;
    for (size_t i = 0; i < all.size(); ++i) {
        const float distance = all[i].at.distance(point);
        if (distance > nearest || (found >= 0 && distance == nearest)) continue;
        nearest = distance;
        found = int64_t(i);
    }
    return found;
}
