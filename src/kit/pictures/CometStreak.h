// Now and then a comet crosses the upper sky.
#pragma once
#include "platform/tree/Node.h"

class CometStreak : public Fluent<CometStreak> {
public:
    CometStreak();

    void enabled(bool enabled);
    bool fly();                                        // false: not now
    static double next_delay(double chance);           // 40 to 90 seconds

protected:
    void build() override;
    void draw(Canvas& canvas) override;

private:
    void wait();

    bool enabled_ = true;
    Timer timer_;
    Tween flight_;
    Vec2 tail_, head_;
    float shown_ = 0;
};
