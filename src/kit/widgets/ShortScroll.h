// A scroll area as high as what it holds, up to a limit.
#pragma once
#include "platform/layout/Scroll.h"

class ShortScroll : public Fluent<ShortScroll, Scroll> {
public:
    ShortScroll& at_most(float height) { return refit_with(at_most_, height); }

protected:
    float content_height(float width) override {
        float height = 0;
        for (Node& child : members()) height = std::max(height, child.least_height(width));
        return std::min(height, at_most_);
    }

private:
    float at_most_ = 400;
};
