// Who else has a say in what a colony yields: miners who were there first, the weather, and the course of the captain.
#pragma once
#include "rules/colony/ColonyLogic.h"
#include "screens/colony/cards/ColonyCard.h"

class ControlCard : public Fluent<ControlCard, ColonyCard> {
public:
    ControlCard() : Fluent(8.0f) {}
    void refresh(Place colony);

private:
    void fill_card();
    void fill_miner(Node& column);
    void fill_storm(Node& column);
    Text factors() const;
    void sign_contract();
    void ask_eviction();
    void remember(const Text& answer);

    Place colony_;
    Text answer_;                                      // what came of the last word with the miners
    ColonyLogic::Stats stats_;
};
