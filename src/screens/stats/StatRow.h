// A figure with its name and, when it is a share of something, a bar below them.
#pragma once
#include "kit/hub/HubKit.h"

class StatRow : public Fluent<StatRow> {
public:
    StatRow(const Text& label, const Colour& accent);
    StatRow& value(const Text& value);
    StatRow& ratio(double ratio);                      // below 0: no bar
    void grow_in(double delay);

protected:
    float content_height(float) override;
    void draw(Canvas& canvas) override;

private:
    void draw_bar(Canvas& canvas) const;

    Text label_, value_;
    Colour accent_;
    double ratio_ = -1;
    float shown_ = 1;                                  // how much of the bar has grown
    Tween growth_;
};
