#include "screens/shop/SpeedSheet.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "screens/shop/Chronometer.h"
#include "screens/shop/GoodsView.h"

using HubKit::fs;
using HubKit::u;
using TaskSpeedUps::Mode;

namespace {

constexpr int LAYER = 155;
constexpr float EDGE = 16, WIDE = 790, NARROW = 500, WIDE_FROM = 620;
constexpr const char* BETWEEN = "  ·  ";

Text left_text(double seconds) { return seconds <= 0 ? Text("0:00") : Clock::format_duration(seconds); }

// What it takes out of the bag; when that is several things, which ones.
Text cost_text(const TaskSpeedUps::Plan& plan) {
    const Text cost = fmt(tr("shop.speed.spend"), plan.count);
    if (plan.mode != Mode::Finish) return cost;

    List parts;
    for (auto [item, count] : plan.spend) parts.append(paired(ShopLogic::item_name(item), fmt("×%d", count)));
    return bracketed(cost, listed(parts));
}

Text title_of(const TaskSpeedUps::Plan& plan) {
    if (plan.mode == Mode::Finish) return tr("shop.speed.finish");
    const Text title = tr(plan.mode == Mode::Single ? "shop.speed.single_title" : "shop.speed.batch_title");
    return title + BETWEEN + Clock::format_duration(ShopLogic::effect_of(plan.item).seconds);
}

Text detail_of(const TaskSpeedUps::Plan& plan) {
    const Text detail = plan.reason.empty() ? cost_text(plan) : GoodsView::reason(plan.reason);
    return plan.mode == Mode::Finish ? detail : detail + BETWEEN + fmt(tr("shop.speed.stock"), plan.owned);
}

}


SpeedSheet* SpeedSheet::open(Node& from, int64_t task, const Text& preferred) {
    if (!from.in_tree() || task < 0 || stage().count<SpeedSheet>() > 0) return nullptr;
    return &from.top().add<SpeedSheet>(task, preferred);
}

SpeedSheet::SpeedSheet(int64_t task, const Text& preferred) : task_(task), preferred_(preferred) {
    number(LAYER);
    every(1, [this] { refresh(); });
}

// --- what it is made of

bool SpeedSheet::is_wide(Vec2 window) const { return !done_ && window.x >= u(WIDE_FROM) && window.x > window.y; }

Sheet::Room SpeedSheet::room(Vec2 window) const { return {u(is_wide(window) ? WIDE : NARROW), {EDGE, EDGE}}; }

// Names the task for as long as it runs.
Text SpeedSheet::headline() const {
    const Clock::Task task = ShopLogic::find_task(task_);
    return tr("shop.speed.action") + (task.empty() ? Text() : " · " + ShopLogic::task_name(task));
}

void SpeedSheet::fill_head() {
    title = headline();
    Sheet::fill_head();
    later([this] { head->find("Close")->grab_focus(); });
}

void SpeedSheet::fill() {
    dial_ = &(is_wide(stage().size()) ? *side : *content).add<Chronometer>();
    notice_ = &HubWidgets::lbl(*foot, {}, UiKit::Role::Body, HubKit::TEXT_SOFT);
    if (done_) show_end();
    else add_choice();
    dial_->flash();
}

void SpeedSheet::add_choice() {
    shown_keys_ = {};
    cards_ = &content->add<Column>(u(6));
    rest_ = &HubWidgets::btn(is_wide(stage().size()) ? *side : *content);
    rest_->pressed.connect(this, [this] {
        expanded_ = !expanded_;
        refresh();
    });
    confirm_ = &foot->add<NeonButton>(tr("shop.apply_booster"), NeonButton::Primary, palette::NEON_BLUE);
    confirm_->emoji("booster", u(20)).text_size(fs(15)).least_height(u(48));
    confirm_->pressed.connect(this, [this] { apply(); });
    refresh();
}

void SpeedSheet::show_end() {
    const Text before = left_text(chosen_.before), after = left_text(chosen_.after);
    notice_->text(fmt(tr("shop.speed.applied"), chosen_.count) + " · " + before + " → " + after);
    dial_->display(before, after, 1);
}

// --- what is shown

const SpeedSheet::Plan* SpeedSheet::plan(const Text& key) const {
    for (const Plan& one : plans_)
        if (one.key == key) return &one;
    return nullptr;
}

