// A button that shows which fuel a consumer burns and how much of each there is. A press takes the next one.
// Consumers are "vessa", "fleet" and each colony, see FuelLogic.
#pragma once
#include "kit/widgets/NeonButton.h"

class FuelPick : public Fluent<FuelPick, NeonButton> {
public:
    explicit FuelPick(const Text& consumer = {});

    FuelPick& consumer(const Text& consumer) { consumer_ = consumer; refresh(); return *this; }
    void refresh();

    static List choices();                             // "auto" and the known fuels
    static Text label_of(const Text& choice);

protected:
    void build() override;
    void resized() override;
    void translated() override { show_choice(); }

private:
    void show_choice();
    void take_next();

    Text consumer_;
};
