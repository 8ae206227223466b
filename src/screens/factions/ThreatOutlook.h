// What the player has to expect: how dangerous it is here, who comes next and when, and what stands against them.
#pragma once
#include "kit/widgets/CardSection.h"
#include "rules/factions/ThreatLogic.h"

class ThreatOutlook : public Fluent<ThreatOutlook, CardSection> {
protected:
    List unannounced() const override;
    void fill() override;

private:
    void add_danger(Node& row, const ThreatLogic::Outlook& now);
    void add_strengths(Node& row, const ThreatLogic::Outlook& now);
    void add_tags(Node& column, const ThreatLogic::Outlook& now);
};
