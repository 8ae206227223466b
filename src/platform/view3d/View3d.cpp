#include "platform/view3d/View3d.h"

#include "platform/textures/TextureSource.h"
#include "platform/tree/Stage.h"

namespace {

constexpr float COARSEST = 0.25f;   // pixels for a unit

}

void View3d::render() { wanted_ = true; }

View3d& View3d::smooth(bool smooth) {
    manner_.smooth = smooth;
    return *this;
}

View3d& View3d::quality(int quality) {
    manner_.quality = quality;
    return *this;
}

View3d& View3d::background(const Colour& colour) {
    manner_.background = colour;
    return *this;
}

View3d& View3d::sky(std::shared_ptr<Material> sky) {
    manner_.sky = std::move(sky);
    return *this;
}

View3d& View3d::ambient(const Colour& colour, float energy) {
    manner_.ambient = light_of(colour, energy);
    return *this;
}


void View3d::build() {
    stage().settled.connect(this, [this] {
        if (due()) paint();
    });
    when(Notice::Hidden).connect(this, [this] { painter_.rest(); });
}

void View3d::resized() { live(picture(), place_of_picture()); }

bool View3d::due() {
    if (!in_tree() || when_ == Render::Never) return false;
    asked_ = std::exchange(wanted_, false);
    return asked_ || (when_ == Render::WhileVisible && visible_in_tree() && !rect_on_screen().empty());
}

void View3d::paint() {
    manner_.pixels = pixels_wanted();
    manner_.small_copies = picture_size_.x > 0;
    if (manner_.pixels.x < 1 || manner_.pixels.y < 1 ||
        !painter_.paint(world_, camera_, manner_, stage().seconds(), asked_ || stage().beats()))
        return;
    if (when_ != Render::WhileVisible) painter_.rest();
    live(picture(), place_of_picture());
    rendered();
}

Vec2 View3d::pixels_wanted() const {
    if (picture_size_.x > 0) return picture_size_;
    const float real = to_window().scale() * stage().scale() * stage().density();
    const float finest = std::max(real * fineness_, COARSEST);
    return {std::round(width() * finest), std::round(height() * finest)};
}

Rect View3d::place_of_picture() const {
    if (picture_size_.x <= 0) return area();
    const Vec2 size = picture_size_ * std::min(width() / picture_size_.x, height() / picture_size_.y);
    return {(this->size() - size) / 2, size};
}

Image View3d::image() const {
    if (!picture()) return {};
    const int width = int(picture().size().x), height = int(picture().size().y);
    Image image(width, height);
    if (!graphics::read_texture(picture().source()->id, width, height, image.at(0, 0))) return {};
    image.from_premultiplied();
    return image;
}
