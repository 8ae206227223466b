// A small square button that shows one sign instead of a word.
#pragma once
#include "kit/hub/HubParts.h"

class SignButton : public Fluent<SignButton, HubKit::DrawnButton> {
public:
    enum Sign : unsigned char { Previous, Next, More, Less, Hide };

    explicit SignButton(Sign sign) : sign_(sign) {}

    SignButton& sign(Sign sign) { return redraw_with(sign_, sign); }

protected:
    void draw(Canvas& canvas) override;

private:
    Sign sign_;
};
