#include "kit/widgets/NeonEmoji.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "base/terms.h"
#include "base/text.h"
#include "kit/Motion.h"
#include "kit/pictures/IconLib.h"

#include <unordered_map>

namespace {

Catalogue table("data/emoji.json");

enum class Move : unsigned char { None, Pulse, Spin, Bob, Blink, Shake, Orbit };
constexpr std::array MOVES{"none", "pulse", "spin", "bob", "blink", "shake", "orbit"};

struct Emoji {
    Colour accent;
    Move move = Move::None;
    float phase = 0;                                   // so that neighbours do not move in step
    StrokeShape shape;
};

Colour accent_of(const Text& name) {
    static const std::pair<const char*, Colour> NAMES[] = {
        {"LIME", palette::LIME},       {"CYAN", palette::CYAN},     {"ORANGE", palette::ORANGE},
        {"LILAC", palette::LILAC},     {"MAGENTA", palette::MAGENTA}, {"COSMIC", palette::COSMIC},
        {"RED", palette::RED},         {"MUTED", palette::MUTED},   {"WHITE", palette::WHITE},
    };
    for (auto& [known, colour] : NAMES)
        if (name == known) return colour;
    return Colour::from(name, palette::WHITE);
}

const Emoji* find(const Text& id) {
    static std::unordered_map<std::string, Emoji> made;
    if (auto known = made.find(std::string(id.view())); known != made.end()) return &known->second;

    List entry = table().list(id);
    if (entry.empty()) return nullptr;
    float phase = float(hash_text(id) % 1000) * 0.01f;
    Emoji emoji{accent_of(entry.at(0)), named(MOVES, entry.at(1).view(), Move::None), phase, StrokeShape::of(entry.at(2))};
    return &made.emplace(std::string(id.view()), std::move(emoji)).first->second;
}

// How the whole picture stands at a moment.
struct Pose {
    Vec2 center;
    float side, turn = 0, scale = 1, opacity = 1;

    Pose(const Emoji& emoji, const Rect& rect, double time, bool animate) : center(rect.center()), side(std::min(rect.w, rect.h)) {
        float t = float(time), phase = emoji.phase;
        switch (animate ? emoji.move : Move::None) {
            case Move::Pulse: scale = 1 + 0.06f * std::sin(2.2f * t + phase); break;
            case Move::Spin: turn = 0.9f * t + phase; break;
            case Move::Bob: center.y -= 0.04f * side * std::sin(2.6f * t + phase); break;
            case Move::Blink: opacity = 0.88f + 0.12f * (0.5f + 0.5f * std::sin(1.4f * t + phase)); break;
            case Move::Shake: center.x += 0.03f * side * std::sin(14 * t + phase); break;
            default: break;
        }
    }
};

void draw_picture(Canvas& canvas, const Texture& picture, const Rect& rect, float glow) {
    float side = std::min(rect.w, rect.h);
    float grey = clamp(0.72f + 0.28f * glow, 0.6f, 1.0f);
    canvas.texture(picture, {rect.center() - Vec2{side, side} / 2, {side, side}}, {grey, grey, grey});
}

}


const List& NeonEmoji::ids() {
    static const List all = [] {
        List ids;
        for (auto [id, entry] : table()) ids.append(id);
        return ids;
    }();
    return all;
}

bool NeonEmoji::has(const Text& id) { return table().has(id); }

Colour NeonEmoji::accent(const Text& id) {
    const Emoji* emoji = find(id);
    return emoji ? emoji->accent : palette::WHITE;
}

List NeonEmoji::strokes(const Text& id) { return table().list(id).at(2); }

void NeonEmoji::draw(Canvas& canvas, const Text& id, const Rect& rect, double time, bool animate, float glow) {
    if (Texture picture = IconLib::peek_emoji(id)) return draw_picture(canvas, picture, rect, glow);

    const Emoji* emoji = find(id);
    if (!emoji) return;

    Pose pose(*emoji, rect, time, animate);
    float width = std::max(1.2f, 0.07f * pose.side);
    Colour colour = emoji->accent.with_alpha(pose.opacity);
    draw_strokes(canvas, emoji->shape, {pose.center, pose.side * pose.scale, pose.turn}, colour,
                 {{width, 2.6f * width, 4.2f * width}, {1, 0.16f * glow, 0.08f * glow}});

    if (animate && emoji->move == Move::Orbit) {
        canvas.disc(pose.center + Vec2::from_angle(2 * float(time) + emoji->phase, 0.38f * pose.side), 1.1f * width, palette::WHITE);
    }
}
