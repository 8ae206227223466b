// An answer in a story: a broad button whose text breaks into lines. With it comes what a choice may bring.
#pragma once
#include "kit/widgets/NeonButton.h"
#include "rules/events/EventLogic.h"

class ChoiceButton : public Fluent<ChoiceButton, NeonButton> {
public:
    explicit ChoiceButton(const Text& text, bool open = true);

    // What an event's choice may change, over all its outcomes.
    struct Range {
        Text id;
        double low = 0, high = 0;
    };
    static std::vector<Range> event_ranges(const EventLogic::Choice& choice);
};
