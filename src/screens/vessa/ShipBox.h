// The Vessa herself: who is aboard, how fast she flies and what that does to time, and what her next level takes.
#pragma once
#include "kit/HubParts.h"

class CostChips;
class WorkList;

class ShipBox : public Fluent<ShipBox, Column> {
public:
    ShipBox();

protected:
    void build() override;
    void resized() override;
    void translated() override;

private:
    void refresh();
    void fill_tiles();
    void fill_next_level();
    void show_work();

    Text tiles_shown_, level_shown_;
    Handle<Grid> tiles_;
    Handle<Label> dilation_;
    Handle<Column> next_;
    Handle<WorkList> work_;
};
