// What is left in the ground of a colony, how fast it is dug up, and the deep scan that opens the next layer.
#pragma once
#include "rules/colony/ColonyLogic.h"
#include "screens/colony/cards/ColonyCard.h"

class DepositCard : public Fluent<DepositCard, ColonyCard> {
public:
    DepositCard() : Fluent(10.0f) {}
    void refresh(Place colony);

private:
    void add_deposit(Node& grid, const ColonyLogic::Deposit& deposit, const ColonyLogic::Stats& stats);
    void add_layer(Node& column);
    void ask_scan();

    Place colony_;
};
