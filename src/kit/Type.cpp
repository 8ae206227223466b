#include "kit/Type.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"

#include <cmath>

namespace UiKit {

namespace {

struct Size {
    float desktop, phone, tracking;
};

constexpr Size SIZES[] = {
    {24, 20, 0.6f},                                    // H1
    {19, 16, 0.4f},                                    // H2
    {15, 14, 0.2f},                                    // Title
    {14, 14, 1.2f},                                    // Body
    {12, 12, 0.4f},                                    // Caption
    {14, 14, 1.2f},                                    // Mono
};
constexpr float SMALLEST = 10;

const Size& size_of(Role role) { return SIZES[size_t(role)]; }

}

float font_size(Role role) {
    if (!is_handheld()) return size_of(role).desktop;
    return std::max(SMALLEST, std::round(px(size_of(role).phone)));
}

Font font_for(Role role) {
    switch (role) {
        case Role::H1:
        case Role::H2:
        case Role::Title: return FONT_DISPLAY;
        case Role::Mono: return FONT_MONO;
        default: return FONT_REGULAR;
    }
}

Font font_tracked(const Font& base, float spacing) { return {base.role, std::round(spacing), base.slant}; }

TextStyle text_style(Role role, const Colour& colour) { return {font_for(role), font_size(role), colour}; }

// A text takes no press away from the card or notice that it stands on, unless it was made a link.
Label& style_label(Label& label, Role role, const Colour& colour) {
    if (label.pointer() == Pointer::Automatic) label.pointer(Pointer::Ignore);
    return label.style(text_style(role, colour));
}

Label& style_header(Label& label, Role role, const Colour& colour) {
    label.text(capitals(label.text()));
    return label.style({font_tracked(FONT_DISPLAY, size_of(role).tracking), font_size(role), colour});
}

Label& glow_text(Label& label, const Colour& colour, float strength) {
    TextStyle style = label.style();
    style.font = FONT_DISPLAY;
    style.colour = strength < 0.5f ? palette::WHITE : colour;
    style.glow = colour.with_alpha(0.55f * strength);
    style.glow_size = std::trunc(6 * strength);
    return label.style(style);
}

StyleBox aubergine_style(float radius, float alpha) {
    StyleBox box;
    box.fill = palette::AUBERGINE.with_alpha(alpha);
    box.border = palette::AUBERGINE_EDGE.with_alpha(0.55f);
    return box.all_radii(radius).all_borders(1);
}

}
