#include "screens/chat/BotActionRow.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/PhoneSizes.h"
#include "rules/bots/BotActions.h"
#include "rules/bots/BotTrade.h"

using namespace palette;
using HubKit::fs;
using HubKit::u;

namespace {

constexpr float WIDEST = 520;

}


BotActionRow::BotActionRow(const Text& peer, const Record& action) : Fluent(std::round(u(6))), peer_(peer), action_(action) {}

float BotActionRow::line_width(float room) { return std::min(room, std::round(u(WIDEST))); }

void BotActionRow::fill() {
    free_children();
    BotTrade::follow(action_);
    const BotTrade::DealState state = BotTrade::Deal(action_).state;
    if (state == BotTrade::DealState::Open) {
        add_picture();
        return add_buttons();
    }
    const bool done = state == BotTrade::DealState::Done;
    const Text end = (done ? "✓ " : "") + tr("bots.trade." + word_of(state));
    HubKit::label(*this, end, 14, done ? LIME : MUTED).font(UiKit::FONT_DISPLAY);
}

// What goes and what comes, seen before it is read.
void BotActionRow::add_picture() {
    const BotTrade::Deal deal(action_);
    add<Drawing>([=](Canvas& canvas, Vec2 size) {
        const float side = u(40), cy = size.y / 2;
        float x = u(4);
        auto thing = [&](const Text& id, const Text& amount, const Colour& colour) {
            HubKit::draw_glyph(canvas, "res." + id, HubKit::tex("res." + id), {x, cy - side / 2, side, side}, colour, 0.6f);
            x += side + u(8);
            x += HubKit::draw_text(canvas, UiKit::FONT_MONO, x, cy, amount, fs(20), colour) + u(18);
        };
        const bool gives = deal.give.amount > 0, gets = deal.arrives > 0;
        if (gives) thing(deal.give.res, fmt("−%d", deal.give.amount), HubKit::TEXT_SOFT);
        if (gives && gets) {
            const Vec2 points[] = {{x, cy}, {x + u(34), cy}};
            canvas.glow_line(points, HubKit::rovideze(2).with_alpha(0.7f), {{1.6f, 6}, {1, 0.2f}});
            const Vec2 head[] = {{x + u(27), cy - u(6)}, {x + u(34), cy}, {x + u(27), cy + u(6)}};
            canvas.polyline(head, HubKit::rovideze(2), 1.8f);
            x += u(52);
        }
        if (gets) thing(deal.get.res, fmt("+%d", deal.arrives), LIME);
    }).min_height(std::round(u(48)));
}

void BotActionRow::add_buttons() {
    auto& accept = add<NeonButton>(BotActions::button_text(action_), NeonButton::Primary, LIME).cut(10).text_size(UiKit::readable(15))
        .least_height(UiKit::touchable(52));
    accept.wrap().name("Accept").pressed.connect(this, [this] { this->accept(); });
    accept.every(1, [this] {                           // it may go cold before the reader's eyes
        BotTrade::follow(action_);
        if (!BotTrade::is_open(action_)) settled();
    });
    auto& decline = add<NeonButton>(tr("bots.trade.decline"), NeonButton::Ghost, MUTED).cut(8).text_size(UiKit::readable(13))
        .least_height(UiKit::touchable(40));
    decline.name("Decline").pressed.connect(this, [this] {
        BotActions::decline(peer_, action_);
        settled();
    });
    error_ = &HubKit::label(*this, "", 13, ORANGE).wrap();
    error_->hide();
}

// What stands in the way may be mended: the buttons stay.
void BotActionRow::accept() {
    const Text error = BotActions::perform(peer_, action_);
    if (!BotTrade::is_open(action_)) return settled();
    if (!error_) return;
    error_->text(BotActions::error_text(error));
    error_->show();
}

void BotActionRow::settled() {
    later_once("fill", [this] { fill(); });
    changed();
}
