// "» Speed up" beside a timed task. It shows itself only for tasks that the shop's goods can shorten.
#pragma once
#include "kit/PhoneSizes.h"
#include "kit/hub/HubParts.h"
#include "rules/core/Clock.h"

class TaskBoost : public Fluent<TaskBoost, HubKit::DrawnButton> {
public:
    explicit TaskBoost(bool brief = false);            // brief: the sign alone, where room is short
    void bind_task(const Clock::Task& task);           // an empty one hides it

protected:
    float content_width() override;
    float content_height(float) override { return UiKit::for_thumb(HubKit::u(34)); }
    void draw(Canvas& canvas) override;
    void translated() override { content_changed(); }

private:
    Text words() const;

    bool brief_;
    int64_t task_ = -1;
};
