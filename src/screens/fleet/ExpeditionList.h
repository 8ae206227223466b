// Expeditions: today's places and the group that would go, old finds, groups under way, and what the last one brought.
#pragma once
#include "kit/Remembered.h"
#include "kit/Shown.h"
#include "platform/layout/Containers.h"

class AncientFinds;
class FuelPick;
class Label;

class ExpeditionList : public Fluent<ExpeditionList, Column> {
public:
    ExpeditionList();
    void prefer(const Text& kind);                     // of places: its order is the bright one
    const Node* next_order() const { return next_.get(); }             // sends the first group that can go; null for none

protected:
    void build() override;
    void translated() override;

private:
    class Voyage;
    void refresh();
    void fill_targets();
    int64_t first_ready(const Record& group) const;
    void fill_active();
    void follow_work();

    struct Trip {
        Text task;
        Handle<Node> row;
    };
    std::vector<Trip> trips_;
    Record odds_open_ = UiKit::remembered("odds");     // target -> whether they are shown
    Shown shown_;
    Text preferred_;
    Handle<Label> title_, hint_;
    Handle<FuelPick> fuel_;
    Handle<Node> next_;
    Handle<Grid> targets_;
    Handle<Column> active_, report_;
    Handle<AncientFinds> finds_;
};
