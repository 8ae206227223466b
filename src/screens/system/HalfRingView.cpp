#include "screens/system/HalfRingView.h"

HalfRingView& HalfRingView::attach(SystemMap& map) {
    auto& view = map.add<HalfRingView>(map);
    view.next_to(map.arc_layer());
    return view;
}

MapSpot HalfRingView::station_screen() const { return station_; }
int64_t HalfRingView::tier_for_level(int64_t level) { return level <= 0 ? 0 : level <= 2 ? 1 : level <= 4 ? 2 : 3; }
Texture HalfRingView::texture_for(int64_t) { return {}; }
Texture HalfRingView::hero_texture(int64_t, int64_t) { return {}; }
float HalfRingView::orbit_radius(float, float, float) { return 0; }
bool HalfRingView::paint(Canvas&) { return false; }
