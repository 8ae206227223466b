// What a node draws with. A recording is made when a redraw was asked for and replayed until the next one.
// Units of the node, y downward, angles clockwise from the right. Empty or degenerate shapes draw nothing.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"
#include "platform/text/Font.h"
#include "platform/textures/Texture.h"

#include <memory>
#include <span>

using Points = std::span<const Vec2>;
using Colours = std::span<const Colour>;

// Up to four strokes of one colour on top of each other, drawn as one: this is what neon is made of. From thin to wide;
// all but the first have soft edges.
struct Glow {
    float width[4] = {};
    float alpha[4] = {};
    friend bool operator==(const Glow&, const Glow&) = default;
};

// A box with a fill, borders, corners and an outer glow.
struct StyleBox {
    Colour fill = {0, 0, 0, 0};
    Colour border = {0, 0, 0, 0};
    float border_width[4] = {};                        // left, top, right, bottom
    float radius[4] = {};                              // top left, top right, bottom right, bottom left
    int corner_points = 8;                             // 1 cuts the corner straight
    float margin[4] = {};                              // inner room that a panel leaves: left, top, right, bottom
    Colour glow = {0, 0, 0, 0};
    float glow_size = 0;

    StyleBox& all_borders(float width) { for (float& w : border_width) w = width; return *this; }
    StyleBox& all_radii(float r) { for (float& x : radius) x = r; return *this; }
    StyleBox& all_margins(float m) { for (float& x : margin) x = m; return *this; }
    friend bool operator==(const StyleBox&, const StyleBox&) = default;
};

enum class Align { Begin, Center, End };
enum class Blend { Normal, Add };
enum class Joint : unsigned char { Round, Mitred };    // round ends with the first, square ones with the second

struct Recording;                                      // known to the renderer only

// Drawing made once and used in many places: buildings, ships, icons. Immutable.
class Picture {
public:
    Picture() = default;
    explicit operator bool() const { return recording_ != nullptr; }
    const std::shared_ptr<const Recording>& recording() const { return recording_; }

private:
    friend class Canvas;
    std::shared_ptr<const Recording> recording_;
};

class Canvas {
public:
    Canvas();
    ~Canvas();

    // Strokes: real widths from a fraction of a pixel, smooth, round joints, no darker spots where they bend.
    void line(Vec2 a, Vec2 b, const Colour& colour, float width = 1);
    void polyline(Points points, const Colour& colour, float width = 1, bool closed = false);
    void polyline(Points points, Colours colours, float width = 1, bool closed = false);
    void glow_line(Points points, const Colour& colour, const Glow& glow, bool closed = false);
    void segments(Points pairs, const Colour& colour, float width = 1);
    void dashed(Vec2 a, Vec2 b, float dash, const Colour& colour, float width = 1);
    void tapered(Points points, Colours colours, std::span<const float> widths);   // a tail with a round head
    void circle(Vec2 center, float radius, const Colour& colour, float width = 1);
    // Fewer than 24 give it corners.
    void arc(Vec2 center, float radius, float from, float to, const Colour& colour, float width = 1, int points = 0);
    void glow_arc(Vec2 center, float radius, float from, float to, const Colour& colour, const Glow& glow);
    void joints(Joint joint);                          // for the strokes that follow

    // Surfaces. A polygon may be concave; one that cannot be filled draws nothing and answers false.
    void rect(const Rect& rect, const Colour& colour, float rim = 0);   // further inside than `rim` a material may do less
    void rect_outline(const Rect& rect, const Colour& colour, float width = 1);
    void box(const StyleBox& box, const Rect& rect);
    void disc(Vec2 center, float radius, const Colour& colour);
    void disc(Vec2 center, float radius, const Colour& center_colour, const Colour& rim_colour);   // halos
    void ellipse(Vec2 center, float radius_x, float radius_y, const Colour& colour);
    bool polygon(Points points, const Colour& colour);
    bool polygon(Points points, Colours colours, Points uvs = {}, const Texture& texture = {});   // uvs 0..1 of the texture
    void mesh(Points points, std::span<const uint32_t> triangles, Colours colours, Points uvs = {}, const Texture& texture = {});

    void texture(const Texture& texture, const Rect& rect, const Colour& tint = {1, 1, 1, 1}, Blend blend = Blend::Normal);
    // Part in pixels; a negative size mirrors.
    void texture_part(const Texture& texture, const Rect& rect, const Rect& part, const Colour& tint = {1, 1, 1, 1});
    void texture_tiled(const Texture& texture, const Rect& rect, Vec2 tile, const Colour& tint = {1, 1, 1, 1});

    // Text stands on its baseline. With a width it is aligned inside it and cut with "…", without one at the point.
    // Outlines and glows come before the text. Half of an outline's width shows outside the letters.
    float text(const Font& font, Vec2 baseline, std::string_view text, float size, const Colour& colour,
               Align align = Align::Begin, float width = 0);
    void text_outline(const Font& font, Vec2 baseline, std::string_view text, float size, float outline,
                      const Colour& colour, Align align = Align::Begin, float width = 0);
    void text_glow(const Font& font, Vec2 baseline, std::string_view text, float size, float radius,
                   const Colour& colour, Align align = Align::Begin, float width = 0);

    void picture(const Picture& picture, const Transform& at = {}, const Colour& tint = {1, 1, 1, 1});

    // `push` is relative to what holds now and undone by `pop`; the other two are absolute.
    void push(Vec2 move, float turn = 0, Vec2 scale = {1, 1});
    void pop();
    void set_transform(const Transform& transform);
    void reset_transform();
    const Transform& transform() const;

    void filter(bool linear, bool repeat_x = false, bool repeat_y = false);   // for the textures that follow

    Picture finish();                                  // everything so far; the canvas is empty again
    std::shared_ptr<const Recording> take();           // the same for a node's own recording

private:
    struct Work;
    std::unique_ptr<Work> work_;
};
