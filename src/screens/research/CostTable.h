// What something costs, beside what is in store. Each row leads to the card of its resource.
#pragma once
#include "platform/layout/Containers.h"
#include "platform/widgets/Picture.h"
#include "screens/research/TextScale.h"

class CostTable : public Fluent<CostTable, Column> {
public:
    void show_cost(const Record& cost, const TextScale& scale);

private:
    Record cost_;
    TextScale scale_;
    Text locale_;
};
