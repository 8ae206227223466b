// The player's statistics: who he is and how far he has come, and below it all figures by group.
#pragma once
#include "kit/hub/HubWidgets.h"
#include "rules/stats/StatsLogic.h"

class StatsPanel : public Fluent<StatsPanel, Column> {
public:
    StatsPanel() { expand_x(); }

protected:
    void build() override;
    void shown() override { fill(); }                  // new rows may have come meanwhile
    void resized() override;
    void translated() override { fill(); }

private:
    void fill();
    void add_head(Node& in);
    void add_group(const StatsLogic::FigureGroup& group);
    void refresh();                                    // new figures for what stands there
    void show_player();
    void appear();

    Handle<Center> middle_;
    Handle<Label> name_, about_;
    Handle<Row> rings_;
    Handle<HubWidgets::AutoGrid> grid_;
};
