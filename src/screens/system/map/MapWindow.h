// One view in a window over everything.
#pragma once
#include "kit/widgets/Sheet.h"

class MapWindow : public Fluent<MapWindow, Sheet> {
public:
    struct Head { Text title, icon, aside; };          // title: the key of its text

    static MapWindow& open(Node& host, const Head& head, Owned<Node> view);

    MapWindow(const Head& head, Owned<Node> view);

protected:
    void notified(Notice) override {}                  // the view follows the window by itself
    void translated() override;
    void add_tags(Node& head) override;
    void fill() override;

private:
    Head head_;
    Owned<Node> view_;                                 // until the window stands
};
