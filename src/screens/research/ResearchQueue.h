// What is being researched, a chip each, with the time left. A press leads to the tech.
#pragma once
#include "kit/widgets/Chip.h"
#include "platform/layout/Containers.h"

class ResearchQueue : public Fluent<ResearchQueue, Flow> {
public:
    ResearchQueue() : Fluent(6) {}
    void refresh();

    Signal<Text> picked;

private:
    void rebuild(const List& tasks);

    List shown_;                                       // ids of the tasks
};
