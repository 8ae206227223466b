// The drawing of a find: its shape in colour, or a dark outline of what nobody has found yet. The same seed always gives
// the same craters and clouds.
#pragma once
#include "platform/tree/Node.h"
#include "rules/journal/JournalLogic.h"

class FindSketch : public Fluent<FindSketch> {
public:
    static Text shape_of(const JournalLogic::Find& find);         // "star", "planet", "gas", "moon" … of a journal entry
    static Colour tint_of(const Text& category);
    static Text shape_of_category(const Text& category);

    FindSketch(const Text& shape, const Colour& tint, bool known = true, int seed = 3);
    FindSketch& lively(bool lively);                   // it moves, unless the player wants things still

protected:
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    Text shape_;
    Colour tint_;
    bool known_;
    int seed_;
    double time_ = 0;
};
