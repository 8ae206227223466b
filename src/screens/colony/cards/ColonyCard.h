// What the cards beside a colony's plan have in common: a quiet frame, and a list that is filled anew when there is something
// else to say.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonPanel.h"

class ColonyCard : public Fluent<ColonyCard, NeonPanel> {
public:
    explicit ColonyCard(float gap) : Fluent(palette::NEON_BLUE), gap_(gap) { cut(14).glow(0.6f).white_tick(false).padding(20); }

protected:
    void build_panel() override { list_ = &add<Column>(gap_); }

    Shown shown_;
    Handle<Column> list_;

private:
    float gap_;
};
