// Lies over a resource of the top bar: how full its store is, and a plus where more can be had.
#pragma once
#include "kit/resources/ResourceChip.h"

class HudChipOverlay : public Fluent<HudChipOverlay> {
public:
    static HudChipOverlay& attach(ResourceChip& chip, const Text& resource, bool with_plus = false);
    HudChipOverlay(const Text& resource, bool with_plus);

    void refresh();
    bool capacity_hit(Vec2 point) const;               // on the bar of a store that is nearly full
    bool plus_hit(Vec2 point) const;

protected:
    void draw(Canvas& canvas) override;

private:
    Rect plus_rect() const;
    void draw_fill(Canvas& canvas) const;
    void draw_plus(Canvas& canvas) const;

    Text resource_;
    bool plus_;
    double fill_ = -1;                                 // as last drawn; below 0: no bar
};
