// How dangerous a system is: five pips, of which the last one pulses.
#pragma once
#include "kit/Motion.h"

class ThreatScale : public Fluent<ThreatScale> {
public:
    ThreatScale();
    ThreatScale& level(int level);                     // 0 to 5

protected:
    void draw(Canvas& canvas) override;
    void step(double dt) override;

private:
    int level_ = 1;
    UiKit::OrnamentTime time_;
};
