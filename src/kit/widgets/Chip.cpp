#include "kit/widgets/Chip.h"

#include "base/numbers.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/hub/HubKit.h"

#include <algorithm>

using HubKit::u;

namespace {

constexpr float DOT = 11;

void draw_progress(Canvas& canvas, const Rect& area, double progress) {
    Rect track = {8, area.h - 4, area.w - 16, 2};
    canvas.rect(track, palette::LINE.with_alpha(0.9f));
    track.w *= float(clamp(progress, 0.0, 1.0));
    canvas.rect(track, palette::CYAN);
}

}

Chip::Chip() : Chip(Content()) {}

Chip::Chip(const Content& content) {
    pointer(Pointer::Pass);
    this->content(content);
}

Chip::Content Chip::tinted(const Text& text, const Colour& accent, const Text& icon) {
    return {.value = text, .icon = icon, .edge = accent, .value_colour = accent.mix(palette::WHITE, 0.25f), .mono = false};
}

Chip& Chip::content(const Content& content) {
    if (content.icon != content_.icon) picture_ = HubKit::painted(content.icon);
    return refit_with(content_, content);
}

Chip& Chip::clickable(bool clickable) {
    clickable_ = clickable;
    return pointer(clickable ? Pointer::Stop : Pointer::Pass).cursor(clickable ? Cursor::Hand : Cursor::Arrow);
}

Chip::Room Chip::room() const {
    const float size = parts()[1].size;
    if (content_.look == Look::Plate) return {9, size, 4, 6, std::ceil(1.95f * size)};
    if (content_.look == Look::Glass) return {u(10), u(16), u(5), u(5), u(30)};
    return {u(3), u(16), u(5), u(5), 2 * size};
}

std::array<Chip::Part, 3> Chip::parts() const {
    const Content& c = content_;
    const bool plate = c.look == Look::Plate;
    const float size = c.size > 0 ? c.size : UiKit::font_size(UiKit::Role::Body);
    const Font& plain = plate ? UiKit::FONT_BOLD : UiKit::FONT_DISPLAY;
    return {{{&c.prefix, plain, size, c.value.empty() ? palette::WHITE.with_alpha(0.9f) : palette::MUTED},
             {&c.value, c.mono ? UiKit::FONT_MONO : plain, size, c.value_colour},
             {&c.caption, plate ? UiKit::FONT_REGULAR : plain, std::max(size - 1, 9.0f), c.caption_colour}}};
}

float Chip::content_width() {
    const Room room = this->room();
    float width = 2 * room.side + (content_.dot.a > 0 ? DOT : 0) + (has_icon() ? room.icon + room.after_icon : 0), gap = 0;
    for (const Part& part : parts()) {
        if (part.text->empty()) continue;
        width += std::exchange(gap, room.gap) + part.font.width(*part.text, part.size);
    }
    return std::ceil(widest_ > 0 ? std::min(width, widest_) : width);
}

float Chip::content_height(float) { return room().height; }

void Chip::draw_plate(Canvas& canvas) const {
    const Content& c = content_;
    if (c.look == Look::Bare) return;
    if (c.look == Look::Glass) return void(HubKit::glass(canvas, area(), c.glow));

    const auto outline = UiKit::chamfer(area().grown(-0.5f), 9);
    canvas.polygon(outline, palette::GRAPHITE_3.lightened(clickable_ && hovered() ? 0.1f : 0).with_alpha(0.88f));
    if (c.glow > 0) UiKit::draw_glow_outline(canvas, outline, c.edge.with_alpha(0.6f), 1, 0.6f * c.glow, 2);
    else canvas.polyline(outline, c.edge.faded(0.42f), 1, true);
}

void Chip::draw(Canvas& canvas) {
    const Room room = this->room();
    float x = room.side, middle = height() / 2;
    draw_plate(canvas);
    if (content_.dot.a > 0) {
        canvas.disc({x + 3, middle}, 3, content_.dot);
        x += DOT;
    }
    if (has_icon()) {
        HubKit::draw_glyph(canvas, content_.icon, picture_, {x, middle - room.icon / 2, room.icon, room.icon}, content_.edge, 0.6f,
                           content_.dim);
        x += room.icon + room.after_icon;
    }
    float gap = 0;
    for (const Part& part : parts()) {
        if (part.text->empty()) continue;
        x += std::exchange(gap, room.gap);
        const float left = std::max(1.0f, width() - room.side - x);
        const float baseline = middle + (part.font.ascent(part.size) - part.font.descent(part.size)) / 2;
        canvas.text(part.font, {x, baseline}, shorten(part.font, part.size, *part.text, left + 1), part.size, part.colour);
        x += part.font.width(*part.text, part.size);
    }
    if (content_.progress >= 0) draw_progress(canvas, area(), content_.progress);
}

bool Chip::input(const Event& event) {
    if (!clickable_) return false;
    if (tap_.tapped(event, covers(event.at))) pressed();
    return TapWatch::hears(event);
}

// A thumb may miss it a little, but not hit a neighbour.
bool Chip::covers(Vec2 point) const {
    if (!clickable_ || area().has(point)) return area().has(point);

    const float missed = (UiKit::for_thumb(height()) - height()) / 2;
    if (!Rect(0, -missed, width(), height() + 2 * missed).has(point)) return false;
    const std::vector<Node*> neighbours = parent()->children();
    return std::none_of(neighbours.begin(), neighbours.end(),
                        [&](const Node* other) { return other->visible() && other->rect().has(position() + point); });
}

void Chip::notified(Notice notice) {
    if (clickable_ && (notice == Notice::PointerIn || notice == Notice::PointerOut)) redraw();
}
