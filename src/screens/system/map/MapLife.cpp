#include "screens/system/map/MapLife.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/text.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/system/map/MapStrokes.h"

namespace {

constexpr float YOUNG_TOWN = 0.4f, GROWN_TOWN = 20;    // lamps of the first day, and buildings of a town that shines
constexpr Colour LAMP = {1, 0.8f, 0.5f};
constexpr float SQUASH = 0.36f, TILT = -0.35f;         // of the way round a world
constexpr float LAP = 26, CROSSING = 34;               // seconds
constexpr float BEND = 0.3f, WIDE_BEND = 0.42f, TOO_CLOSE = 60;
constexpr int FERRIES = 3, TRAIL = 4, LANE = 16;
constexpr float TOP = float(PI) / -2;

int64_t body_in(const MapScene& scene, Place at) { return at.system == scene.system ? at.body : -1; }

bool is_flight(const Text& kind) { return kind == ScoutLogic::KIND || kind.view().substr(0, 6) == "vessa_"; }

float town_of(const ColonyLogic::Colony& colony) {
    return colony.empty() ? 0 : clamp(YOUNG_TOWN + float(colony.built) / GROWN_TOWN, 0.0f, 1.0f);
}

void find_work(MapScene& scene) {
    for (Clock::Task task : Clock::tasks()) {
        const Record payload = task.payload();
        int64_t body = payload.whole("system", -1) == scene.system ? payload.whole("body", -1) : -1;
        for (const char* name : {"colony", "key"})
            if (body < 0) body = body_in(scene, Place::of(payload.text(name)));
        if (!scene.has(body) || is_flight(task.kind())) continue;
        float& work = scene.bodies[size_t(body)].work;
        work = std::max(work, float(Clock::task_progress(task)));   // what is done next
    }
}

void find_danger(MapScene& scene) {
    for (Place colony : PirateLogic::targets())
        if (const int64_t body = body_in(scene, colony); scene.has(body)) scene.bodies[size_t(body)].threatened = true;
}


// A lamp on its way, with the way it has come behind it.
template <class Way> void draw_lamp(Canvas& canvas, const Way& way, float share, float step, float size, const Colour& colour) {
    draw_tail<TRAIL>(canvas, [&](int i) {
        const float left = 1 - float(i) / (TRAIL + 1);
        return TailPart{way(share - step * float(i)), colour.with_alpha(colour.a * left * left), size * (0.35f + 0.65f * left)};
    });
}

// Round the world; what is behind it is not seen.
void draw_traffic(Canvas& canvas, const MapScene& scene, const MapBody& body) {
    const float radius = 1.32f * body.radius + 4, size = clamp(0.08f * body.radius, 1.8f, 3.2f);
    auto way = [&](float share) {
        const float angle = share * float(TAU);
        return body.at + Vec2{std::cos(angle), SQUASH * std::sin(angle)}.rotated(TILT) * radius;
    };
    const int ships = 4 + int(6 * body.town);
    for (int i = 0; i < ships; ++i) {
        const float share = float(posmod(scene.time / double(LAP + float(3 * (i % 4))) + 0.37 * double(i), 1));
        if (share > 0.5f && way(share).distance(body.at) < 1.05f * body.radius) continue;
        draw_lamp(canvas, way, share, 0.012f, size, (i % 3 == 0 ? palette::CYAN : LAMP).with_alpha(0.95f));
    }
}

// Between two places in a bow away from the star, home a little farther out.
void draw_ferries(Canvas& canvas, const MapScene& scene, Vec2 from, Vec2 to, float seed) {
    const float far = from.distance(to);
    if (far < TOO_CLOSE) return;

    const Vec2 middle = (from + to) / 2, aside = (to - from).across();
    const Vec2 outward = aside.dot(middle - scene.camera.star()) < 0 ? -aside : aside;
    for (int i = 0; i < 2 * FERRIES; ++i) {
        const bool home = i % 2 == 1;
        const Vec2 a = home ? to : from, b = home ? from : to, bend = middle + outward * (home ? WIDE_BEND : BEND);
        auto way = [&](float share) { return on_bow(a, bend, b, clamp(share, 0.0f, 1.0f)); };
        if (i < 2) {
            Vec2 lane[LANE + 1];
            for (int k = 0; k <= LANE; ++k) lane[k] = way(float(k) / LANE);
            canvas.polyline(lane, (home ? LAMP : palette::CYAN).with_alpha(0.1f), 1);
        }
        const float share = float(posmod(scene.time / double(CROSSING) + double(i) / (2 * FERRIES) + double(seed), 1));
        const float seen = clamp(8 * std::min(share, 1 - share), 0.0f, 1.0f);
        draw_lamp(canvas, way, share, 5 / far, 2, (home ? LAMP : palette::CYAN).with_alpha(0.85f * seen));
    }
}

void draw_work(Canvas& canvas, const MapBody& body) {
    const float radius = std::max(body.radius, 6.0f) + 6;
    const float end = TOP + float(TAU) * clamp(body.work, 0.03f, 0.999f);
    canvas.circle(body.at, radius, palette::LIME.with_alpha(0.22f), 3);
    canvas.arc(body.at, radius, TOP, end, palette::LIME.with_alpha(0.95f), 3);
    canvas.disc(body.at + Vec2::from_angle(end, radius), 3, palette::WHITE);
}

void draw_threat(Canvas& canvas, const MapScene& scene, const MapBody& body) {
    const float pulse = 0.5f + 0.5f * float(std::sin(4 * scene.time)), radius = body.radius + 13,
                turn = float(std::fmod(0.5 * scene.time, TAU));
    canvas.disc(body.at, 1.9f * radius, palette::RED.with_alpha(0.16f + 0.16f * pulse), palette::RED.with_alpha(0));
    for (int i = 0; i < 3; ++i) {
        const float angle = turn + float(i) * float(TAU) / 3;
        canvas.arc(body.at, radius, angle - 0.5f, angle + 0.5f, palette::RED.with_alpha(0.6f + 0.4f * pulse), 2.5f);
        const Vec2 out = Vec2::from_angle(angle), tip = body.at + out * (radius - 2), back = body.at + out * (radius + 8);
        const Vec2 wedge[] = {tip, back + out.across() * 5, back - out.across() * 5};
        canvas.polygon(wedge, palette::RED.with_alpha(0.95f));
    }
}

}


