#include "screens/events/WeeklyPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "rules/events/WeeklyEvents.h"
#include "screens/hub/HubPanel.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float READY = 0.55f;                         // how much a tier shines when it can be claimed
const List MEDALS = List::of("ach.medal_bronze", "ach.medal_silver", "ach.medal_gold", "ach.medal_platinum", "ach.medal_diamond");

bool is_ready(const Record& entry) { return entry.flag("done") && !entry.flag("claimed"); }

int64_t done_of(const List& entries) {
    int64_t done = 0;
    for (Record entry : entries) done += entry.flag("done");
    return done;
}

// What a rebuild would change: whole steps of progress, but not the time.
List steps_of(const Record& progress) {
    List steps;
    for (const char* list : {"goals", "tiers"})
        for (Record entry : progress.list(list)) steps.append(List::of(entry.whole("value"), entry.flag("done"), entry.flag("claimed")));
    return steps;
}

void add_goal(Node& in, const Record& goal) {
    double value = goal.real("value"), target = goal.real("target");
    auto& row = in.add<HubKit::ProgressRow>(fmt(tr("weekly.goal." + goal.text("kind")), target), value / std::max(target, 0.001),
                                            fmt_num(std::floor(std::min(value, target))) + "/" + fmt_num(target));
    row.done(goal.flag("done")).lit(is_ready(goal));
    HubKit::reward_chips(row.rewards(), goal.record("reward"), is_ready(goal));
    HubKit::tag(row.rewards(), "ach.medal_bronze", fmt(tr("weekly.ui.points"), goal.whole("points")));
    if (goal.flag("claimed")) row.state(tr("weekly.ui.claimed"));
    if (is_ready(goal)) row.action(tr("weekly.ui.claim"), [place = goal.whole("index")] { WeeklyEvents::claim(place); });
}

void add_tier(Node& in, const Record& tier) {
    int64_t place = tier.whole("index");
    bool reached = tier.flag("done"), ready = is_ready(tier);
    auto& card = in.add<HubKit::GlassBox>(10.0f, ready ? READY : 0.0f).expand_x().add<Column>(u(6));
    HubKit::label(card, tr(fmt("weekly.tier.%d", place + 1)), 15, reached ? WHITE : MUTED).font(UiKit::FONT_DISPLAY).wrap();
    auto& chips = card.add<Flow>(u(5), u(4));
    Text medal = MEDALS.at(std::min(place, int64_t(MEDALS.size()) - 1));
    HubKit::tag(chips, medal, fmt(tr("weekly.ui.points"), tier.whole("points")), {}, reached ? "gold" : "");
    HubKit::reward_chips(chips, tier.record("reward"), ready);
    if (tier.flag("claimed")) HubKit::label(card, tr("weekly.ui.claimed"), 12, MUTED);
    if (ready) HubKit::claim_button(card, tr("weekly.ui.claim"), [place] { WeeklyEvents::claim_tier(place); });
}

}

static HubSections::Offer offer("weekly", [] { return Owned<Node>(new WeeklyPanel); });

TermPanel::Term WeeklyPanel::term() const {
    return {WeeklyEvents::time_left(), WeeklyEvents::WEEK_SECONDS, tr("weekly.ui.time_left")};
}

List WeeklyPanel::content() {
    Record progress = WeeklyEvents::progress();
    return List::of(WeeklyEvents::current().real("starts_at"), steps_of(progress));
}

void WeeklyPanel::show() {
    Record event = WeeklyEvents::current(), progress = WeeklyEvents::progress();
    if (event.empty()) {
        add<HubKit::EmptyState>("shop.weekly_event", tr("ui.v5hub.week.none"), tr("ui.hq.hint.weekly"));
        return;
    }
    add_banner(event);
    add_customs(event.record("mods"));
    add_goals(progress.list("goals"));
    add_tiers(progress);
}

void WeeklyPanel::add_banner(const Record& event) {
    auto& row = add<HubKit::GlassBox>(12.0f, 0.4f, true).expand_x().add<Row>(u(12)).center_y();
    row.add<NeonEmojiIcon>(event.record("art").text("emoji", "star"), u(52)).center_y();
    auto& texts = row.add<Column>(u(3)).expand_x().center_y();
    HubKit::label(texts, fmt(tr("weekly.ui.week"), event.whole("index") + 1), 12, MUTED);
    HubKit::label(texts, tr(event.text("name_key")), 20).font(UiKit::FONT_DISPLAY).wrap();
    HubKit::label(texts, tr(event.text("theme_key")), 13, HubKit::TEXT_SOFT).wrap();
    add_time(texts);
    add_ring(row, 66);
}

void WeeklyPanel::add_customs(const Record& customs) {
    if (customs.empty()) return;
    add<HubKit::SectionHeader>(tr("weekly.ui.mods"), fmt("%d", customs.size()));
    auto& tags = add<Flow>(u(14), u(4)).expand_x();
    for (auto [name, value] : customs)
        HubKit::tag(tags, {}, {}, WeeklyEvents::modifier_text(name, value.real()), WeeklyEvents::is_beneficial(name, value.real()) ? "lit" : "gold");
}

void WeeklyPanel::add_goals(const List& goals) {
    add<HubKit::SectionHeader>(tr("weekly.ui.goals"), fmt("%d/%d", done_of(goals), goals.size()));
    for (Record goal : goals) add_goal(*this, goal);
}

void WeeklyPanel::add_tiers(const Record& progress) {
    double points = progress.real("points"), total = std::max(progress.real("total_points"), 1.0);
    std::vector<float> places;
    std::vector<bool> reached;
    for (Record tier : progress.list("tiers")) {
        places.push_back(float(clamp(tier.real("points") / total, 0.0, 1.0)));
        reached.push_back(tier.flag("done"));
    }
    add<HubKit::SectionHeader>(tr("weekly.ui.tiers"), fmt("%d/%d", progress.whole("points"), progress.whole("total_points")));
    add<HubKit::Bar>(9.0f).marks(places, reached).ratio(points / total);
    auto& cards = add<Row>(u(8)).upright(UiKit::is_phone()).expand_x();
    for (Record tier : progress.list("tiers")) add_tier(cards, tier);
}
