// An answer in a story: a broad plate whose text breaks into lines. With it comes what a choice may bring.
#pragma once
#include "kit/hub/HubParts.h"

class ChoiceButton : public Fluent<ChoiceButton, HubKit::Pressable> {
public:
    explicit ChoiceButton(const Text& text, bool open = true);

    // What an event's choice may change, over all its outcomes.
    struct Range {
        Text id;
        double low = 0, high = 0;
    };
    static std::vector<Range> event_ranges(const Record& choice);

protected:
    void build() override;
    void draw(Canvas& canvas) override;

private:
    Text text_;
};
