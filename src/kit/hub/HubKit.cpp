#include "kit/hub/HubKit.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "kit/PhoneSizes.h"
#include "kit/pictures/IconLib.h"
#include "kit/resources/ResourceChip.h"
#include "kit/widgets/NeonIcon.h"
#include "rules/core/Sim.h"

using namespace palette;

namespace HubKit {

namespace {

constexpr float COMPACT_SCALE = 0.95f;

// Where nobody has painted a picture, "res.metal" is drawn as the line icon "metal", and these as what they resemble.
Text line_icon(const Text& id) {
    static const Record alike = {
        {"doctrine.economy", "doctrine_economy"}, {"doctrine.balance", "handshake"}, {"doctrine.military", "doctrine_military"},
        {"tech.points", "research"}, {"eco.income", "trade"}, {"state.scanned", "scan"},
        {"npc.talk", "chat"}, {"shop.gift_box", "gift"}, {"shop.chest", "crate"},
        {"hub.goal", "flag"}, {"ui.leaderboard", "trophy"}, {"flt.battle", "sword"},
        {"nav.shipyard", "ship"}, {"state.shielded", "shield"},
        {"state.buff", "bolt"}, {"ui.history", "journal"}, {"ui.play", "arrow"}};
    if (NeonIcon::has(id)) return id;
    Text last = text::has(id, ".") ? text::cut(id, text::find(id, ".") + 1) : id;
    return alike.text(id, last);
}

// A lone sign, such as "‹", stands for an icon and is as large as one. In Japanese whole words are as short.
bool is_sign(std::string_view text) { return text::length(text) == 1 && text::next(text) < 0x2e80; }

}

// --- sizes and colours

bool compact() { return UiKit::is_phone() || UiKit::px(COMPACT_SCALE) > 1; }

float u(double length) { return compact() ? UiKit::px(float(length)) : float(length); }

float fs(double size) {
    const float least = UiKit::is_handheld() ? 11 : 0;  // pixels that can be read
    return compact() ? std::max(float(size), std::ceil(UiKit::px(std::max(0.92f * float(size), least)))) : float(size);
}

Colour rovideze(int level) {
    if (level == 0) return NEON_BLUE.darkened(0.3f);
    return level == 2 ? NEON_BLUE.mix(CYAN, 0.45f) : NEON_BLUE;
}

Tone tone_colors(const Text& tone) {
    if (tone == "lit") return {NEON_BLUE.with_alpha(0.22f), rovideze(2).with_alpha(0.85f), CYAN, CYAN};
    if (tone == "dim") return {GLASS.with_alpha(0.6f), EDGE.with_alpha(0.5f), MUTED, MUTED};
    if (tone == "rose") return {RED.with_alpha(0.1f), RED.with_alpha(0.65f), RED, RED};
    if (tone == "gold") return {ORANGE.with_alpha(0.1f), ORANGE.with_alpha(0.65f), ORANGE, ORANGE};
    return {GLASS, EDGE, WHITE, rovideze(2)};
}

// --- drawing

void rounded(Canvas& canvas, const Rect& rect, const Colour& fill, float radius, const Colour& glow, float glow_size) {
    StyleBox box;
    box.fill = fill;
    box.all_radii(radius);
    box.glow = glow;
    box.glow_size = glow_size;
    canvas.box(box, rect);
}

float glass(Canvas& canvas, const Rect& rect, float level, float hover, float radius) {
    if (radius < 0) radius = std::min(0.3f * rect.h, u(10));
    StyleBox box;
    box.fill = GLASS.mix(GLASS_ON, clamp(0.85f * level + 0.3f * hover, 0.0f, 1.0f));
    box.border = EDGE.mix(NEON_BLUE.with_alpha(0.95f), clamp(level + 0.4f * hover, 0.0f, 1.0f));
    box.all_borders(1).all_radii(std::floor(radius));
    if (level > 0.02f) {
        box.glow = NEON_BLUE.with_alpha(0.3f * level);
        box.glow_size = std::floor(u(7) * level);
    }
    canvas.box(box, rect);
    return radius;
}

void light_bar(Canvas& canvas, const Rect& rect, float radius, float level) {
    if (level <= 0.02f) return;
    float y = rect.bottom() - 1.5f;
    UiKit::draw_glow_line(canvas, {rect.x + radius + 2, y}, {rect.right() - radius - 2, y}, rovideze(2).with_alpha(level), 2, 0.7f * level);
}

void light_bar_v(Canvas& canvas, const Rect& rect, float radius, float level) {
    if (level <= 0.02f) return;
    float x = rect.x + 2;
    UiKit::draw_glow_line(canvas, {x, rect.y + radius}, {x, rect.bottom() - radius}, rovideze(2).with_alpha(level), 2.4f, 0.8f * level);
}

void chevron(Canvas& canvas, Vec2 center, float arm, bool down, const Colour& colour, float width) {
    Vec2 points[] = {{-arm / 2, -arm}, {arm / 2, 0}, {-arm / 2, arm}};
    for (Vec2& point : points) point = center + (down ? Vec2{-point.y, point.x} : point);
    canvas.polyline(points, colour, width);
}

Texture tex(const Text& id) { return text::has(id, ".") && IconLib::has(id) ? IconLib::texture(id) : Texture(); }

Texture painted(const Text& id) {
    if (id.empty()) return {};
    if (IconLib::has_emoji(id)) return IconLib::load_file(IconLib::emoji_file(id));
    return tex(text::has(id, ".") ? id : "res." + id);
}

bool has_icon(const Text& id) { return IconLib::has(id) || NeonIcon::has(line_icon(id)); }

void draw_icon(Canvas& canvas, const Text& id, const Rect& rect, const Colour& colour, float glow) {
    float side = std::min(rect.w, rect.h);
    NeonIcon::draw_icon(canvas, line_icon(id), {rect.center() - Vec2{side, side} / 2, Vec2{side, side}}, colour, glow);
}

void draw_glyph(Canvas& canvas, const Text& id, const Texture& picture, const Rect& rect, const Colour& colour, float glow, bool dim) {
    float alpha = dim ? 0.5f : 1;
    if (picture) return canvas.texture(picture, rect, {1, 1, 1, alpha});
    if (text::starts(id, "res.") || Sim::is_resource(id)) {
        Text resource = text::starts(id, "res.") ? text::cut(id, 4) : id;
        if (Texture art = ResourceChip::sample(resource)) return canvas.texture(art, rect, {1, 1, 1, alpha});
        if (!dim && ResourceChip::draw_sample(canvas, resource, rect)) return;
    }
    draw_icon(canvas, id, rect, colour.with_alpha(alpha), dim ? 0 : glow);
}

// --- texts

float draw_text(Canvas& canvas, const Font& font, float x, float cy, const Text& text, float size, const Colour& colour) {
    return canvas.text(font, {x, cy + BASELINE * size}, text, size, colour);
}

void draw_centered(Canvas& canvas, const Font& font, Vec2 center, const Text& text, float size, const Colour& colour) {
    draw_text(canvas, font, center.x - font.width(text, size) / 2, center.y, text, size, colour);
}

float fit_size(const Font& font, const Text& text, float size, float room, float least) {
    while (size > least && font.width(text, size) > room) --size;
    return size;
}

Text ellipsize(const Font& font, const Text& text, float size, float room) {
    return room <= 0 ? text : shorten(font, size, text, room);
}

Text badge_text(int64_t count) { return count < 100 ? fmt("%d", count) : Text("99+"); }

void draw_unread(Canvas& canvas, Vec2 at, int64_t count, Align align) {
    const Text text = badge_text(count);
    const float size = fs(11), height = std::round(u(18)), width = std::max(UiKit::FONT_MONO.width(text, size) + u(10), height);
    const Rect capsule = {align == Align::End ? at.x - width : at.x - width / 2, at.y - height / 2, width, height};
    rounded(canvas, capsule, NEON_LIME, height / 2);
    draw_centered(canvas, UiKit::FONT_MONO, capsule.center(), text, size, GRAPHITE);
}

// --- made in one call

Label& label(Node& in, const Text& text, float size, const Colour& colour, bool mono) {
    auto& label = in.add<Label>(text);
    label.font(mono ? UiKit::FONT_MONO : UiKit::FONT_REGULAR).font_size(fs(size)).colour(colour).pointer(Pointer::Ignore);
    return label;
}

Label& note(Node& in, const Text& text, const Colour& colour) {
    return UiKit::style_label(in.add<Label>(text).wrap().expand_x(), UiKit::Role::Body, colour).font_size(fs(13));
}

NeonButton& btn(Node& in, const Text& text, const Text& icon, bool primary, bool expand) {
    const float high = std::round(std::max(u(40), 38.0f));
    auto& button = in.add<NeonButton>(text, primary ? NeonButton::Primary : NeonButton::Ghost, NEON_BLUE);
    button.cut(8).text_size(is_sign(text) ? u(20) : fs(14)).least_height(high).min_width(high);
    button.side_room(u(14) - 12).accessible(text);
    if (!icon.empty()) button.emoji(icon, u(18));
    return expand ? button.expand_x() : button;
}

NeonButton& cta(NeonButton& button) {
    UiKit::set_cta(&button.variant(NeonButton::Primary));
    return button;
}

NeonButton& claim_button(Node& in, const Text& text, std::function<void()> press, const Text& icon) {
    auto& button = btn(in, text, icon, true).accent(NEON_LIME).min_width(u(120));
    if (press) button.pressed.connect(&button, std::move(press));
    return button;
}

}
