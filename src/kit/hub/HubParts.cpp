#include "kit/hub/HubParts.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "platform/input/InputRouter.h"

using namespace palette;

namespace HubKit {

Chip::Content chip_of(const Text& icon, const Text& value, const Text& caption, bool lit, bool dim) {
    return {.value = value, .caption = caption, .icon = icon, .value_colour = dim ? MUTED : lit ? CYAN : WHITE, .size = fs(13),
            .glow = lit ? 0.55f : 0, .look = Chip::Look::Glass, .dim = dim};
}

Chip::Content tag_of(const Text& icon, const Text& value, const Text& caption, const Text& tone) {
    const Tone colours = tone_colors(tone);
    return {.value = value, .caption = caption, .icon = icon, .edge = colours.icon, .value_colour = colours.text,
            .caption_colour = value.empty() ? colours.text : MUTED, .size = fs(14), .look = Chip::Look::Bare, .dim = tone == "dim"};
}

Chip& chip(Node& in, const Text& icon, const Text& value, const Text& caption, bool lit, bool dim) {
    return in.add<Chip>(chip_of(icon, value, caption, lit, dim));
}

Chip& tag(Node& in, const Text& icon, const Text& value, const Text& caption, const Text& tone) {
    return in.add<Chip>(tag_of(icon, value, caption, tone));
}

void reward_chips(Node& in, const Reward& reward, bool lit) {
    auto chip = [&](const Text& icon, const Text& text, const Text& caption = {}) -> Chip& {
        return tag(in, has_icon(icon) ? icon : Text("gift"), text, caption, lit ? "gold" : "");
    };
    for (auto [id, amount] : reward.resources) chip("res." + id, "+" + fmt_num(amount.real())).tooltip(tr("res." + id));
    for (auto [id, count] : reward.items) {
        const Text name = tr("shop.item." + id);       // phones have no room for it
        chip("shop." + id, fmt("×%d", count.whole()), UiKit::is_handheld() ? Text() : name).tooltip(name);
    }
}

namespace {

// Lies over what a button draws of itself, as long as that has the keys.
class FocusFrame : public Fluent<FocusFrame> {
public:
    FocusFrame() { cover().order(1).pointer(Pointer::Ignore); }

protected:
    void draw(Canvas& canvas) override {
        StyleBox box;
        box.border = WHITE;
        canvas.box(box.all_borders(std::max(1.5f, u(1.5))).all_radii(std::floor(u(11))), area());
    }
};

}

DrawnButton::DrawnButton() {
    bare();
    went_down.connect(this, [this] { UiKit::press(*this, true); });
    went_up.connect(this, [this] { UiKit::press(*this, false); });
    when(Notice::FocusIn).connect(this, [this] {
        if (InputRouter::by_keys()) adopt_internal(make<FocusFrame>());
    });
    when(Notice::FocusOut).connect(this, [this] {
        if (auto* frame = find<FocusFrame>()) frame->free();
    });
}

// --- rings

Ring::Ring(float diameter, const Colour& colour) : diameter_(diameter), value_("0"), colour_(colour) { expand_x().pointer(Pointer::Pass); }

// A caption may be a little wider than its ring, so that it can be read.
float Ring::content_width() {
    constexpr float MOST = 1.6f;
    const float ring = u(diameter_);
    return std::ceil(clamp(UiKit::FONT_DISPLAY.width(caption_, fs(11)) - 4, ring, MOST * ring) + 8);
}

void Ring::draw(Canvas& canvas) {
    constexpr float TOP = -float(PI) / 2;
    float d = u(diameter_), radius = d / 2 - u(4), stroke = std::max(u(4.5), 3.0f);
    Vec2 center = {width() / 2, d / 2 + 2};
    canvas.disc(center, radius + 0.4f * stroke, Colour(0.015f, 0.024f, 0.052f, 0.7f));
    canvas.circle(center, radius, LINE.with_alpha(0.95f), stroke);
    if (float share = share_; share > 0.005f) {
        float end = TOP + share * 2 * float(PI);
        if (!dim_) canvas.arc(center, radius, TOP, end, colour_.with_alpha(0.18f), stroke + 5);
        canvas.arc(center, radius, TOP, end, colour_.with_alpha(dim_ ? 0.5f : 1), stroke);
    }
    draw_centered(canvas, UiKit::FONT_MONO, center, value_, fit_size(UiKit::FONT_MONO, value_, fs(14), 1.7f * radius),
                  dim_ ? MUTED : WHITE);

    float size = fit_size(UiKit::FONT_DISPLAY, caption_, fs(11), width() - 4);
    canvas.text(UiKit::FONT_DISPLAY, {(width() - UiKit::FONT_DISPLAY.width(caption_, size)) / 2, d + size + u(4)}, caption_, size, MUTED);
}

// --- a value with everything about it

StatCard::StatCard(const Text& icon, const Text& value, const Text& caption, double ratio)
    : icon_(icon), value_(value), caption_(caption), picture_(tex(icon)), ratio_(ratio) {
    expand_x().pointer(Pointer::Pass);
}

StatCard& StatCard::ratio(double ratio) {
    if ((ratio < 0) != (ratio_ < 0)) content_changed();
    ratio_ = ratio;
    redraw();
    return *this;
}

StatCard& StatCard::trend(int way, const Text& text) {
    trend_ = way;
    trend_text_ = text;
    redraw();
    return *this;
}

void StatCard::draw(Canvas& canvas) {
    glass(canvas, area(), lit_ ? 0.55f : 0);
    float pad = u(10), cy = (ratio_ >= 0 ? height() - u(14) : height()) / 2, x = pad, small = fs(11);
    if (!icon_.empty()) {
        draw_glyph(canvas, icon_, picture_, {pad, cy - u(16), u(32), u(32)}, rovideze(1), 0.5f, dim_);
        x += u(40);
    }
    float room = width() - pad - x;
    float size = fit_size(UiKit::FONT_MONO, value_, fs(20), trend_ ? 0.62f * room : room, 11);
    float line = cy - 0.62f * small;
    float end = x + draw_text(canvas, UiKit::FONT_MONO, x, line, value_, size, dim_ ? MUTED : lit_ ? CYAN : WHITE);
    if (trend_) draw_trend(canvas, end + u(7), line);
    const float fitted = fit_size(UiKit::FONT_DISPLAY, caption_, small, room);
    draw_text(canvas, UiKit::FONT_DISPLAY, x, cy + 0.62f * size + 0.2f * small, ellipsize(UiKit::FONT_DISPLAY, caption_, fitted, room),
              fitted, MUTED);
    if (ratio_ >= 0) draw_bar(canvas);
}

float StatCard::draw_trend(Canvas& canvas, float x, float cy) const {
    float side = fs(11), way = trend_ > 0 ? 1.0f : -1.0f, middle = x + 0.4f * side;
    Colour colour = trend_ > 0 ? CYAN : ORANGE;
    Vec2 arrow[] = {{middle, cy - way * 0.4f * side}, {middle + 0.4f * side, cy + way * 0.3f * side},
                    {middle - 0.4f * side, cy + way * 0.3f * side}};
    canvas.polygon(arrow, colour);
    return draw_text(canvas, UiKit::FONT_MONO, x + side, cy, trend_text_, side, colour);
}

void StatCard::draw_bar(Canvas& canvas) const {
    float pad = u(10), thick = std::max(u(4), 3.0f);
    Rect track = {pad, height() - 0.75f * pad - thick, width() - 2 * pad, thick};
    rounded(canvas, track, TRACK, 1);
    if (ratio_ <= 0.01) return;
    track.w = std::max(thick, track.w * float(clamp(ratio_, 0.0, 1.0)));
    rounded(canvas, track, rovideze(1).with_alpha(dim_ ? 0.55f : 1), 1);
}

// --- things to press

float Pressable::content_width() {
    float width = 0;
    for (Node& child : members()) width = std::max(width, child.least_width());
    return width;
}

float Pressable::content_height(float width) {
    float height = 0;
    for (Node& child : members()) height = std::max(height, child.least_height(width));
    return height;
}

void Pressable::arrange(Vec2 size) {
    for (Node& child : members()) seat(child, {Vec2(), size});
}

void Pill::draw(Canvas& canvas) {
    float radius = u(10);
    if (aubergine_) {
        StyleBox box = UiKit::aubergine_style(std::floor(radius), 0.9f);
        box.border = lit_ ? NEON_LIME.with_alpha(0.8f) : AUBERGINE_EDGE.with_alpha(0.6f);
        if (hover() > 0) box.fill = box.fill.lightened(0.1f);
        canvas.box(box, area());
    } else {
        radius = glass(canvas, area(), lit_ ? 0.6f : 0, hover());
    }
    if (lit_) light_bar(canvas, area(), radius, 0.8f);
}

Seg::Seg() { expand_x(); }

Rect Seg::part(int index) const {
    float inset = u(3), wide = (width() - 2 * inset) / float(std::max<size_t>(items_.size(), 1));
    return {inset + wide * float(index), inset, wide, height() - 2 * inset};
}

int Seg::part_at(Vec2 point) const {
    for (int i = 0; i < int(items_.size()); ++i)
        if (part(i).has(point)) return i;
    return -1;
}

bool Seg::input(const Event& event) {
    int over = event.pointer() ? part_at(event.at) : over_;
    if (over != over_) {
        over_ = over;
        redraw();
    }
    if (tap_.tapped(event, over >= 0) && !items_[size_t(over)].disabled) picked(Text(items_[size_t(over)].id));
    return TapWatch::hears(event);
}

void Seg::notified(Notice notice) {
    if (notice != Notice::PointerOut) return;
    over_ = -1;
    redraw();
}

Text Seg::tooltip_at(Vec2 point) const {
    int over = part_at(point);
    return over < 0 ? Text() : items_[size_t(over)].tip;
}

void Seg::draw(Canvas& canvas) {
    glass(canvas, area(), 0, 0, u(11));
    for (int i = 0; i < int(items_.size()); ++i) draw_part(canvas, i);
}

void Seg::draw_part(Canvas& canvas, int index) const {
    const Item& item = items_[size_t(index)];
    bool on = item.id == current_, off = item.disabled && !on;
    Rect rect = part(index);
    float radius = std::min(0.32f * rect.h, u(9));
    if (on) UiKit::draw_bevel_box(canvas, rect, NEON_BLUE.with_alpha(0.3f), rovideze(2).with_alpha(0.9f), 0.6f * radius, 1.2f, 0.7f);
    else if (index == over_ && !off) UiKit::draw_bevel_box(canvas, rect, NEON_BLUE.with_alpha(0.12f), {0, 0, 0, 0}, 0.6f * radius, 0);

    float side = item.icon.empty() ? 0 : u(15), gap = item.icon.empty() ? 0 : u(5);
    float size = fit_size(UiKit::FONT_DISPLAY, item.text, fs(13), rect.w - side - gap - u(8));
    float x = rect.center().x - (side + gap + UiKit::FONT_DISPLAY.width(item.text, size)) / 2, cy = rect.center().y;
    if (side > 0) draw_icon(canvas, item.icon, {x, cy - side / 2, side, side}, (on ? rovideze(2) : NEON_BLUE).with_alpha(off ? 0.4f : 1),
                            on ? 0.7f : 0);
    draw_text(canvas, UiKit::FONT_DISPLAY, x + side + gap, cy, item.text, size, on ? WHITE : MUTED.with_alpha(off ? 0.5f : 1));
    if (on) light_bar(canvas, rect, radius, 0.9f);
}

GlassBox::GlassBox(float pad, float level, bool aubergine) : Fluent(std::floor(u(pad))), level_(level), aubergine_(aubergine) {
    pointer(Pointer::Pass);
}

void GlassBox::draw(Canvas& canvas) {
    if (aubergine_) {
        StyleBox box = UiKit::aubergine_style(std::floor(u(11)), 0.88f);
        box.glow = AUBERGINE_DEEP.with_alpha(0.6f);
        box.glow_size = u(6);
        canvas.box(box, area().grown(-0.5f));
        return;
    }
    glass(canvas, area(), level_);
    if (level_ > 0.3f) light_bar(canvas, area(), u(10), 0.8f * level_);
}

}
