#include "screens/system/marks/LairMarker.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "base/text.h"
#include "base/translate.h"
#include "screens/pirates/PirateShapes.h"

static constexpr float TAP_REACH = 24;

void LairMarker::look() {
    lair_ = {};
    const int64_t system = scene().system;
    if (!PirateLogic::known(system)) return;

    PirateLogic::advance_replay();
    const PirateLogic::Lair lair = PirateLogic::lair_at(system);
    if (lair.empty()) return;
    lair_ = PirateLogic::lair_info(lair.id);
    if (const Record report = PirateLogic::report_for_system(system); !report.empty()) report_waits(report);
    resting_.clear();
    for (const auto& group : PirateLogic::groups_at(system)) resting_.push_back(group.faction);
}

// The bearing is that of the planet behind which it hides.
MapSpot LairMarker::place_of(const Text& id) const {
    return berth(double(hash_text("lair" + id) % 6283) / 1000, 0.36f, clamp(0.04f * std::min(width(), height()), 13.0f, 24.0f));
}

MapSpot LairMarker::lair_screen() const {
    if (lair_.empty() || width() < 10) return {};
    const MapSpot place = place_of(lair_.id);
    return {place.at, std::max(place.radius + 8, TAP_REACH)};
}

// The fleet on its way; then the battle, here and in the close-up.
void LairMarker::follow_assault() {
    const PirateLogic::Replay replay = PirateLogic::replay();
    const bool here = !lair_.empty() && replay.system() == scene().system && !PirateLogic::replay_ready();
    if (!here) assault_ = {};
    else if (!assault_.is(replay))
        assault_ = {replay, BattleSide::of_pirates(replay.enemy(), replay.faction()), replay.arrives(), replay.ends()};
    if (here) assault_.follow(replay, map(), place_of(lair_.id), clock());
}

bool LairMarker::paint(Canvas& canvas) {
    groups_.clear();
    mark_ = {};
    if (lair_.empty()) return false;

    const MapSpot place = place_of(lair_.id);
    PirateShapes::draw_lair(canvas, place.at, place.radius, 0.5f * clock(), lair_);
    for (size_t i = 0; i < resting_.size(); ++i) {
        const Vec2 at = place.at + Vec2{place.radius + 20 + 24 * float(i), -0.4f * place.radius - 8 * float(i % 2)};
        groups_.record(int64_t(i), at);
        PirateShapes::draw_group(canvas, at, {1, 0}, resting_[i], palette::ORANGE, false);
    }
    if (assault_.under_way()) assault_.draw(canvas);
    const Text name = lair_.cleared ? tr("pirates.map.cleared") : fill(tr("pirates.map.lair"), {{"level", lair_.level}});
    mark_ = name_below(canvas, {place.at, place.radius + 6}, name, palette::ORANGE.lightened(0.5f))
                .merged(Rect(place.at, {}).grown(place.radius));
    return true;
}
