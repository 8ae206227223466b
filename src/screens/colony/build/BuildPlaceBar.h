// Leads through the placing of a building: what it is and whether it fits, with buttons to build it there, turn it or
// leave it. It stands in the menu, on upright screens at their foot.
#pragma once
#include "kit/widgets/NeonPanel.h"

class BuildPlaceBar : public Fluent<BuildPlaceBar, NeonPanel> {
public:
    // Where the chosen building would go.
    struct Placing {
        Text id, hint;
        bool fits = false, can_turn = false;
        friend bool operator==(const Placing&, const Placing&) = default;
    };

    explicit BuildPlaceBar(const Placing& placing);
    void show_place(const Placing& placing);

    Signal<> here_pressed, turn_pressed, cancel_pressed;

protected:
    void build_panel() override;

private:
    void fill();

    Placing placing_;
    Handle<Column> list_;
};
