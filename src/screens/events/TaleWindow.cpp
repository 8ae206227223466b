#include "screens/events/TaleWindow.h"

#include "base/text.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/Unread.h"
#include "kit/hub/HubWidgets.h"
#include "kit/resources/ReqLink.h"
#include "rules/core/Sim.h"

#include <cmath>

namespace {

constexpr float EDGE = 12, BELOW = 20, DARK = 0.78f;
constexpr float WIDE_PIXELS = 680;                     // of a phone on its side, so that the answers are in sight
constexpr float FRAME = 6, INSET = 18;                 // room around the backdrop, and around the text
constexpr double STAGE_FADE = 0.24, AWAY = 0.3;        // seconds
constexpr int LAYER = 64;

}

TaleWindow::TaleWindow(const Colour& accent, float widest, float highest) : accent_(accent), widest_(widest), highest_(highest) {
    number(LAYER);
    veil = veil.with_alpha(DARK);
    Sim::state_changed.connect(this, [this](const Text& section) {
        if (section == "all") free();                  // another game, begun while it stood aside
    });
}

Node& TaleWindow::add_panel() {
    auto& panel = add<NeonPanel>(accent_).padding(FRAME / 0.7f).glow(1.1f).accent_bar(true).white_tick(false).fill_alpha(0.92f);
    add_backdrop(panel);
    return panel.add<Margin>(INSET - FRAME).tight();
}

Sheet::Room TaleWindow::room(Vec2 window) const {
    if (window.x < window.y) return {window.x, {EDGE, BELOW}, highest_, Below};
    return {UiKit::is_flat_phone() ? UiKit::px(WIDE_PIXELS) : widest_, {2 * EDGE, 2 * EDGE}};
}

void TaleWindow::shown() { add<Unread>(); }

void TaleWindow::entered() {
    if (const auto lacks = missing()) shown_.anew(*lacks);
    Sim::resources_changed.connect(this, [this] { later_once("look", [this] { look_again(); }); });
}

void TaleWindow::look_again() {
    if (const auto lacks = missing(); is_open() && lacks && shown_.anew(*lacks)) refill();
}

void TaleWindow::new_stage() {
    add<Unread>();
    new_ = true;
    refill();
    content->animate().opacity(0, 1, STAGE_FADE).ease(UiKit::OUT);
    scroll().value({});
}

void TaleWindow::add_end(Node& in, const char* words) {
    ends_ = true;
    HubWidgets::cta(HubWidgets::btn(in, tr(words), "ui.ok", true, true)).name("Onward").pressed.connect(this, [this] { close(); });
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

Text TaleWindow::signed_text(int64_t amount) { return text::replace(fmt("%+d", amount), "-", "−"); }

void TaleWindow::add_change(Node& in, const Text& icon, int64_t amount, const Text& caption) {
    HubWidgets::tag(in, icon, signed_text(amount), caption, amount > 0 ? "lit" : "gold");
}

void TaleWindow::come_in_turn(Node& list) {
    if (std::exchange(new_, false)) UiKit::cascade(list, UiKit::SHIFT_S, UiKit::STAGGER, 0.6 * STAGE_FADE);
}
