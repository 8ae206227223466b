#include "screens/vessa/WorkList.h"

#include "base/text.h"
#include "kit/Type.h"
#include "kit/widgets/NeonProgress.h"
#include "rules/shop/ShopLogic.h"
#include "screens/shop/TaskBoost.h"

static int64_t id_of(const Clock::Task& task) { return task.id(); }

void WorkList::show_tasks(const List& tasks) {
    List ids;
    for (Clock::Task task : tasks) ids.append(id_of(task));
    std::erase_if(lines_, [&](const Line& line) {
        const bool runs = ids.has(line.task);
        if (!runs && line.row) line.row->free();
        return !runs;
    });
    for (Clock::Task task : tasks) {
        if (task.empty()) continue;
        auto known = std::find_if(lines_.begin(), lines_.end(), [&](const Line& line) { return line.task == id_of(task); });
        const Line& line = known == lines_.end() ? add_line(task) : *known;
        line.row->find<Label>()->text(ShopLogic::task_name(task) + " · " + Clock::format_duration(Clock::task_remaining(task)));
        line.row->find<NeonProgress>()->value(Clock::task_progress(task));
    }
    visible(!lines_.empty());
}

WorkList::Line& WorkList::add_line(const Clock::Task& task) {
    auto& row = add<Row>(10);
    auto& words = row.add<Column>(3).expand_x().center_y();
    UiKit::style_label(words.add<Label>().wrap(), UiKit::Role::Body);
    words.add<NeonProgress>(palette::CYAN);
    row.add<TaskBoost>().center_y().bind_task(task);
    return lines_.emplace_back(Line{id_of(task), &row});
}
