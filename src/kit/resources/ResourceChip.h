// One resource in the top bar: its picture, how much there is and where it is heading. Jumps flash.
#pragma once
#include "base/palette.h"
#include "kit/Motion.h"

class ResourceChip : public Fluent<ResourceChip> {
public:
    explicit ResourceChip(const Text& resource = "metal");

    const Text& resource() const { return resource_; }
    void set_value(double amount);
    void set_rate(double per_minute);
    void set_compact(bool compact);
    void plus_room(bool kept);                         // at the right end of the lower line, for a button
    float fitting_letters() const;                     // the largest that have room for the amount
    void letters(float most) { redraw_with(letters_, most); }          // so that those side by side are alike

    static Texture sample(const Text& id);             // the painted picture of the few that the top bar shows
    static bool draw_sample(Canvas& canvas, const Text& id, const Rect& rect);   // false: there is no picture of it

protected:
    void step(double dt) override;
    void notified(Notice notice) override;
    void draw(Canvas& canvas) override;

private:
    struct Places;
    bool is_empty() const { return has_value_ && value_ < 0.5; }
    void draw_body(Canvas& canvas, const Places& places);
    Places places() const;
    Text amount(double of, const Places& places) const;
    void draw_amount(Canvas& canvas, const Places& places);
    void draw_trend(Canvas& canvas, const Places& places);

    Text resource_;
    Colour accent_, flash_colour_;
    bool compact_ = false, has_value_ = false, plus_ = false;
    double value_ = 0, rate_ = 0, flash_ = 0;
    float letters_ = 100;
    UiKit::Gliding shown_;
};
