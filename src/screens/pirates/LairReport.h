// How an assault on a lair ended: who won, what it cost and what it brought.
#pragma once
#include "platform/layout/Containers.h"
#include "rules/pirates/PirateLogic.h"

class LairReport : public Fluent<LairReport, Column> {
public:
    explicit LairReport(const PirateLogic::Replay& report) : Fluent(10), report_(report.copy()) {}

protected:
    void build() override;
    void translated() override;

private:
    void fill();

    PirateLogic::Replay report_;                       // that is over
};
