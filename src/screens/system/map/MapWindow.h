// One view in a window over everything.
#pragma once
#include "kit/widgets/Sheet.h"

class MapWindow : public Fluent<MapWindow, PanelSheet> {
public:
    struct Head {
        Text title, icon, aside;                       // title: the key of its text
        bool for_phones = true;                        // aside: some titles leave it no room there
    };

    static MapWindow& open(Node& host, const Head& head, View view);

    MapWindow(const Head& head, View view);

protected:
    void add_tags(Node& head) override;

private:
    Text aside_;
    bool for_phones_;
};
