// A world that could become a home: its land, a plot marked out on it and where the command centre would stand. Before
// anybody has looked, a beam that searches the dark.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "rules/colony/ColonyLogic.h"

class ColonyGround;

class WorldPreview : public Fluent<WorldPreview> {
public:
    WorldPreview() { clip(true, 10); }
    void show_world(int64_t system, int64_t body);     // -1: none is known yet

protected:
    void build() override;
    void resized() override;
    void step(double dt) override;
    void draw(Canvas& canvas) override;

private:
    void lay_out_plot();
    void fill_words();
    void draw_search(Canvas& canvas);
    void draw_beacon(Canvas& canvas);

    int64_t system_ = 0, index_ = -1;
    ColonyLogic::Colony land_;                                    // the colony as it would begin
    bool can_settle_ = false;                          // somewhere on it, some day
    bool low_ = true;                                  // little room for words
    double time_ = 0;
    Shown shown_;
    Handle<ColonyGround> ground_;
    Handle<Column> words_;
};
