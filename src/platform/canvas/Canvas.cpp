#include "platform/canvas/Canvas.h"

#include "base/numbers.h"
#include "platform/canvas/Recording.h"
#include "platform/canvas/Triangulate.h"
#include "platform/graphics/Graphics.h"

namespace {

constexpr int SMOOTH_ARC = 24;                         // with fewer points an arc is meant to have corners
constexpr float FULL_TURN = float(TAU), ALMOST = 1e-4f;
constexpr Colour WHITE = {1, 1, 1, 1};

Glow single(float width) {
    Glow glow;
    glow.width[0] = width;
    glow.alpha[0] = 1;
    return glow;
}

float widest(const Glow& glow) { return std::max({glow.width[0], glow.width[1], glow.width[2], glow.width[3]}); }

bool is_finite(const Rect& r) { return std::isfinite(r.x + r.y + r.w + r.h); }

uint8_t sampling_of(bool linear, bool repeat_x, bool repeat_y) {
    return uint8_t((linear ? 0 : graphics::Nearest) | (repeat_x ? graphics::RepeatX : 0) | (repeat_y ? graphics::RepeatY : 0));
}

}


struct Canvas::Work {
    Recording draft;                                   // its room is kept for the next recording
    Transform transform;
    std::vector<Transform> stack;
    uint8_t sampling = 0;
    Joint joint = Joint::Round;

    template <class Shape> void add(Shape shape, const Colour& colour, const Transform& inner = {}) {
        if (colour.a <= 0 || !std::isfinite(colour.a)) return;
        draft.steps.push_back({std::move(shape), transform * inner, colour});
    }

    // Points that stand on the one before them would leave a line without a direction.
    Recording::Range keep_line(Points points, bool closed, std::span<const float> widths = {}, Colours colours = {}) {
        auto& kept = draft.points;
        Recording::Range range{uint32_t(kept.size()), 0};
        for (size_t i = 0; i < points.size(); ++i) {
            if (!std::isfinite(points[i].x + points[i].y)) continue;
            if (range.count > 0 && points[i].distance(kept.back()) < ALMOST) continue;
            kept.push_back(points[i]);
            ++range.count;
            if (colours.empty()) continue;
            draft.widths.resize(kept.size(), 1);
            draft.colours.resize(kept.size(), WHITE);
            draft.widths.back() = i < widths.size() ? widths[i] : 1;
            draft.colours.back() = colours[std::min(i, colours.size() - 1)];
        }
        while (closed && range.count > 2 && kept.back().distance(kept[range.first]) < ALMOST) {
            kept.pop_back();
            --range.count;
        }
        return range;
    }

    void stroke(Points points, const Colour& colour, const Glow& glow, bool closed) {
        if (widest(glow) <= 0) return;
        if (points.size() > 2 && points.front().distance(points.back()) < ALMOST) closed = true;
        const Recording::Range range = keep_line(points, closed);
        if (range.count < 2) return;
        add(Recording::Stroke{range, glow, joint, closed && range.count > 2, false}, colour);
    }

    Recording::Writing writing(const Font& font, std::string_view text, float size) const {
        return {typeset(font.role, text), size, font.spacing, font.slant, 0, Recording::Look::Letters};
    }

    float write(Recording::Writing writing, const Font& font, Vec2 at, std::string_view text, const Colour& colour, Align align,
                float width) {
        if (text.empty() || !(writing.size > 0)) return 0;
        float drawn = font.width(text, writing.size);
        if (width > 0 && drawn > width) {
            const Text cut = shorten(font, writing.size, text, width);
            writing.line = typeset(font.role, cut);
            drawn = font.width(cut, writing.size);
        }
        if (align == Align::Center) at.x += (width - drawn) / 2;
        if (align == Align::End) at.x += width - drawn;
        add(std::move(writing), colour, Transform::of(at));
        return drawn;
    }
};


Canvas::Canvas() : work_(std::make_unique<Work>()) {}

Canvas::~Canvas() = default;


void Canvas::line(Vec2 a, Vec2 b, const Colour& colour, float width) {
    const Vec2 ends[] = {a, b};
    work_->stroke(ends, colour, single(width), false);
}

void Canvas::polyline(Points points, const Colour& colour, float width, bool closed) {
    work_->stroke(points, colour, single(width), closed);
}

void Canvas::polyline(Points points, Colours colours, float width, bool closed) {
    if (colours.empty() || width <= 0) return;
    const Recording::Range range = work_->keep_line(points, closed, {}, colours);
    if (range.count > 1) work_->add(Recording::Stroke{range, single(width), work_->joint, closed && range.count > 2, true}, WHITE);
}

void Canvas::glow_line(Points points, const Colour& colour, const Glow& glow, bool closed) {
    work_->stroke(points, colour, glow, closed);
}

