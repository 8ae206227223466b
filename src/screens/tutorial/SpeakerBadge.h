// The first letter of whoever speaks, in the colour of his trade.
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"

class SpeakerBadge : public Fluent<SpeakerBadge> {
public:
    SpeakerBadge() { pointer(Pointer::Ignore); }

    void speaker(const Text& name, const Colour& colour);

protected:
    void draw(Canvas& canvas) override;

private:
    Text letter_ = "?";
    Colour colour_ = palette::CYAN;
};
