// A building as it will stand on the land of its colony, with its name beside it: the head of a question.
#pragma once
#include "platform/layout/Containers.h"

class BuildHero : public Fluent<BuildHero, Margin> {
public:
    struct Content {
        Text building, badge, name;
        int64_t level = 1;
        Colour accent;                                 // of the badge
        Texture land;                                  // may be none: a grid of light then
    };

    explicit BuildHero(const Content& content);

protected:
    void build() override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    void draw_grid(Canvas& canvas) const;

    Content content_;
    double time_ = 0.6;
};
