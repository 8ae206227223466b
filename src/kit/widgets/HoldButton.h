// A button for what cannot be undone: it must be held until its ring is full.
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"

class HoldButton : public Fluent<HoldButton> {
public:
    explicit HoldButton(const Text& text, const Colour& accent = palette::RED, double seconds = 1);

    Signal<> held;

protected:
    bool input(const Event& event) override;
    void notified(Notice notice) override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    Text text_;
    Colour accent_;
    double seconds_, progress_ = 0;
    bool down_ = false, fired_ = false, fresh_ = false;    // fresh: pressed since the last step
};
