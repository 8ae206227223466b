// A short choice: a ring of tiles unfolds around a point, one press takes a tile or closes the menu. It also closes when the
// window gets another width or the player another language.
//
//     RadialMenu::open(*this, {{"chat", "chat", tr("ui.screen.chat")}}, middle, [this](const Text& id) { go(id); });
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"

class RadialMenu : public Fluent<RadialMenu> {
public:
    struct Item {
        Text id, emoji = "star", label;
        Colour accent = palette::CYAN;
    };
    struct PlacedLabel {
        Text text;
        float size = 13;
        Vec2 baseline;
        Rect rect;
    };

    static RadialMenu& open(Node& host, std::vector<Item> items, Vec2 center, std::function<void(const Text&)> pick, float radius = 110);
    // The point nearest to `at` that leaves this much room to the edges of the host; its middle where there is too little.
    static Vec2 inside(const Node& host, Vec2 at, Vec2 room);
    RadialMenu(std::vector<Item> items, Vec2 center, float radius);
    void close();

    // For hosts that draw marks of their own over it.
    const std::vector<Item>& items() const { return items_; }
    Vec2 item_pos(int index) const;

    // A label beside a tile, outward from the middle of the ring; shrunk, cut and kept inside the bounds.
    static PlacedLabel label_layout(const Font& font, const Text& label, Vec2 tile, Vec2 center, float half, float widest,
                                    Vec2 bounds = {});

    Signal<Text> picked;
    Signal<> closed;

protected:
    void build() override;
    void notified(Notice notice) override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;
    bool input_first(const Event& event) override;
    bool input(const Event& event) override;

private:
    void point_at(int index);
    void take();
    bool choose(const Event& key);
    int hit(Vec2 point) const;
    float widest_label() const;
    void draw_tile(Canvas& canvas, int index) const;

    std::vector<Item> items_;
    Vec2 center_;
    float radius_, opened_ = 0;
    double time_ = 0;
    int over_ = -1;
    bool closing_ = false;
    Tween fold_;
};
