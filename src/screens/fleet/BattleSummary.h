// How a battle ended for the player: who won, what it cost and what it brought.
#pragma once
#include "platform/layout/Containers.h"

class BattleSummary : public Fluent<BattleSummary, Column> {
public:
    enum Outcome : unsigned char { Won, Draw, Lost };
    static Outcome outcome_of(const Record& battle);

    BattleSummary(const Record& battle, Outcome outcome) : Fluent(10), battle_(battle.copy()), outcome_(outcome) {}

protected:
    void build() override;
    void translated() override;

private:
    void fill();

    Record battle_;
    Outcome outcome_;
};
