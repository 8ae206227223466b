#include "screens/vessa/WorkList.h"

#include "base/text.h"
#include "kit/Type.h"
#include "kit/widgets/NeonProgress.h"
#include "rules/core/Clock.h"
#include "rules/shop/ShopLogic.h"
#include "screens/shop/TaskBoost.h"


void WorkList::show_tasks(const List& tasks) {
    List ids;
    for (Record task : tasks) ids.append(task.whole("id"));
    std::erase_if(lines_, [&](const Line& line) {
        const bool runs = ids.has(line.task);
        if (!runs && line.row) line.row->free();
        return !runs;
    });
    for (Record task : tasks) {
        const int64_t id = task.whole("id");
        if (std::none_of(lines_.begin(), lines_.end(), [&](const Line& line) { return line.task == id; })) add_line(task);
    }
    for (const Line& line : lines_) {
        const Record task = Clock::task(line.task);
        line.row->find<Label>()->text(ShopLogic::task_name(task) + " · " + Clock::format_duration(Clock::task_remaining(task)));
        line.row->find<NeonProgress>()->value(Clock::task_progress(task));
    }
    visible(!lines_.empty());
}

void WorkList::add_line(const Record& task) {
    auto& row = add<Row>(10);
    auto& words = row.add<Column>(3).expand_x().center_y();
    UiKit::style_label(words.add<Label>().shorten(), UiKit::Role::Body);
    words.add<NeonProgress>(palette::CYAN);
    row.add<TaskBoost>().center_y().bind_task(task);
    lines_.push_back({task.whole("id"), &row});
}
