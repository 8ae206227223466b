// A text of the research views. It keeps the size that the window asks for.
#pragma once
#include "kit/Type.h"
#include "screens/research/TextScale.h"

class ScaledLabel : public Fluent<ScaledLabel, Label> {
public:
    ScaledLabel(float base, const Colour& colour, const Font& font = UiKit::FONT_REGULAR) : base_(base) {
        style({font, base, colour});
    }

protected:
    void entered() override { font_size(TextScale::now().font(base_)); }
    void notified(Notice notice) override {
        if (notice == Notice::WindowResized) font_size(TextScale::now().font(base_));
    }

private:
    float base_;
};
