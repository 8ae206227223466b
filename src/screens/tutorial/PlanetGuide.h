// The kinds of planets, one card at a time: by buttons, swipes and arrow keys.
#pragma once
#include "kit/widgets/Sheet.h"

class PlanetGuide : public Fluent<PlanetGuide, Sheet> {
public:
    static PlanetGuide& open(Node& in, bool in_lobby = false);     // in the game it then counts as seen

    PlanetGuide();
    void turn(int by);                                 // round and round

protected:
    void fill() override;
    bool input(const Event& event) override;
    bool input_last(const Event& event) override;

private:
    int shown_ = 0;
    float pressed_at_ = 0;
};
