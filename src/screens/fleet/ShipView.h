// The picture of one type of ship: at rest, taking shape in the yard, or in grey outlines while it is out of reach. It may
// carry a number of ships and the chevrons of their best veterans.
#pragma once
#include "kit/Motion.h"

class ShipView : public Fluent<ShipView> {
public:
    explicit ShipView(const Text& ship, int64_t count = 0, int64_t rank = 0);

    ShipView& building(double progress);               // 1: it is finished
    ShipView& out_of_reach(bool far) { return redraw_with(far_, far); }

protected:
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    void draw_rank(Canvas& canvas) const;
    void draw_count(Canvas& canvas) const;

    Text ship_;
    int64_t count_, rank_;
    double progress_ = 1;
    UiKit::OrnamentTime time_;
    bool far_ = false;
    Texture picture_;
    Colour glow_;
};
