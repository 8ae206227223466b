// The plan of a colony under the sector rule, from above: traffic, what the player points at, and work in progress over the
// ground that stands still.
#pragma once
#include "screens/colony/PlanView.h"
#include "screens/colony/SectorGround.h"

class SectorGrid : public Fluent<SectorGrid, PlanView> {
public:
    Vec2 cell_center(Cell cell) const override { return plan_.lot(cell).center(); }

protected:
    void build() override;
    void draw(Canvas& canvas) override;
    void lay_plan_out() override;
    Cell cell_at(Vec2 point) const override { return plan_.cell_at(point); }

private:
    Text signature() const;
    Footprint footprint(const Text& building, Cell at, const Rect& room) const;
    void draw_traffic(Canvas& canvas);
    void draw_places(Canvas& canvas);
    void draw_chosen(Canvas& canvas);
    void draw_badges(Canvas& canvas);
    void draw_ghost(Canvas& canvas);
    void draw_site(Canvas& canvas, const Site& site);
    void draw_effect(Canvas& canvas, const BuildFx::Effect& effect);
    float text_size() const;

    SectorPlan plan_;
    Text shown_;
    Handle<SectorGround> ground_;
};
