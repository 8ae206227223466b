#include "screens/system/map/MapFlights.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "screens/fleet/FleetFormation.h"
#include "screens/system/map/MapStrokes.h"

namespace {

constexpr double LAUNCH_SECONDS = 8;

}


void MapFlights::draw(Canvas& canvas, const MapScene& scene, MapSpot vessa) {
    scouts_.clear();
    expeditions_.clear();
    if (!Sim::started()) return;

    const Vec2 home = vessa.shown() ? vessa.at : scene.camera.star();
    for (const ScoutLogic::Flight& flight : ScoutLogic::flights()) draw_scout(canvas, scene, flight, home);
    if (vessa.shown() && !UiKit::reduce_motion()) draw_expeditions(canvas, scene, vessa);
}

void MapFlights::draw_scout(Canvas& canvas, const MapScene& scene, const ScoutLogic::Flight& flight, Vec2 home) {
    const int64_t body = flight.to.body;
    if (flight.to.system != scene.system || !scene.has(body)) return;

    Vec2 from = home, to = scene.bodies[size_t(body)].at;
    if (flight.homeward) std::swap(from, to);
    const float share = float(ScoutLogic::leg_progress(flight)), size = std::max(UiKit::px(5), 4.0f);
    const Vec2 at = from.lerp(to, eased(share));
    const Vec2 ahead = from.distance(to) < 0.5f ? Vec2{1, 0} : (to - from).normalized(), aside = ahead.across();
    scouts_.record(body, at);

    draw_pieces(canvas, at, to, clamp(int(to.distance(at) / 9), 1, 120), palette::LILAC.with_alpha(0.3f));
    canvas.disc(at, 1.6f * size, palette::LILAC.with_alpha(0.12f));
    const Vec2 arrow[] = {at + ahead * (1.4f * size), at + (aside - ahead) * (0.8f * size), at - (aside + ahead) * (0.8f * size)};
    canvas.polygon(arrow, palette::LILAC.with_alpha(0.95f));
}

// Away from the star, each in a lane of its own, faster and faster.
void MapFlights::draw_expeditions(Canvas& canvas, const MapScene& scene, MapSpot vessa) {
    const Vec2 star = scene.camera.star(), outward = star == vessa.at ? Vec2{1, 0} : (vessa.at - star).normalized();
    const float unit = clamp(UiKit::px(10), 8.0f, 14.0f);
    for (const ExpeditionLogic::Flight& flight : ExpeditionLogic::active()) {
        const double since = Clock::base_seconds() - flight.started_at;
        if (flight.system != scene.system || since < 0 || since > LAUNCH_SECONDS) continue;

        const Vec2 heading = outward.rotated(0.09f * float(hash_text(flight.task) % 9 - 4));
        const Vec2 at = vessa.at + heading * (unit * float(2 + 0.58 * since * since));
        expeditions_.record(flight.task, at);
        FleetFormation::paint(canvas, flight.ships, at, heading, unit);
    }
}
