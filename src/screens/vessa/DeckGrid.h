// The deck of the Vessa as players see it: its zones, the modules that stand there, those that rise, and where the next
// one would go. A tap picks a cell.
#pragma once
#include "kit/widgets/TapWatch.h"
#include "platform/tree/Node.h"
#include "screens/colony/art/BuildFx.h"
#include "screens/vessa/DeckPlan.h"

class DeckGrid : public Fluent<DeckGrid> {
public:
    DeckGrid();
    void select(Cell cell);
    Cell selected() const { return selected_; }
    void preview(const Text& module, bool turned = false);             // on the chosen cell; "" for none

    Signal<Cell> cell_pressed;

protected:
    void build() override;
    float content_height(float width) override { return DeckPlan::height_for(width); }
    void resized() override;
    void translated() override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    Text tooltip_at(Vec2 point) const override;

private:
    enum class State : unsigned char { Built, Rising, Raised, Preview };
    struct Item : Built {
        State state = State::Built;
        double progress = 1, seconds = 0;
    };

    std::vector<Item> items() const;                   // those behind first
    void draw_floor(Canvas& canvas) const;
    void draw_sides(Canvas& canvas) const;
    void draw_cell(Canvas& canvas, Cell cell) const;
    void draw_shaft_light(Canvas& canvas, Cell cell) const;
    void draw_item(Canvas& canvas, const Item& item) const;
    float ring_radius() const;                         // of the clock over work that is going on
    Vec2 ring_at(const Item& item) const;
    void draw_work(Canvas& canvas, const Item& item) const;
    void draw_effect(Canvas& canvas, const BuildFx::Effect& effect) const;
    void draw_names(Canvas& canvas) const;
    float text_size() const;

    DeckPlan plan_;
    Cell selected_;
    TapWatch tap_;
    Text preview_;
    bool preview_turned_ = false;
    BuildFx::Tracker effects_;
    double time_ = 0, waited_ = 0;                     // stand still while nobody looks
    Handle<Node> floor_, names_;
};
