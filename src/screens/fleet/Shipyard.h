// The shipyard: which ship the fleet could use next and why, and behind a tab for each trade all types that can be built.
#pragma once
#include "platform/layout/Containers.h"

class Label;
class NeonTab;
class ShipCard;
class ShipOrders;

class Shipyard : public Fluent<Shipyard, Column> {
public:
    Shipyard();
    void show_tab(const Text& tab);                    // also of a role or a ship
    ShipCard* card_of(const Text& ship) const;         // null when its tab isn't shown

    Signal<Text> ship_picked;

protected:
    void build() override;
    void translated() override;

private:
    struct Tab {
        Text id;
        Handle<NeonTab> button;
    };
    void add_tabs();
    void name_tabs();
    void fill_cards();
    void advise();
    void fill_advice(const Text& ship, const Text& reason);
    void refresh();
    void follow_work();

    Text tab_, advised_;
    int64_t wanted_ = 1;                               // ships in one order
    std::vector<Tab> tabs_;
    Handle<Label> title_;
    Handle<Column> advice_;
    Handle<Flow> tab_row_;
    Handle<Grid> cards_;
};
