// The plan of one colony as a place: buildings, sites with their progress, drones, and, while something is being placed,
// where it may go. A press names the cell, or the building whose drawing covers the point.
#pragma once
#include "platform/tree/Node.h"
#include "screens/colony/BuildFx.h"
#include "screens/colony/ColonyPlan.h"

class ColonyGround;

class ColonyGrid : public Fluent<ColonyGrid> {
public:
    using Cell = ColonyPlan::Cell;

    // What the screen wants to see.
    struct View {
        Text colony;
        Cell selected, recommended;
        Text placing;                                  // a building, "" for none
        bool turned = false;
        friend bool operator==(const View&, const View&) = default;
    };

    ColonyGrid();
    void view(const View& view);
    Cell pick_at(Vec2 point) const;
    Vec2 cell_center(Cell cell) const { return plan_.centre(cell); }

    Signal<Cell> cell_tapped;

protected:
    void build() override;
    void step(double dt) override;
    void resized() override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;

private:
    struct Site {
        Vec2 at;
        double progress = 1, seconds = 0;
        std::vector<Cell> cells;                       // of a new building
        Text anchor;
    };

    void refresh();
    void track();
    void find_valid();
    void find_ghost();
    bool is_valid(Cell cell) const;
    double time_at(Cell cell) const;
    void each_back_to_front(const std::function<void(Cell)>& visit) const;
    Vec2 foot_of(Cell cell, const Record& entry) const;

    void draw_marks(Canvas& canvas);
    void draw_cell_outline(Canvas& canvas, const std::vector<Cell>& cells, const Colour& colour, float width, float glow);
    void draw_pulses(Canvas& canvas);
    void draw_cell(Canvas& canvas, Cell cell);
    void draw_pips(Canvas& canvas, Vec2 at, const Text& id, int64_t level, bool rising);
    void draw_drone(Canvas& canvas, int number);
    void draw_site(Canvas& canvas, const Site& site);
    void draw_effect(Canvas& canvas, const BuildFx::Effect& effect);
    float text_size() const;

    View view_;
    ColonyPlan plan_;
    Record colony_, taken_;
    Cell hover_;
    std::vector<Cell> valid_, ghost_;
    std::vector<Site> sites_;
    BuildFx::Tracker effects_;
    double time_ = 0, waited_ = 0, tracked_ = 0, checked_ = -1;
    Text checked_for_;
    Handle<ColonyGround> ground_;
};
