#include "screens/system/marks/BattleMarker.h"

#include "platform/tree/Stage.h"
#include "rules/core/Sim.h"

#include <utility>

BattleMarker::BattleMarker(SystemMap& map, double pause, Vec2 most, Vec2 share)
    : MapOverlay(map), pause_(pause), most_(most), share_(share) {}

void BattleMarker::build() {
    later([this] { box_ = &map().add<BattleBox>(most_, share_); });
}

Rect BattleMarker::close_up() const { return box_ && box_->visible() ? box_->rect() : Rect(); }

void BattleMarker::step(double dt) {
    const bool watched = std::exchange(watched_, visible_in_tree()) && system_ == scene().system;
    looked_ += dt;
    if (visible_in_tree() && Sim::started() && (looked_ >= pause_ || system_ != scene().system)) {
        looked_ = 0;
        system_ = scene().system;
        look();
    }
    MapOverlay::step(dt);
    if (!visible_in_tree()) return;

    const bool known = assault_.under_way();
    follow_assault();
    if (assault_.under_way()) stage().stay_awake();
    if (assault_.under_way() && !known && watched) fleet_sent();
    if (assault_.arrived()) redraw();                  // fire is faster than the beats of the map
    if (box_) box_->follow(assault_);
}
