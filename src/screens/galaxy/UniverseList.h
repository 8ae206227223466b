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
    bool input_last(const Event& event) override;

private:
    void fill(const Text& on_view);

    Handle<ShortScroll> scroll_;
    Handle<Column> list_;
};
