#include "platform/widgets/TextField.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "platform/layout/Scroll.h"
#include "platform/text/Typeset.h"
#include "platform/window/Device.h"

#include <optional>

struct TextField::Look {
    TextStyle text;
    Colour hint_colour = {1, 1, 1, 0.45f};
    Text hint;
    StyleBox normal, focused;
    Align align = Align::Begin;
    std::optional<MenuStyle> menu;
};

namespace {

constexpr float SIDE = 10;                             // room left and right of the text
constexpr double BLINK = 1.06, RESTS = 0.5;
constexpr int LEAST_FRAMES = 5;                        // in slower ones the finger may have been lifted long ago

}

TextField::TextField() {
    static const auto plain = std::make_shared<Look>();
    look_ = plain;
    focus(Focus::All);
    cursor(Cursor::Text);
    clip(true);
}

TextField::Look& TextField::own_look() {
    if (look_.use_count() > 1) look_ = std::make_shared<Look>(*look_);
    redraw();
    return *look_;
}

TextField& TextField::hint(const Text& hint) {
    own_look().hint = hint;
    return *this;
}

TextField& TextField::text_align(Align align) {
    own_look().align = align;
    return *this;
}

TextField& TextField::text_style(const TextStyle& style, const Colour& hint) {
    Look& look = own_look();
    look.text = style;
    look.hint_colour = hint;
    content_changed();
    return *this;
}

TextField& TextField::boxes(const StyleBox& normal, const StyleBox& focused) {
    Look& look = own_look();
    look.normal = normal;
    look.focused = focused;
    return *this;
}

TextField& TextField::edit_menu(const MenuStyle& style) {
    own_look().menu = style;
    return *this;
}

void TextField::text(const Text& text) {
    text_ = text::cut(text, 0, longest_);
    move_caret(int(text::length(text_)), false);
}

int TextField::caret() const { return caret_ + int(text::length(composing_)); }

void TextField::caret(int place) { move_caret(place, false); }

void TextField::select_all() {
    anchor_ = 0;
    caret_ = int(text::length(text_));
    redraw();
}

Text TextField::selected() const {
    int from = std::min(caret_, anchor_);
    return text::cut(text_, from, std::max(caret_, anchor_) - from);
}

// With what an input method is about to write, at the caret.
Text TextField::shown_text() const {
    Text shown = text_;
    if (secret_) {
        std::string dots;
        for (size_t i = text::length(text_); i > 0; --i) dots += "•";
        shown = dots;
    }
    return composing_.empty() ? shown : text::cut(shown, 0, caret_) + composing_ + text::cut(shown, caret_);
}

// The text is measured as a whole: asked for each beginning of a letter anew, every key would cost time and memory.
float TextField::place_x(int caret) const {
    const TextStyle& style = look_->text;
    const auto line = typeset(style.font.role, shown_text());
    const size_t before = std::min(size_t(caret), line->glyphs.size());
    return before == 0 ? 0 : line->end_of(before - 1) * style.size + style.font.spacing * float(before);
}

float TextField::whole_width() const { return look_->text.font.width(shown_text(), look_->text.size); }

float TextField::room() const {
    float button = clear_button_ && !text_.empty() ? clear_rect().w - SIDE : 0;
    return width() - 2 * SIDE - button;
}

float TextField::text_left() const {
    float spare = room() - whole_width();
    if (look_->align == Align::Begin || spare <= 0) return SIDE - shift_;
    return SIDE + (look_->align == Align::End ? spare : spare / 2);
}

int TextField::caret_at(float x) const {
    x -= text_left();
    int count = int(text::length(text_));
    for (int i = 0; i < count; ++i)
        if (x < (place_x(i) + place_x(i + 1)) / 2) return i;
    return count;
}

void TextField::move_caret(int to, bool select) {
    caret_ = clamp(to, 0, int(text::length(text_)));
    if (!select) anchor_ = caret_;
    blink_ = 0;
    show_caret();
}

// A long text slides below the caret.
void TextField::show_caret() {
    float room = this->room(), x = place_x(caret());
    shift_ = clamp(shift_, x - room, x);
    shift_ = clamp(shift_, 0.0f, std::max(0.0f, whole_width() - room));
    redraw();
}

