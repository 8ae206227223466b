// A card of the wardrobe: the Vessa in one of her coats, or a line of ships with its five tiers below the largest.
#pragma once
#include "kit/Motion.h"
#include "rules/vessa/SkinLogic.h"

class TextureRect;

class SkinSlide : public Fluent<SkinSlide> {
public:
    SkinSlide(const Text& kind, const Text& id);
    SkinSlide& nearness(float share);                  // 1 in the middle of the row, 0 one card away
    void refresh() { redraw_all(); }                   // bought, put on or won

protected:
    void build() override;
    void resized() override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    Rect card() const { return area().grown(-2); }
    void draw_sphere(Canvas& canvas) const;
    void draw_tiers(Canvas& canvas) const;
    void draw_standing(Canvas& canvas, Vec2 size) const;

    Text kind_, id_;
    const SkinLogic::Skin& skin_;
    float nearness_ = 0;
    UiKit::OrnamentTime time_;
    std::vector<Texture> tiers_;
    Handle<TextureRect> ship_;
};
