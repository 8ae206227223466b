// What is left in the ground of a colony, how fast it is dug up, and the deep scan that opens the next layer.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonPanel.h"
#include "rules/colony/ColonyLogic.h"

class DepositCard : public Fluent<DepositCard, NeonPanel> {
public:
    DepositCard();
    void refresh(const Text& colony);

protected:
    void build_panel() override;

private:
    void add_deposit(Node& grid, const ColonyLogic::Deposit& deposit, const ColonyLogic::Stats& stats);
    void add_layer(Node& column);
    void ask_scan();

    Text colony_;
    Shown shown_;
    Handle<Column> list_;
};