void TextField::edited() {
    redraw();
    changed(text_);
    written(text_);
}

void TextField::put(std::string_view typed) {
    int from = std::min(caret_, anchor_), to = std::max(caret_, anchor_);
    const int room = longest_ - int(text::length(text_)) + to - from;
    const Text clean = room > 0 ? text::clean(typed, size_t(room)) : Text();
    text_ = text::cut(text_, 0, from) + clean + text::cut(text_, to);
    move_caret(from + int(text::length(clean)), false);
    edited();
}

bool TextField::edit(int shortcut) {
    switch (shortcut) {
        case 'a': select_all(); return true;
        case 'c':
        case 'x':
            if (secret_ || caret_ == anchor_) return true;
            device::clipboard(selected());
            if (shortcut == 'x') put("");
            return true;
        case 'v': put(text::replace(text::replace(device::clipboard(), "\n", " "), "\t", " ")); return true;
        default: return false;
    }
}

// The menu takes the focus and with it the selection, so that is brought back before anything is done with it.
void TextField::open_menu(Vec2 at) {
    if (!look_->menu) return;

    grab_focus();
    const int caret = caret_, anchor = anchor_;
    const bool some = caret != anchor && !secret_;
    std::vector<MenuItem> items = {{tr("ui.edit.cut"), 'x', {}, some}, {tr("ui.edit.copy"), 'c', {}, some},
                                   {tr("ui.edit.paste"), 'v', {}, !device::clipboard().empty()},
                                   {tr("ui.edit.select_all"), 'a', {}, !text_.empty()}};
    auto& menu = Menu::open(*this, {at, {}}, items, *look_->menu);
    menu.chosen.connect(this, [this, items, caret, anchor](int chosen) {
        grab_focus();
        caret_ = caret;
        anchor_ = anchor;
        edit(int(items[size_t(chosen)].value.whole()));
    });
}

// One character further, or with Control beyond the next word. A selection that is given up leaves the caret at its edge.
int TextField::next(int way, const Event& event) const {
    if (caret_ != anchor_ && !event.shift) return way < 0 ? std::min(caret_, anchor_) : std::max(caret_, anchor_);
    if (!event.control) return caret_ + way;

    const int length = int(text::length(text_));
    int at = caret_;
    for (const bool word : {false, true})
        while (at + way >= 0 && at + way <= length && (text::cut(text_, way < 0 ? at - 1 : at, 1) != " ") == word) at += way;
    return at;
}

bool TextField::key(const Event& event) {
    const bool shortcut = (event.control || event.command) && !event.alt;      // both write letters on some keyboards
    const bool latin = event.key < 128;                // others have the shortcuts in the usual places
    if (shortcut && edit(latin ? event.key : event.place)) return true;

    bool selection = caret_ != anchor_;
    switch (event.key) {
        case Keys::Left: move_caret(next(-1, event), event.shift); return true;
        case Keys::Right: move_caret(next(1, event), event.shift); return true;
        case Keys::Home: move_caret(0, event.shift); return true;
        case Keys::End: move_caret(int(text::length(text_)), event.shift); return true;
        case Keys::Backspace:
            if (!selection && caret_ == 0) return true;
            if (!selection) anchor_ = next(-1, event);
            put("");
            return true;
        case Keys::Delete:
            if (!selection && caret_ == int(text::length(text_))) return true;
            if (!selection) anchor_ = next(1, event);
            put("");
            return true;
        case Keys::Enter: entered_text(text_); return true;
        case Keys::Escape:
        case Keys::Back:
        case Keys::Tab: return false;
        default: return event.key < 0x1000;            // letters arrive as typed text; shortcuts must not hear them
    }
}

Rect TextField::clear_rect() const { return {width() - height(), 0, height(), height()}; }

bool TextField::press(const Event& event) {
    if (clear_button_ && !text_.empty() && clear_rect().has(event.at)) {
        text({});
        edited();
        return true;
    }
    if (event.emulated && look_->menu) {
        rests_ = every(RESTS / LEAST_FRAMES, [this, at = event.window, left = LEAST_FRAMES]() mutable {
            if (--left > 0) return;
            rests_.stop();
            open_menu(at);
        });
    }
    grab_focus();
    move_caret(caret_at(event.at.x), event.shift);
    if (event.doubled) select_all();
    dragged_ = true;
    return true;
}

