// The close-up of a battle, at the top of the system map: both sides face each other and fire round by round.
#pragma once
#include "screens/system/marks/MapAssault.h"

class BattleBox : public Fluent<BattleBox> {
public:
    BattleBox(Vec2 most, Vec2 share);                  // its size: units, and shares of the view
    void follow(const MapAssault& assault);            // hidden while nobody fights
    void show_moment(const BattleSide& player, const BattleSide& enemy, const BattleMoment& moment, int64_t system);

protected:
    void draw(Canvas& canvas) override;

private:
    float clearest(const Rect& view, Vec2 size) const;
    void draw_sky(Canvas& canvas) const;
    void draw_frame(Canvas& canvas) const;

    Vec2 most_, share_;
    Rect view_;                                        // for which its place was chosen
    float left_ = 0;
    int64_t system_ = 0;
    BattleSide player_, enemy_;
    BattleMoment moment_;
};
