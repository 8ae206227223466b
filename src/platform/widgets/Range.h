// Numbers between two ends: a slider to drag and a bar that shows how far something is.
#pragma once
#include "platform/tree/Node.h"

class Slider : public Fluent<Slider> {
public:
    explicit Slider(float least = 0, float most = 1, float step = 0);

    float value() const { return value_; }
    void value(float value);                           // tells `changed` when it differs
    Slider& range(float least, float most, float step = 0);
    Slider& look(const StyleBox& track, const StyleBox& filled, const Colour& grip, float grip_radius = 8);

    Signal<float> changed;
    Signal<> drag_ended;

protected:
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;

private:
    void follow(float x);

    float least_, most_, step_, value_, grip_radius_ = 8;
    StyleBox track_, filled_;
    Colour grip_ = {1, 1, 1, 1};
    float touched_ = 0;                                // where a finger came down
    bool dragged_ = false;
    bool waits_ = false;                               // for the finger to show whether it slides or scrolls
};

class ProgressBar : public Fluent<ProgressBar> {
public:
    explicit ProgressBar(float most = 1) : most_(most) { pointer(Pointer::Ignore); }

    float value() const { return value_; }
    void value(float value);
    float share() const;                               // 0..1
    ProgressBar& range(float least, float most);
    ProgressBar& look(const StyleBox& track, const StyleBox& filled);

    Signal<float> changed;
    Signal<> range_changed;

protected:
    void draw(Canvas& canvas) override;

private:
    float least_ = 0, most_, value_ = 0;
    StyleBox track_, filled_;
};
