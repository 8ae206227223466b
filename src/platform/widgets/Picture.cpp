#include "platform/widgets/Picture.h"

TextureRect& TextureRect::texture(const Texture& texture) {
    if (texture == texture_) return *this;

    texture_ = texture;
    redraw();
    return *this;
}

TextureRect& TextureRect::colour(const Colour& colour) {
    if (colour == colour_) return *this;

    colour_ = colour;
    redraw();
    return *this;
}

void TextureRect::draw(Canvas& canvas) {
    Vec2 picture = texture_.size();
    if (!texture_ || picture.x <= 0 || picture.y <= 0) return;

    Vec2 ratio = size() / picture;
    if (fit_ == PictureFit::Stretch) {
        canvas.texture(texture_, area(), colour_);
    } else if (fit_ == PictureFit::Whole) {
        Vec2 shown = picture * std::min(ratio.x, ratio.y);
        canvas.texture(texture_, {(size() - shown) / 2, shown}, colour_);
    } else {
        Vec2 part = size() / std::max(ratio.x, ratio.y);
        canvas.texture_part(texture_, area(), {(picture - part) / 2, part}, colour_);
    }
}

ColourRect& ColourRect::colour(const Colour& colour) {
    if (colour == colour_) return *this;

    colour_ = colour;
    redraw();
    return *this;
}

void ColourRect::draw(Canvas& canvas) { canvas.rect(area(), colour_); }
