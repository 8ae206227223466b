// The plan of a colony under the sector rule, from above. Ground, traffic and roofs lie in layers of their own; over them comes
// what the player points at, and work in progress.
#pragma once
#include "kit/Shown.h"
#include "platform/tree/Snapshot.h"
#include "platform/widgets/Picture.h"
#include "screens/colony/art/SectorGround.h"
#include "screens/colony/plan/PlanView.h"

class SectorGrid : public Fluent<SectorGrid, PlanView> {
public:
    Vec2 cell_center(Cell cell) const override { return plan_.lot(cell).center(); }

protected:
    void build() override;
    void draw(Canvas& canvas) override;
    void step(double dt) override;
    void lay_plan_out() override;
    Cell cell_at(Vec2 point) const override { return plan_.cell_at(point); }

private:
    Text signature() const;
    void draw_traffic(Canvas& canvas);
    void draw_roofs(Canvas& canvas);
    void draw_dust(Canvas& canvas, double time);
    void draw_motions(Canvas& canvas);
    void draw_places(Canvas& canvas);
    void draw_refusal(Canvas& canvas, const Rect& pad);
    void draw_chosen(Canvas& canvas);
    void draw_badges(Canvas& canvas);
    void draw_ghost(Canvas& canvas);
    void draw_site(Canvas& canvas, const Site& site) override;
    void draw_rising(Canvas& canvas, const Site& site, const Rect& plot);
    void draw_effect(Canvas& canvas, const BuildFx::Effect& effect);
    float text_size() const;

    SectorPlan plan_;
    Shown shown_;
    Handle<Snapshot> kept_;                            // the ground as one picture: it is built up from many layers
    Handle<SectorGround> ground_;
    Handle<Drawing> traffic_, roofs_;                  // cars pass behind the buildings
    double traffic_drawn_ = -1;
};
