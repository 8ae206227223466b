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

class CostRow : public Fluent<CostRow> {
public:
    CostRow(const Text& resource, double needed, const TextScale& scale);
    void refresh();

protected:
    void draw(Canvas& canvas) override;

private:
    Text resource_;
    double needed_, stored_ = 0;
    TextScale scale_;
};
