#include "screens/tutorial/SpeakerBadge.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Shapes.h"
#include "kit/Type.h"

void SpeakerBadge::speaker(const Text& name, const Colour& colour) {
    letter_ = name.empty() ? Text("?") : capitals(text::cut(name, 0, 1));
    colour_ = colour;
    redraw();
}

void SpeakerBadge::draw(Canvas& canvas) {
    if (width() <= 2 || height() <= 2) return;

    Rect frame = area().grown(-1);
    auto outline = UiKit::chamfer(frame, std::min(frame.w, frame.h) / 4);
    canvas.polygon(outline, colour_.with_alpha(0.16f));
    canvas.polyline(outline, colour_.with_alpha(0.85f), 1.5f, true);

    const Font& font = UiKit::FONT_DISPLAY;
    float size = height() / 2, baseline = frame.center().y + (font.ascent(size) - font.descent(size)) / 2;
    canvas.text(font, {0, baseline}, letter_, size, colour_, Align::Center, width());
}
