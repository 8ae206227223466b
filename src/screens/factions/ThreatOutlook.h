// What the player has to expect: how dangerous it is here, who comes next and when, and what stands against them.
#pragma once
#include "kit/widgets/CardSection.h"
#include "rules/factions/ThreatLogic.h"

class ThreatOutlook : public Fluent<ThreatOutlook, CardSection> {
protected:
    bool concerns(const Text& section) const override {
        return is_one_of(section, {"factions", "pirates", "fleet", "colonies", "shop", "galaxy", "all"});
    }
    Text signature() const override;
    void fill() override;
    void tick() override;

private:
    void add_danger(Node& row, const ThreatLogic::Outlook& now);
    void add_strengths(Node& row, const ThreatLogic::Outlook& now);
    void add_tags(Node& column, const ThreatLogic::Outlook& now);

    int ticks_ = 0;
};
