#include "screens/events/WeeklyPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/hub/HubWidgets.h"
#include "rules/daily/DailyWay.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float READY = 0.55f;                         // how much a tier shines when it can be claimed
constexpr float TIER = 230;                            // its least width
const List MEDALS = List::of("ach.medal_bronze", "ach.medal_silver", "ach.medal_gold", "ach.medal_platinum", "ach.medal_diamond");

// What a rebuild would change: whole steps of progress, but not the time.
List steps_of(const WeeklyEvents::Progress& progress) {
    List steps;
    for (const WeeklyEvents::Goal& goal : progress.goals) steps.append(List::of(to_whole(goal.value), goal.done, goal.claimed));
    for (const WeeklyEvents::Tier& tier : progress.tiers) steps.append(List::of(tier.done, tier.claimed));
    return steps;
}

void add_goal(Node& in, const WeeklyEvents::Goal& goal) {
    const double value = goal.value, target = goal.target;
    auto& row = in.add<HubKit::ProgressRow>(fmt(tr("weekly.goal." + goal.kind), target), value / std::max(target, 0.001),
                                            fmt_num(std::floor(std::min(value, target))) + "/" + fmt_num(target));
    row.done(goal.done).lit(goal.ready());
    HubKit::reward_chips(row.rewards(), goal.reward, goal.ready());
    HubKit::tag(row.rewards(), "ach.medal_bronze", fmt(tr("weekly.ui.points"), goal.points));
    if (goal.claimed) row.state(tr("weekly.ui.claimed"));
    if (goal.ready()) row.action(tr("weekly.ui.claim"), [place = goal.index] { WeeklyEvents::claim(place); });
    if (!goal.done) row.action(tr("rc.go"), [kind = goal.kind] { Navigator::go(DailyWay::of({.kind = kind})); }, false);
}

void add_tier(Node& in, const WeeklyEvents::Tier& tier) {
    const int64_t place = tier.index;
    const bool reached = tier.done, ready = tier.ready();
    auto& card = in.add<HubKit::GlassBox>(10.0f, ready ? READY : 0.0f).expand_x().add<Column>(u(6));
    HubKit::label(card, tr(fmt("weekly.tier.%d", place + 1)), 15, reached ? WHITE : MUTED).font(UiKit::FONT_DISPLAY).wrap();
    auto& chips = card.add<Flow>(u(5), u(4));
    Text medal = MEDALS.at(std::min(place, int64_t(MEDALS.size()) - 1));
    HubKit::tag(chips, medal, fmt(tr("weekly.ui.points"), tier.points), {}, reached ? "gold" : "");
    HubKit::reward_chips(chips, tier.reward, ready);
    if (tier.claimed) HubKit::label(card, tr("weekly.ui.claimed"), 12, MUTED);
    if (ready) HubKit::claim_button(card, tr("weekly.ui.claim"), [place] { WeeklyEvents::claim_tier(place); });
}

}

TermPanel::Term WeeklyPanel::term() const {
    return {WeeklyEvents::time_left(), WeeklyEvents::WEEK_SECONDS, tr("weekly.ui.time_left")};
}

List WeeklyPanel::content() { return List::of(WeeklyEvents::current().id, steps_of(WeeklyEvents::progress())); }

void WeeklyPanel::show() {
    const WeeklyEvents::Week& week = WeeklyEvents::current();
    if (week.empty()) {
        add<HubKit::EmptyState>("shop.weekly_event", tr("ui.v5hub.week.none"), tr("ui.hq.hint.weekly"));
        return;
    }
    add_banner(week);
    add_customs(week.rules);
    const WeeklyEvents::Progress progress = WeeklyEvents::progress();
    add_goals(progress.goals);
    add_tiers(progress);
}

void WeeklyPanel::add_banner(const WeeklyEvents::Week& week) {
    auto& row = add<HubKit::GlassBox>(12.0f, 0.4f, true).expand_x().add<Row>(u(12)).center_y();
    row.add<NeonIcon>(week.icon, u(52)).animated().center_y();
    auto& texts = row.add<Column>(u(3)).expand_x().center_y();
    HubKit::label(texts, fmt(tr("weekly.ui.week"), WeeklyEvents::week_index() + 1), 12, MUTED);
    HubKit::label(texts, tr(week.name_key), 20).font(UiKit::FONT_DISPLAY).wrap();
    HubKit::label(texts, tr(week.theme_key), 13, HubKit::TEXT_SOFT).wrap();
    add_time(texts);
    add_ring(row, 66);
}

void WeeklyPanel::add_customs(const Record& customs) {
    if (customs.empty()) return;
    add<HubKit::SectionHeader>(tr("weekly.ui.mods"), fmt("%d", customs.size()));
    auto& tags = add<Flow>(u(14), u(4)).expand_x();
    for (auto [name, value] : customs)
        HubKit::tag(tags, {}, {}, WeeklyEvents::modifier_text(name, value.real()),
                    WeeklyEvents::is_beneficial(name, value.real()) ? "lit" : "gold");
}

void WeeklyPanel::add_goals(const std::vector<WeeklyEvents::Goal>& goals) {
    const int64_t done = std::count_if(goals.begin(), goals.end(), [](const WeeklyEvents::Goal& goal) { return goal.done; });
    add<HubKit::SectionHeader>(tr("weekly.ui.goals"), fmt("%d/%d", done, goals.size()));
    for (const WeeklyEvents::Goal& goal : goals) add_goal(*this, goal);
}

void WeeklyPanel::add_tiers(const WeeklyEvents::Progress& progress) {
    const double points = double(progress.points), total = std::max(double(progress.total_points), 1.0);
    std::vector<float> places;
    std::vector<bool> reached;
    for (const WeeklyEvents::Tier& tier : progress.tiers) {
        places.push_back(float(clamp(double(tier.points) / total, 0.0, 1.0)));
        reached.push_back(tier.done);
    }
    add<HubKit::SectionHeader>(tr("weekly.ui.tiers"), fmt("%d/%d", progress.points, progress.total_points));
    add<NeonProgress>(NEON_BLUE).marks(places, reached).value(points / total);
    auto& cards = add<HubWidgets::AutoGrid>(TIER, 4);
    for (const WeeklyEvents::Tier& tier : progress.tiers) add_tier(cards, tier);
}
