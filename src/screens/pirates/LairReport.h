// How an assault on a lair ended: who won, what it cost and what it brought.
#pragma once
#include "platform/layout/Containers.h"

class LairReport : public Fluent<LairReport, Column> {
public:
    explicit LairReport(const Record& report) : Fluent(10), report_(report.copy()) {}

protected:
    void build() override;
    void translated() override;

private:
    void fill();

    Record report_;                                    // a replay that is over
};
