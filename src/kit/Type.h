// Fonts and sizes by what a text is for.
#pragma once
#include "base/palette.h"
#include "platform/widgets/Label.h"

namespace UiKit {

enum class Role : unsigned char { H1, H2, Title, Body, Caption, Mono };

inline constexpr Font FONT_REGULAR{FontRole::Regular};
inline constexpr Font FONT_BOLD{FontRole::Bold};
inline constexpr Font FONT_DISPLAY{FontRole::Display};
inline constexpr Font FONT_MONO{FontRole::Mono};
inline constexpr Font FONT_LOGO{FontRole::Logo};

float font_size(Role role);                            // in units; on phones as many pixels as it takes to read it
Font font_for(Role role);
Font font_tracked(const Font& base, float spacing);    // spacing counts whole units

TextStyle text_style(Role role, const Colour& colour = palette::WHITE);
Label& style_label(Label& label, Role role = Role::Body, const Colour& colour = palette::WHITE);
Label& style_header(Label& label, Role role = Role::H2, const Colour& colour = palette::WHITE);   // capitals, once
Label& glow_text(Label& label, const Colour& colour, float strength = 1);

StyleBox aubergine_style(float radius = 10, float alpha = 0.82f);

}
