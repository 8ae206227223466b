#include "screens/system/CometView.h"

MapSpot CometView::comet_screen() const { return head_; }
Vec2 CometView::world_pos(int64_t, float, float) { return {}; }
bool CometView::paint(Canvas&) { return false; }
