// What is being researched, a chip each, with the time left, in one line that scrolls. A press leads to the tech.
#pragma once
#include "kit/widgets/Chip.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"

class ResearchQueue : public Fluent<ResearchQueue, Scroll> {
public:
    ResearchQueue() : Fluent(Scrolling::WithoutBar, Scrolling::Off), row_(add<Row>(6)) {}
    void refresh();

    Signal<Text> picked;

private:
    void rebuild(const List& tasks);

    Row& row_;
    List shown_;                                       // ids of the tasks
};
