// Menus: a list that opens at a place, and a button that shows what was chosen from one.
#pragma once
#include "platform/layout/Containers.h"
#include "platform/widgets/Button.h"

struct MenuItem {
    Text text;
    Value value;
    Text tooltip;
    bool enabled = true;
    std::function<void(Button& row)> dress = {};       // for what its row shows beside the text
};

struct MenuStyle {
    StyleBox box, hovered;
    TextStyle text;
    Colour disabled = {0.5f, 0.5f, 0.5f, 1};
    float row_height = 34, widest = 0;
    bool wrap = false;                                 // long rows, at `widest`, instead of shortening them
};

// Lives in a layer of its own until something was chosen or pressed elsewhere, or the window gets another width.
class Menu : public Fluent<Menu, Margin> {
public:
    static Menu& open(Node& host, const Rect& beside, std::vector<MenuItem> items, const MenuStyle& style = {});   // window units
    void close();
    Menu& current(int index) { current_ = index; return *this; } // has the focus first; else the first one that can be chosen

    Signal<int> chosen;                                // after the press is over
    Signal<> closed;

    Menu(std::vector<MenuItem> items, const MenuStyle& style);

protected:
    void build() override;
    void notified(Notice notice) override;
    bool input_first(const Event& event) override;

private:
    float full_height(float width) const;
    Button& add_row(Node& list, int index);

    std::vector<MenuItem> items_;
    MenuStyle style_;
    Handle<Node> layer_, list_;
    std::vector<Button*> rows_;                        // all, as long as the menu lives
    int current_ = -1;
};

class Choice : public Fluent<Choice, Button> {
public:
    static constexpr float ARROW = 28;                 // margin that a text needs beside its arrow

    Choice() = default;

    Choice& items(std::vector<MenuItem> items);
    const std::vector<MenuItem>& items() const { return items_; }
    int index() const { return index_; }               // -1: none
    void index(int index);                             // without a signal
    Value value() const;
    bool value(const Value& value);                    // false when there is no such item
    Choice& menu_style(const MenuStyle& style) { menu_style_ = style; return *this; }
    Choice& arrow(bool shown) { return redraw_with(arrow_, shown); }

    Signal<int> chosen;

protected:
    void build() override;
    void draw(Canvas& canvas) override;

private:
    std::vector<MenuItem> items_;
    MenuStyle menu_style_;
    int index_ = -1;
    bool arrow_ = true;
};
