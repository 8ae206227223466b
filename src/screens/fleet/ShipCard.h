// One type of ship in the shipyard: its picture, what it is good at, how many there are, and the order for another one.
#pragma once
#include "kit/hub/HubParts.h"

class NeonButton;
class ShipOrders;
class ShipView;

class ShipCard : public Fluent<ShipCard, HubKit::GlassBox> {
public:
    explicit ShipCard(const Text& ship);

    const Text& ship() const { return ship_; }
    NeonButton& order();                               // builds one
    void refresh();
    void follow_work();

    Signal<> pressed;

    static void add_tags(Node& in, const Text& ship);  // its tier, and the command points that it takes

protected:
    void build() override;

private:
    void head_pressed();
    void show_best();
    void show_counts();

    Text ship_, best_shown_;
    double ordered_at_ = -1;
    Handle<ShipView> picture_;
    Handle<Flow> best_;                                // what it is good at
    Handle<Label> counts_;
    Handle<ShipOrders> orders_;
};
