// A thousand signs in a script that nobody reads. They stand faintly on panels and between the stars; every two minutes
// a few of those in sight light up in one colour.
#pragma once
#include "base/colour.h"
#include "base/random.h"
#include "platform/tree/Node.h"

#include <vector>

namespace AlienGlyphs {

constexpr int COUNT = 1000;
using Strokes = std::vector<std::vector<Vec2>>;        // in the unit square

const Strokes& strokes(int id);
int acquire();                                         // a free one, or -1; each has one bearer at a time
void release(int id);
bool is_lite();                                        // phones and background: thinner halos

}

class GlyphMark : public Fluent<GlyphMark> {
public:
    explicit GlyphMark(float side = 12);

    void ignite(const Colour& colour, double seconds = 30);
    bool is_glowing() const { return glowing_; }
    int glyph() const { return glyph_; }

    static double envelope(double time, double whole, double rise, double fall);
    static void attach_corners(Node& panel, int count = 2, float side = 11);   // seen on panels of 160 and more
    static void scatter(Node& background, int count, float side = 12);         // the middle stays clear

protected:
    void entered() override;
    void leaving() override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    int glyph_ = -1;
    bool glowing_ = false, still_ = false;
    Colour colour_;
    float strength_ = 0, phase_ = 0;
    double time_ = 0, whole_ = 0, waited_ = 0;
};

// Chooses who lights up next.
namespace GlyphPulse {

struct Step {
    GlyphMark* mark;
    Colour colour;
    double delay;
};
Colour next_color();
std::vector<Step> plan(std::vector<GlyphMark*> candidates, Random& random);

}
