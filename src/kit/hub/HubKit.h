// The kit of the headquarters and of all panels that look like it: sizes that follow the window, panes of dark glass
// with a bar of light, icons and texts. HubParts.h has the small widgets, HubCards.h cards, rows and navigation;
// HubWidgets.h builds whole panels in few lines.
//
// All screens share one button (NeonButton), one icon (NeonIcon), one bar (NeonProgress) and one chip (Chip).
#pragma once
#include "kit/Motion.h"
#include "kit/Type.h"
#include "kit/widgets/NeonButton.h"

namespace HubKit {

inline constexpr Colour GLASS = {0.015f, 0.04f, 0.09f, 0.64f};         // at rest
inline constexpr Colour GLASS_ON = {0.035f, 0.12f, 0.25f, 0.72f};      // chosen
inline constexpr Colour EDGE = {0.2f, 0.28f, 0.44f, 0.55f};
inline constexpr Colour TEXT_SOFT = Colour::hex(0xb7c2dc);
inline constexpr Colour TRACK = {0.02f, 0.035f, 0.08f, 0.95f};         // under a bar


// Sizes. On phones and small windows units grow, so that things keep their size on the screen.
bool compact();
float u(double length);
float fs(double size);                                 // of a font; never smaller than asked for


// Colours.
Colour rovideze(int level = 1);                        // the sapphire accent: 0 deep, 1, 2 bright
struct Tone { Colour fill, edge, text, icon; };
Tone tone_colors(const Text& tone);                    // "lit", "dim", "gold" or "rose", else at rest


// Drawing. `level` says how much a thing is lit, from 0 at rest to 1 when it is chosen.
float glass(Canvas& canvas, const Rect& rect, float level = 0, float hover = 0, float radius = -1);   // the radius used
void light_bar(Canvas& canvas, const Rect& rect, float radius, float level);       // along the bottom
void light_bar_v(Canvas& canvas, const Rect& rect, float radius, float level);     // along the left edge
void rounded(Canvas& canvas, const Rect& rect, const Colour& fill, float radius, const Colour& glow = {0, 0, 0, 0}, float glow_size = 0);
void chevron(Canvas& canvas, Vec2 center, float arm, bool down, const Colour& colour, float width);

Texture tex(const Text& id);                           // the painted picture of "shop.crate" or "res.metal"
Texture painted(const Text& id);                       // also of plain ids: "metal", "crate"
bool has_icon(const Text& id);                         // painted or drawn
void draw_icon(Canvas& canvas, const Text& id, const Rect& rect, const Colour& colour = palette::NEON_BLUE, float glow = 0.6f);
void draw_glyph(Canvas& canvas, const Text& id, const Texture& picture, const Rect& rect, const Colour& colour = palette::NEON_BLUE,
                float glow = 0.6f, bool dim = false);  // the picture, else the line icon; resources keep their own colours


// Texts on one line, centred on `cy`.
inline constexpr float BASELINE = 0.36f;               // of the size, below the middle
float draw_text(Canvas& canvas, const Font& font, float x, float cy, const Text& text, float size, const Colour& colour);   // its width
void draw_centered(Canvas& canvas, const Font& font, Vec2 center, const Text& text, float size, const Colour& colour);
float fit_size(const Font& font, const Text& text, float size, float room, float least = 9);
Text ellipsize(const Font& font, const Text& text, float size, float room);
Text badge_text(int64_t count);                        // "99+" from a hundred on
void draw_unread(Canvas& canvas, Vec2 at, int64_t count, Align align = Align::Center);     // how much is new


// Made in one call, as children of `in`.
Label& label(Node& in, const Text& text, float size = 13, const Colour& colour = palette::WHITE, bool mono = false);
Label& note(Node& in, const Text& text, const Colour& colour = TEXT_SOFT);         // breaks into lines
NeonButton& btn(Node& in, const Text& text = {}, const Text& icon = {}, bool primary = false, bool expand = false);
NeonButton& cta(NeonButton& button);                   // the one thing to do next
NeonButton& claim_button(Node& in, const Text& text, std::function<void()> press = {}, const Text& icon = {});

}
