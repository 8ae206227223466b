// One chance event: what happens, what the crew thinks of it, what can be done, and then what came of it.
#pragma once
#include "rules/events/EventLogic.h"
#include "screens/events/ChoiceButton.h"
#include "screens/events/TaleWindow.h"

class EventDialog : public Fluent<EventDialog, TaleWindow> {
public:
    EventDialog(const Text& event, Random& rng);       // the generator belongs to the director

protected:
    void fill() override;
    std::optional<List> missing() const override;

private:
    void add_head(Node& body, const char* kicker);
    void add_remark(Node& body);
    void add_choice(Node& list, const EventLogic::Choice& choice);
    void add_range(Node& in, const EventLogic::Range& range, const EventLogic::Need& need);
    void tell_event(Node& body);
    void tell_outcome(Node& body);
    void choose(const Text& choice);
    void pass();

    EventLogic::Event event_;
    Random& rng_;
    EventLogic::Remark remark_;
    std::optional<EventLogic::Outcome> outcome_;
};
