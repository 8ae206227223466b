// The nine districts of the Vessa, a card for each: its level, what the next one costs, and the work on it.
#pragma once
#include "kit/hub/HubParts.h"

class DistrictList : public Fluent<DistrictList, Column> {
public:
    DistrictList();

protected:
    void build() override;
    void translated() override;

private:
    void refresh();

    Handle<Label> title_;
    Handle<Grid> cards_;
};
