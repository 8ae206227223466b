// How far the colony has come: the stage of its command centre, what the next one asks for, and the crews at work.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonPanel.h"

class BuildNext : public Fluent<BuildNext, NeonPanel> {
public:
    BuildNext();
    void refresh(const Text& colony);

    Signal<> menu_pressed;

protected:
    void build_panel() override;

private:
    void fill_stage(Node& column);
    void fill_crews(Node& column);

    Text colony_;
    Shown shown_;
    Handle<Column> list_;
};
