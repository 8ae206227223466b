// The Vessa herself: who is aboard, how fast she flies and what that does to time.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"

class Label;
class NeonButton;
class Slider;

class ShipBox : public Fluent<ShipBox, Column> {
public:
    ShipBox();

    Signal<> wardrobe_asked;

protected:
    void build() override;
    void resized() override;
    void translated() override;

private:
    void refresh();
    void fill_tiles();
    void name_coat();
    void show_speed();

    Shown shown_;
    bool syncing_ = false;                             // the slider follows the game, not the player
    Handle<Grid> tiles_;
    Handle<Column> speed_row_;
    Handle<Slider> speed_;
    Handle<Label> dilation_, coat_;
    Handle<NeonButton> wardrobe_;
};
