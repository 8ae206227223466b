#include "screens/system/marks/OrbitalView.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "kit/Motion.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "screens/system/map/MapStrokes.h"

using namespace palette;

namespace {

constexpr float USUAL_SCALE = 8, GAP = 11, TAP_REACH = 22, ROUND = 0.16f;   // ROUND: radians a second about the world
constexpr float BEND = 0.26f, TRAIL_STEP = 0.022f, TOO_CLOSE = 16, SEEN = 0.3f;
constexpr float LONGEST_STEP = 7;                      // however far the way is
constexpr int TRAIL = 6;
constexpr double FLIGHT = 8;                           // seconds that a new station takes from the Vessa to its place
constexpr float QUARTER = float(TAU) / 4;

// Out and home in a bow, so that ships keep clear of each other.
Vec2 on_way(Vec2 from, Vec2 to, float side, float s) {
    Vec2 way = to - from, bend = (from + to) / 2 + Vec2{way.y, -way.x} * (BEND * side);
    return on_bow(from, bend, to, s);
}

}

float OrbitalView::size() const { return std::max(scene().body_scale(), 4.0f); }

MapSpot OrbitalView::station_screen(int64_t body) const {
    for (const Station& station : stations_)
        if (station.body == body) return {station.at, std::max(size() + 6, TAP_REACH)};
    return {};
}

int64_t OrbitalView::station_at(Vec2 point) const {
    int64_t found = -1;
    float nearest = std::max(size() + 6, TAP_REACH);
    for (const Station& station : stations_) {
        float distance = station.at.distance(point);
        if (distance > nearest) continue;
        nearest = distance;
        found = station.body;
    }
    return found;
}

int64_t OrbitalView::carrier_at(Vec2 point, float reach) const {
    auto carrier = carriers_.nearest(point, reach);
    return carrier ? carrier->first : -1;
}

bool OrbitalView::paint(Canvas& canvas) {
    stations_.clear();
    carriers_.clear();
    if (!Sim::started()) return false;

    const float gap = GAP * clamp(size() / USUAL_SCALE, 0.8f, 1.4f);
    for (const Value& body : OrbitalLogic::bodies_in(scene().system)) {
        MapSpot world = map().body_screen(body.whole());
        if (!world.shown()) continue;
        const Place at = {scene().system, body.whole()};
        const OrbitalLogic::Work work = OrbitalLogic::work_at(at);
        float angle = float(hash_text(at.key()) % 6283) / 1000 + ROUND * clock();
        Station station{body.whole(), OrbitalLogic::level(at), at, world.at + Vec2::from_angle(angle, std::max(world.radius, 3.0f) + gap),
                        OrbitalLogic::is_working(at), SpaceBuilderArt::is_gas_orbit(at),
                        work.is_building() ? work.build_progress : -1};
        station.at = place_of(station);
        stations_.push_back(station);
    }
    for (const Station& station : stations_) {
        if (station.working) draw_carriers(canvas, station);
        if (station.large) draw_large_station(canvas, station);
        else draw_station(canvas, station);
    }
    return !stations_.empty();
}


// The Vessa and the other colonies; with neither, the star at least points the way.
std::vector<Vec2> OrbitalView::harbours(int64_t from) const {
    std::vector<Vec2> harbours;
    if (MapSpot vessa = map().vessa_screen(); vessa.shown()) harbours.push_back(vessa.at);
    for (int64_t body = 0; body < int64_t(map().bodies().size()); ++body) {
        if (body == from || ColonyLogic::get_colony(Place{scene().system, body}).empty()) continue;
        if (MapSpot colony = map().body_screen(body); colony.shown()) harbours.push_back(colony.at);
    }
    if (MapSpot star = map().star_screen(); harbours.empty() && star.shown()) harbours.push_back(star.at);
    return harbours;
}

Vec2 OrbitalView::place_of(const Station& station) const {
    const double flown = OrbitalLogic::level_def(1).build_seconds - OrbitalLogic::work_at(station.world).build_remaining;
    const MapSpot vessa = map().vessa_screen();
    if (!station.large || station.level > 0 || flown >= FLIGHT || !vessa.shown() || UiKit::reduce_motion()) return station.at;
    const float u = clamp(float(flown / FLIGHT), 0.0f, 1.0f);
    return on_way(vessa.at, station.at, 1, eased(u));
}

void OrbitalView::draw_carriers(Canvas& canvas, const Station& station) {
    const std::vector<Vec2> to = harbours(station.body);
    if (to.empty()) return;

    if (!UiKit::reduce_motion() || carriers_at_ < 0) carriers_at_ = Clock::ship_seconds();     // with less motion they stand still
    for (const OrbitalLogic::Carrier& flight : OrbitalLogic::ship_phases(station.world, carriers_at_, int64_t(to.size()))) {
        Vec2 harbour = to[size_t(flight.harbour)];
        if (harbour.distance(station.at) < TOO_CLOSE) continue;
        draw_carrier(canvas, station.at, harbour, flight);
        const float u = flight.way;
        if (std::min(u, 1 - u) <= 0.1f * SEEN) continue;
        carriers_.record({station.body, flight.number}, on_way(station.at, harbour, flight.side, eased(u)));
    }
}

