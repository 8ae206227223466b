#include "screens/planetary_ops/CommandKit.h"

#include "base/numbers.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Surfaces.h"
#include "kit/Type.h"
#include "platform/textures/Image.h"
#include "screens/planetary_ops/FieldBrush.h"

namespace CommandKit {

Panel& surface(Panel& panel, float room) {
    panel.style(UiKit::bevel_style({0, 0, 0, 0}, Colour::hex(0x54788a), 6).all_margins(room));
    RovidezeGlass::attach(panel, 0.94f, 6).behind();
    return panel;
}

Button& button(Button& button, bool primary) {
    constexpr uint32_t INK = 0x10220d;                 // on lime
    struct Face { uint32_t fill, edge, text; };
    using State = Button::State;
    auto paint = [&](State state, const Face& face) {
        const bool lit = face.text == INK;
        const StyleBox box = UiKit::bevel_style(Colour::hex(face.fill), Colour::hex(face.edge), 6);
        button.colours(state, box, Colour::hex(face.text), lit ? Colour::hex(INK) : Colour{1, 1, 1, 1});
    };
    paint(State::Normal, primary ? Face{0xb9e96d, 0xd9f9a2, INK} : Face{0x1d4158, 0x77bedb, 0xf0f8ff});
    paint(State::Hover, primary ? Face{0xd0f587, 0xd9f9a2, INK} : Face{0x295d78, 0xafe8fa, 0xf0f8ff});
    paint(State::Pressed, {0x2f5330, 0xb9e96d, 0xf0ffe0});           // chosen, or held
    paint(State::HoverPressed, {0x3d673c, 0xd0f587, 0xf0ffe0});
    paint(State::Disabled, {0x27333c, 0x52616b, 0xaab8c0});
    button.focus_box(UiKit::bevel_style({0, 0, 0, 0}, {1, 1, 1, 1}, 6, 2));
    TextStyle text;
    text.font = UiKit::FONT_BOLD;
    text.size = UiKit::readable(15);
    return button.text_style(text);
}

// The plainest of all signs, in the line of the painted ones.
static Texture stop_sign() {
    constexpr int SIDE = 96, HALF = 25;
    constexpr float LINE = 3.5f, ROUND = 7;
    Image sign(SIDE, SIDE);
    for (int y = 0; y < SIDE; ++y) {
        for (int x = 0; x < SIDE; ++x) {
            const float across = std::fabs(float(x) - 47.5f), down = std::fabs(float(y) - 47.5f), inside = std::max(across, down) - HALF;
            const Vec2 out = {std::max(across - HALF + ROUND, 0.0f), std::max(down - HALF + ROUND, 0.0f)};
            const float away = std::fabs(out.length() > 0 ? out.length() - ROUND : inside);
            sign.set(x, y, FieldColours::CYAN.with_alpha(std::clamp(LINE + 0.5f - away, 0.0f, 1.0f)));
        }
    }
    return Texture::from(sign);
}

Texture icon(const Text& order) {
    static const Texture stop = stop_sign();
    if (order == "halt") return stop;
    if (order == "supply_act") return FieldArt::get().collector.cell(0);
    static constexpr std::array CELLS = {"turret", "relay", "workshop", "train", "mine", "reserve_d2", "defend", "intercept", "secure",
                                         "special", "camera", "build"};
    const size_t cell = named(CELLS, order, CELLS.size());
    static const FieldSheet sheet("command-art", 4, 4);
    return cell < CELLS.size() ? sheet.cell(int(cell)) : Texture();
}

Texture machine(const Field& field, Landing::Unit unit) {
    const bool specialist = unit == Landing::Unit::Specialist;
    return specialist ? FieldArt::get().machines.cell(field.biome) : FieldArt::drive(unit, field.reserve_role).cell(1, 0);
}

}


void SignalGlyphs::select_mark(int index) {
    active_ = int(posmod(index, 4));
    glow_.from(0.25f).to(*this, 0, 0.48);
    redraw();
}

void SignalGlyphs::draw(Canvas& canvas) {
    static const FieldSheet glyphs("signal-glyphs", 4, 1);
    for (int i = 0; i < 4; ++i) canvas.texture(glyphs.cell(i), {22 * float(i), 0, 22, 18}, {1, 1, 1, i == active_ ? 0.65f + glow_ : 0.36f});
}
