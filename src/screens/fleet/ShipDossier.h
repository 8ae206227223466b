// All about one type of ship in a window of its own: its picture, what it is for, what it can do, where the player's own
// are, its price beside the stocks, and the orders for it.
#pragma once
#include "kit/resources/ResourceCostLedger.h"
#include "screens/fleet/YardWindow.h"

class ShipOrders;

class ShipDossier : public Fluent<ShipDossier, YardWindow> {
public:
    explicit ShipDossier(const Text& ship);
    const Text& ship() const { return ship_; }

protected:
    void add_tags(Node& head) override;
    void furnish() override;
    void refresh() override;

private:
    void add_story(Node& column);
    void add_numbers(Node& column);
    void show_abilities();
    void show_counts();

    Text ship_, abilities_shown_, counts_shown_;
    Handle<Label> mission_, service_;                  // what it is for, and what a repair takes
    Handle<Column> abilities_;
    Handle<Grid> counts_;
    Handle<ResourceCostLedger> price_;
    Handle<ShipOrders> orders_;
};
