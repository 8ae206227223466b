// A boat that settles on the ground on its flame, with dust around it, and then lights its lamps.
#pragma once
#include "platform/tree/Node.h"

class LandingBoat : public Fluent<LandingBoat> {
public:
    LandingBoat() { pointer(Pointer::Ignore); }

protected:
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    void draw_flame(Canvas& canvas, Vec2 nozzle, float size, float thrust) const;
    void draw_dust(Canvas& canvas, Vec2 ground, float size) const;
    void draw_hull(Canvas& canvas, Vec2 feet, float size, bool lamps) const;

    double time_ = 0;
};