void OrbitalView::draw_carrier(Canvas& canvas, Vec2 from, Vec2 to, const OrbitalLogic::Carrier& flight) {
    const float u = flight.way, side = flight.side, s = eased(u), scale = size() / USUAL_SCALE;
    const float seen = clamp(std::min(u, 1 - u) / 0.1f, 0.0f, 1.0f);
    const Vec2 at = on_way(from, to, side, s), ahead = on_way(from, to, side, std::min(s + 0.01f, 1.0f));
    const float step = std::min(TRAIL_STEP, LONGEST_STEP * scale / std::max(from.distance(to), 1.0f));
    Vec2 last = at;
    for (int i = 1; i <= TRAIL; ++i) {
        Vec2 next = on_way(from, to, side, std::max(s - step * float(i), 0.0f));
        canvas.line(last, next, CYAN.with_alpha(0.7f * seen * (1 - float(i - 1) / TRAIL)), 1.6f * scale);
        last = next;
    }
    const Vec2 nose = ahead.distance(at) < 0.001f ? Vec2{1, 0} : (ahead - at).normalized(), wing = nose.across();
    const Vec2 hull[] = {at + nose * (3.8f * scale), at + (wing * 2.1f - nose * 2.6f) * scale, at - (wing * 2.1f + nose * 2.6f) * scale};
    canvas.polygon(hull, Colour::hex(0xdfe9f5, 0.92f * seen));
    const float blink = UiKit::reduce_motion() ? 1 : 0.65f + 0.35f * std::sin(5 * clock() + float(flight.number % 100));
    canvas.disc(at, 3.4f * scale, CYAN.with_alpha(0.18f * blink * seen));
    canvas.disc(at, 1.1f * scale, {1, 1, 1, 0.95f * blink * seen});
}

// A core between two panels, in a ring with a light for each level.
void OrbitalView::draw_station(Canvas& canvas, const Station& station) const {
    const float unit = size() * 0.5f, turn = UiKit::reduce_motion() ? 0 : 0.5f * clock(), ring = 1.7f * unit;
    const bool rising = station.built >= 0, lame = !station.working && !rising && station.level > 0;
    const Colour colour = station.working ? NEON_BLUE.mix(CYAN, 0.35f) : MUTED;
    const float strength = station.level > 0 ? 0.95f : 0.5f;
    if (station.working) canvas.disc(station.at, 2.3f * unit, colour.with_alpha(0.08f + 0.07f * (0.5f + 0.5f * std::sin(1.8f * clock()))));

    canvas.push(station.at, turn);
    const float core = 0.5f * unit, panel = 0.38f * unit;
    canvas.line({-1.15f * unit, 0}, {1.15f * unit, 0}, colour.with_alpha(0.8f * strength), 1);
    for (float side : {-1.15f, 1.15f})
        canvas.rect({side * unit - panel / 2, -0.7f * unit, panel, 1.4f * unit}, colour.with_alpha(0.7f * strength));
    canvas.rect({-core, -core, 2 * core, 2 * core}, WHITE.mix(colour, 0.4f).with_alpha(strength));
    canvas.pop();

    canvas.circle(station.at, ring, colour.with_alpha(0.55f), 1);
    for (int64_t level = 0; level < station.level; ++level) {
        float angle = -QUARTER + 0.5f * (float(level) - float(station.level - 1) / 2);
        canvas.disc(station.at + Vec2::from_angle(angle, ring), std::max(0.9f, 0.18f * unit), WHITE);
    }
    if (rising) canvas.arc(station.at, 2.1f * unit, -QUARTER, float(TAU * station.built) - QUARTER, ORANGE, 1.6f);
    if (lame) canvas.line(station.at - Vec2{unit, -unit}, station.at + Vec2{unit, -unit}, ORANGE, 1.6f);
}

void OrbitalView::draw_large_station(Canvas& canvas, const Station& station) const {
    const int64_t level = std::max<int64_t>(station.built >= 0 ? OrbitalLogic::work_at(station.world).building_to : station.level, 1);
    const Texture picture = SpaceBuilderArt::station(level);
    if (!picture) return draw_station(canvas, station);

    const float breath = UiKit::reduce_motion() ? 0 : 0.04f * std::sin(2.2f * clock()),
                wide = size() * (2.55f + 0.35f * float(std::max<int64_t>(station.level, 1)));
    canvas.disc(station.at, 1.55f * size(), NEON_BLUE.with_alpha(0.11f + breath), NEON_BLUE.with_alpha(0));
    const Vec2 span = {wide, wide * picture.size().y / std::max(picture.size().x, 1.0f)};
    canvas.texture(picture, {station.at - span / 2, span}, {1, 1, 1, station.built >= 0 ? 0.65f : 1});
    if (station.built >= 0) canvas.arc(station.at, 2.1f * size(), -QUARTER, float(TAU * station.built) - QUARTER, ORANGE, 1.6f);
    else if (!station.working) canvas.line(station.at - Vec2{size(), -size()}, station.at + Vec2{size(), -size()}, ORANGE, 1.6f);
}
