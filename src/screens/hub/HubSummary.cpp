#include "screens/hub/HubSummary.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "platform/tree/Stage.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/power/PowerLogic.h"
#include "screens/hub/Dashboard.h"

using HubKit::fs;
using HubKit::u;

namespace {

constexpr float STACKED_BELOW = 1270;                  // of the window

Text doctrine_icon(const Text& doctrine) {
    static const Record icons = {{"economy", "doctrine.economy"}, {"military", "doctrine.military"}};
    return icons.text(doctrine, "doctrine.balance");
}

}

bool HubSummary::is_stacked() { return UiKit::is_phone() || stage().size().x < u(STACKED_BELOW); }

void HubSummary::build() {
    expand_x();
    add_rank();
    add_chips();
    lay_out();
}

void HubSummary::add_rank() {
    auto& row = add<Row>(u(10)).expand_x().center_y();
    row.add<DashBanner>("rank", 1.0f).min_size(u(68), u(36)).center_y();
    auto& texts = row.add<Column>(3).expand_x().center_y();
    rank_ = &texts.add<Label>().font(UiKit::FONT_DISPLAY).colour(palette::WHITE).shorten();
    progress_ = &texts.add<NeonProgress>(palette::NEON_BLUE);
    next_ = &texts.add<Label>().colour(HubKit::TEXT_SOFT).shorten();
}

void HubSummary::add_chips() {
    auto& row = add<Row>(u(7)).center_y();
    if (is_stacked()) row.upright_below();
    power_ = &row.add<Chip>().center_y();
    doctrine_ = &row.add<Chip>().center_y();
    pill_ = &row.add<HubKit::Pill>(true).center_y();
    auto& inside = pill_->add<Margin>(u(10), 0, u(8), 0).add<Row>(u(7));
    inside.add<DashBanner>("weekly", 1.0f).min_width(u(48));
    week_ = &inside.add<Label>().colour(palette::WHITE).expand_x().center_y().pointer(Pointer::Ignore);
    gifts_ = &inside.add<Chip>().center_y();
    pill_->name("Week");
    pill_->pressed.connect(this, [this] { week_pressed(); });
}

void HubSummary::lay_out() {
    if (!rank_) return;
    const bool phone = UiKit::is_phone(), stacked = is_stacked();
    upright(stacked);
    rank_->font_size(fs(phone ? 16 : 17));
    next_->font_size(fs(phone ? 13 : 12));
    week_->font_size(fs(phone ? 14 : 12));
    float line = UiKit::FONT_REGULAR.line_height(week_->style().size);
    pill_->min_height(stacked ? std::round(UiKit::for_thumb(2 * line + u(8))) : std::round(UiKit::for_thumb(u(36))));
}

void HubSummary::refresh(int64_t rewards) {
    double total = PowerLogic::total();
    refresh_rank(total);

    Text doctrine = word_of(PowerLogic::doctrine()), name = tr("ui.power.doc." + doctrine), tip = tr("ui.hub3.rank_tip");
    power_->content(HubKit::chip_of("bolt", fmt_num(total), tr("ui.hub.power"), true, total <= 0)).tooltip(tip);
    doctrine_->content(HubKit::chip_of(doctrine_icon(doctrine), {}, name)).visible(!UiKit::is_handheld()).tooltip(name);
    refresh_week(rewards);
}

void HubSummary::refresh_rank(double total) {
    int64_t rank = PowerLogic::rank_index(total), ranks = int64_t(PowerLogic::RANKS.size());
    Text name = capitals(tr("power.rank." + PowerLogic::rank_id(total)));
    rank_->text(UiKit::is_phone() ? name : fmt("%s · %d/%d", name, rank + 1, ranks)).tooltip(tr("ui.hub3.rank_tip"));
    progress_->value(PowerLogic::rank_progress(total));
    if (rank + 1 >= ranks) {
        next_->text(tr("ui.hq.rank_max"));
        return;
    }
    const PowerLogic::Rank& next = PowerLogic::RANKS[size_t(rank + 1)];
    next_->text(fmt(tr("ui.hq.rank_next"), tr(fmt("power.rank.%s", next.id)), fmt_num(std::max(next.from - total, 0.0))));
}

void HubSummary::refresh_week(int64_t rewards) {
    const WeeklyEvents::Week& event = WeeklyEvents::current();
    pill_->visible(!event.empty());
    Text name = event.empty() ? Text() : tr(event.name_key), left = HubDash::week_left();
    Text whole = fmt(tr("ui.hub3.week"), name, left);
    gifts_->content(HubKit::tag_of("gift", fmt("%d", rewards), {}, "gold")).visible(rewards > 0);
    gifts_->tooltip(fmt(tr("ui.hub3.rewards"), rewards));
    pill_->lit(rewards > 0).tooltip(whole).accessible(whole);

    // As wide as its text, but never most of the line.
    const TextStyle& style = week_->style();
    const bool stacked = is_stacked();
    const float beside = u(73 + 6) + (rewards > 0 ? u(46) : 0), most = stage().size().x * (stacked ? 0.68f : 0.34f) - beside;
    float widest = 0;
    List lines;
    for (Text line : stacked ? List::of(name, left) : List::of(whole)) {
        lines.append(shorten(style.font, style.size, line, most));
        widest = std::max(widest, style.font.width(lines.last().text(), style.size));
    }
    week_->text(text::join(lines, "\n"));
    pill_->min_width(std::max(std::ceil(widest) + beside, u(96)));
}
