// A window onto content that is larger: wheel, finger with fling, and bars that may be invisible.
#pragma once
#include "platform/tree/Node.h"

// Off: no scrolling on this axis, the area is at least as large as its content there.
enum class Scrolling : unsigned char { Off, Automatic, WithoutBar };

class Scroll : public Fluent<Scroll> {
public:
    explicit Scroll(Scrolling x = Scrolling::Off, Scrolling y = Scrolling::Automatic);

    Scroll& scrolling(Scrolling x, Scrolling y);
    Scroll& touch_drag(bool on);                       // off: the owner moves it itself
    Scroll& follow_focus(bool on);
    Scroll& bars(const StyleBox& track, const StyleBox& grip, float thickness);

    Vec2 value() const { return value_; }
    void value(Vec2 value);                            // kept when set before layout, clamped after it
    void value_y(float y) { value({value_.x, y}); }
    void value_x(float x) { value({x, value_.y}); }
    Vec2 content() const { return content_; }          // size of what scrolls
    Vec2 page() const;                                 // how much of it is seen
    Vec2 furthest() const;                             // largest value
    bool scrolls_x() const { return x_ != Scrolling::Off; }
    bool scrolls_y() const { return y_ != Scrolling::Off; }

    void reveal(const Node& node);                     // by the least movement
    void reveal_at_top(const Node& node, float above = 0);
    void glide(Vec2 value, double seconds);

    Signal<Vec2> scrolled;
    Signal<> range_changed;
    Signal<> drag_ended;

protected:
    float content_width() override;
    float content_height(float width) override;
    void arrange(Vec2 size) override;
    bool input(const Event& event) override;

private:
    Scrolling x_, y_;
    Vec2 value_, content_;
};
