// Ships on their way through the system: expeditions as they set out from the Vessa, and scouts between her and a world.
#pragma once
#include "platform/canvas/Canvas.h"
#include "rules/battle/ScoutLogic.h"
#include "screens/system/map/MapScene.h"

class MapFlights {
public:
    void draw(Canvas& canvas, const MapScene& scene, MapSpot vessa);

    const MapHits<int64_t>& scouts() const { return scouts_; }
    const MapHits<Text>& expeditions() const { return expeditions_; }

private:
    void draw_expeditions(Canvas& canvas, const MapScene& scene, MapSpot vessa);
    void draw_scout(Canvas& canvas, const MapScene& scene, const ScoutLogic::Flight& flight, Vec2 home);

    MapHits<int64_t> scouts_;
    MapHits<Text> expeditions_;
};
