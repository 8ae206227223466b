// What can be done with one type of ship: building it for its price, and repairs, with the work that is under way. What
// can't be done yet says what is missing and leads there.
#pragma once
#include "platform/layout/Containers.h"

class CostChips;
class Label;
class NeonButton;
class WorkList;

class ShipOrders : public Fluent<ShipOrders, Column> {
public:
    explicit ShipOrders(const Text& ship, bool with_price = true);

    void refresh();
    void follow_work();                                // with the clock

protected:
    void build() override;

private:
    void build_ship();
    void explain(const Text& code);
    void offer_repair();

    Text ship_;
    bool with_price_;
    Handle<CostChips> price_;
    Handle<Row> repairs_;
    Handle<Label> reason_, repair_note_;
    Handle<NeonButton> build_, repair_;
    Handle<WorkList> work_;
};
