#include "screens/research/ResearchQueue.h"

#include "rules/core/Clock.h"
#include "rules/research/ResearchLogic.h"
#include "screens/research/TechFacts.h"
#include "screens/research/TextScale.h"

void ResearchQueue::refresh() {
    List tasks = ResearchLogic::running_tasks(), ids;
    for (Record task : tasks) ids.append(task.get("id"));
    if (ids != shown_) {
        shown_ = ids;
        rebuild(tasks);
    }
    visible(!tasks.empty());

    auto chips = children<ValueChip>();
    for (size_t i = 0; i < chips.size(); ++i) {
        Record task = tasks.at(int64_t(i));
        Text tech = TechTexts::name(ResearchLogic::task_tech(task));
        chips[i]->content({.prefix = tech, .value = Clock::format_duration(Clock::task_remaining(task)), .icon = "hourglass",
                           .size = TextScale::now().font(12), .glow = 0.5f, .progress = Clock::task_progress(task)});
        chips[i]->accessible(tech);
    }
}

void ResearchQueue::rebuild(const List& tasks) {
    free_children();
    for (Record task : tasks) {
        Text tech = ResearchLogic::task_tech(task);
        add<ValueChip>().clickable(true).pressed.connect(this, [this, tech] { picked(tech); });
    }
}
