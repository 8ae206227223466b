// The bar at the top: where you are, the clock, what you have and how it changes, the week, shop, clan and language.
#pragma once
#include "kit/resources/ResourceChip.h"
#include "kit/widgets/NeonPanel.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Choice.h"

class AvatarView;
class HudChipOverlay;
class NeonButton;
class WeekChip;

class Hud : public Fluent<Hud, NeonPanel> {
public:
    Hud();

    void show_title(const Text& screen, bool can_go_back);
    void refresh();                                    // amounts and rates
    Text resource_at(Vec2 window_point) const;

    Signal<> back_pressed, clock_pressed, avatar_pressed, help_pressed;

protected:
    void build_panel() override;
    void notified(Notice notice) override;

private:
    void add_title();
    void add_buttons();
    void make_chips();
    void tap_chip(const Text& resource, const HudChipOverlay& overlay);
    void fit();
    void fit_title();
    void align_chips();
    void refresh_clock();

    bool phone_ = false, can_go_back_ = false;
    Text screen_;
    List ids_;
    Handle<Column> column_;
    Handle<Row> row_, chips_;
    Handle<Label> title_, clock_;
    Handle<Button> back_, open_clock_;
    Handle<WeekChip> week_;
    Handle<NeonButton> shop_, clan_, help_;
    Handle<AvatarView> avatar_;
    Handle<Choice> language_;
};
