// The pirates' lair of the system, with the groups that rest beside it.
#pragma once
#include "rules/pirates/PirateLogic.h"
#include "screens/system/map/MapOverlay.h"
#include "screens/system/marks/BattleBox.h"

class LairMarker : public MapOverlay {
public:
    using MapOverlay::MapOverlay;

    const PirateLogic::Siege& current_lair() const { return lair_; }   // empty when there is none, or none that the player knows of
    MapSpot lair_screen() const;
    const Rect& mark() const { return mark_; }         // with its name; empty for none
    Signal<Record> report_waits;                       // an assault on it is over; until somebody acknowledges it
    bool has_group_at(Vec2 point, float reach) const { return groups_.nearest(point, reach).has_value(); }

protected:
    void build() override;
    void step(double dt) override;
    bool paint(Canvas& canvas) override;

private:
    void look();
    MapSpot place_of(const Text& id) const;
    void follow_assault();

    PirateLogic::Siege lair_;                                    // as it was at the last look: asking may change it
    int64_t system_ = -1;
    std::vector<Text> resting_;                        // the clans of the groups beside it
    double looked_ = 0;
    MapAssault assault_;
    Handle<BattleBox> box_;
    Rect mark_;
    MapHits<int64_t> groups_;                          // as drawn last
};
