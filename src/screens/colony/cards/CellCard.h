// What stands on the chosen cell, what it yields and what can be done with it; without one, the colony as a whole.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonPanel.h"
#include "rules/colony/ColonyLogic.h"

class CellCard : public Fluent<CellCard, NeonPanel> {
public:
    CellCard();
    void show_cell(Place colony, Cell cell);        // outside the plan: the colony

    Signal<> upgrade_pressed, build_pressed, demolish_pressed;

protected:
    void build_panel() override;

private:
    void refresh();
    void fill_overview();
    void fill_free();
    void fill_site(const ColonyLogic::Standing& building);
    void fill_building(const ColonyLogic::Standing& building);
    Text yield() const;
    void add_yield();
    void add_upgrade(const Text& id);
    void add_work(int64_t task);

    Place colony_;
    Shown shown_;
    Cell cell_;
    Handle<Column> list_;
};
