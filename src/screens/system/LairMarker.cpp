#include "screens/system/LairMarker.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/fleet/FleetFormation.h"
#include "screens/pirates/PirateShapes.h"
#include "screens/system/MapStrokes.h"

namespace {
constexpr float TAP_REACH = 24;
constexpr double LOOK_AGAIN = 0.5;
}

void LairMarker::step(double dt) {
    looked_ += dt;
    if (visible_in_tree() && (looked_ >= LOOK_AGAIN || system_ != map().system_index())) look();
    MapOverlay::step(dt);
}

void LairMarker::look() {
    looked_ = 0;
    system_ = map().system_index();
    lair_ = {};
    if (!Sim::started() || !PirateLogic::known(system_)) return;

    PirateLogic::advance_replay();
    const Record lair = PirateLogic::lair_at(system_);
    if (lair.empty()) return;
    lair_ = PirateLogic::lair_info(lair.text("id"));
    if (const Record report = PirateLogic::report_for_system(system_); !report.empty()) report_waits(report);
    resting_ = int64_t(PirateLogic::groups_at(system_).size());
}

// The bearing is that of the planet behind which it hides.
MapSpot LairMarker::place_of(const Text& id) const {
    return berth(double(hash_text("lair" + id) % 6283) / 1000, 0.36f, clamp(0.04f * std::min(width(), height()), 13.0f, 24.0f));
}

MapSpot LairMarker::lair_screen() const {
    if (lair_.empty() || width() < 10) return {};
    const MapSpot place = place_of(lair_.text("id"));
    return {place.at, std::max(place.radius + 8, TAP_REACH)};
}

// The fleet on its way, and the fire of its guns.
void LairMarker::draw_assault(Canvas& canvas, const MapSpot& lair) const {
    const Record assault = PirateLogic::replay();
    if (assault.whole("system", -1) != system_ || PirateLogic::replay_ready()) return;

    const MapSpot vessa = map().vessa_screen();
    const Vec2 home = vessa.shown() ? vessa.at : map().world_to_screen({}), way = (lair.at - home).normalized();
    const double gone = (PirateLogic::now() - assault.real("started_at")) / std::max(assault.real("travel_seconds", 3), 0.001);
    const Vec2 at = home.lerp(lair.at - way * (2.2f * lair.radius), float(clamp(gone, 0.0, 1.0)));
    draw_pieces(canvas, at, lair.at, clamp(int(at.distance(lair.at) / 9), 1, 120), palette::RED.with_alpha(0.45f));
    FleetFormation::paint(canvas, assault.record("group"), at, way, clamp(float(Data::px(10)), 8.0f, 14.0f));
    for (int shot = 0; gone >= 1 && shot < 5; ++shot) {
        const float age = std::fmod(1.7f * clock() + 0.37f * float(shot), 1.0f);
        const Vec2 hit = lair.at + Vec2::from_angle(2.4f * float(shot) + std::floor(1.7f * clock() + 0.37f * float(shot)), 0.9f * lair.radius);
        canvas.line(at.lerp(hit, age), at.lerp(hit, std::min(age + 0.2f, 1.0f)), palette::CYAN.with_alpha(0.9f), 1.4f);
        canvas.disc(hit, 9 * age, palette::ORANGE.with_alpha(0.7f * (1 - age)), palette::ORANGE.with_alpha(0));
    }
}

bool LairMarker::paint(Canvas& canvas) {
    groups_.clear();
    if (lair_.empty()) return false;

    const MapSpot place = place_of(lair_.text("id"));
    pirate_shapes::draw_lair(canvas, place.at, place.radius, 0.5f * clock(), lair_);
    for (int64_t i = 0; i < resting_; ++i) {
        const Vec2 at = place.at + Vec2{place.radius + 14 + 12 * float(i), -0.4f * place.radius};
        groups_.record(i, at);
        pirate_shapes::draw_group(canvas, at, Vec2::from_angle(-0.6f), palette::ORANGE, false);
    }
    draw_assault(canvas, place);
    const Text name = lair_.flag("cleared") ? tr("pirates.map.cleared") : fill(tr("pirates.map.lair"), {{"level", lair_.whole("lv")}});
    name_below(canvas, {place.at, place.radius + 6}, name, palette::ORANGE.lightened(0.5f));
    return true;
}
