// The fleet at a glance: how much of it can be led, what it can do, what the yard is at, and every ship in the hangar.
#pragma once
#include "kit/HubParts.h"

class BattleSummary;
class Label;
class NeonButton;
class NeonProgress;
class YardQueue;

class FleetSummary : public Fluent<FleetSummary, Column> {
public:
    FleetSummary();

    Signal<Text> ship_picked;

protected:
    void build() override;
    void translated() override;

private:
    void refresh();
    void show_command();
    void show_notes();
    void show_numbers();
    void fill_hangar();
    void show_battle();

    Text numbers_shown_, notes_shown_, hangar_shown_, battle_shown_;
    bool battle_open_ = false;
    Handle<Label> title_, command_, command_value_, hangar_title_, empty_;
    Handle<NeonProgress> command_bar_;
    Handle<Flow> notes_, hangar_;
    Handle<Grid> numbers_;
    Handle<HubKit::Chip> gathered_;
    Handle<YardQueue> queue_;
    Handle<NeonButton> battle_button_;
    Handle<Column> battle_;
};
