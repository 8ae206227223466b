// All about one type of ship in a window of its own: its picture, what it is for, what it can do, where the player's own
// are, its price beside the stocks, and the orders for it.
#pragma once
#include "kit/resources/ResourceCostLedger.h"
#include "platform/tree/Layer.h"

class NeonPanel;
class ShipOrders;

class ShipDossier : public Fluent<ShipDossier, Layer> {
public:
    explicit ShipDossier(const Text& ship);
    void close();

protected:
    void build() override;
    void resized() override;
    void translated() override;
    bool input_last(const Event& event) override;
    void notified(Notice notice) override;

private:
    void add_head(Node& column);
    void add_story(Node& column);
    void add_numbers(Node& column);
    void refresh();
    void show_counts();

    Text ship_, counts_shown_;
    bool closing_ = false;
    Handle<Node> scrim_;
    Handle<NeonPanel> window_;
    Handle<Box> halves_;
    Handle<Grid> counts_;
    Handle<ResourceCostLedger> price_;
    Handle<ShipOrders> orders_;
};
