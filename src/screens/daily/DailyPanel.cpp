#include "screens/daily/DailyPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/TabSlider.h"
#include "platform/tree/Stage.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyLogic.h"
#include "screens/hub/HubDash.h"
#include "screens/hub/HubPanel.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float LOW = 640;                             // pixels of the window
constexpr float READY = 0.5f;                          // how much the bonus shines when it can be claimed
constexpr double HOUR = 3600, MINUTE = 60;

// What a rebuild would change: whole steps of progress, but not the time.
List steps_of(const Record& progress) {
    List steps;
    for (Record block : progress.list("blocks"))
        for (Record task : block.list("tasks"))
            steps.append(List::of(task.text("id"), task.whole("value"), task.flag("done"), task.flag("claimed")));
    return steps;
}

Label& heading(Node& in, const Text& text, float size, const Colour& colour = WHITE) {
    return HubKit::label(in, text, size, colour).font(UiKit::FONT_DISPLAY).shorten().expand_x();
}

}

static HubSections::Offer offer("daily", [] { return Owned<Node>(new DailyPanel); });

DailyPanel::DailyPanel() : Fluent(u(10)) { expand_x(); }

Text DailyPanel::short_left(double seconds) {
    double left = std::max(seconds, 0.0);
    if (left >= HOUR) return fmt("%d%s", to_whole(left / HOUR), tr("ui.v5hub.week.h"));
    return fmt("%d%s", to_whole(left / MINUTE), tr("ui.v5hub.week.m"));
}

void DailyPanel::build() {
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    every(1, [this] {
        if (!visible_in_tree()) return;
        show_time();
        refresh();
    });
    refresh();
}

void DailyPanel::resized() {
    later_once("refresh", [this] { refresh(); });
}

void DailyPanel::translated() { refresh(); }

bool DailyPanel::low() const { return stage().pixels().y < LOW; }

void DailyPanel::refresh() {
    if (!in_tree() || !Sim::started()) return;

    Record progress = DailyLogic::progress(), bonus = progress.record("bonus");
    Text now = canonical(List::of(progress.whole("day"), steps_of(progress), translations::locale(), UiKit::is_phone(), low(), u(1),
                                  bonus.flag("ready"), bonus.flag("claimed")));
    if (now == shown_) return;
    shown_ = now;
    show(progress);
}

void DailyPanel::show(const Record& progress) {
    free_children();
    int64_t total = 0, claimed = 0;
    for (Record block : progress.list("blocks")) {
        total += block.whole("total");
        for (Record task : block.list("tasks")) claimed += task.flag("claimed");
    }
    if (total == 0) {
        add<HubKit::EmptyState>("hub.goal", tr("daily.empty"), tr("ui.hq.hint.daily"));
        return;
    }
    add_banner(claimed, total);
    for (Record block : progress.list("blocks"))
        if (block.whole("total") > 0) add_block(block);
    add_bonus(progress.record("bonus"), claimed, total);
}

// --- the time

void DailyPanel::add_banner(int64_t claimed, int64_t total) {
    Text done = fmt(tr("daily.ui.done"), claimed, total);
    auto& row = add<HubKit::GlassBox>(12.0f).expand_x().add<Row>(u(12)).center_y();
    row.add<HubKit::GlyphIcon>("hub.goal", u(low() ? 32 : 48));
    auto& texts = row.add<Column>(u(3)).expand_x().center_y();
    heading(texts, tr("daily.ui.title"), 18);
    time_ = &HubKit::label(texts, "", 13, CYAN).wrap();
    if (low()) row.add<HubKit::Tag>(fmt("%d/%d", claimed, total), claimed == total ? "lit" : "dim", "", true).center_y().tooltip(done);
    else HubKit::label(texts, done, 12, MUTED).wrap();
    ring_ = &row.add<HubKit::RingStat>(low() ? 48.0f : 64.0f).expand_x(0).center_y();
    show_time();
}

void DailyPanel::show_time() {
    if (!time_ || !ring_) return;
    double left = DailyLogic::time_left();
    time_->text(fmt(tr("daily.ui.next"), HubDash::fmt_left(left)));
    ring_->value(short_left(left)).ratio(1 - left / DailyLogic::DAY_SECONDS);
}

// --- the tasks

void DailyPanel::add_block(const Record& block) {
    int64_t done = block.whole("done"), total = block.whole("total");
    bool all = done == total;
    auto& card = add<HubKit::GlassBox>(12.0f).expand_x().add<Column>(u(8));
    auto& head = card.add<Row>(u(8));
    head.add<HubKit::GlyphIcon>(block.text("icon"), u(24), !all);
    heading(head, tr("daily.block." + block.text("id")), 15, all ? WHITE : CYAN).center_y();
    head.add<HubKit::Tag>(fmt("%d/%d", done, total), all ? "lit" : "dim", "", true).center_y();
    for (Record task : block.list("tasks")) add_task(card, task);
}

void DailyPanel::add_task(Node& in, const Record& task) {
    double value = task.real("value"), target = task.real("target");
    bool done = task.flag("done"), claimed = task.flag("claimed"), ready = done && !claimed;
    auto& row = in.add<HubKit::ProgressRow>(task.text("text"), value / std::max(target, 0.001), fmt_num(value) + "/" + fmt_num(target));
    row.done(done).lit(ready);
    HubKit::reward_chips(row.rewards(), task.record("reward"), ready);
    if (claimed) row.state(tr("daily.ui.claimed"));
    if (ready) row.action(tr("daily.ui.claim"), [id = task.text("id")] { DailyLogic::claim(id); });
}

void DailyPanel::add_bonus(const Record& bonus, int64_t claimed, int64_t total) {
    bool ready = bonus.flag("ready"), taken = bonus.flag("claimed");
    auto& row = add<HubKit::GlassBox>(12.0f, ready ? READY : 0.0f).expand_x().add<Row>(u(12));
    row.add<HubKit::GlyphIcon>("shop.gift_box", u(44), !ready && !taken);
    auto& texts = row.add<Column>(u(5)).expand_x().center_y();
    heading(texts, tr("daily.ui.bonus"), 15);
    HubKit::label(texts, fmt(tr("daily.ui.bonus_hint"), claimed, total), 12, HubKit::TEXT_SOFT).wrap();
    HubKit::reward_chips(texts.add<Flow>(u(5), u(4)), bonus.record("reward"), ready);
    if (taken) HubKit::label(row, tr("daily.ui.claimed"), 12, MUTED).center_y();
    if (ready) HubKit::claim_button(row, tr("daily.ui.claim"), [] { DailyLogic::claim_bonus(); }).center_y();
}
