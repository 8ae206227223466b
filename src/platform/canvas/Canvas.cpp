#include "platform/canvas/Canvas.h"

struct Recording {};

struct Canvas::Work {
    Transform transform;
    std::vector<Transform> stack;
};

Canvas::Canvas() : work_(std::make_unique<Work>()) {}
Canvas::~Canvas() = default;

void Canvas::line(Vec2, Vec2, const Colour&, float) {}
void Canvas::polyline(Points, const Colour&, float, bool) {}
void Canvas::polyline(Points, Colours, float, bool) {}
void Canvas::glow_line(Points, const Colour&, const Glow&, bool) {}
void Canvas::segments(Points, const Colour&, float) {}
void Canvas::dashed(Vec2, Vec2, float, const Colour&, float) {}
void Canvas::tapered(Points, Colours, std::span<const float>) {}
void Canvas::circle(Vec2, float, const Colour&, float) {}
void Canvas::arc(Vec2, float, float, float, const Colour&, float, int) {}
void Canvas::rect(const Rect&, const Colour&) {}
void Canvas::rect_outline(const Rect&, const Colour&, float) {}
void Canvas::box(const StyleBox&, const Rect&) {}
void Canvas::disc(Vec2, float, const Colour&) {}
void Canvas::ellipse(Vec2, float, float, const Colour&) {}
bool Canvas::polygon(Points points, const Colour&) { return points.size() > 2; }
bool Canvas::polygon(Points points, Colours, Points, const Texture&) { return points.size() > 2; }
void Canvas::mesh(Points, std::span<const uint32_t>, Colours, Points, const Texture&) {}
void Canvas::texture(const Texture&, const Rect&, const Colour&, Blend) {}
void Canvas::texture_part(const Texture&, const Rect&, const Rect&, const Colour&) {}
void Canvas::texture_tiled(const Texture&, const Rect&, Vec2, const Colour&) {}
float Canvas::text(const Font& font, Vec2, std::string_view text, float size, const Colour&, Align, float) { return font.width(text, size); }
void Canvas::text_outline(const Font&, Vec2, std::string_view, float, float, const Colour&, Align, float) {}
void Canvas::text_glow(const Font&, Vec2, std::string_view, float, float, const Colour&, Align, float) {}
void Canvas::picture(const Picture&, const Transform&, const Colour&) {}

void Canvas::push(Vec2 move, float turn, Vec2 scale) {
    work_->stack.push_back(work_->transform);
    work_->transform = work_->transform * Transform::of(move, turn, scale);
}

void Canvas::pop() {
    if (work_->stack.empty()) return;
    work_->transform = work_->stack.back();
    work_->stack.pop_back();
}

void Canvas::set_transform(const Transform& transform) { work_->transform = transform; }
void Canvas::reset_transform() { work_->transform = {}; }
const Transform& Canvas::transform() const { return work_->transform; }
void Canvas::filter(bool, bool, bool) {}

Picture Canvas::finish() {
    Picture picture;
    picture.recording_ = take();
    return picture;
}

std::shared_ptr<const Recording> Canvas::take() { return std::make_shared<Recording>(); }
