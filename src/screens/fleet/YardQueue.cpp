#include "screens/fleet/YardQueue.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubParts.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Clock.h"
#include "rules/fleet/FleetLogic.h"
#include "screens/fleet/ShipTexts.h"
#include "screens/fleet/ShipView.h"
#include "screens/shop/TaskBoost.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr float WIDE = 64, HIGH = 40, ENTRY = 260;

Record ordered_ships() {
    Record counts;
    for (auto [task, ship] : FleetLogic::pending()) counts.add(ship.text(), 1);
    return counts;
}

}


YardQueue::YardQueue() : Fluent(6) {}

void YardQueue::build() {
    title_ = &heading(*this, {});
    rows_ = &add<Grid>(1, 16.0f, 6.0f).cell_width(UiKit::touchable(ENTRY));
}

void YardQueue::refresh() {
    const Record counts = ordered_ships();
    visible(!counts.empty());
    if (shown_.anew(counts)) {
        title_->text(capitals(tr("fleet5.count.queued")));
        rows_->free_children();
        lines_.clear();
        for (auto [ship, count] : counts) add_line(ship, count.whole());
    }
    follow_work();
}

void YardQueue::add_line(const Text& ship, int64_t count) {
    auto& row = rows_->add<Row>(10).expand_x();
    lines_.push_back({ship, &row});
    auto& open = row.add<HubKit::Pressable>().accessible(ShipTexts::name(ship)).expand_x();
    open.pressed.connect(this, [this, ship] { ship_picked(ship); });
    auto& parts = open.add<Row>(10);
    parts.add<ShipView>(ship).min_size(UiKit::touchable(WIDE), UiKit::touchable(HIGH)).center_y();
    auto& words = parts.add<Column>(3).expand_x().center_y();
    const Text name = ShipTexts::name(ship);
    UiKit::style_label(words.add<Label>(count > 1 ? fmt("%s ×%d", name, count) : name).shorten(), Role::Body);
    UiKit::style_label(words.add<Label>().name("Time").shorten(), Role::Caption, CYAN);
    words.add<NeonProgress>(CYAN);
    row.add<TaskBoost>(true).center_y();
}

void YardQueue::follow_work() {
    for (const Line& line : lines_) {
        const Clock::Task task = FleetLogic::build_task(line.ship);
        if (task.empty() || !line.row) continue;
        const double progress = Clock::task_progress(task);
        line.row->find<ShipView>()->building(progress);
        line.row->find<Label>("Time")->text(Clock::format_duration(Clock::task_remaining(task)));
        line.row->find<NeonProgress>()->value(progress);
        line.row->find<TaskBoost>()->bind_task(task);
    }
}
