#include "screens/research/ResearchStrokes.h"

#include "base/numbers.h"
#include "kit/Shapes.h"

using namespace palette;

namespace {

constexpr float TOP = float(-PI / 2);
constexpr float OVER_GLASS = 0.32f;                    // the glass below shows through the fill

}


void ResearchStrokes::ring(Canvas& canvas, Vec2 center, float radius, double share, const Colour& colour, float width) {
    canvas.circle(center, radius, LINE, width);
    constexpr double SEEN = 300;                       // steps round the ring that can be told apart
    share = std::floor(share * SEEN) / SEEN;
    if (share <= 0) return;
    canvas.arc(center, radius, TOP, TOP + float(TAU * std::min(share, 1.0)), colour, width, 40);
}

void ResearchStrokes::bar(Canvas& canvas, const Rect& track, double share) {
    canvas.rect(track, LINE.with_alpha(0.9f));
    canvas.rect({track.x, track.y, track.w * float(clamp(share, 0.0, 1.0)), track.h}, CYAN);
}

void ResearchStrokes::plate(Canvas& canvas, const Rect& area, const Plate& plate) {
    Rect inner = area.grown(-1.5f);
    std::vector<Vec2> outline = UiKit::chamfer(inner, plate.cut);
    canvas.polygon(outline, plate.fill.faded(OVER_GLASS));
    canvas.line({inner.x + plate.cut, inner.y + 1}, {inner.right() - plate.cut, inner.y + 1}, WHITE.with_alpha(0.07f), 1);
    if (plate.glow > 0) UiKit::draw_glow_outline(canvas, outline, plate.edge, plate.width, plate.glow, plate.layers);
    else canvas.polyline(outline, plate.edge, plate.width, true);
}
