// The Nexus or the fortress of a star system: its stages, what its nodes bring, and who holds control.
#pragma once
#include "kit/widgets/CardSection.h"
#include "rules/mega/NexusLogic.h"

class NexusPanel : public Fluent<NexusPanel, CardSection> {
protected:
    void fill() override;

private:
    void fill_status(const Text& id, bool nexus);
    void fill_bonuses(const Text& id, bool nexus);
    void fill_battle(const Text& id);
};
