#include "platform/widgets/Button.h"

#include "platform/input/InputRouter.h"

#include <array>

struct Button::Look {
    struct Face {
        StyleBox box;
        Colour text = {1, 1, 1, 1}, icon = {1, 1, 1, 1};
    };
    std::array<Face, 5> faces;
    StyleBox focus = StyleBox{.border = {1, 1, 1, 1}}.all_borders(1.5f).all_radii(6);
    TextStyle text;
    Texture icon;
    float icon_width = 0, icon_room = 0, gap = 6;
    bool icon_above = false, shorten = false, wrap = false, bare = false;
    Align align = Align::Center;
};

namespace {

constexpr Vec2 ROOM = {12, 6};                         // around text and icon

}

Button::Button(const Text& text) : text_(text) {
    static const auto plain = std::make_shared<Look>();
    look_ = plain;
    focus(Focus::All);
    cursor(Cursor::Hand);
}

Button::Look& Button::own_look() {
    if (look_.use_count() > 1) look_ = std::make_shared<Look>(*look_);
    redraw();
    return *look_;
}

Button& Button::text(const Text& text) {
    if (text == text_) return *this;

    text_ = text;
    if (!look_->shorten) content_changed();
    redraw();
    return *this;
}

Button& Button::icon(const Texture& icon, float width, float gap) {
    Look& look = own_look();
    look.icon = icon;
    look.icon_width = width;
    look.gap = gap;
    content_changed();
    return *this;
}

Button& Button::icon_above(bool above) {
    own_look().icon_above = above;
    content_changed();
    return *this;
}

Button& Button::icon_room(float side, float gap) {
    Look& look = own_look();
    look.icon_room = side;
    look.gap = gap;
    content_changed();
    return *this;
}

Button& Button::text_align(Align align) {
    own_look().align = align;
    return *this;
}

Button& Button::shorten(bool shorten) {
    own_look().shorten = shorten;
    content_changed();
    return *this;
}

Button& Button::wrap(bool wrap) {
    own_look().wrap = wrap;
    content_changed();
    return *this;
}

Button& Button::text_style(const TextStyle& style) {
    own_look().text = style;
    content_changed();
    return *this;
}

Button& Button::colours(State state, const StyleBox& box, const Colour& text, const Colour& icon) {
    own_look().faces[size_t(state)] = {box, text, icon};
    return *this;
}

Button& Button::focus_box(const StyleBox& box) {
    own_look().focus = box;
    return *this;
}

Button& Button::bare(bool bare) {
    own_look().bare = bare;
    return *this;
}

Button& Button::enabled(bool enabled) {
    if (enabled == enabled_) return *this;

    enabled_ = enabled;
    if (!enabled) held_ = false;
    cursor(enabled ? Cursor::Hand : Cursor::Arrow);
    redraw();
    return *this;
}

void Button::on(bool on) {
    if (on == on_) return;

    on_ = on;
    redraw();
}

Button::State Button::state() const {
    if (!enabled_) return State::Disabled;

    bool down = on_ || (held_ && inside_);
    if (hovered()) return down ? State::HoverPressed : State::Hover;
    return down ? State::Pressed : State::Normal;
}

void Button::press() {
    if (enabled_) fire();
}

// A handler may free the button: nothing of it is touched after the last signal.
void Button::fire() {
    Handle<Button> alive(this);
    if (toggles_) {
        on(!on_);
        toggled(on_);
        if (!alive) return;
    }
    pressed();
}

void Button::let_go() {
    held_ = false;
    redraw();
    went_up();
}

bool Button::input(const Event& event) {
    Handle<Button> alive(this);
    heard(event);
    if (!alive) return true;
    if (!enabled_) return event.press(Mouse::Left);

    if (event.press(Mouse::Left)) {
        held_ = inside_ = true;
        redraw();
        went_down();
        return true;
    }
    if (event.kind == Event::Move && held_ && inside_ != covers(event.at)) {
        inside_ = !inside_;
        redraw();
        return false;
    }
    if (event.release(Mouse::Left) && held_) {
        bool counts = !event.cancelled && covers(event.at);
        let_go();
        if (alive && counts && enabled_) fire();
        return true;
    }
    if (event.accept()) {
        ringed_ = true;
        redraw();
        fire();
        return true;
    }
    return false;
}

