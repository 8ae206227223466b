// How a battle went for the player: who won, what became of every ship on both sides, what it brought, and how both
// sides wore down round by round.
#pragma once
#include "kit/Type.h"
#include "platform/layout/Containers.h"
#include "rules/battle/BattleReport.h"

class BattleReport : public Fluent<BattleReport, Column> {
public:
    explicit BattleReport(const Battle::Report& battle);

protected:
    void build() override;
    void translated() override;

private:
    enum Outcome : unsigned char { Won, Draw, Lost };

    void fill();
    void add_head();
    void add_gains();
    void add_counts();
    void add_marks();
    void add_sides();
    void add_side(Node& column, Battle::Side side) const;
    Texture picture_of(const Text& key) const;
    void add_ships(Node& column, Battle::Side side, const Text& key) const;
    void add_goods();
    void add_lesson();
    void add_rounds();

    Battle::Report battle_;
    Battle::Side own_, foe_;
    Outcome outcome_;
};