bool TextField::input(const Event& event) {
    if (event.press(Mouse::Left)) return press(event);
    if (event.press(Mouse::Right)) return open_menu(event.window), true;
    if (event.kind == Event::Move && dragged_) {
        const int to = caret_at(event.at.x);
        if (to != caret_ || !area().has(event.at)) rests_.stop();
        if (to != caret_) move_caret(to, true);
        return true;
    }
    if (event.release(Mouse::Left)) {
        rests_.stop();
        dragged_ = false;
        return true;
    }
    if (event.kind == Event::Typed) {
        composing_ = {};
        put(event.text);
        return true;
    }
    if (event.kind == Event::Composing) {
        if (std::exchange(composing_, event.text) == event.text) return true;
        show_caret();
        written(text::cut(text_, 0, caret_) + composing_ + text::cut(text_, caret_));
        return true;
    }
    return event.kind == Event::KeyPress && key(event);
}

void TextField::notified(Notice notice) {
    if (notice == Notice::FocusOut) {
        anchor_ = caret_;
        auto settle = [this] { put(std::exchange(composing_, {})); };  // phones do so only with the next word
        if (!composing_.empty() && visible_in_tree()) settle();
        else if (!composing_.empty()) later(settle);   // whoever hears of it may be going with the field
    }
    if (notice == Notice::FocusIn || notice == Notice::FocusOut) {
        blink_ = 0;
        steps(notice == Notice::FocusIn);
        redraw();
    }
    if (notice == Notice::WindowResized && has_focus())                // a phone's keyboard came up, or it was turned
        after_frames(1, [this] {
            if (auto* around = above<Scroll>()) around->reveal(*this);
        });
}

void TextField::step(double dt) {
    if (!has_focus()) return;

    bool was = blink_ < BLINK / 2;
    blink_ = std::fmod(blink_ + dt, BLINK);
    if (was != (blink_ < BLINK / 2)) redraw();
}

float TextField::content_height(float) { return std::ceil(look_->text.font.line_height(look_->text.size)) + 14; }

// Letters that would stand across the edge are left out.
void TextField::draw_text(Canvas& canvas, float baseline) const {
    const TextStyle& style = look_->text;
    float left = text_left();
    const Text shown = shown_text();
    int from = 0, to = int(text::length(shown));
    while (from < to && left + place_x(from) < SIDE - 1) ++from;
    while (to > from && left + place_x(to) > SIDE + room() + 1) --to;
    canvas.text(style.font, {left + place_x(from), baseline}, text::cut(shown, from, to - from), style.size, style.colour);
}

void TextField::draw(Canvas& canvas) {
    const TextStyle& style = look_->text;
    canvas.box(has_focus() ? look_->focused : look_->normal, area());

    float top = (height() - style.font.line_height(style.size)) / 2, bottom = height() - top;
    float baseline = top + style.font.ascent(style.size), left = text_left();
    if (text_.empty() && composing_.empty()) {
        canvas.text(style.font, {SIDE, baseline}, look_->hint, style.size, look_->hint_colour, look_->align, width() - 2 * SIDE);
    }
    if (caret_ != anchor_ && has_focus() && composing_.empty()) {
        float from = std::max(SIDE, left + place_x(std::min(caret_, anchor_)));
        float to = std::min(SIDE + room(), left + place_x(std::max(caret_, anchor_)));
        canvas.rect({from, top, to - from, bottom - top}, style.colour.faded(0.25f));
    }
    draw_text(canvas, baseline);

    const float caret = left + place_x(this->caret());
    if (!composing_.empty()) canvas.line({left + place_x(caret_), bottom}, {caret, bottom}, style.colour);
    if (has_focus() && blink_ < BLINK / 2) canvas.line({caret, top}, {caret, bottom}, style.colour, 1.5f);
    if (clear_button_ && !text_.empty()) {
        canvas.text(style.font, {clear_rect().x, baseline}, "×", style.size, look_->hint_colour, Align::Center, height());
    }
}
