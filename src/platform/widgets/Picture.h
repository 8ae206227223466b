// Things that are only looked at: a texture, a colour, a drawing. They let the pointer through.
#pragma once
#include "platform/tree/Node.h"

enum class PictureFit : unsigned char { Whole, Cover, Stretch };

class TextureRect : public Fluent<TextureRect> {
public:
    explicit TextureRect(const Texture& texture = {}, PictureFit fit = PictureFit::Whole) : texture_(texture), fit_(fit) {
        pointer(Pointer::Ignore);
    }

    TextureRect& texture(const Texture& texture);
    const Texture& texture() const { return texture_; }
    TextureRect& fit(PictureFit fit) { return redraw_with(fit_, fit); }
    TextureRect& colour(const Colour& colour);         // multiplies the picture's own

protected:
    void draw(Canvas& canvas) override;

private:
    Texture texture_;
    PictureFit fit_;
    Colour colour_ = {1, 1, 1, 1};
};

// Plain, or painted by its material.
class ColourRect : public Fluent<ColourRect> {
public:
    explicit ColourRect(const Colour& colour = {1, 1, 1, 1}) : colour_(colour) { pointer(Pointer::Ignore); }

    ColourRect& colour(const Colour& colour);

protected:
    void draw(Canvas& canvas) override;

private:
    Colour colour_;
};

// Small drawings that deserve no class of their own.
class Drawing : public Fluent<Drawing> {
public:
    using Paint = std::function<void(Canvas&, Vec2 size)>;
    explicit Drawing(Paint paint) : paint_(std::move(paint)) { pointer(Pointer::Ignore); }

protected:
    void draw(Canvas& canvas) override { paint_(canvas, size()); }

private:
    Paint paint_;
};
