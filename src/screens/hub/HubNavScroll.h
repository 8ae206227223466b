// The scroll area of the navigation. A mouse drags and throws it as a finger does, also from one of its items.
#pragma once
#include "platform/layout/Scroll.h"

class HubNavScroll : public Fluent<HubNavScroll, Scroll> {
protected:
    bool input_first(const Event& event) override;
    void notified(Notice notice) override;

private:
    float& along(Vec2& v) const { return scrolls_y() ? v.y : v.x; }
    void begin(Vec2 at);
    bool drag(const Event& event);
    void release();

    bool tracking_ = false, dragging_ = false;
    float origin_ = 0, scroll_at_origin_ = 0, last_ = 0, speed_ = 0;
    double last_seconds_ = 0;
};
