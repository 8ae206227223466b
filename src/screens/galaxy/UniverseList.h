// The list of galaxies: which lie open, what the way there takes, and a look at each.
#pragma once
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/ShortScroll.h"

class UniverseList : public Fluent<UniverseList, NeonPanel> {
public:
    UniverseList();
    void toggle(const Text& on_view);
    void fit_height(float room);

    Signal<Text> chosen;

protected:
    void build_panel() override;
    void translated() override { if (visible()) fill(); }
    bool input_last(const Event& event) override;

private:
    void fill();

    Text on_view_, ways_shown_;
    Handle<ShortScroll> scroll_;
    Handle<Column> list_;
};
