#include "kit/widgets/NeonIcon.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/text.h"
#include "kit/Type.h"
#include "kit/hub/HubKit.h"
#include "kit/widgets/NeonEmoji.h"
#include "platform/tree/Stage.h"
#include "rules/core/Perf.h"

#include <unordered_map>

namespace {

Catalogue table("data/line_icons.json");

constexpr float NARROW = 420;

List strokes_of(const Text& resolved) {
    List own = table().record("icons").list(resolved);
    return own.missing() ? NeonEmoji::strokes(resolved) : own;
}

}

Text NeonIcon::resolve(const Text& id) {
    Record icons = table().record("icons");
    if (icons.has(id)) return id;
    if (Text target = table().record("alias").text(id); icons.has(target)) return target;
    return NeonEmoji::has(id) ? id : Text();
}

List NeonIcon::ids() {
    List ids;
    for (auto [id, strokes] : table().record("icons")) ids.append(id);
    return ids;
}

const StrokeShape& NeonIcon::shape(const Text& id) {
    static std::unordered_map<std::string, StrokeShape> made;
    std::string resolved(resolve(id).view());
    auto known = made.find(resolved);
    if (known == made.end()) known = made.emplace(resolved, StrokeShape::of(strokes_of(resolved))).first;
    return known->second;
}

void NeonIcon::draw_icon(Canvas& canvas, const Text& id, const Rect& rect, const Colour& colour, float glow) {
    const StrokeShape& shape = NeonIcon::shape(id);
    float side = std::min(rect.w, rect.h);
    if (side < 2) return;

    float width = clamp(0.075f * side, 1.1f, 2.6f), far = Perf::is_lite() ? 0 : 0.08f * glow;
    draw_strokes(canvas, shape, {rect.center(), side}, colour, {{width, 2.7f * width, 4.4f * width}, {1, 0.16f * glow, far}});
}

bool NeonIcon::narrow(const Node& node) {
    return node.in_tree() && (stage().size().x <= NARROW || stage().pixels().x <= NARROW);
}

// --- the widget

NeonIcon::NeonIcon(const Text& icon, float size) {
    pointer(Pointer::Ignore).min_size(size, size).center_y();
    this->icon(icon);
}

NeonIcon& NeonIcon::icon(const Text& id) {
    icon_ = HubKit::has_icon(id) ? id : Text("star");
    picture_ = HubKit::painted(id);
    settle();
    redraw();
    return *this;
}

NeonIcon& NeonIcon::animated(bool animated) {
    animated_ = animated;
    settle();
    return *this;
}

void NeonIcon::settle() { steps(animated_ && !picture_ && NeonEmoji::has(icon_)); }

void NeonIcon::step(double dt) {
    if (time_.passes(*this, dt, UiKit::signs_move())) redraw();
}

void NeonIcon::draw(Canvas& canvas) {
    const Colour colour = colour_.a > 0 ? colour_ : palette::NEON_BLUE;
    const Vec2 center = area().center();
    float side = std::min(width(), height());
    if (ring_) {
        canvas.disc(center, side / 2 - 1, Colour(0.02f, 0.05f, 0.12f, 0.9f));
        canvas.circle(center, side / 2 - 1, colour.with_alpha(dim_ ? 0.3f : 0.75f), 1.2f);
        side *= 0.6f;
    }
    const Rect place = {center - Vec2{side, side} / 2, Vec2{side, side}};
    if (!picture_ && !dim_ && colour_.a == 0 && NeonEmoji::has(icon_))
        return NeonEmoji::draw(canvas, icon_, place, time_, animated_ && !UiKit::reduce_motion());
    HubKit::draw_glyph(canvas, icon_, picture_, place, colour, 0.5f, dim_);
}
