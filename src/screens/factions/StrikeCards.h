// The bases of those who raid the player: while the trail of a beaten raid is warm, the fleet can strike back.
#pragma once
#include "kit/widgets/CardSection.h"
#include "rules/factions/ThreatLogic.h"

class StrikeCards : public Fluent<StrikeCards, CardSection> {
protected:
    List unannounced() const override;
    void fill() override;

private:
    void add_base(Node& cards, const ThreatLogic::Base& base);
    void add_state(Node& column, const ThreatLogic::Base& base);
    void add_loot(Node& column, const ThreatLogic::Base& base);
    void add_orders(Node& column, const ThreatLogic::Base& base);
};
