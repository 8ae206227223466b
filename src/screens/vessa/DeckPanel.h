// The deck of the Vessa with everything that can be done there: what it yields, the work in hand, the chosen place, and the
// menu of its modules.
#pragma once
#include "kit/Shown.h"
#include "kit/resources/ResourceCostLedger.h"
#include "screens/colony/build/BuildMenu.h"
#include "screens/vessa/DeckGrid.h"
#include "screens/vessa/DeckOrder.h"

class WorkList;

class DeckPanel : public Fluent<DeckPanel, Column> {
public:
    DeckPanel();

protected:
    void build() override;
    void translated() override;
    void hidden() override;

private:
    void add_buttons();
    void add_windows();
    void refresh();
    void fill_totals();
    void show_place();
    void show_module(const Built& module);
    Built chosen_module() const;                       // empty where none stands
    Cell free_place() const;

    void open_menu();
    void ask(const DeckOrder& order);
    void turn();
    void confirm();
    void forget_order();

    DeckOrder order_;                                  // that is being asked about
    Shown totals_shown_;
    Handle<Label> title_, place_, about_, time_;
    Handle<Grid> totals_;
    Handle<WorkList> work_;
    Handle<DeckGrid> grid_;
    Handle<ResourceCostLedger> cost_;
    Handle<NeonButton> build_button_, upgrade_, demolish_;
    Handle<BuildMenu> menu_;
    Handle<BuildConfirm> confirm_;
};
