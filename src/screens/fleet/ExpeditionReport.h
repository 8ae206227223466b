// What the last expedition brought home, and what it cost.
#pragma once
#include "kit/hub/HubParts.h"

class ExpeditionReport : public Fluent<ExpeditionReport, HubKit::GlassBox> {
public:
    explicit ExpeditionReport(const Record& report) : Fluent(12.0f), report_(report.copy()) {}

protected:
    void build() override;

private:
    void add_ships(Node& column);
    void add_events(Node& column);
    void add_battle(Node& column, const Record& battle);

    Record report_;
};
