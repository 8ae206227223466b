// Expeditions: today's places and the group that would go, those under way, what the last one brought, and old finds.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"

class AncientFinds;
class FuelPick;
class Label;
class NeonButton;

class ExpeditionList : public Fluent<ExpeditionList, Column> {
public:
    ExpeditionList();

protected:
    void build() override;
    void translated() override;

private:
    class Voyage;
    void refresh();
    void fill_targets();
    void fill_active();
    void follow_work();

    struct Trip {
        Text task;
        Handle<Node> row;
    };
    std::vector<Trip> trips_;
    Text odds_open_;                                   // the id of a target
    Shown shown_;
    bool odds_shown_ = false;
    Handle<Label> title_, hint_;
    Handle<FuelPick> fuel_;
    Handle<NeonButton> all_;
    Handle<Grid> targets_;
    Handle<Column> active_, report_;
    Handle<AncientFinds> finds_;
};
