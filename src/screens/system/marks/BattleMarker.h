// Enemies on the system map whom ships can be sent against: what is known of them, the fight where they are, and its close-up
// above all that others add to the map.
#pragma once
#include "screens/system/map/MapOverlay.h"
#include "screens/system/marks/BattleBox.h"

class BattleMarker : public MapOverlay {
public:
    BattleMarker(SystemMap& map, double pause, Vec2 most, Vec2 share);     // between two looks; size of the close-up

    Rect close_up() const;                             // of the fight; empty for none
    Signal<> fleet_sent;                               // while somebody watched

protected:
    void build() override;
    void step(double dt) override;
    virtual void look() = 0;                           // asks the rules, which may change the game: not in every frame
    virtual void follow_assault() = 0;                 // in every frame

    MapAssault assault_;

private:
    double pause_, looked_ = 0;
    int64_t system_ = -1;                              // at the last look
    bool watched_ = false;                             // in the last frame
    Vec2 most_, share_;
    Handle<BattleBox> box_;
};
