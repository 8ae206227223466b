#include "kit/widgets/NeonIcon.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "kit/Type.h"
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

bool out_of_square(float from, float to) { return from < -0.001f || to > 1.001f; }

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

Colour NeonIcon::status_color(std::string_view status) {
    List known = table().record("status").list(status);
    Text name = known.at(0);
    if (name == "LIME") return palette::LIME;
    if (name == "ORANGE") return palette::ORANGE;
    if (name == "RED") return palette::RED;
    if (name == "MUTED") return palette::MUTED;
    if (name == "MAGENTA") return palette::MAGENTA;
    return palette::CYAN;
}

bool NeonIcon::narrow(const Node& node) {
    return node.in_tree() && (stage().size().x <= NARROW || stage().pixels().x <= NARROW);
}

List NeonIcon::validate() {
    List faults;
    for (Text id : ids()) {
        const StrokeShape& shape = NeonIcon::shape(id);
        if (shape.empty()) faults.append(fmt("%s: нет штрихов", id));
        for (const auto& line : shape.lines) {
            auto outside = std::find_if(line.begin(), line.end(), [](Vec2 p) { return out_of_square(p.x, p.x) || out_of_square(p.y, p.y); });
            if (outside != line.end()) faults.append(fmt("%s: точка вне квадрата (%s, %s)", id, outside->x, outside->y));
        }
        for (const StrokeShape::Dot& dot : shape.dots) {
            Vec2 from = dot.center - Vec2{dot.radius, dot.radius}, to = dot.center + Vec2{dot.radius, dot.radius};
            if (out_of_square(from.x, to.x) || out_of_square(from.y, to.y)) faults.append(fmt("%s: точка-заливка вне квадрата", id));
        }
    }
    for (auto [word, target] : table().record("alias")) {
        if (!table().record("icons").has(target.text())) faults.append(fmt("алиас %s → %s: нет значка", word, target));
    }
    return faults;
}

NeonIcon::NeonIcon(const Text& icon, const Colour& colour, float size) : icon_(icon), colour_(colour) {
    pointer(Pointer::Ignore).min_size(size, size).center_y();
    steps(false);
}

void NeonIcon::step(double dt) {
    time_ += dt;
    if (stage().beats() && !UiKit::reduce_motion() && !Perf::is_lite() && visible_in_tree()) redraw();
}

void NeonIcon::draw(Canvas& canvas) {
    bool breathes = pulse_ && !UiKit::reduce_motion() && !Perf::is_lite();
    draw_icon(canvas, icon_, area(), colour_, breathes ? glow_ * (0.75f + 0.25f * std::sin(3 * float(time_))) : glow_);
}
