#include "screens/profile/AvatarView.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/profile/AvatarLogic.h"

using namespace palette;

namespace Avatars {

namespace {

constexpr const char* SHEET = "assets/npc/avatars.webp";
constexpr int COLUMNS = 8;
constexpr float CELL = 256, CLOSE_BELOW = 64;          // units; smaller ones leave the shoulders out
const Rect CLOSE = {14, 14, 200, 200};
constexpr float CUT = 0.17f;
constexpr Colour ASLEEP = {0.36f, 0.4f, 0.54f, 1};

// Head and shoulders of somebody who has not sat for a portrait yet.
void draw_silhouette(Canvas& canvas, Points outline, const Rect& rect) {
    canvas.polygon(outline, Colour::hex(0x16203a));
    const Colour shade = Colour::hex(0x4a5c86);
    const Vec2 head = {rect.center().x, rect.y + 0.4f * rect.h};
    std::vector<Vec2> shoulders;
    for (int i = 0; i <= 16; ++i) {
        const float angle = float(PI) * (1 + float(i) / 16);
        shoulders.push_back({head.x + 0.34f * rect.w * std::cos(angle), rect.bottom() - 1 + 0.32f * rect.h * std::sin(angle)});
    }
    canvas.polygon(shoulders, shade);
    canvas.disc(head, 0.17f * rect.w, shade);
}

}


Texture picture(const Text& id, bool close) {
    const int place = int(AvatarLogic::ids().find(id));
    const Texture sheet = place < 0 ? Texture() : Texture::load(SHEET);
    if (!sheet) return {};

    Rect cell = {float(place % COLUMNS) * CELL, float(place / COLUMNS) * CELL, CELL, CELL};
    if (close) cell = {cell.x + CLOSE.x, cell.y + CLOSE.y, CLOSE.w, CLOSE.h};
    return sheet.cell(cell);
}

Colour light(const Text& id) {
    const Text light = AvatarLogic::light(id);
    return light.empty() ? HubKit::rovideze(2) : Colour::from(light);
}

Colour name_colour(const Text& id) { return light(id).mix(WHITE, 0.4f); }

void draw_lamp(Canvas& canvas, Vec2 center, float radius, bool on) {
    canvas.disc(center, radius + 2, GRAPHITE_2);
    if (on) {
        canvas.disc(center, 2.2f * radius, LIME.with_alpha(0.4f), LIME.with_alpha(0));
        canvas.disc(center, radius, LIME);
    } else canvas.circle(center, radius - 0.75f, MUTED.with_alpha(0.6f), 1.5f);
}

void draw(Canvas& canvas, const Text& id, const Rect& rect, Watch watch, float lit) {
    const std::vector<Vec2> outline = UiKit::bevel(rect, std::round(CUT * rect.w), UiKit::CUT_DIAG);
    const bool asleep = watch == Watch::Asleep;
    if (Texture face = picture(id, rect.w < HubKit::u(CLOSE_BELOW))) {
        std::vector<Vec2> places;
        for (Vec2 point : outline) places.push_back({(point.x - rect.x) / rect.w, (point.y - rect.y) / rect.h});
        const std::vector<Colour> tints(outline.size(), asleep ? ASLEEP : Colour{1, 1, 1, 1});
        canvas.polygon(outline, tints, places, face);
    } else draw_silhouette(canvas, outline, rect);

    const float share = asleep ? 0.35f : 0.75f + 0.25f * lit;
    UiKit::draw_glow_outline(canvas, outline, light(id).mix(WHITE, 0.3f * lit).with_alpha(share), 1.2f + lit,
                             asleep ? 0 : 0.35f + 0.8f * lit, 3);
    const float radius = std::clamp(0.075f * rect.w, HubKit::u(3.6), HubKit::u(6));
    if (watch != Watch::Unknown) draw_lamp(canvas, {rect.right() - radius, rect.bottom() - radius}, radius, !asleep);
}

}


AvatarView::AvatarView(const Text& avatar, float side) : avatar_(avatar) {
    this->side(side);
    clickable(false);
}

AvatarView& AvatarView::avatar(const Text& id) {
    if (std::exchange(avatar_, id) != id) redraw();
    return *this;
}

AvatarView& AvatarView::side(float side) { return min_size(std::round(side), std::round(side)); }

AvatarView& AvatarView::watch(Avatars::Watch watch) {
    if (std::exchange(watch_, watch) != watch) redraw();
    return *this;
}

AvatarView& AvatarView::chosen(bool chosen, bool at_once) {
    level_.to(*this, chosen, at_once ? 0 : UiKit::T_TAB);
    return *this;
}

AvatarView& AvatarView::clickable(bool clickable) {
    focus(clickable ? Focus::All : Focus::None);
    return pointer(clickable ? Pointer::Stop : Pointer::Ignore).cursor(clickable ? Cursor::Hand : Cursor::Arrow);
}

void AvatarView::draw(Canvas& canvas) {
    const float side = std::min(width(), height());
    const Rect rect = {area().center() - Vec2{side, side} / 2, Vec2{side, side}};
    Avatars::draw(canvas, avatar_, rect.grown(-1), watch_, std::max(float(level_), 0.5f * hover()));
}


FaceStack& FaceStack::faces(const List& avatars) {
    avatars_ = avatars;
    content_changed();
    redraw();
    return *this;
}

Text FaceStack::rest() const { return int(avatars_.size()) > most_ ? fmt("+%d", int(avatars_.size()) - most_) : Text(); }

float FaceStack::content_width() {
    if (avatars_.empty()) return 0;
    const float more = rest().empty() ? 0 : HubKit::u(6) + UiKit::FONT_MONO.width(rest(), HubKit::fs(13));
    return std::ceil(float(count() - 1) * pace() + side_ + more);
}

void FaceStack::draw(Canvas& canvas) {
    for (int i = count() - 1; i >= 0; --i) {
        const Rect rect = {float(i) * pace(), 0, side_, side_};
        Avatars::draw(canvas, avatars_.at(i).text(), rect.grown(-0.5f));
    }
    if (!rest().empty()) HubKit::draw_text(canvas, UiKit::FONT_MONO, float(count() - 1) * pace() + side_ + HubKit::u(6), side_ / 2,
                                           rest(), HubKit::fs(13), MUTED);
}