void SpeedSheet::refresh() {
    if (done_) return;

    if (title != headline()) refill_head();
    plans_ = TaskSpeedUps::options(task_);
    if (first_) choose_first();
    keep_choice_honest();
    show_cards(shown_plans());
    show_time();

    confirm_->enabled(!chosen_.key.empty());
    if (!chosen_.key.empty()) UiKit::set_cta(confirm_.get());
    if (plans_.empty()) said_ = GoodsView::reason("no_task");
    notice_->text(!plans_.empty() && !chosen_.key.empty() ? cost_text(chosen_) : said_.empty() ? tr("shop.speed.pick") : said_);
}

// What was asked for, or the first thing that helps.
void SpeedSheet::choose_first() {
    first_ = false;
    for (const Plan& one : plans_) {
        if (!one.reason.empty() || (!preferred_.empty() && one.key != preferred_)) continue;
        chosen_ = one;
        break;
    }
    if (preferred_.empty()) return;

    const Plan* wanted = plan(preferred_);
    if (!wanted) said_ = GoodsView::reason("stale_plan");
    else if (!wanted->reason.empty()) said_ = GoodsView::reason(wanted->reason);
    expanded_ = wanted != nullptr;
}

void SpeedSheet::keep_choice_honest() {
    if (chosen_.key.empty()) return;

    const Plan* now = plan(chosen_.key);
    const bool usable = now && now->reason.empty(), same = usable && now->spend == chosen_.spend && now->ends_at == chosen_.ends_at;
    if (usable && !same) said_ = GoodsView::reason("stale_plan");
    if (same) chosen_ = *now;
    else chosen_ = {};
}

// The first single thing, the first batch and the full way come first; the others wait behind a button.
std::vector<const SpeedSheet::Plan*> SpeedSheet::shown_plans() {
    std::vector<const Plan*> first, rest;
    bool single = false, batch = false;
    for (const Plan& one : plans_) {
        bool& taken = one.mode == Mode::Single ? single : batch;
        const bool leads = one.mode == Mode::Finish || (one.reason.empty() && !taken);
        if (leads && one.mode != Mode::Finish) taken = true;
        (leads ? first : rest).push_back(&one);
    }
    if (!single && !rest.empty()) {                    // so that one sees why none helps
        first.insert(first.begin(), rest.front());
        rest.erase(rest.begin());
    }
    show_rest(rest.size());
    if (expanded_) first.insert(first.end(), rest.begin(), rest.end());
    return first;
}

void SpeedSheet::show_rest(size_t count) {
    rest_->visible(count > 0);
    rest_->text(fmt("%s  %s%s%d", expanded_ ? "▾" : "▸", tr("shop.inv_title"), BETWEEN, count));
}

void SpeedSheet::show_cards(const std::vector<const Plan*>& plans) {
    List keys;
    for (const Plan* one : plans) keys.append(one->key);
    if (const Text now = text::join(keys, "|"); now != shown_keys_) {
        shown_keys_ = now;
        cards_->free_children();
        for (const Plan* one : plans) {
            const Text picture = one->mode == Mode::Finish ? Text("shop.time_skip") : "shop." + one->item;
            auto& card = cards_->add<HubKit::ActionCard>(picture, "", 62.0f);
            card.name(one->key);
            card.pressed.connect(this, [this, key = one->key] { choose(key); });
        }
    }
    const auto cards = cards_->children<HubKit::ActionCard>();
    for (size_t i = 0; i < cards.size() && i < plans.size(); ++i) {
        const Plan& one = *plans[i];
        const bool chosen = one.key == chosen_.key;
        cards[i]->title((chosen ? "✓  " : "") + title_of(one)).subtitle(detail_of(one)).selected(chosen).dim(!one.reason.empty());
        cards[i]->accessible(title_of(one) + ". " + detail_of(one));
        cards[i]->enabled(one.reason.empty());
    }
}

void SpeedSheet::show_time() {
    const double before = Clock::task_remaining(ShopLogic::find_task(task_));
    const double after = chosen_.key.empty() ? before : std::max(0.0, before - chosen_.cut);
    dial_->display(left_text(before), left_text(after), 1 - after / std::max(0.001, before));
}

// --- what players do

void SpeedSheet::choose(const Text& key) {
    const Plan* wanted = plan(key);
    if (!wanted || !wanted->reason.empty()) return;

    chosen_ = *wanted;
    said_ = {};
    refresh();
    dial_->flash();
}

void SpeedSheet::apply() {
    if (done_ || chosen_.key.empty()) return;

    const Text refused = TaskSpeedUps::apply(chosen_);
    done_ = refused.empty();
    if (done_) return refill();

    chosen_ = {};
    said_ = GoodsView::reason(refused);
    refresh();
}
