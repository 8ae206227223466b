#include "screens/system/LairMarker.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/pirates/PirateShapes.h"
#include "screens/system/MapAssault.h"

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
    const double gone = (PirateLogic::now() - assault.real("started_at")) / std::max(assault.real("travel_seconds", 3), 0.001);
    MapAssault{assault.record("group"), vessa.shown() ? vessa.at : map().world_to_screen({}), lair, gone, clock()}.draw(canvas);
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
