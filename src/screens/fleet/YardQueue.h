// The ships that are taking shape in the yard, a line for each type: how many, and when the next one is done.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"

class Label;

class YardQueue : public Fluent<YardQueue, Column> {
public:
    YardQueue();
    void refresh();                                    // when orders have changed
    void follow_work();                                // with the clock

    Signal<Text> ship_picked;

protected:
    void build() override;

private:
    void add_line(const Text& ship, int64_t count);

    struct Line {
        Text ship;
        Handle<Node> row;
    };
    std::vector<Line> lines_;
    Shown shown_;
    Handle<Label> title_;
    Handle<Grid> rows_;
};
