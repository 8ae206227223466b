// A window over a screen, for one thing at a time: its head and its foot stay, and what is between them scrolls where it
// needs more than there is. It closes by its cross, by Escape and by a press beside it. Windows derive from it.
#pragma once
#include "kit/Type.h"
#include "kit/widgets/NeonPanel.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Layer.h"
#include "platform/widgets/Picture.h"

class Sheet : public Fluent<Sheet, Layer> {
public:
    enum Place : unsigned char { Middle, Tall, Below };                // Tall: for long lists; Below: near the thumb on upright screens

    explicit Sheet(const Text& title = {}, const Text& icon = {}, float widest = 720, Place place = Middle);

    void close();
    static void leave_all();                           // as the player would, where a link leads to what lies below them
    static Sheet* uppermost();                         // that covers the screen: what it asks goes with whoever asked below it
    bool is_open() const { return open_; }
    Signal<> closed;                                   // once, when it begins to go

protected:
    struct Room {
        float widest;
        Vec2 edge;                                     // what stays free around it
        float highest = 1;                             // of the window's height
        Place place = Middle;
    };

    void build() final;
    void translated() override { refill(); }
    void notified(Notice notice) override;
    bool input_first(const Event& event) override;
    bool input(const Event& event) override;
    bool input_last(const Event& event) override;
    void arrange(Vec2 size) override;

    // What it shows: again when the window gets another size or the player another language.
    virtual void fill() = 0;                           // `content`, `foot`, and `side`, which stays beside both
    virtual void fill_head();                          // title and cross
    virtual void add_tags(Node& /*head*/) {}           // between them
    virtual void refill();
    void refill_head();
    Text title;                                        // or its key
    Handle<Row> head;
    Handle<Column> content, side, foot;
    bool folded() const;                               // the phone, since it was filled
    Scroll& scroll() const;                            // around the content

    // Where and how it stands, comes and goes.
    virtual Node& add_panel();                         // what is shown stands in it
    virtual Room room(Vec2 window) const;
    virtual Rect place_of(Node& panel, Vec2 window) const;
    virtual bool covers_screen(Vec2) const { return true; }            // false: what is beside it stays usable
    virtual void come_in(Node& panel) { UiKit::pop_in(panel); }
    virtual void go_out(Node& panel, UiKit::Then then) { UiKit::pop_out(panel, std::move(then)); }
    virtual void gone() { free(); }
    void open();                                       // again, for those that don't go for good
    Colour veil = palette::GRAPHITE.with_alpha(0.72f);

    // What the player does to get out.
    virtual void leave() { close(); }
    virtual void pressed_beside(const Event&) { leave(); }

private:
    class Frame;
    void cover_screen();
    void note_window();

    Text icon_;
    float widest_;
    Place place_;
    bool open_ = false;
    Vec2 filled_for_;
    float pixel_ = 0;                                  // in a window like that
    Handle<ColourRect> veil_;
    Handle<Node> panel_;
    Handle<Frame> frame_;
};

// One view that follows window and language by itself. It is made anew for another size of letters.
class PanelSheet : public Fluent<PanelSheet, Sheet> {
public:
    using View = std::function<Owned<Node>()>;
    PanelSheet(const Text& title, const Text& icon, View view, float widest = 720, Place place = Tall);

protected:
    void notified(Notice) override {}
    void step(double) override;
    void fill() override;
    void refill() override { refill_head(); }

private:
    View view_;
};
