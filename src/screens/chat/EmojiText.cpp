#include "screens/chat/EmojiText.h"

#include "base/text.h"
#include "kit/hub/HubKit.h"
#include "kit/widgets/NeonEmoji.h"
#include "platform/text/Typeset.h"
#include "rules/chat/EmojiCodes.h"

Text EmojiText::read(const Text& message) {
    return EmojiCodes::replace(message, [](const Text& id) {
        std::string picture;
        text::put(picture, FIRST_PICTURE + char32_t(NeonEmoji::ids().find(id)));
        return Text(picture);
    });
}

void EmojiText::draw(Canvas& canvas, const Font& font, Vec2 baseline, const Text& read, float size, const Colour& colour) {
    canvas.text(font, baseline, read, size, colour);
    const float side = PICTURE_SIDE * size, top = baseline.y - HubKit::BASELINE * size - side / 2;
    const auto line = typeset(font.role, read);
    for (const PlacedGlyph& glyph : line->glyphs)
        if (is_picture(glyph.character))
            NeonEmoji::draw(canvas, NeonEmoji::ids().at(glyph.character - FIRST_PICTURE), {baseline.x + glyph.x * size, top, side, side},
                            0, false, 0.6f);
}
