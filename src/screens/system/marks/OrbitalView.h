// The orbital stations beside their worlds, and the ships that carry what they mine to the Vessa and to the colonies.
#pragma once
#include "rules/orbital/OrbitalLogic.h"
#include "screens/system/map/MapOverlay.h"

class OrbitalView : public MapOverlay {
public:
    using MapOverlay::MapOverlay;

    MapSpot station_screen(int64_t body) const;        // not shown where there is none
    int64_t station_at(Vec2 point) const;              // its world, -1 for none
    int64_t carrier_at(Vec2 point, float reach) const; // the world that the nearest ship comes from, -1 for none

protected:
    bool paint(Canvas& canvas) override;

private:
    struct Station {
        int64_t body = -1, level = 0;
        Place world;
        Vec2 at;
        bool working = false, large = false;           // large: a picture of its own, at gas giants
        double built = -1;                             // 0 to 1 under construction, else negative
    };

    float size() const;
    std::vector<Vec2> harbours(int64_t from) const;
    void draw_carriers(Canvas& canvas, const Station& station);
    void draw_carrier(Canvas& canvas, Vec2 from, Vec2 to, const OrbitalLogic::Carrier& flight);
    Vec2 place_of(const Station& station) const;       // a new one flies out first
    void draw_station(Canvas& canvas, const Station& station) const;
    void draw_large_station(Canvas& canvas, const Station& station) const;

    std::vector<Station> stations_;
    MapHits<std::pair<int64_t, int64_t>> carriers_;    // by that world and the number of the departure
    double carriers_at_ = -1;                          // the moment they are shown at
};
