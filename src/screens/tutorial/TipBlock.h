// The band of guidance under the top bar: the step of the mission, then the tips for this screen. The player pages
// through it, goes where it leads, or folds it into a thin strip.
#pragma once
#include "screens/tutorial/TipPanel.h"

class TipBlock : public Fluent<TipBlock> {
public:
    enum Mode : unsigned char { Hidden, Strip, Full };

    TipBlock();

    void set_screen(const Text& screen);
    void suppress(bool on);                            // something else has the player's attention
    void refresh();
    void turn(int by);
    void act();                                        // as the button of the page does
    void set_collapsed(bool on);
    Mode mode() const;
    const TipPages& pages() const { return pages_; }

    Signal<Destination> go_requested;

protected:
    void build() override;
    void resized() override;
    void translated() override;
    void notified(Notice notice) override;
    bool input_first(const Event& event) override;
    float content_width() override { return 0; }
    float content_height(float) override { return std::round(shown_height_); }
    void arrange(Vec2 size) override;

private:
    class Bar;
    void make_panel();
    void follow_window();
    bool as_left() const;                              // whether the player folded it
    Text signature() const;
    void acknowledge();
    void update(bool force = false);
    void move_to(Mode mode, float height);
    void settle(Mode mode, float height);
    void set_height(float height);

    TipPages pages_;
    Destination way_;
    Text screen_, signature_;
    bool collapsed_ = false, suppressed_ = false, low_ = false;
    std::pair<int, float> arrangement_;                // of the panel, and its letters, when it was made
    Mode shown_ = Hidden;
    float shown_height_ = 0, full_height_ = 0;
    Tween move_;
    Handle<TipPanel> panel_;
    Handle<Bar> bar_;
};
