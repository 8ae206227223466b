// A place for research: what is studied there and how long it takes, or that it is free.
#pragma once
#include "kit/hub/HubParts.h"
#include "rules/core/Clock.h"
#include "screens/research/TextScale.h"

class SlotCard : public Fluent<SlotCard, HubKit::DrawnButton> {
public:
    SlotCard();
    void show_task(const Clock::Task& task, const TextScale& scale);    // empty: a free place
    const Text& tech() const { return tech_; }

protected:
    void build() override;
    void draw(Canvas& canvas) override;

private:
    void draw_ring(Canvas& canvas, Vec2 center, float radius);

    Text tech_, title_, about_, left_, icon_;
    double progress_ = 0;
    TextScale scale_;
};
