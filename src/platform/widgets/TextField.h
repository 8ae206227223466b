// One line to write in, with caret, selection, clipboard and input methods.
#pragma once
#include "platform/widgets/Choice.h"

class TextField : public Fluent<TextField> {
public:
    TextField();

    const Text& text() const { return text_; }
    void text(const Text& text);                       // without a signal, caret at the end
    int caret() const;                                 // behind a word that isn't settled yet
    void caret(int place);
    void put(std::string_view typed);                  // at the caret, in place of what is selected
    void select_all();
    Text selected() const;

    TextField& hint(const Text& hint);
    TextField& longest(int characters) { longest_ = characters; return *this; }
    TextField& text_align(Align align);
    TextField& text_style(const TextStyle& style, const Colour& hint);
    TextField& boxes(const StyleBox& normal, const StyleBox& focused);
    TextField& secret(bool secret) { return redraw_with(secret_, secret); } // shows dots
    TextField& clear_button(bool shown) { return redraw_with(clear_button_, shown); }
    TextField& edit_menu(const MenuStyle& style);      // cut, copy, paste: by right click or a finger that rests

    Signal<Text> changed;
    Signal<Text> written;                              // changed, or a word of an input method grows that isn't settled yet
    Signal<Text> entered_text;                         // Enter

protected:
    float content_height(float width) override;
    void resized() override { show_caret(); }
    void draw(Canvas& canvas) override;
    void step(double dt) override;
    bool input(const Event& event) override;
    bool takes_text() const override { return true; }
    void notified(Notice notice) override;

private:
    struct Look;
    Look& own_look();
    Text shown_text() const;
    float place_x(int caret) const;                    // from the left edge of the text
    float whole_width() const;
    int caret_at(float x) const;
    float text_left() const;
    float room() const;                                // for the text
    void draw_text(Canvas& canvas, float baseline) const;
    void move_caret(int to, bool select);
    void show_caret();
    void edited();
    bool press(const Event& event);
    int next(int way, const Event& event) const;       // -1: to the left
    bool key(const Event& event);
    bool edit(int shortcut);                           // the letter that does it together with Control
    void open_menu(Vec2 at);
    Rect clear_rect() const;

    Text text_, composing_;
    int caret_ = 0, anchor_ = 0, longest_ = 200;
    bool secret_ = false, clear_button_ = false;
    float shift_ = 0;                                  // how far a long text has slid to the left
    bool dragged_ = false;
    double blink_ = 0;
    Timer rests_;                                      // a finger, until the menu opens
    std::shared_ptr<Look> look_;
};
