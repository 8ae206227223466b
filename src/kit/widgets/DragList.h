// A list that the mouse can drag too, not only its wheel and bar. A drag that has begun presses nothing below it.
#pragma once
#include "platform/layout/Scroll.h"

class DragList : public Fluent<DragList, Scroll> {
public:
    using Fluent::Fluent;

protected:
    bool input_first(const Event& event) override;

private:
    bool overflows() const { return scrolls_y() && furthest().y > 1; }
    void begin();
    bool end();

    bool armed_ = false, dragging_ = false;
    float pressed_at_ = 0, value_then_ = 0;
};
