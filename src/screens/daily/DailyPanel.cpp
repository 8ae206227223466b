#include "screens/daily/DailyPanel.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "platform/tree/Stage.h"
#include "rules/daily/DailyLogic.h"
#include "screens/daily/DailyWay.h"
#include "screens/hub/HubPanel.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float LOW = 640;                             // pixels of the window
constexpr float READY = 0.5f;                          // how much the bonus shines when it can be claimed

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

TermPanel::Term DailyPanel::term() const { return {DailyLogic::time_left(), DailyLogic::DAY_SECONDS, tr("daily.ui.next")}; }

bool DailyPanel::low() const { return stage().pixels().y < LOW; }

List DailyPanel::content() {
    Record progress = DailyLogic::progress();
    Record bonus = progress.record("bonus");
    return List::of(progress.whole("day"), steps_of(progress), low(), bonus.flag("ready"), bonus.flag("claimed"));
}

void DailyPanel::show() {
    Record progress = DailyLogic::progress();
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

void DailyPanel::add_banner(int64_t claimed, int64_t total) {
    Text done = fmt(tr("daily.ui.done"), claimed, total);
    auto& row = add<HubKit::GlassBox>(12.0f).expand_x().add<Row>(u(12)).center_y();
    row.add<HubKit::GlyphIcon>("hub.goal", u(low() ? 32 : 48));
    auto& texts = row.add<Column>(u(3)).expand_x().center_y();
    heading(texts, tr("daily.ui.title"), 18);
    add_time(texts);
    if (low()) row.add<HubKit::Tag>(fmt("%d/%d", claimed, total), claimed == total ? "lit" : "dim", "", true).center_y().tooltip(done);
    else HubKit::label(texts, done, 12, MUTED).wrap();
    add_ring(row, low() ? 48.0f : 64.0f);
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
    if (!done) row.action(tr("rc.go"), [to = DailyWay::of(task)] { Navigator::go(to); }, false);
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
