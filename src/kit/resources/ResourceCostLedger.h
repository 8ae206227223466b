// What something costs, beside what is in store: a row for each resource, which leads to its card. It may be told the
// same cost at every refresh; rows stay while only the store changes.
#pragma once
#include "kit/PhoneSizes.h"
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Label.h"

class ResourceCostLedger : public Fluent<ResourceCostLedger, Column> {
public:
    struct Item {
        Text id, name, icon;
        double need = 0, have = -1;                    // below 0: no stock is known
    };

    ResourceCostLedger();
    void show_cost(const std::vector<Item>& items, float letters = UiKit::readable(13));
    void show_resources(const Record& cost, float letters = UiKit::readable(13), bool paid = false);    // nothing is missing then

    static Font readout_font(bool numeric = false);
    static Text quantity(double amount);               // "2.5", "<0.01"

protected:
    void resized() override { align_columns(); }

private:
    class Band;
    void build_rows(const std::vector<Item>& items);
    void align_columns();

    float letters_ = 13;
    Shown shown_;
    Handle<Label> required_, available_;               // the heads of the columns
};
