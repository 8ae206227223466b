// Sections keep what a timed task is for under the task's id as text.
#pragma once
#include "base/text.h"
#include "rules/core/Clock.h"

inline Text task_key(const Record& task) { return std::to_string(task.whole("id")); }

inline Record task_behind(const Text& key) {           // empty when it has ended
    int64_t id = 0;
    return text::read_whole(key, id) ? Clock::task(id) : Record();
}
