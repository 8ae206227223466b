// Darkens the screen below a window and answers a press beside it.
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"

class Scrim : public Fluent<Scrim> {
public:
    explicit Scrim(float alpha) : alpha_(alpha) {}

    Signal<Vec2> pressed;                              // in the window

protected:
    void draw(Canvas& canvas) override { canvas.rect(area(), palette::GRAPHITE.with_alpha(alpha_)); }

    bool input(const Event& event) override {
        if (event.press(Mouse::Left)) pressed(event.window);
        return event.pointer();
    }

private:
    float alpha_;
};
