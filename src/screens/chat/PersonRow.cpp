#include "screens/chat/PersonRow.h"

#include "base/numbers.h"
#include "kit/hub/HubWidgets.h"
#include "screens/chat/EmojiText.h"

using namespace palette;
using HubKit::fs;
using HubKit::u;

namespace {

constexpr Colour SILVER = Colour::hex(0xc9d3e6);

}

float BotBadge::diameter_for(float font_px) { return std::max(8.0f, std::round(0.66f * font_px)); }

void BotBadge::draw_at(Canvas& canvas, Vec2 center, float diameter, float alpha, bool android) {
    const Colour silver = SILVER.with_alpha(alpha);
    const float r = diameter / 2;
    std::vector<Vec2> half;
    if (!android) {
        canvas.circle(center, r - 0.5f, silver, std::max(1.2f, 0.12f * diameter));
        for (int i = 0; i <= 12; ++i) half.push_back(center + Vec2::from_angle(float(PI) * (0.5f + float(i) / 12), r - 1.5f));
        canvas.polygon(half, silver);
        return;
    }
    for (int i = 0; i <= 12; ++i) half.push_back(center + Vec2{0, 0.35f * r} + Vec2::from_angle(float(PI) * (1 + float(i) / 12), r));
    canvas.polygon(half, silver);
    for (float side : {-1.0f, 1.0f}) {
        canvas.line(center + Vec2{side * 0.45f * r, -0.5f * r}, center + Vec2{side * 0.75f * r, -r}, silver,
                    std::max(1.0f, 0.1f * diameter));
        canvas.disc(center + Vec2{side * 0.4f * r, -0.05f * r}, 0.14f * r, GRAPHITE);
    }
}


PersonRow::Look PersonRow::of(const Person& person) {
    return {.avatar = person.avatar, .nick = person.nick, .line = person.about.empty() ? person.title : person.about,
            .watch = person.online ? Avatars::Watch::On : Avatars::Watch::Asleep, .played = person.is_bot, .android = person.in_clan};
}

PersonRow::PersonRow(const Look& look, float face) : look_(look), face_(face) {
    look_.line = EmojiText::read(look.line);
    accessible(look.nick, look.line);
}

void PersonRow::draw(Canvas& canvas) {
    const float side = u(face_), left = u(7), cy = height() / 2, x = left + side + u(10);
    const float level = look_.chosen ? 1 : 0, lit = std::max(level, 0.5f * hover());
    const bool asleep = look_.watch == Avatars::Watch::Asleep;
    if (look_.plate || lit > 0.02f) HubKit::glass(canvas, area().grown(-0.5f), 0.7f * level, hover(), u(9));
    if (look_.chosen) HubKit::light_bar_v(canvas, area(), u(8), level);
    Avatars::draw(canvas, look_.avatar, {left, cy - side / 2, side, side}, look_.icon.empty() ? look_.watch : Avatars::Watch::Unknown,
                  lit);
    if (!look_.icon.empty()) {
        const Vec2 corner = {left + side - u(5), cy + side / 2 - u(5)};
        canvas.disc(corner, u(10), GRAPHITE_2);
        canvas.circle(corner, u(9.5), look_.icon_colour.with_alpha(0.6f), 1);
        HubKit::draw_icon(canvas, look_.icon, {corner - Vec2{u(7), u(7)}, Vec2{u(14), u(14)}}, look_.icon_colour, 0.5f);
    }

    float right = width() - u(10);
    if (look_.unread > 0) HubKit::draw_unread(canvas, {right - u(10), cy + u(10)}, look_.unread);
    const float time = look_.right.empty() ? 0 : UiKit::FONT_MONO.width(look_.right, fs(11)) + u(8);
    if (time > 0) HubKit::draw_text(canvas, UiKit::FONT_MONO, right - time + u(8), cy - u(9), look_.right, fs(11), MUTED);

    const float size = fs(15), mark = look_.played ? BotBadge::diameter_for(size) : 0, room = right - time - x - mark - u(8);
    const Text nick = HubKit::ellipsize(UiKit::FONT_DISPLAY, look_.nick, size, room);
    const Colour colour = asleep ? MUTED : Avatars::name_colour(look_.avatar);
    const float end = x + HubKit::draw_text(canvas, UiKit::FONT_DISPLAY, x, cy - u(look_.line.empty() ? 0 : 9), nick, size, colour);
    if (mark > 0) BotBadge::draw_at(canvas, {end + u(6) + mark / 2, cy - u(look_.line.empty() ? 0 : 9)}, mark,
                                    asleep ? 0.4f : BotBadge::ALPHA, look_.android);
    if (look_.line.empty()) return;
    const float below = right - x - (look_.unread > 0 ? u(30) : 0);
    EmojiText::draw(canvas, UiKit::FONT_REGULAR, {x, cy + u(10) + HubKit::BASELINE * fs(12)},
                    HubKit::ellipsize(UiKit::FONT_REGULAR, look_.line, fs(12), below), fs(12),
                    asleep ? MUTED.with_alpha(0.7f) : HubKit::TEXT_SOFT);
}
