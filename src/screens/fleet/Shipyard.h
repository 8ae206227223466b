// The shipyard: what is being built, and behind a tab for each trade all types that can be.
#pragma once
#include "platform/layout/Containers.h"

class ExpeditionList;
class Label;
class NeonButton;
class ShipCard;
class YardQueue;

namespace HubKit { class Tile; }

class Shipyard : public Fluent<Shipyard, Column> {
public:
    Shipyard();
    void show_tab(const Text& tab);                    // also of a role or a ship
    void choose(const Text& ship);
    ShipCard* card_of(const Text& ship) const;         // null when its tab isn't shown

    Signal<Text> ship_picked;

protected:
    void build() override;
    void shown() override { refresh(); }
    void resized() override;
    void translated() override;

private:
    struct Tab {
        Text id;
        Handle<HubKit::Tile> tile;
    };
    void furnish();
    void add_tabs();
    void add_miners();
    void show_tabs();
    void show_miners();
    void fill_cards();
    void hold_in_place(Node& order);
    void show_choice();
    void refresh();
    void follow_work();

    Text tab_, chosen_;                                // the latter is a ship
    std::vector<Tab> tabs_;
    Handle<Label> miners_text_;
    Handle<YardQueue> queue_;
    Handle<Box> miners_;
    Handle<NeonButton> assign_;
    Handle<Grid> tiles_, cards_;
    Handle<ExpeditionList> expeditions_;
};
