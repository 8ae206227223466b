// One thing to do next, with a button that does it. Put aside, it is a thin bar for half an hour or until the colony moves on.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonPanel.h"
#include "rules/colony/ColonyLogic.h"

class BuildRec : public Fluent<BuildRec, NeonPanel> {
public:
    using Step = ColonyLogic::Step;

    BuildRec();
    void refresh(Place colony);
    bool has_something() const { return step_.kind != Step::None && step_.kind != Step::Max; }
    static bool is_aside(Place colony, const Step& step);
    void put_aside(bool aside);

    Signal<Step> do_pressed, info_pressed;
    Signal<> put_aside_changed;

protected:
    void build_panel() override;

private:
    Text reason() const;
    void fill_full(Node& column);
    void add_order(Node& buttons);
    void fill_bar(Node& row);

    Place colony_;
    Shown shown_;
    Step step_;
    int64_t task_ = 0;                                 // that does it already
    Handle<Column> list_;
};
