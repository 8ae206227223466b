// What the last expedition brought home, and what it cost.
#pragma once
#include "kit/hub/HubParts.h"
#include "rules/battle/ExpeditionLogic.h"

class ExpeditionReport : public Fluent<ExpeditionReport, HubKit::GlassBox> {
public:
    explicit ExpeditionReport(const ExpeditionLogic::Report& report) : Fluent(12.0f), report_(report) {}

protected:
    void build() override;

private:
    void add_ships(Node& column);
    void add_events(Node& column);
    void add_battle(Node& column);

    ExpeditionLogic::Report report_;
};
