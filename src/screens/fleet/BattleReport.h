// How a battle went for the player: who won, what became of every ship on both sides, what it brought, and how both
// sides wore down round by round.
#pragma once
#include "base/palette.h"
#include "kit/Type.h"
#include "platform/layout/Containers.h"

class BattleReport : public Fluent<BattleReport, Column> {
public:
    explicit BattleReport(const Record& battle);       // as the fleet keeps its last one

protected:
    void build() override;
    void translated() override;

private:
    enum Outcome : unsigned char { Won, Draw, Lost };

    void fill();
    void add_head();
    void add_counts();
    void add_marks();
    void add_sides();
    void add_side(Node& column, const Text& side) const;
    void add_ships(Node& column, const Text& side, const Text& key) const;
    void add_goods();
    void add_lesson();
    void add_rounds();
    static double strength(const Record& round, const Text& side);

    Record battle_;
    Text own_, foe_;
    Outcome outcome_;
};
