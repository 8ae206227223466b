// The plan of one colony as a place: buildings, sites with their progress, drones, and, while something is being placed,
// where it may go. A press names the cell, or the building whose drawing covers the point.
#pragma once
#include "screens/colony/art/ColonyPlan.h"
#include "screens/colony/plan/PlanView.h"

class ColonyGround;

class ColonyGrid : public Fluent<ColonyGrid, PlanView> {
public:
    Vec2 cell_center(Cell cell) const override { return plan_.centre(cell); }

protected:
    void build() override;
    void draw(Canvas& canvas) override;
    void lay_plan_out() override;
    Cell cell_at(Vec2 point) const override { return plan_.cell_at(point); }
    Cell pick_at(Vec2 point) const override;

private:
    void each_back_to_front(const std::function<void(Cell)>& visit) const;
    double time_at(Cell cell) const;
    float text_size() const;
    float ring_radius() const;
    Vec2 ring_at(const Site& site) const;
    bool has_room_for_time(const Site& site) const;

    void draw_marks(Canvas& canvas);
    void draw_outlines(Canvas& canvas, const Cells& cells, float width, float glow);
    void draw_pulses(Canvas& canvas);
    void draw_cell(Canvas& canvas, Cell cell);
    void draw_pips(Canvas& canvas, Vec2 at, const Text& id, int64_t level, bool rising);
    void draw_drone(Canvas& canvas, int number);
    void draw_site(Canvas& canvas, const Site& site) override;
    void draw_effect(Canvas& canvas, const BuildFx::Effect& effect);

    ColonyPlan plan_;
    Handle<ColonyGround> ground_;
};
