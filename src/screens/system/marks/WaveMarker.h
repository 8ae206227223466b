// The machines that gather around the worlds of this system, and the ships sent against them.
#pragma once
#include "rules/cyber/CyberLogic.h"
#include "screens/system/marks/BattleMarker.h"

class WaveMarker : public BattleMarker {
public:
    explicit WaveMarker(SystemMap& map) : BattleMarker(map, 0.2, {520, 190}, {0.82f, 0.36f}) {}

    Text contact_at(Vec2 point) const;                 // "" for none
    MapSpot contact_screen(const Text& id) const;      // with the reach of taps
    const std::vector<Rect>& marks() const { return marks_; }   // with their names
    Signal<> report_waits;                             // until somebody takes it

protected:
    void look() override;
    void follow_assault() override;
    bool paint(Canvas& canvas) override;

private:
    void place_all();
    MapSpot place_of(const CyberLogic::Contact& contact, int number) const;
    void draw_contact(Canvas& canvas, const CyberLogic::Contact& contact, const MapSpot& place, bool at_rest);

    std::vector<CyberLogic::Contact> wave_;            // at the last look; none while it is not here
    std::vector<std::pair<Text, MapSpot>> places_;     // by contact, as drawn last
    std::vector<Rect> marks_;
};
