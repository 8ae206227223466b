#include "screens/shop/SpeedSheet.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Pieces.h"
#include "platform/tree/Layer.h"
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
    for (auto [item, count] : plan.spend) parts.append(fmt("%s ×%d", ShopLogic::item_name(item), count));
    return cost + " (" + listed(parts) + ")";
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
    return &from.top().add<Layer>(LAYER).add<SpeedSheet>(from, task, preferred);
}

SpeedSheet::SpeedSheet(Node& from, int64_t task, const Text& preferred) : opener_(&from), task_(task), preferred_(preferred) {
    cover().pointer(Pointer::Stop);
    keep_focus(true);
}

// --- what it is made of

void SpeedSheet::build() {
    UiKit::scrim(*this, 0.72f);
    panel_ = &add<NeonPanel>(palette::NEON_BLUE).cut(18).floating(true).padding(20).white_tick(false);
    auto& column = panel_->add<Column>(u(10));
    add_head(column);

    body_ = &column.add<Row>(u(14));
    auto& left = body_->add<Column>(u(10)).expand_x();
    dial_ = &left.add<Chronometer>();
    rest_ = &HubWidgets::btn(left);
    rest_->pressed.connect(this, [this] {
        expanded_ = !expanded_;
        refresh();
    });
    list_ = &body_->add<Scroll>().expand_x(1.3f);
    cards_ = &list_->add<Column>(u(6));

    add_foot(column);
    refresh();
    fit();
    dial_->flash();
    every(1, [this] { refresh(); });
    UiKit::pop_in(*panel_);
    later([this] { close_->grab_focus(); });
}

void SpeedSheet::add_head(Node& column) {
    auto& head = column.add<Row>(u(10));
    title_ = &Pieces::window_title(head, {});
    close_ = &Pieces::cross(head);
    close_->pressed.connect(this, [this] { close(); });
}

void SpeedSheet::add_foot(Node& column) {
    notice_ = &HubWidgets::lbl(column, {}, UiKit::Role::Body, HubKit::TEXT_SOFT);
    confirm_ = &column.add<NeonButton>(tr("shop.apply_booster"), NeonButton::Primary, palette::NEON_BLUE);
    confirm_->emoji("booster", u(20)).text_size(fs(15)).least_height(u(48));
    confirm_->pressed.connect(this, [this] { apply(); });
}

void SpeedSheet::fit() {
    if (!panel_ || width() < 2 * EDGE) return;

    const Vec2 room = size() - Vec2{2 * EDGE, 2 * EDGE};
    const bool wide = room.x >= u(WIDE_FROM) && room.x > room.y && !done_;
    body_->upright(!wide);
    Node& beside_rest = wide ? *dial_->parent() : *body_;                      // below the dial, or below the list
    if (rest_->parent() != &beside_rest) rest_->move_to(beside_rest);
    const float across = std::min(room.x, u(wide ? WIDE : NARROW));

    // The list scrolls where the window has no room for all of it.
    list_->min_height(0);
    const float rest = panel_->least_height(across), needed = cards_->least_height(wide ? 0.5f * across : across - u(40));
    const float beside = wide ? dial_->least_height(across) + u(50) : 0;
    list_->min_height(std::max(u(64), std::min(needed, room.y - rest + beside)));
    const float high = std::min(room.y, panel_->least_height(across));
    panel_->rect({std::round((width() - across) / 2), std::round((height() - high) / 2), across, high});
}

// --- what is shown

const SpeedSheet::Plan* SpeedSheet::plan(const Text& key) const {
    for (const Plan& one : plans_)
        if (one.key == key) return &one;
    return nullptr;
}

void SpeedSheet::refresh() {
    if (done_) return;

    const Clock::Task task = ShopLogic::find_task(task_);
    title_->text(tr("shop.speed.action") + (task.empty() ? Text() : " · " + ShopLogic::task_name(task)));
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
        later_once("fit", [this] { fit(); });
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

    const Plan plan = chosen_;
    const Text refused = TaskSpeedUps::apply(plan);
    if (refused.empty()) return finish(plan);

    chosen_ = {};
    said_ = GoodsView::reason(refused);
    refresh();
}

void SpeedSheet::finish(const Plan& done) {
    done_ = true;
    list_->hide();
    rest_->hide();
    confirm_->hide();
    notice_->text(fmt(tr("shop.speed.applied"), done.count) + " · " + left_text(done.before) + " → " + left_text(done.after));
    dial_->display(left_text(done.before), left_text(done.after), 1);
    dial_->flash();
    fit();
    close_->grab_focus();
}

void SpeedSheet::close() {
    if (Node* opener = opener_.get(); opener && opener->visible_in_tree()) opener->grab_focus();
    if (Node* layer = parent()) layer->free();
}

// Keys that nobody took lead nowhere while it is open.
bool SpeedSheet::input_last(const Event& event) {
    if (event.cancel()) close();
    return event.kind == Event::KeyPress;
}
