// Shades the edges of a scroll area on phones while there is more beyond them.
#pragma once
#include "platform/layout/Scroll.h"
#include "screens/research/TextScale.h"

class ScrollFade : public Fluent<ScrollFade> {
public:
    explicit ScrollFade(Scroll& scroll) : scroll_(&scroll) { pointer(Pointer::Ignore); }

protected:
    void build() override {
        scroll_->scrolled.connect(this, [this] { redraw(); });
        scroll_->range_changed.connect(this, [this] { redraw(); });
    }
    void draw(Canvas& canvas) override;

private:
    Handle<Scroll> scroll_;
};
