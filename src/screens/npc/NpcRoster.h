// People met, in the headquarters: a card for each, by race, and the larger card of whoever was chosen below its row.
#pragma once
#include "kit/hub/HubWidgets.h"
#include "rules/npc/NpcLogic.h"

class NpcRoster : public Fluent<NpcRoster, Column> {
public:
    NpcRoster();
    void filter(const Text& race);                     // "" for all
    void select(const Text& npc);                      // again: closes its larger card
    std::vector<NpcLogic::Person> visible_npcs() const;

protected:
    void build() override;
    void resized() override;
    void translated() override;

private:
    void refresh();
    void show_count();
    void show_races();
    void show_people();
    void add_card(Node& grid, const NpcLogic::Person& npc);

    Text race_, selected_, waiting_;
    int columns_ = 0;                                  // of cards; 0 before the first layout
    Handle<Column> body_;
    Handle<Node> details_;                             // the larger card
};
