// A circular button with a short text, for maps.
#pragma once
#include "kit/hub/HubParts.h"

class RoundBtn : public Fluent<RoundBtn, HubKit::DrawnButton> {
public:
    explicit RoundBtn(const Text& text) { Button::text(text); }

protected:
    void draw(Canvas& canvas) override;
};
