// How far something is: a segmented bar that rolls to a new value, flashes when full and can say how long it takes.
#pragma once
#include "base/palette.h"
#include "kit/Motion.h"

class NeonProgress : public Fluent<NeonProgress> {
public:
    enum Variant : unsigned char { Thin, Normal, Large };
    enum class LabelPlace : unsigned char { None, Inside, Right };

    explicit NeonProgress(const Colour& accent = palette::CYAN, Variant variant = Normal);
    static float height_for(Variant variant);

    NeonProgress& accent(const Colour& accent) { return redraw_with(accent_, accent); }
    NeonProgress& cut(float cut) { return redraw_with(cut_, cut); }
    NeonProgress& sheen(bool on) { sheen_ = on; return *this; }
    NeonProgress& label(const Text& text, LabelPlace place);
    NeonProgress& range(double least, double most);
    NeonProgress& value(double value);
    NeonProgress& time_left(double seconds = -1);      // shows a time instead of a label; negative: what is missing to the end
    double value() const { return value_; }
    double ratio() const;

protected:
    void build() override;
    void step(double dt) override;
    void notified(Notice notice) override;
    void draw(Canvas& canvas) override;

private:
    struct Bar;
    bool in_progress() const;
    void arm_sheen();
    void look_again();
    Text label_shown() const;
    Colour fill_colour() const;
    void draw_fill(Canvas& canvas, const Bar& bar);
    void draw_sheen(Canvas& canvas, const Rect& fill);
    void draw_label(Canvas& canvas, const Bar& bar);

    Colour accent_;
    Variant variant_;
    float cut_ = 6;
    bool sheen_ = true, timed_ = false;
    Text label_;
    LabelPlace place_ = LabelPlace::None;
    double least_ = 0, most_ = 1, value_ = 0, time_left_ = -1;
    UiKit::Gliding shown_;
    double drawn_ = -1, flash_ = 0, sweep_ = -1;
    Timer next_sheen_;
};
