// A compact tab to filter by: icon, label and a count. On narrow windows the icon alone, the rest in its tooltip.
#pragma once
#include "base/palette.h"
#include "platform/widgets/Button.h"

class NeonTab : public Fluent<NeonTab, Button> {
public:
    explicit NeonTab(const Text& icon = {}, const Text& label = {}, const Text& count = {});

    NeonTab& label(const Text& label);
    NeonTab& count(const Text& count);
    NeonTab& icon(const Text& icon) { icon_ = icon; refit(); return *this; }
    NeonTab& accent(const Colour& accent) { return redraw_with(accent_, accent); }
    NeonTab& active(bool active);
    bool active() const { return active_; }
    NeonTab& dim(bool dim) { return redraw_with(dim_, dim); } // there is nothing behind it
    NeonTab& look(float font_size, float cut = 6, float least_height = 36);

protected:
    void build() override;
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    void notified(Notice notice) override;
    Text tooltip_at(Vec2 point) const override;

private:
    float text_width() const;
    bool chosen() const { return active_ || on(); }
    Text all_text() const;
    void refit();
    void check_narrow();
    void underline();

    Text icon_, label_, count_;
    Colour accent_ = palette::NEON_BLUE;
    bool active_ = false, dim_ = false, icon_only_ = false;
    float font_size_ = 14, cut_ = 6, least_height_ = 36, grown_ = 1;
    Tween growing_;
};
