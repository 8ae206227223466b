#include "screens/events/TaleWindow.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/Unread.h"
#include "kit/hub/HubWidgets.h"
#include "kit/resources/ReqLink.h"

#include <cmath>

namespace {

constexpr float NARROWEST = 320, EDGE = 12, BELOW = 20, DARK = 0.78f;
constexpr float WIDE_PIXELS = 680;                     // of a phone on its side, so that the answers are in sight
constexpr float FRAME = 6, INSET = 18;                 // room around the backdrop, and around the text
constexpr double STAGE_FADE = 0.24, AWAY = 0.3;       // seconds
constexpr int ORDER = 60;                              // above notices, as dialogs are

}

TaleWindow::TaleWindow(const Colour& accent, Room room) : accent_(accent), room_(room) {
    cover().order(ORDER).pointer(Pointer::Stop).focus(Focus::All);
}

void TaleWindow::build() {
    keep_focus(true);
    scrim_ = &UiKit::scrim(*this, DARK);
    panel_ = &add<NeonPanel>(accent_).cut(16).padding(FRAME / 0.7f).glow(1.1f).accent_bar(true).white_tick(false).fill_alpha(0.92f);
    add_backdrop(*panel_);
    scroll_ = &panel_->add<Margin>(INSET - FRAME).add<Scroll>();
    body_ = &scroll_->add<Column>(12);
    fill(*body_);
    body_->when(Notice::MinimumChanged).connect(this, [this] { later_once("place", [this] { place_panel(); }); });
    later([this] {
        if (closing_) return;
        place_panel();
        UiKit::pop_in(*panel_);
    });
}

void TaleWindow::shown() { add<Unread>(); }

void TaleWindow::new_stage() {
    body_->free_children();
    fill(*body_);
    body_->animate().opacity(0, 1, STAGE_FADE).ease(UiKit::OUT);
    scroll_->value({});
    later_once("place", [this] { place_panel(); });
}

Label& TaleWindow::add_text(Node& in, const Text& text, float size, const Colour& colour, float slant) {
    Font font = UiKit::FONT_REGULAR;
    font.slant = slant;
    return in.add<Label>(text).style({font, std::max(size, std::ceil(UiKit::px(14))), colour}).wrap().expand_x();
}

void TaleWindow::add_reason(Node& in, const Refusal& why, const Colour& colour) {
    ReqLink::lead(add_text(in, {}, 13, colour), why.text, why.way, [this, to = why.way] { look_up(to); });
}

// It steps aside, and is back as soon as the player leaves that screen.
void TaleWindow::look_up(const Destination& missing) {
    hide();
    Navigator::go(missing);
    away_ = every(AWAY, [this, screen = missing.screen] {
        if (Navigator::current()->current_screen() == screen || Navigator::current()->modal_open()) return;
        away_.stop();
        show();
        new_stage();
    });
}

Text TaleWindow::quoted(const Text& words) {
    Text locale = translations::locale();
    if (List::of("ru", "es", "fr", "pt").has(locale)) return fmt("«%s»", words);
    if (locale == "de") return fmt("„%s“", words);
    return fmt(locale == "ja" || locale == "zh" ? "「%s」" : "“%s”", words);
}

Text TaleWindow::signed_text(int64_t amount) { return text::replace(fmt("%+d", amount), "-", "−"); }

void TaleWindow::add_change(Node& in, const Text& icon, int64_t amount, const Text& caption) {
    HubWidgets::tag(in, icon, signed_text(amount), caption, amount > 0 ? "lit" : "gold");
}

void TaleWindow::come_in(Node& list) { UiKit::cascade(list, UiKit::SHIFT_S, UiKit::STAGGER, 0.6 * STAGE_FADE); }

void TaleWindow::resized() {
    if (panel_) place_panel();
}

void TaleWindow::place_panel() {
    if (!panel_ || closing_) return;

    const float widest = std::max(UiKit::is_flat_phone() ? UiKit::px(WIDE_PIXELS) : room_.widest, NARROWEST);
    float wide = upright() ? width() - 2 * EDGE : std::clamp(width() - 4 * EDGE, NARROWEST, widest);
    float most = upright() ? room_.upright_height * height() : height() - 4 * EDGE;
    scroll_->min_height(0);
    float frame = panel_->least_height(wide), content = body_->least_height(wide - 2 * INSET);
    scroll_->min_height(std::min(content, std::max(0.0f, most - frame)));
    float high = panel_->least_height(wide);
    panel_->rect({std::round((width() - wide) / 2), std::round(upright() ? height() - BELOW - high : (height() - high) / 2), wide, high});
}

void TaleWindow::close() {
    if (std::exchange(closing_, true)) return;

    Handle<TaleWindow> alive(this);
    closed();
    if (!alive) return;

    pointer(Pointer::Ignore);
    UiKit::scrim_out(scrim_.get());
    UiKit::pop_out(*panel_, [alive] { if (alive) alive->free(); });
}
