// How many colonies each mothership looks after, and what they all gain from the motherships together.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "screens/research/ScaledLabel.h"

class ControlPanel : public Fluent<ControlPanel, Column> {
public:
    ControlPanel() : Fluent(10) {}
    void refresh();

protected:
    void build() override;
    void translated() override;
    void notified(Notice notice) override;

private:
    void add_ship(const VessaFleetLogic::Vessa& vessa, int64_t system);
    void add_bonuses();

    Shown shown_;
};