void look_for_life(MapScene& scene) {
    if (!Sim::started()) return;

    for (size_t i = 0; i < scene.bodies.size(); ++i) {
        MapBody& body = scene.bodies[i];
        body.work = -1;
        body.threatened = false;
        body.town = town_of(ColonyLogic::colony(Place{scene.system, int64_t(i)}));
    }
    find_work(scene);
    find_danger(scene);
}

void draw_life(Canvas& canvas, const MapScene& scene, MapSpot vessa) {
    const MapBody* capital = nullptr;                  // everybody trades with it
    for (const MapBody& body : scene.bodies)
        if (body.town > (capital ? capital->town : 0) && !body.devoured() && body.mode == MoonMode::Full) capital = &body;
    if (capital && vessa.shown()) draw_ferries(canvas, scene, capital->at, vessa.at, 0);
    for (const MapBody& body : scene.bodies) {
        if (body.devoured() || body.belt || body.mode == MoonMode::Hidden || !scene.in_view(body.at, 3 * body.radius)) continue;
        if (body.work >= 0) draw_work(canvas, body);
        if (body.threatened) draw_threat(canvas, scene, body);
        if (body.town <= 0 || body.mode != MoonMode::Full) continue;
        draw_traffic(canvas, scene, body);
        if (&body != capital) draw_ferries(canvas, scene, capital->at, body.at, float(body.phase));
    }
}
