// One thing to do next, with a button that does it. Put aside, it is a thin bar for half an hour or until the colony moves on.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonPanel.h"
#include "rules/colony/ColonyLogic.h"

class BuildRec : public Fluent<BuildRec, NeonPanel> {
public:
    using Step = ColonyLogic::Step;

    BuildRec();
    void refresh(const Text& colony);
    bool has_something() const { return step_.kind != Step::None && step_.kind != Step::Max; }
    static Step step_for(const Text& colony);          // what the mission asks for comes first where it can begin
    static bool is_aside(const Text& colony, const Step& step);
    void put_aside(bool aside);

    Signal<Step> do_pressed, info_pressed;
    Signal<> put_aside_changed;

protected:
    void build_panel() override;

private:
    struct Advice {
        Text title, why, button, emoji = "build", building = {};
    };
    Advice advice() const;
    Advice to_build(const Text& id) const;
    Advice to_raise(const Text& id, int64_t level) const;
    Advice to_choose() const;
    Advice to_dig_deeper() const;
    Advice to_research() const;
    Advice to_grow() const;
    Text reason(const Text& building, const Text& gain) const;
    void fill_full(Node& column);
    void fill_bar(Node& row);

    Text colony_;
    Shown shown_;
    Text awaited_;                                     // a tech, where only research goes on from here
    Step step_;
    bool busy_ = false;                                // no crew is free for it
    Handle<Column> list_;
};
