// Tasks under way, a line for each: what it is, how long it still takes, and a button that speeds it up.
#pragma once
#include "platform/layout/Containers.h"
#include "rules/core/Clock.h"

class WorkList : public Fluent<WorkList, Column> {
public:
    WorkList() : Fluent(4) {}
    void show_tasks(const List& tasks);                // empty ones don't count; hides itself when none runs

private:
    struct Line {
        int64_t task;
        Handle<Node> row;
    };
    Line& add_line(const Clock::Task& task);

    std::vector<Line> lines_;
};
