// The player's standing: rank and the way to the next one, power, doctrine and the event of the week.
#pragma once
#include "kit/hub/HubWidgets.h"

class HubSummary : public Fluent<HubSummary, Box> {
public:
    HubSummary() : Fluent(false, HubKit::u(8)) {}
    void refresh(int64_t rewards);                     // of the week, to be claimed
    void lay_out();

    Signal<> week_pressed;

protected:
    void build() override;

private:
    static bool is_stacked();                          // rank above, the rest below it
    void add_rank();
    void add_chips();
    void refresh_rank(double total);
    void refresh_week(int64_t rewards);

    Handle<Label> rank_, next_, week_;
    Handle<NeonProgress> progress_;
    Handle<Chip> power_, doctrine_;
    Handle<HubKit::Pill> pill_;
    Handle<Chip> gifts_;
};
