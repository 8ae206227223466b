// All that is known of pirates, with what can be done about it: announced raids and the answer to each, lairs and their
// assault, groups at rest, and what happened lately. In a system's card it tells of that system only.
#pragma once
#include "kit/widgets/CardSection.h"
#include "rules/pirates/PirateLogic.h"

class PiratePanel : public Fluent<PiratePanel, CardSection> {
public:
    enum Mode : unsigned char { Threats, System };

    explicit PiratePanel(Mode mode = Threats) : mode_(mode) {}

    Signal<> replay_started;                           // the fleet is on its way to a lair

protected:
    List unannounced() const override;
    void fill() override;

private:
    using Raid = PirateLogic::Raid;
    using Lair = PirateLogic::Siege;
    std::vector<Raid> raids() const;
    std::vector<Lair> lairs() const;                   // those that can be seen
    std::vector<PirateLogic::Roaming> groups() const;  // at rest in this system

    template <class Matter, class Fill> void in_cards(const std::vector<Matter>& matters, const Fill& fill_one);
    void fill_calm();
    void fill_raid(const Raid& raid, bool with_forecast);
    void fill_answers(const Raid& raid);
    void fill_lair(const Lair& lair);
    void add_goods(const char* title, const Record& goods, const char* sign);
    void fill_assault(const Lair& lair);
    void add_way_out(const Text& refusal, const Lair& lair);
    void fill_groups();
    void fill_history();
    void attack(const Text& lair);
    void say(const Text& about, const Text& text);     // the outcome of the last order

    Mode mode_;
    Text said_about_, said_;
};
