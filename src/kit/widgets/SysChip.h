// A small labelled chip with an accent and an optional icon.
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"

class SysChip : public Fluent<SysChip> {
public:
    explicit SysChip(const Text& text = {}, const Colour& accent = palette::CYAN, const Text& emoji = {});

    const Text& text() const { return text_; }
    SysChip& text(const Text& text);
    SysChip& accent(const Colour& accent) { return redraw_with(accent_, accent); }
    SysChip& emoji(const Text& emoji) { return refit_with(emoji_, emoji); }

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    float font_size() const;
    float icon_size() const;

    Text text_, emoji_;
    Colour accent_;
};
