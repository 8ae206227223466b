// What to expect of a battle, as far as the player knows the enemy: how it would end, who may be hurt, what it would bring.
// Shows the records that BattleLogic and ReconLogic answer when they are asked for a forecast or for odds.
#pragma once
#include "platform/layout/Containers.h"

class BattleForecast : public Fluent<BattleForecast, Column> {
public:
    enum Form : unsigned char { Short, Full };
    explicit BattleForecast(const Record& forecast, Form form = Full);

    static Text percent(double share);                 // "73 %"
    static Text report_text(double accuracy, double seconds_left);

protected:
    void build() override;

private:
    Text verdict() const { return forecast_.text("verdict", "even"); }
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

    Record forecast_;
    Form form_;
    Handle<Column> details_;
};
