// The colony in numbers: what it is, how many live and work there, its energy, what it yields, and hiring.
#pragma once
#include "rules/colony/ColonyLogic.h"
#include "screens/colony/cards/ColonyCard.h"

class ColonyHeader : public Fluent<ColonyHeader, ColonyCard> {
public:
    ColonyHeader() : Fluent(10.0f) {}
    void refresh(Place colony);

private:
    void fill_kind(Node& column);
    void fill_stats(Node& column);
    void fill_yield(Node& column);
    void fill_hiring(Node& column);
    void hire();

    ColonyLogic::Colony now_;
    ColonyLogic::Stats stats_;
};
