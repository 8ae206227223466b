// What the neighbours call the player, and what they might yet: points, titles and all achievements by group. A press on one
// opens its card.
#pragma once
#include "kit/hub/HubWidgets.h"

class AchievementPanel : public Fluent<AchievementPanel, Column> {
public:
    AchievementPanel();

protected:
    void build() override;
    void translated() override { fill(); }

private:
    void fill();
    void fill_summary();
    void fill_tabs();
    void fill_grid();
    void open_card(const Text& id);
    void open_titles();

    Text group_;                                       // "" for all
    Handle<Node> summary_, tabs_;
    Handle<Label> heading_;
    Handle<Grid> grid_;
};
