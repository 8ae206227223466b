// How far something is: a lit row of segments that glides to a new value and flashes when it is full. It may say above what it
// measures, beside it how long it still takes, and mark the steps on the way.
#pragma once
#include "base/palette.h"
#include "kit/Motion.h"

class NeonProgress : public Fluent<NeonProgress> {
public:
    explicit NeonProgress(const Colour& accent = palette::NEON_BLUE, float thickness = 10);    // in kit units

    NeonProgress& range(double least, double most);    // 0 to 1 unless told
    NeonProgress& value(double value);
    double value() const { return value_; }
    double ratio() const;

    NeonProgress& accent(const Colour& accent) { return redraw_with(accent_, accent); }
    NeonProgress& dim(bool dim) { return redraw_with(dim_, dim); }
    NeonProgress& lime_on_full(bool lime) { return redraw_with(lime_on_full_, lime); }
    NeonProgress& caption(const Text& caption) { return refit_with(caption_, caption); }       // above it, at the left
    NeonProgress& amount(const Text& amount) { return redraw_with(amount_, amount); }          // above it, at the right
    NeonProgress& time_left(double seconds);
    NeonProgress& marks(std::vector<float> places, std::vector<bool> done);
    NeonProgress& line(float at) { return redraw_with(line_, at); }                            // across it; below 0: none

protected:
    float content_width() override;
    float content_height(float width) override;
    void build() override;
    void step(double dt) override;
    void notified(Notice notice) override;
    void draw(Canvas& canvas) override;

private:
    bool in_progress() const;
    void arm_sheen();
    void look_again();
    void draw_texts(Canvas& canvas, float baseline) const;
    void draw_fill(Canvas& canvas, const Rect& track) const;
    void draw_sheen(Canvas& canvas, const Rect& fill) const;
    void draw_segments(Canvas& canvas, const Rect& track) const;
    void draw_marks(Canvas& canvas, const Rect& track) const;

    Colour accent_;
    float thickness_, line_ = -1;
    bool dim_ = false, lime_on_full_ = true;
    Text caption_, amount_, time_;
    std::vector<float> marks_;
    std::vector<bool> done_;
    double least_ = 0, most_ = 1, value_ = 0;
    UiKit::Gliding shown_;
    double drawn_ = -1, flash_ = 0, sweep_ = -1;
    Timer next_sheen_;
};