void Canvas::segments(Points pairs, const Colour& colour, float width) {
    if (width <= 0) return;
    auto& kept = work_->draft.points;
    Recording::Range range{uint32_t(kept.size()), 0};
    for (size_t i = 0; i + 1 < pairs.size(); i += 2) {
        if (!(pairs[i].distance(pairs[i + 1]) >= ALMOST)) continue;
        kept.insert(kept.end(), {pairs[i], pairs[i + 1]});
        range.count += 2;
    }
    if (range.count > 0) work_->add(Recording::Pairs{range, width}, colour);
}

void Canvas::dashed(Vec2 a, Vec2 b, float dash, const Colour& colour, float width) {
    const float length = a.distance(b);
    if (!(dash > 0) || !(length > 0) || length / dash > 10'000) return;
    std::vector<Vec2> pairs;
    for (float from = 0; from < length; from += 2 * dash)
        pairs.insert(pairs.end(), {a.lerp(b, from / length), a.lerp(b, std::min(from + dash, length) / length)});
    segments(pairs, colour, width);
}

void Canvas::tapered(Points points, Colours colours, std::span<const float> widths) {
    if (colours.empty() || widths.empty()) return;
    const float most = *std::max_element(widths.begin(), widths.end());
    if (!(most > 0)) return;
    std::vector<float> shares;
    for (float width : widths) shares.push_back(std::max(0.0f, width / most));
    const Recording::Range range = work_->keep_line(points, false, shares, colours);
    if (range.count > 1) work_->add(Recording::Stroke{range, single(most), Joint::Round, false, true}, WHITE);
}

void Canvas::circle(Vec2 center, float radius, const Colour& colour, float width) {
    glow_arc(center, radius, 0, FULL_TURN, colour, single(width));
}

void Canvas::arc(Vec2 center, float radius, float from, float to, const Colour& colour, float width, int points) {
    if (points <= 0 || points >= SMOOTH_ARC) return glow_arc(center, radius, from, to, colour, single(width));
    if (!(radius > 0)) return;
    std::vector<Vec2> corners;
    for (int i = 0; i < points; ++i)
        corners.push_back(center + Vec2::from_angle(from + (to - from) * float(i) / float(std::max(1, points - 1)), radius));
    polyline(corners, colour, width);
}

void Canvas::glow_arc(Vec2 center, float radius, float from, float to, const Colour& colour, const Glow& glow) {
    if (!(radius > 0) || widest(glow) <= 0 || from == to) return;
    work_->add(Recording::Arc{radius, std::min(from, to), std::max(from, to), glow}, colour, Transform::of(center));
}

void Canvas::joints(Joint joint) { work_->joint = joint; }


void Canvas::rect(const Rect& rect, const Colour& colour, float rim) {
    if (!rect.empty() && is_finite(rect)) work_->add(Recording::Fill{rect, rim}, colour);
}

void Canvas::rect_outline(const Rect& rect, const Colour& colour, float width) {
    if (rect.w < 0 || rect.h < 0 || width <= 0) return;
    StyleBox frame;
    frame.border = colour;
    box(frame.all_borders(width), rect.grown(width / 2));
}

void Canvas::box(const StyleBox& box, const Rect& rect) {
    if (rect.empty() || !is_finite(rect)) return;
    auto& styles = work_->draft.styles;
    if (styles.empty() || !(styles.back() == box)) styles.push_back(box);
    work_->add(Recording::Box{uint32_t(styles.size() - 1), rect}, WHITE);
}

void Canvas::disc(Vec2 center, float radius, const Colour& colour) { ellipse(center, radius, radius, colour); }

void Canvas::disc(Vec2 center, float radius, const Colour& center_colour, const Colour& rim_colour) {
    if (!(radius > 0)) return;
    // The shape takes its strength from the stronger end, so that neither is dropped as invisible.
    work_->draft.steps.push_back(
        {Recording::Disc{rim_colour}, work_->transform * Transform::of(center, 0, {radius, radius}), center_colour});
}

void Canvas::ellipse(Vec2 center, float radius_x, float radius_y, const Colour& colour) {
    if (!(radius_x > 0) || !(radius_y > 0)) return;
    work_->add(Recording::Disc{colour}, colour, Transform::of(center, 0, {radius_x, radius_y}));
}

bool Canvas::polygon(Points points, const Colour& colour) { return polygon(points, Colours(&colour, 1)); }

bool Canvas::polygon(Points points, Colours colours, Points uvs, const Texture& texture) {
    static std::vector<uint32_t> triangles;
    triangles.clear();
    if (colours.empty() || !triangulate(points, triangles)) return false;
    const auto& steps = work_->draft.steps;
    const size_t before = steps.size();
    mesh(points, triangles, colours, uvs, texture);
    if (steps.size() > before) std::get<Recording::Mesh>(work_->draft.steps.back().shape).outline = true;
    return true;
}

void Canvas::mesh(Points points, std::span<const uint32_t> triangles, Colours colours, Points uvs, const Texture& texture) {
    if (points.empty() || triangles.size() < 3 || colours.empty()) return;
    if (*std::max_element(triangles.begin(), triangles.end()) >= points.size()) return;

    Recording& into = work_->draft;
    auto keep = [](auto& all, const auto& added) {
        all.insert(all.end(), added.begin(), added.end());
        return Recording::Range{uint32_t(all.size() - added.size()), uint32_t(added.size())};
    };
    Recording::Mesh mesh{keep(into.points, points), keep(into.triangles, triangles), {}, {}, {}, work_->sampling};
    const bool shaded = colours.size() >= points.size() && colours.size() > 1;
    if (shaded) mesh.colours = keep(into.colours, colours);
    if (texture && uvs.size() >= points.size()) {
        mesh.uvs = keep(into.uvs, uvs);
        mesh.texture = texture;
    }
    work_->add(std::move(mesh), shaded ? WHITE : colours[0]);
}


void Canvas::texture(const Texture& texture, const Rect& rect, const Colour& tint, Blend blend) {
    if (!texture || rect.empty()) return;
    work_->add(Recording::Image{texture, rect, Rect({}, texture.size()), blend == Blend::Add, work_->sampling}, tint);
}

void Canvas::texture_part(const Texture& texture, const Rect& rect, const Rect& part, const Colour& tint) {
    if (!texture || rect.w == 0 || rect.h == 0 || part.w == 0 || part.h == 0) return;
    Rect upright = rect, shown = part;
    if (rect.w < 0) upright.x += rect.w, upright.w = -rect.w, shown.x += part.w, shown.w = -part.w;
    if (rect.h < 0) upright.y += rect.h, upright.h = -rect.h, shown.y += part.h, shown.h = -part.h;
    work_->add(Recording::Image{texture, upright, shown, false, work_->sampling}, tint);
}

void Canvas::texture_tiled(const Texture& texture, const Rect& rect, Vec2 tile, const Colour& tint) {
    if (!texture || rect.empty() || !(tile.x > 0) || !(tile.y > 0)) return;
    const Rect repeated(Vec2(), texture.size() * rect.size() / tile);
    const uint8_t sampling = work_->sampling | graphics::RepeatX | graphics::RepeatY;
    work_->add(Recording::Image{texture, rect, repeated, false, sampling}, tint);
}

void Canvas::filter(bool linear, bool repeat_x, bool repeat_y) { work_->sampling = sampling_of(linear, repeat_x, repeat_y); }


float Canvas::text(const Font& font, Vec2 baseline, std::string_view text, float size, const Colour& colour, Align align, float width) {
    return work_->write(work_->writing(font, text, size), font, baseline, text, colour, align, width);
}

void Canvas::text_outline(const Font& font, Vec2 baseline, std::string_view text, float size, float outline, const Colour& colour,
                          Align align, float width) {
    Recording::Writing writing = work_->writing(font, text, size);
    writing.look = Recording::Look::Outline;
    writing.reach = outline;
    if (outline > 0) work_->write(std::move(writing), font, baseline, text, colour, align, width);
}

void Canvas::text_glow(const Font& font, Vec2 baseline, std::string_view text, float size, float radius, const Colour& colour,
                       Align align, float width) {
    Recording::Writing writing = work_->writing(font, text, size);
    writing.look = Recording::Look::Glow;
    writing.reach = radius;
    if (radius > 0) work_->write(std::move(writing), font, baseline, text, colour, align, width);
}


void Canvas::picture(const Picture& picture, const Transform& at, const Colour& tint) {
    if (picture && !picture.recording()->steps.empty()) work_->add(Recording::Use{picture.recording()}, tint, at);
}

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


Picture Canvas::finish() {
    Picture picture;
    picture.recording_ = take();
    return picture;
}

std::shared_ptr<const Recording> Canvas::take() {
    auto taken = std::make_shared<Recording>();
    Recording& draft = work_->draft;
    taken->steps.assign(std::make_move_iterator(draft.steps.begin()), std::make_move_iterator(draft.steps.end()));
    draft.steps.clear();
    auto move = [](auto& from, auto& to) {
        to = from;
        from.clear();
    };
    move(draft.points, taken->points);
    move(draft.uvs, taken->uvs);
    move(draft.widths, taken->widths);
    move(draft.colours, taken->colours);
    move(draft.triangles, taken->triangles);
    move(draft.styles, taken->styles);
    work_->transform = {};
    work_->stack.clear();
    work_->sampling = 0;
    work_->joint = Joint::Round;
    return taken;
}
