// The waves of machines in the headquarters: how far they have come, when the next one is due, who is here, what is known
// of each type, and the sortie against them.
#pragma once
#include "kit/widgets/CardSection.h"
#include "rules/cyber/CyberLogic.h"

class MachinesPanel : public Fluent<MachinesPanel, CardSection> {
protected:
    void build() override;
    List unannounced() const override { return List::of(said_); }
    void fill() override;
    void tick() override;

private:
    void add_summary(const CyberLogic::Info& now);
    void add_contact(const CyberLogic::Contact& contact, const CyberLogic::Info& now, bool whole);
    void add_words(Node& column, const CyberLogic::Contact& contact, bool whole);
    void add_relations(Node& column, const CyberLogic::Contact& contact);
    void add_attack(Node& column, const CyberLogic::Contact& contact, bool whole);
    void add_last_battle();

    Text said_;                                        // the outcome of the last order
};
