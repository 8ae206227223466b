// Who is present in a system: how strong and how friendly they are, and what can be done with each.
#pragma once
#include "kit/Remembered.h"
#include "kit/widgets/CardSection.h"
#include "screens/factions/FactionDeals.h"

class FactionCards : public Fluent<FactionCards, CardSection> {
public:
    Node* lead_to(const Text& task);                   // the card of whoever offers what a task asks for; may be null

protected:
    List unannounced() const override;
    void fill() override;

private:
    using Presence = FactionLogic::Presence;
    void add_faction(Node& cards, const Presence& present);
    void add_relations(Node& column, const Presence& present);
    void add_swarm(Node& column);
    void add_state(Node& column, const Presence& present);
    int64_t worth(const FactionDeals::Deal& deal) const;
    void add_deals(Node& column, const Presence& present);
    void add_deal(Node& column, const FactionDeals::Deal& deal);

    Record open_ = UiKit::remembered("deals");         // faction -> all of its deals are shown
    Text wanted_;                                      // the task that a link came for
    bool one_shines_ = false;
};

// The last raids and how they ended.
class RaidLog : public Fluent<RaidLog, CardSection> {
protected:
    void fill() override;
};
