// One thing that can be built: what it does, its price or what is missing, and the button that begins.
#pragma once
#include "base/palette.h"
#include "platform/layout/Containers.h"
#include "rules/core/Clock.h"
#include "rules/core/Destination.h"

#include <functional>

class CostChips;
class NeonButton;
class NeonProgress;

class LevelCard : public Fluent<LevelCard, Panel> {
public:
    struct Line { Text text; Colour colour = palette::MUTED; Destination way = {}; };       // to what it names

    struct Offer {
        Text id, title;
        Text level;                                    // "" while there is none
        std::vector<Line> lines;                       // empty ones are left out
        Record price;                                  // what is short stands out and leads to where it comes from
        double seconds = -1;                           // that it takes; -1: a line tells it
        Text act;                                      // what the button says; without it there is no button
        bool allowed = false, rising = false;          // rising: its next level is under way
        std::function<Clock::Task()> task;             // of that
        std::function<void()> start;

        Value state() const;                           // differs when a card would look different
    };

    explicit LevelCard(Offer offer);
    void refresh();                                    // how far the work is

protected:
    void build() override;

private:
    Offer offer_;
    Handle<CostChips> price_;
    Handle<NeonProgress> progress_;
    Handle<NeonButton> button_;
};

// So many of so many, as slanted lights. The one after them may be under construction.
class LevelPips : public Fluent<LevelPips> {
public:
    explicit LevelPips(int64_t used = 0, int64_t total = 1) { show(used, total); }
    LevelPips& show(int64_t used, int64_t total, bool rising = false);

protected:
    void draw(Canvas& canvas) override;

private:
    int64_t used_ = 0, total_ = 1;
    bool rising_ = false;
};
