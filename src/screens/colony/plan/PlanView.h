// What the two pictures of a colony's plan have in common: which colony and cell they show, where something that is being
// placed may go, the pointer, and the effects of work that begins and ends.
#pragma once
#include "kit/widgets/TapWatch.h"
#include "platform/tree/Node.h"
#include "rules/colony/ColonyLogic.h"
#include "screens/colony/art/BuildFx.h"

class PlanView : public Fluent<PlanView> {
public:
    using Cells = std::vector<Cell>;

    // What the screen wants to see.
    struct View {
        Place colony;
        Cell selected, recommended;
        Text placing;                                  // a building, "" for none
        bool turned = false;
        friend bool operator==(const View&, const View&) = default;
    };

    PlanView();
    void view(const View& view);
    void play(BuildFx::Kind kind, Cell cell);          // the effect of work there, as if it had just happened
    virtual Vec2 cell_center(Cell cell) const = 0;

    Signal<Cell> cell_tapped;

protected:
    // Work on a cell: a new building, or one that is being raised.
    struct Site {
        Cell at;
        Text building;
        bool turned = false, is_new = true;
        double progress = 1, seconds = 0;
    };

    virtual void draw_site(Canvas& canvas, const Site& site) = 0;
    virtual void lay_plan_out() = 0;                   // the colony, what stands there, or the size is another
    virtual Cell cell_at(Vec2 point) const = 0;
    virtual Cell pick_at(Vec2 point) const { return cell_at(point); }

    Cells cells_of(Cell anchor) const;                 // all that the building there covers
    std::vector<Site> sites() const;
    void find_places();                                // fills the next two
    bool is_valid(Cell cell) const;
    bool is_wrong(Cell cell) const;                    // free, yet no place for what is being placed
    float pulse() const;
    double clock() const;                              // for what never ends; stands still while motion is reduced

    void build() override;
    void resized() override;
    void step(double dt) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;
    Text tooltip_at(Vec2 point) const override;

    View view_;
    ColonyLogic::Colony colony_;
    Cell hover_;
    Cells valid_, ghost_;                              // where it may go, and the cells that it would cover
    bool ghost_turned_ = false;
    BuildFx::Tracker effects_;
    double time_ = 0;                                  // stands still while nobody looks

private:
    void refresh();
    Cell here() const;                                 // where the arrows begin
    bool walk(const Event& event);
    void press(Cell cell);
    void point_at(Cell cell);
    void track();
    void redraw_sites();
    void find_valid();

    double waited_ = 0, tracked_ = 0, checked_ = -1;
    std::vector<Handle<Node>> sites_;
    Text checked_for_;
    TapWatch tap_;
};