void Button::notified(Notice notice) {
    switch (notice) {
        case Notice::DragScrollBegan:
        case Notice::Hidden:
            if (held_) let_go();
            break;
        case Notice::PointerIn:
        case Notice::PointerOut:
        case Notice::FocusOut: redraw(); break;
        case Notice::FocusIn:
            ringed_ = InputRouter::by_keys();
            redraw();
            break;
        default: break;
    }
}

Vec2 Button::icon_size() const {
    if (look_->icon_room > 0) return {look_->icon_room, look_->icon_room};

    Vec2 natural = look_->icon.size();
    if (!look_->icon || natural.x <= 0) return {};
    float width = look_->icon_width > 0 ? look_->icon_width : natural.x;
    return {width, natural.y * width / natural.x};
}

// The text as it stands in a button of this width.
TextLines Button::lines(float width) const {
    const Look& look = *look_;
    const Font& font = look.text.font;
    if (text_.empty()) return {};

    float icon = icon_size().x;
    float room = std::max(1.0f, width - 2 * ROOM.x - (look.icon_above || icon == 0 ? 0 : icon + look.gap));
    if (look.wrap) return break_text(font, look.text.size, text_, room);

    Text shown = look.shorten ? ::shorten(font, look.text.size, text_, room) : text_;
    return {{shown}, font.width(shown, look.text.size), font.line_height(look.text.size)};
}

float Button::content_width() {
    const Look& look = *look_;
    float text = look.shorten || look.wrap ? 0 : std::ceil(look.text.font.width(text_, look.text.size));
    float icon = icon_size().x;
    float gap = text > 0 && icon > 0 ? look.gap : 0;
    return 2 * ROOM.x + (look.icon_above ? std::max(text, icon) : text + gap + icon);
}

float Button::content_height(float width) {
    const Look& look = *look_;
    float line = text_.empty() ? 0 : look.text.font.line_height(look.text.size);
    float text = std::ceil(look.wrap ? lines(width).height : line);
    float icon = icon_size().y;
    float gap = text > 0 && icon > 0 ? look.gap : 0;
    return 2 * ROOM.y + (look.icon_above ? text + gap + icon : std::max(text, icon));
}

Button::Parts Button::parts() const {
    const Look& look = *look_;
    Vec2 icon = icon_size();
    TextLines shown = lines(width());
    Vec2 text = {shown.width, shown.height};
    float gap = icon.x > 0 && text.y > 0 ? look.gap : 0;

    Vec2 block = look.icon_above ? Vec2{std::max(text.x, icon.x), icon.y + gap + text.y}
                                 : Vec2{icon.x + gap + text.x, std::max(text.y, icon.y)};
    float spare = width() - block.x;
    float left = look.align == Align::Begin ? ROOM.x : look.align == Align::End ? spare - ROOM.x : spare / 2;
    float top = (height() - block.y) / 2;
    if (look.icon_above) return {shown, icon, {left + (block.x - icon.x) / 2, top}, {left + (block.x - text.x) / 2, top + icon.y + gap}};
    return {shown, icon, {left, top + (block.y - icon.y) / 2}, {left + icon.x + gap, top + (block.y - text.y) / 2}};
}

Rect Button::icon_rect() const {
    Parts laid = parts();
    return {laid.icon_at, laid.icon};
}

void Button::draw(Canvas& canvas) {
    const Look& look = *look_;
    const Look::Face& face = look.faces[size_t(state())];
    if (!look.bare) canvas.box(face.box, area());
    if (has_focus() && ringed_) canvas.box(look.focus, area());

    Parts laid = parts();
    if (look.icon) canvas.texture(look.icon, {laid.icon_at, laid.icon}, face.icon.faded(enabled_ ? 1 : 0.45f));
    const Font& font = look.text.font;
    Vec2 baseline = laid.text_at + Vec2{0, font.ascent(look.text.size)};
    for (const Text& line : laid.text.lines) {
        float spare = laid.text.width - font.width(line, look.text.size);
        float indent = look.align == Align::Begin ? 0 : look.align == Align::End ? spare : spare / 2;
        canvas.text(font, baseline + Vec2{indent, 0}, line, look.text.size, face.text);
        baseline.y += font.line_height(look.text.size);
    }
}
