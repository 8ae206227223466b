// How the Vessa looks on the system map in a coat of hers: her painting with a halo of light.
#pragma once
#include "platform/canvas/Canvas.h"
#include "platform/textures/Texture.h"

class VessaPicture {
public:
    VessaPicture() = default;
    explicit VessaPicture(const Text& skin);

    struct Pose {
        Vec2 at, heading;
        float width;
        bool thrust;                                   // engines at full power
    };
    void draw(Canvas& canvas, const Pose& pose, double time, float opacity) const;

private:
    void draw_painting(Canvas& canvas, const Pose& pose, double time, float opacity) const;

    Texture hull_, outline_, glow_;
    Colour light_;
};
