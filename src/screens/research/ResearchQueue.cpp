#include "screens/research/ResearchQueue.h"

#include "rules/core/Clock.h"
#include "rules/research/ResearchLogic.h"
#include "screens/research/TechFacts.h"
#include "screens/research/TextScale.h"
#include "screens/shop/TaskBoost.h"

void ResearchQueue::refresh() {
    List tasks = ResearchLogic::running_tasks(), ids;
    for (Clock::Task task : tasks) ids.append(task.get("id"));
    if (ids != shown_) {
        shown_ = ids;
        rebuild(tasks);
    }
    visible(!tasks.empty());

    for (int i = 0; i < row_.child_count(); ++i) {
        Clock::Task task = tasks.at(i);
        Text tech = TechTexts::name(ResearchLogic::task_tech(task));
        auto& chip = *row_.child(i)->find<Chip>();
        chip.content({.prefix = tech, .value = Clock::format_duration(Clock::task_remaining(task)), .icon = "hourglass",
                      .size = TextScale::now().font(12), .glow = 0.5f, .progress = Clock::task_progress(task)});
        chip.accessible(tech);
        row_.child(i)->find<TaskBoost>()->bind_task(task);
    }
}

void ResearchQueue::rebuild(const List& tasks) {
    row_.free_children();
    for (Clock::Task task : tasks) {
        Text tech = ResearchLogic::task_tech(task);
        auto& line = row_.add<Row>(2);
        line.add<Chip>().clickable(true).center_y().pressed.connect(this, [this, tech] { picked(tech); });
        line.add<TaskBoost>(true);
    }
}
