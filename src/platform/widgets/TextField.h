// One line to write in, with caret, selection, clipboard and input methods.
#pragma once
#include "platform/widgets/Label.h"

class TextField : public Fluent<TextField> {
public:
    TextField();

    const Text& text() const { return text_; }
    void text(const Text& text);                       // without a signal, caret at the end
    int caret() const { return caret_; }
    void caret(int place);
    void select_all();
    Text selected() const;

    TextField& hint(const Text& hint);
    TextField& longest(int characters);
    TextField& text_align(Align align);
    TextField& text_style(const TextStyle& style, const Colour& hint);
    TextField& boxes(const StyleBox& normal, const StyleBox& focused);
    TextField& secret(bool secret);                    // shows dots
    TextField& select_on_focus(bool select);
    TextField& clear_button(bool shown);

    Signal<Text> changed;
    Signal<Text> entered_text;                         // Enter

protected:
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    void step(double dt) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;

private:
    struct Look;
    Look& own_look();
    Text shown() const;
    float place_x(int caret) const;                    // from the left edge of the text
    int caret_at(float x) const;
    float text_left() const;
    void put(std::string_view typed);
    void move_caret(int to, bool select);
    void edited();
    bool key(const Event& event);
    bool shortcut(const Event& event);
    Rect clear_rect() const;

    Text text_, composing_;
    int caret_ = 0, anchor_ = 0, longest_ = 0;
    bool secret_ = false, select_on_focus_ = false, clear_button_ = false;
    float shift_ = 0;                                  // how far a long text has slid to the left
    bool dragged_ = false;
    double blink_ = 0;
    std::shared_ptr<Look> look_;
};
