// The list of galaxies: which lie open, what the way there takes, and a look at each.
#pragma once
#include "kit/widgets/NeonPanel.h"

class UniverseList : public Fluent<UniverseList, NeonPanel> {
public:
    UniverseList();
    void toggle(const Text& on_view);

    Signal<Text> chosen;

protected:
    void build_panel() override;
    bool input_last(const Event& event) override;

private:
    void fill(const Text& on_view);

    Handle<Column> list_;
};
