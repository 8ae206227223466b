// Who else has a say in what a colony yields: miners who were there first, the weather, and the course of the captain.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonPanel.h"
#include "rules/colony/ColonyLogic.h"

class ControlCard : public Fluent<ControlCard, NeonPanel> {
public:
    ControlCard();
    void refresh(const Text& colony);

protected:
    void build_panel() override;

private:
    void fill_card();
    void fill_miner(Node& column);
    void fill_storm(Node& column);
    Text factors() const;
    void sign_contract();
    void ask_eviction();
    void remember(const Text& answer);

    Text colony_, answer_;                             // what came of the last word with the miners
    Shown shown_;
    Place at_;
    ColonyLogic::Stats stats_;
    Handle<Column> list_;
};
