// The few shapes and strokes of light that everything neon is drawn with. Outlines run clockwise and are not closed.
#pragma once
#include "base/palette.h"
#include "platform/canvas/Canvas.h"

#include <vector>

namespace UiKit {

enum Corner : int { CUT_TL = 1, CUT_TR = 2, CUT_BR = 4, CUT_BL = 8, CUT_DIAG = 5, CUT_ALL = 15 };

inline constexpr float ROUNDING = 0.85f;                           // radius of a rounded corner, for each unit of its cut
std::vector<Vec2> chamfer(const Rect& rect, float cut);            // all corners rounded
std::vector<Vec2> bevel(const Rect& rect, float cut, int corners = CUT_ALL);   // these corners cut straight

void draw_bevel_box(Canvas& canvas, const Rect& rect, const Colour& fill, const Colour& edge, float cut = 6,
                    float width = 1.2f, float glow = 0, int corners = CUT_ALL);
StyleBox bevel_style(const Colour& fill, const Colour& edge, float cut = 6, float border = 1);

void draw_glow_outline(Canvas& canvas, Points outline, const Colour& colour, float width = 1.5f, float glow = 1, int layers = 4);
void draw_glow_line(Canvas& canvas, Vec2 a, Vec2 b, const Colour& colour, float width = 2, float glow = 1);
void draw_glow_circle(Canvas& canvas, Vec2 center, float radius, const Colour& colour, float glow = 1);
void draw_white_tick(Canvas& canvas, Vec2 at, float length = 18, float thickness = 4, const Colour& colour = palette::WHITE);

// Every character stands on its own width, so that numbers and codes line up.
float draw_spaced(Canvas& canvas, const Font& font, Vec2 baseline, std::string_view text, float size, const Colour& colour,
                  float spacing = 1.5f);
float spaced_width(const Font& font, std::string_view text, float size, float spacing = 1.5f);

}
