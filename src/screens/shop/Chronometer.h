// Two times with an arrow between them, over a row of segments that says how much of the wait falls away.
#pragma once
#include "kit/hub/HubKit.h"

class Chronometer : public Fluent<Chronometer> {
public:
    Chronometer() { pointer(Pointer::Ignore); }
    void display(const Text& before, const Text& after, double share);
    void flash();                                      // light runs along the segments

protected:
    float content_width() override { return HubKit::u(240); }
    float content_height(float) override { return HubKit::u(92); }
    void draw(Canvas& canvas) override;

private:
    void draw_time(Canvas& canvas, const Text& time, float left, const Colour& colour) const;

    Text before_ = "—", after_ = "—";
    float share_ = 0, light_ = -1;
    Tween sweep_;
};
