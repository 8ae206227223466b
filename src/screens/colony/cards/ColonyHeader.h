// The colony in numbers: what it is, how many live and work there, its energy, what it yields, and hiring.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonPanel.h"
#include "rules/colony/ColonyLogic.h"

class ColonyHeader : public Fluent<ColonyHeader, NeonPanel> {
public:
    ColonyHeader();
    void refresh(const Text& colony);

protected:
    void build_panel() override;

private:
    void fill_kind(Node& column);
    void fill_stats(Node& column);
    void fill_yield(Node& column);
    void fill_hiring(Node& column);
    void hire();

    Shown shown_;
    ColonyLogic::Colony now_;
    ColonyLogic::Stats stats_;
    Handle<Column> list_;
};
