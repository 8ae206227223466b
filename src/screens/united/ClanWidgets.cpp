#include "screens/united/ClanWidgets.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/NeonToast.h"

using namespace palette;
using HubKit::fs;
using HubKit::u;

TagPlate::TagPlate(const Text& text, float font_size, const Colour& accent)
    : text_(text), size_(std::round(u(font_size))), accent_(accent) {
    pointer(Pointer::Ignore);
}

void TagPlate::show(const Text& text, const Colour& accent, bool dim) {
    text_ = text;
    accent_ = accent;
    dim_ = dim;
    content_changed();
    redraw();
}

float TagPlate::content_width() { return std::ceil(UiKit::FONT_DISPLAY.width(text_, size_) + u(44)); }

void TagPlate::draw(Canvas& canvas) {
    const float share = dim_ ? 0.45f : 1;
    const Vec2 middle = area().center();
    const std::vector<Vec2> outline = UiKit::chamfer(area().grown(-4), 12);
    canvas.polygon(outline, accent_.with_alpha(0.1f * share));
    UiKit::draw_glow_outline(canvas, outline, accent_.with_alpha(0.9f * share), 1.6f, share);
    const float baseline = middle.y + 0.35f * size_, x = middle.x - UiKit::FONT_DISPLAY.width(text_, size_) / 2;
    canvas.text_outline(UiKit::FONT_DISPLAY, {x, baseline}, text_, size_, 8, accent_.with_alpha(0.28f * share));
    canvas.text(UiKit::FONT_DISPLAY, {x, baseline}, text_, size_, accent_.mix(WHITE, 0.15f).with_alpha(share));
}


EmblemFrame::EmblemFrame(float frame, float icon, int seats) : frame_(std::round(u(frame))), icon_(std::round(u(icon))),
    seats_(seats) {
    const float side = frame_ + (seats > 0 ? std::round(u(44)) : 0);
    min_size(side, side).pointer(Pointer::Ignore);
}

void EmblemFrame::build() {
    picture_ = &add<NeonIcon>(emblem_, icon_).animated();
    resized();
}

void EmblemFrame::resized() {
    if (picture_) picture_->rect({area().center() - Vec2{icon_, icon_} / 2, Vec2{icon_, icon_}});
}

void EmblemFrame::show(const Text& emblem, const Colour& accent, int taken) {
    emblem_ = emblem;
    accent_ = accent;
    taken_ = taken;
    if (picture_) picture_->icon(emblem);
    redraw();
}

void EmblemFrame::draw_seats(Canvas& canvas) const {
    const Vec2 middle = area().center();
    const float radius = std::min(width(), height()) / 2 - u(5);
    for (int i = 0; i < seats_; ++i) {
        const Vec2 at = middle + Vec2::from_angle(float(TAU) * (float(i) / float(seats_) - 0.25f), radius);
        if (i >= taken_) {
            canvas.disc(at, u(1.6), accent_.with_alpha(0.3f));
            continue;
        }
        canvas.disc(at, u(8), accent_.with_alpha(0.45f), accent_.with_alpha(0));
        canvas.disc(at, u(2.8), accent_.mix(WHITE, 0.55f));
    }
}

void EmblemFrame::draw(Canvas& canvas) {
    const Vec2 middle = area().center();
    canvas.disc(middle, 0.62f * width(), accent_.with_alpha(0.2f), accent_.with_alpha(0));
    if (seats_ > 0) draw_seats(canvas);
    const float side = seats_ > 0 ? 0.76f * frame_ : frame_;           // the corners stay inside the ring of lamps
    const Rect frame = Rect{middle - Vec2{side, side} / 2, Vec2{side, side}}.grown(-5);
    const std::vector<Vec2> outline = UiKit::chamfer(frame, 16);
    canvas.polygon(outline, accent_.mix(GRAPHITE, 0.8f).with_alpha(0.75f));
    UiKit::draw_glow_outline(canvas, outline, accent_.with_alpha(0.9f), 1.6f, 1.1f);
}


Swatch::Swatch(const Text& token, const Colour& colour) : colour_(colour) {
    min_size(std::max(56.0f, UiKit::touchable(44)), std::max(48.0f, UiKit::touchable(42)));
    cursor(Cursor::Hand).tooltip(tr("ui.united.accent." + token)).accessible(tr("ui.united.accent." + token)).name(token);
}

Swatch& Swatch::selected(bool selected) {
    selected_ = selected;
    redraw();
    return *this;
}

void Swatch::draw(Canvas& canvas) {
    const std::vector<Vec2> outline = UiKit::chamfer(area().grown(-3), 9);
    const Vec2 middle = area().center();
    canvas.polygon(outline, colour_.with_alpha(selected_ ? 0.28f : 0.18f));
    if (selected_) UiKit::draw_glow_outline(canvas, outline, WHITE, 1.6f, 1.4f);
    else UiKit::draw_glow_outline(canvas, outline, colour_.with_alpha(0.85f), 1.1f, hover() > 0 ? 0.7f : 0.3f);
    UiKit::draw_glow_circle(canvas, middle, selected_ ? u(9) : u(6), colour_, selected_ ? 1.2f : 0.6f);
}


NeonPanel& ClanLook::add_panel(Node& in, const Colour& accent) { return in.add<NeonPanel>(accent).white_tick(false).padding(20); }

Label& ClanLook::add_heading(Node& in, const Text& text, const Colour& accent, float size) {
    auto& label = HubKit::label(in, text, size).font(UiKit::FONT_DISPLAY);
    UiKit::glow_text(label, accent, 0.5f);
    return label.colour(accent.mix(WHITE, 0.35f)).wrap();
}

// Some stand on the open sky, hence the dark edge.
Label& ClanLook::add_caption(Node& in, const Text& text) {
    return in.add<Label>(text).style({UiKit::FONT_DISPLAY, fs(14), HubKit::TEXT_SOFT, GRAPHITE.with_alpha(0.42f), 2});
}

void ClanLook::add_terms(Node& in, const UnitedLogic::Government& government, float size) {
    constexpr Colour MALUS = Colour::hex(0xff7a70);
    HubKit::label(in, "+ " + government.bonus, size, CYAN).font(UiKit::FONT_REGULAR).wrap();
    HubKit::label(in, "– " + government.malus, size, MALUS).font(UiKit::FONT_REGULAR).wrap();
}

void ClanLook::tell(Node& from, const Text& error, const Text& done, const Colour& accent) {
    if (!error.empty()) NeonToast::toast(from, UnitedLogic::error_text(error), RED);
    else if (!done.empty()) NeonToast::toast(from, done, accent);
}
