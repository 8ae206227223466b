// The pirates' lair of the system, with the groups that rest beside it.
#pragma once
#include "rules/pirates/PirateLogic.h"
#include "screens/system/marks/BattleMarker.h"

class LairMarker : public BattleMarker {
public:
    explicit LairMarker(SystemMap& map) : BattleMarker(map, 0.5, {720, 320}, {0.93f, 0.54f}) {}

    const PirateLogic::Siege& current_lair() const { return lair_; }   // empty when there is none, or none that the player knows of
    MapSpot lair_screen() const;
    const Rect& mark() const { return mark_; }         // with its name; empty for none
    Signal<Record> report_waits;                       // an assault on it is over; until somebody acknowledges it
    bool has_group_at(Vec2 point, float reach) const { return groups_.nearest(point, reach).has_value(); }

protected:
    void look() override;
    void follow_assault() override;
    bool paint(Canvas& canvas) override;

private:
    MapSpot place_of(const Text& id) const;

    PirateLogic::Siege lair_;                                    // as it was at the last look: asking may change it
    std::vector<Text> resting_;                        // the clans of the groups beside it
    Rect mark_;
    MapHits<int64_t> groups_;                          // as drawn last
};
