// After trips and scans something may happen. The director rolls for it and shows one event at a time, when nothing
// else is in the way.
#pragma once
#include "base/random.h"
#include "platform/tree/Node.h"
#include "rules/core/Clock.h"

class EventDialog;

class EventDirector : public Fluent<EventDirector> {
public:
    EventDirector();
    void open(const Text& event);

protected:
    void build() override;

private:
    void take_up();
    void reseed();
    void roll(const Clock::Task& task);
    void show_next();

    Random rng_;                                       // for the roll and for the dialog that follows, in this order
    int rolled_ = 0;                                   // so many at the head of the saved queue stay before all follow-ups
    Handle<EventDialog> dialog_;
    Timer retry_;
};
