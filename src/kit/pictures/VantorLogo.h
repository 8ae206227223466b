// The emblem of the Vessa and the two words from her keel. The satellite goes round while nobody asks for stillness.
#pragma once
#include "platform/tree/Node.h"
#include "platform/textures/Texture.h"

class VantorLogo : public Fluent<VantorLogo> {
public:
    explicit VantorLogo(float emblem = 120, float wordmark = 44);

    static float words_width(float size);              // both words with their gap

protected:
    float content_width() override;
    float content_height(float width) override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    struct Axis;
    void draw_emblem(Canvas& canvas, Vec2 center);
    void draw_rings(Canvas& canvas, const Axis& axis);
    void draw_beams(Canvas& canvas, const Axis& axis);
    void draw_orbit(Canvas& canvas, const Axis& axis);
    void draw_words(Canvas& canvas);

    float emblem_, wordmark_;
    double time_ = 0, waited_ = 0;
    Texture brand_;
};
