#include "screens/fleet/ShipCard.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/Pieces.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "rules/fleet/FleetLogic.h"
#include "screens/fleet/ShipOrders.h"
#include "screens/fleet/ShipTexts.h"
#include "screens/fleet/ShipView.h"

using namespace Pieces;
using namespace palette;

namespace {

constexpr float WIDE = 120, HIGH = 76, NARROW = 400;   // of its picture; a name beside tags needs more than that
constexpr double QUICK = 0.5;                          // seconds from one press of several to the next

float longest_word(const Label& label) {
    float longest = 0;
    for (const Text& word : text::split(label.text(), " ")) longest = std::max(longest, label.style().font.width(word, label.style().size));
    return std::ceil(longest);
}

// "3 owned, 1 damaged" in one line.
Text owned(const ShipTexts::Facts& facts) {
    List parts;
    for (const ShipTexts::Fact& fact : facts)
        if (fact.value != "0") parts.append(fact.caption + " " + fact.value);
    return text::join(parts, " · ");
}

}


ShipCard::ShipCard(const Text& ship) : Fluent(10.0f), ship_(ship) { name(ship); }

void ShipCard::add_tags(Node& in, const Text& ship) {
    const FleetLogic::Ship& known = FleetLogic::ship(ship);
    in.add<Chip>(fill(tr("starfleet.tier.short"), {{"n", known.tier}}), FleetLogic::tier_color(known.tier));
    in.add<Chip>(fill(tr("p2.cp.card"), {{"n", known.cp}}), NEON_BLUE).tooltip(tr("p2.cp.hint"));
}

void ShipCard::build() {
    auto& column = add<Column>(8).expand();
    auto& head = column.add<HubKit::Pressable>().name("Open " + ship_).accessible(ShipTexts::name(ship_));
    head.pressed.connect(this, [this] { head_pressed(); });
    auto& row = head.add<Row>(12).upright_below();
    picture_ = &row.add<ShipView>(ship_).min_size(UiKit::touchable(WIDE), UiKit::touchable(HIGH)).center_y();
    auto& words = row.add<Column>(3).expand_x().center_y();
    auto& title = words.add<Row>(6).upright_below(UiKit::is_flat_phone() ? NARROW : 0);
    auto& name = UiKit::style_label(title.add<Label>(ShipTexts::name(ship_)).wrap().lines_at_most(2), UiKit::Role::Title);
    name.min_width(longest_word(name)).expand_x().center_y();
    add_tags(title.add<Row>(6).center_y(), ship_);
    best_ = &words.add<Flow>(4, 0).pointer(Pointer::Ignore);
    show_best();
    counts_ = &line(words, {}, UiKit::Role::Caption, MUTED);
    column.spacer();
    orders_ = &column.add<ShipOrders>(ship_);
    order().pressed.connect(this, [this] { ordered_at_ = stage().seconds(); });
}

// Where nothing scrolls, the queue that comes into sight above moves the head below a quick second press on the button.
void ShipCard::head_pressed() {
    if (stage().seconds() - ordered_at_ < QUICK) order().press();
    else pressed();
}

NeonButton& ShipCard::order() { return *find<NeonButton>("Build " + ship_); }

void ShipCard::refresh() {
    if (!orders_) return;
    const Text code = FleetLogic::check_build(ship_);
    picture_->out_of_reach((code == "tech" || code == "yard") && FleetLogic::count(ship_) == 0);
    orders_->refresh();
    show_best();
    show_counts();
    follow_work();
}

// Research lets ships gather and carry more.
void ShipCard::show_best() {
    const ShipTexts::Facts best = ShipTexts::highlights(ship_);
    if (Text now = ShipTexts::told(best); now == std::exchange(best_shown_, now)) return;

    best_->free_children();
    for (const ShipTexts::Fact& fact : best)           // three have no room for words
        HubKit::tag(*best_, fact.icon, fact.value, best.size() > 2 ? Text() : fact.caption).tooltip(fact.caption);
}

void ShipCard::show_counts() {
    const ShipTexts::Facts facts = ShipTexts::counts(ship_);
    const Text words = owned(facts);
    const bool hurt = std::any_of(facts.begin(), facts.end(), [](const ShipTexts::Fact& fact) { return fact.marked; });
    counts_->text(words).colour(hurt ? ORANGE : CYAN).visible(!words.empty());
}

void ShipCard::follow_work() {
    if (!orders_) return;
    const Clock::Task task = FleetLogic::build_task(ship_);
    picture_->building(task.empty() || FleetLogic::count(ship_) > 0 ? 1 : Clock::task_progress(task));
    orders_->follow_work();
}
