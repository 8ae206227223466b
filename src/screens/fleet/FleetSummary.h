// The fleet at a glance: how much of it can be led, every ship in the hangar, and what they can do together.
#pragma once
#include "kit/hub/HubParts.h"

class CommandStrip;
class Label;
class NeonButton;

class FleetSummary : public Fluent<FleetSummary, Column> {
public:
    FleetSummary();

    void open_battle();                                // the report of the last one
    Node& battle_report() { return *battle_; }         // may stand where there is more room

    Signal<Text, Vec2> ship_picked;                    // and where, in the window
    Signal<Text> first_ship_picked;                    // the one to begin a fleet with

protected:
    void build() override;
    void resized() override;
    void translated() override;

private:
    void refresh();
    void show_numbers();
    void fill_hangar();
    void show_battle();
    void scroll_to_battle();

    Text numbers_shown_, hangar_shown_, battle_shown_;
    bool battle_open_ = false;
    Handle<Label> title_, hangar_title_, empty_, dark_;
    Handle<CommandStrip> command_;
    Handle<Node> hangar_;
    Handle<Flow> numbers_;
    Handle<NeonButton> first_, battle_button_;
    Handle<Column> battle_;
};
