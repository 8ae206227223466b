// What to expect of a battle, as far as the player knows the enemy: how it would end, who may be hurt, what it would bring.
#pragma once
#include "platform/layout/Containers.h"
#include "rules/battle/BattleTerms.h"

class BattleForecast : public Fluent<BattleForecast, Column> {
public:
    enum Form : unsigned char { Short, Full };
    explicit BattleForecast(const Battle::Forecast& forecast, Form form = Full);

    static Text percent(double share);                 // "73 %"

protected:
    void build() override;

private:
    void add_guess();
    void add_details();
    void add_verdict();
    void add_report();
    void add_strengths();
    void add_risk();
    void add_advice();
    void add_odds(Node& column);
    void add_enemy(Node& column);
    void add_gains(Node& column);

    Battle::Forecast forecast_;
    Form form_;
    Handle<Column> details_;
};
