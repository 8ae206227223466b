#include "screens/hub/HubRoom.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "platform/tree/Stage.h"
#include "screens/hub/HubDash.h"

using HubKit::u;
using HubWidgets::Role;

namespace {

constexpr const char* ART = "assets/art/hub/hq_rooms.webp";
constexpr Vec2 ART_CELL = {384, 192};
constexpr double REVEAL_SECONDS = 0.65;
constexpr float LOW_WINDOW = 600, NARROW_WINDOW = 1000;
constexpr Colour SCAN = {0.36f, 0.82f, 1};

}

void HubRoom::build() {
    auto& row = add<Row>(u(10)).cover();
    back_ = &HubKit::btn(row, "‹").min_size(u(42), u(44)).center_y();
    back_->pressed.connect(this, [this] { go_back(); });

    auto& texts = row.add<Column>(2).expand_x().center_y();
    title_ = &HubWidgets::title(texts, "", Role::H2).wrap(Wrap::None).shorten();
    caption_ = &HubWidgets::lbl(texts, "", Role::Caption, HubKit::TEXT_SOFT).lines_at_most(2);
    link_ = &HubKit::btn(row).center_y().hide();
    link_->pressed.connect(this, [this] { Navigator::go(Destination(next_)); });
    link_->when(Notice::Resized).connect(this, [this] { redraw(); });
}

void HubRoom::display(const Text& section, Vec2 art_cell, bool can_return, const Text& detail) {
    visible(section != "dash");
    if (section == "dash") return;

    back_->visible(can_return);
    back_->tooltip(tr("ui.back"));
    back_->accessible(tr("ui.back"));
    title_->text(tr("ui.hub." + section));
    caption_->text(tr("ui.hq.sub." + section) + (detail.empty() ? Text() : "   ·   " + detail));
    refresh_step();
    if (section != section_) {
        section_ = section;
        Texture all = Texture::load(ART);
        picture_ = all ? all.cell({Vec2{art_cell.x * ART_CELL.x, art_cell.y * ART_CELL.y}, ART_CELL}) : Texture();
        shown_.from(0).to(*this, 1, REVEAL_SECONDS);
    }
    redraw();
}

void HubRoom::refresh_step() {
    HubDash::Line step = HubDash::now_action();
    const Vec2 window = stage().size();
    const bool brief = UiKit::is_handheld() || window.x < NARROW_WINDOW || window.y < LOW_WINDOW;     // there its title needs the room
    Text text = step.text.empty() ? Text() : brief ? Text("›") : step.text + "  ›";
    if (step.to == next_ && text == link_text_ && step.text == link_->accessible_name()) return;

    next_ = step.to;
    link_text_ = text;
    link_->visible(!step.to.empty() && !step.text.empty()).tooltip(step.text);
    link_->text_size(brief ? u(20) : HubKit::fs(14)).text(text);
    link_->accessible(step.text);
}

float HubRoom::content_height(float) { return u(UiKit::is_phone() ? 56 : 68); }

// The picture fades out where the button begins. On phones the caption runs over it and has to stay readable.
void HubRoom::draw(Canvas& canvas) {
    const float end = link_->visible() ? link_->rect_in(*this).x - u(6) : width();
    float wide = std::min({0.62f * width(), 4.8f * height(), end}), left = end - wide;
    if (!picture_ || section_.empty() || wide <= 0) return;

    float strip = std::min(ART_CELL.y, ART_CELL.x * height() / std::max(1.0f, wide));
    Rect part = {0, (ART_CELL.y - strip) * (0.45f + 0.1f * shown_), ART_CELL.x, strip};
    const float strength = UiKit::is_phone() ? 0.4f : 1;
    const Colour lit = {1, 1, 1, strength * (0.6f + 0.4f * shown_)};
    auto paint = [&](float from, float to, float fade) {
        const Vec2 corners[] = {{left + from * wide, 0}, {left + to * wide, 0}, {left + to * wide, height()},
                                {left + from * wide, height()}};
        const Vec2 uvs[] = {{from, part.y / ART_CELL.y}, {to, part.y / ART_CELL.y}, {to, part.bottom() / ART_CELL.y},
                            {from, part.bottom() / ART_CELL.y}};
        const Colour colours[] = {lit, lit.faded(fade), lit.faded(fade), lit};
        canvas.polygon(corners, colours, uvs, picture_);
    };
    paint(0, 0.75f, 1);
    paint(0.75f, 1, 0);
    if (shown_ >= 1) return;
    float x = left + wide * shown_;
    canvas.line({x, 3}, {x, height() - 3}, SCAN.with_alpha(0.28f * std::sin(float(PI) * shown_)));
}
