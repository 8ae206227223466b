// A line of light that sweeps down over a screen whose content has changed.
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"

class ScreenTransition : public Fluent<ScreenTransition> {
public:
    static void play(Node& host, const Colour& accent = palette::CYAN, double seconds = 0.25);
    explicit ScreenTransition(const Colour& accent);

protected:
    void draw(Canvas& canvas) override;

private:
    Colour accent_;
    float progress_ = 0;
};
