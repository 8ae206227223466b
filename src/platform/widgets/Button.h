// Something to press: by pointer, Enter or Space. It fires when let go inside. A disabled one still hears raw input,
// so that it can explain itself.
#pragma once
#include "platform/widgets/Label.h"

class Button : public Fluent<Button> {
public:
    enum class State : unsigned char { Normal, Hover, Pressed, HoverPressed, Disabled };

    explicit Button(const Text& text = {});

    const Text& text() const { return text_; }
    Button& text(const Text& text);
    Button& icon(const Texture& icon, float width = 0, float gap = 6);
    Button& icon_above(bool above);
    Button& icon_room(float side, float gap = 8);      // kept free for something that the owner puts there
    Rect icon_rect() const;
    Button& text_align(Align align);
    Button& shorten(bool shorten = true);              // the text then asks for no room
    Button& wrap(bool wrap = true);                    // at words; the button grows as high as it needs
    Button& text_style(const TextStyle& style);
    Button& colours(State state, const StyleBox& box, const Colour& text, const Colour& icon = {1, 1, 1, 1});
    Button& focus_box(const StyleBox& box);
    Button& bare(bool bare = true);                    // no boxes: the owner draws, text, icon, focus and presses stay

    bool enabled() const { return enabled_; }
    Button& enabled(bool enabled);
    bool toggles() const { return toggles_; }
    Button& toggles(bool toggles) { toggles_ = toggles; return *this; }
    bool on() const { return on_; }
    void on(bool on);                                  // without a signal
    void press();                                      // as if pressed by key
    State state() const;
    bool held() const { return held_; }

    Signal<> pressed;
    Signal<bool> toggled;
    Signal<> went_down, went_up;
    Signal<Event> heard;                               // all input, also while disabled

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;

private:
    struct Look;
    Look& own_look();
    void fire();
    void let_go();
    Vec2 icon_size() const;
    TextLines lines(float width) const;

    struct Parts {
        TextLines text;
        Vec2 icon, icon_at, text_at;
    };
    Parts parts() const;

    Text text_;
    std::shared_ptr<Look> look_;                       // shared by all buttons that were never styled
    bool enabled_ = true, toggles_ = false, on_ = false, held_ = false, inside_ = false;
    bool ringed_ = false;                              // the focus shows to those who use keys
};
