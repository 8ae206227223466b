#include "screens/daily/DailyPanel.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/NeonIcon.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Stage.h"
#include "rules/daily/DailyWay.h"

#include <utility>

using namespace palette;
using HubKit::u;

namespace {

constexpr float LOW = 640;                             // pixels of the window
constexpr float READY = 0.5f;                          // how much the bonus shines when it can be claimed

// What a rebuild would change: whole steps of progress, but not the time.
List steps_of(const DailyLogic::Progress& today) {
    List steps;
    for (const DailyLogic::Block& block : today.blocks)
        for (const DailyLogic::Task& task : block.tasks) steps.append(List::of(task.id, int64_t(task.value), task.done, task.claimed));
    return steps;
}

Label& heading(Node& in, const Text& text, float size, const Colour& colour = WHITE) {
    return HubKit::label(in, text, size, colour).font(UiKit::FONT_DISPLAY).shorten().expand_x();
}

}

TermPanel::Term DailyPanel::term() const { return {DailyLogic::time_left(), DailyLogic::DAY_SECONDS, tr("daily.ui.next")}; }

bool DailyPanel::low() const { return stage().pixels().y < LOW; }

List DailyPanel::content() {
    const DailyLogic::Progress today = DailyLogic::progress();
    return List::of(today.day, steps_of(today), low(), today.bonus_ready, today.bonus_claimed);
}

void DailyPanel::show() {
    const DailyLogic::Progress today = DailyLogic::progress();
    if (today.total == 0) {
        add<HubKit::EmptyState>("hub.goal", tr("daily.empty"), tr("ui.hq.hint.daily"));
        return;
    }
    add_banner(today.claimed, today.total);
    for (const DailyLogic::Block& block : today.blocks) add_block(block);
    add_bonus(today);
}

void DailyPanel::add_banner(int64_t claimed, int64_t total) {
    Text done = fmt(tr("daily.ui.done"), claimed, total);
    auto& row = add<HubKit::GlassBox>(12.0f).expand_x().add<Row>(u(12)).center_y();
    row.add<NeonIcon>("hub.goal", u(low() ? 32 : 48));
    auto& texts = row.add<Column>(u(3)).expand_x().center_y();
    heading(texts, tr("daily.ui.title"), 18);
    add_time(texts);
    if (low()) HubKit::tag(row, {}, fmt("%d/%d", claimed, total), {}, claimed == total ? "lit" : "dim").center_y().tooltip(done);
    else HubKit::label(texts, done, 12, MUTED).wrap();
    add_ring(row, low() ? 48.0f : 64.0f);
}

// --- the tasks

void DailyPanel::add_block(const DailyLogic::Block& block) {
    int64_t done = block.done, total = int64_t(block.tasks.size());
    bool all = done == total;
    auto& card = add<HubKit::GlassBox>(12.0f).expand_x().add<Column>(u(8));
    auto& head = card.add<Row>(u(8));
    head.add<NeonIcon>(block.icon, u(24)).dim(!all);
    heading(head, tr("daily.block." + block.id), 15, all ? WHITE : CYAN).center_y();
    HubKit::tag(head, {}, fmt("%d/%d", done, total), {}, all ? "lit" : "dim").center_y();
    for (const DailyLogic::Task& task : block.tasks) add_task(card, task);
}

void DailyPanel::add_task(Node& in, const DailyLogic::Task& task) {
    const bool ready = task.done && !task.claimed;
    auto& row = in.add<HubKit::ProgressRow>(task.text, task.value / std::max(task.target, 0.001),
                                            fmt_num(task.value) + "/" + fmt_num(task.target));
    row.done(task.done).lit(ready);
    HubKit::reward_chips(row.rewards(), task.reward, ready);
    if (task.claimed) row.state(tr("daily.ui.claimed"));
    if (!task.done) row.action(tr("rc.go"), [task] { Navigator::go(DailyWay::of(task)); }, false);
    if (!ready) return;

    row.action(tr("daily.ui.claim"), [id = task.id] { DailyLogic::claim(id); });
    lead_to(row);
}

// The first reward that waits is in sight.
void DailyPanel::lead_to(Node& row) {
    if (!std::exchange(led_, true)) row.after_frames(3, [&row] {       // the room has gone back to where it was left by then
        if (auto* page = row.above<Scroll>()) page->reveal(row);
    });
}

void DailyPanel::add_bonus(const DailyLogic::Progress& today) {
    const bool ready = today.bonus_ready, taken = today.bonus_claimed;
    auto& row = add<HubKit::GlassBox>(12.0f, ready ? READY : 0.0f).expand_x().add<Row>(u(12));
    row.add<NeonIcon>("shop.gift_box", u(44)).dim(!ready && !taken);
    auto& texts = row.add<Column>(u(5)).expand_x().center_y();
    heading(texts, tr("daily.ui.bonus"), 15);
    HubKit::label(texts, fmt(tr("daily.ui.bonus_hint"), today.claimed, today.total), 12, HubKit::TEXT_SOFT).wrap();
    HubKit::reward_chips(texts.add<Flow>(u(5), u(4)), DailyLogic::bonus_reward(), ready);
    if (taken) HubKit::label(row, tr("daily.ui.claimed"), 12, MUTED).center_y();
    if (!ready) return;
    HubKit::claim_button(row, tr("daily.ui.claim"), [] { DailyLogic::claim_bonus(); }).center_y();
    lead_to(row);
}
