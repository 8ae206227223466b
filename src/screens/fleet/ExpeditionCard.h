// One of today's places to send a group to: how far, how long, how dangerous, what may come of it, and who would go.
#pragma once
#include "kit/hub/HubParts.h"
#include "rules/battle/ExpeditionLogic.h"

class ExpeditionCard : public Fluent<ExpeditionCard, HubKit::GlassBox> {
public:
    ExpeditionCard(int64_t index, const Record& group, bool odds_open);

    static Text group_text(const Record& group);       // "Match ×1, Goat ×2"
    static Text refusal(const Text& code);

    Signal<> odds_toggled;

protected:
    void build() override;

private:
    void add_facts(Node& column, const ExpeditionLogic::Goal& target);
    void add_odds(Node& column, const ExpeditionLogic::Goal& target, const Record& weights);
    void add_pirates(Node& column, const ExpeditionLogic::Goal& target, double share);
    void add_group(Node& column);
    Battle::Forecast pirates_ahead(const ExpeditionLogic::Goal& target) const;

    int64_t index_;
    Record group_;
    bool odds_open_;
};
