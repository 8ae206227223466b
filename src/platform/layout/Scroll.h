// A window onto content that is larger: wheel, finger with fling, and bars that may be invisible. All children get the
// same room; usually there is one.
#pragma once
#include "platform/input/TouchScroller.h"
#include "platform/layout/ReadingPlace.h"
#include "platform/tree/Node.h"

// Off: no scrolling on this axis, the area is at least as large as its content there.
enum class Scrolling : unsigned char { Off, Automatic, WithoutBar };

struct ScrollBars {
    StyleBox track, grip;
    float thickness = 6;
    friend bool operator==(const ScrollBars&, const ScrollBars&) = default;
};

class Scroll : public Fluent<Scroll>, public TouchScroller {
public:
    explicit Scroll(Scrolling x = Scrolling::Off, Scrolling y = Scrolling::Automatic);

    Scroll& scrolling(Scrolling x, Scrolling y);
    Scroll& bars(const ScrollBars& bars) { return refit_with(bars_, bars); }

    Vec2 value() const;
    void value(Vec2 value);                            // kept when set before layout, clamped after it
    void value_y(float y) { value({value().x, y}); }
    Vec2 content() const { return content_; }          // size of what scrolls
    Vec2 page() const { return page_; }                // how much of it is seen
    Vec2 furthest() const;                             // largest value
    bool scrolls_x() const { return x_ != Scrolling::Off; }
    bool scrolls_y() const { return y_ != Scrolling::Off; }

    void reveal(const Node& node);                     // by the least movement
    void reveal_at_top(const Node& node, float above = 0);
    Tween glide(Vec2 value, double seconds, Ease ease = Ease::QuadOut);

    Signal<Vec2> scrolled;
    Signal<> range_changed;
    Signal<> drag_ended;                               // a finger's drag and its fling have come to rest

protected:
    float content_width() override;
    float content_height(float width) override;
    void arrange(Vec2 size) override;
    void notified(Notice notice) override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    void step(double dt) override;

    bool can_drag(Vec2 direction) const override;
    void drag_began() override;
    void dragged(Vec2 by) override;
    void drag_released(bool throws) override;
    void focus_came(const Node& node) override;

private:
    struct Bar { Rect track, grip; };
    Bar bar(bool upright) const;
    bool wheel(const Event& event);
    bool press_bar(const Event& event);
    Rect rect_in_content(const Node& node);
    void show_value();
    void range_known();
    void note_reading();
    void find_reading();

    Scrolling x_, y_;
    ScrollBars bars_;
    Vec2 wanted_, shown_, content_, page_;
    Vec2 told_content_, told_page_;

    ReadingPlace reading_;                             // before the window changed
    Timer settled_;
    float read_at_ = 0;                                // the value after that
    bool turned_ = false;                              // noted, and not found again yet
    Tween glide_;
    Vec2 glide_to_;
    Vec2 speed_, dragged_;                             // of the finger, in this frame
    bool dragging_ = false, flying_ = false;
    int held_bar_ = -1;                                // 0 lying, 1 upright
    float held_at_ = 0;
};
