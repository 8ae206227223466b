// A list that the mouse can drag too, not only its wheel and bar. A drag that has begun presses nothing below it.
#pragma once
#include "platform/layout/Scroll.h"

class DragList : public Fluent<DragList, Scroll> {
public:
    using Fluent::Fluent;

protected:
    virtual float slop() const { return 9; }           // units before a press becomes a drag
    virtual void let_go(float) {}                      // with this speed, against the way of the pointer
    float& along(Vec2& v) const { return scrolls_y() ? v.y : v.x; }

    bool input_first(const Event& event) override;
    void notified(Notice notice) override;

private:
    bool is_on_content(const Event& press);
    bool drag(float place);
    bool end();

    bool armed_ = false, dragging_ = false;
    float pressed_at_ = 0, value_then_ = 0, last_ = 0, speed_ = 0;
    double last_seconds_ = 0;
};
