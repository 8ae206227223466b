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
    float content_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    struct Words {
        float size = 0;                                // of the title's letters
        std::vector<Text> title, about;
        bool apart = false;                            // the time has no room beside them
        float more() const { return float(about.size()) - 1 + float(apart); }     // lines than usual below the title
    };
    Words words(float width) const;
    float least_high() const;
    float ring_radius(float width) const;
    float words_left(float width) const;
    void draw_ring(Canvas& canvas, Vec2 center, float radius);

    Text tech_, title_, about_, left_, icon_;
    double progress_ = 0;
    TextScale scale_;
};
