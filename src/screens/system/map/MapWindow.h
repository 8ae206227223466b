// A window over everything, with a title and one view that scrolls in it. A press beside it closes it, and so does Escape.
#pragma once
#include "platform/tree/Node.h"

class Margin;
class NeonButton;
class NeonPanel;
class Scroll;

class MapWindow : public Fluent<MapWindow> {
public:
    struct Head { Text title, icon, aside; };          // title: the key of its text

    static MapWindow& open(Node& host, const Head& head, Owned<Node> content);

    MapWindow(Head head, Owned<Node> content);
    void close();

    Signal<> closed;                                   // however it goes

protected:
    void leaving() override { closed(); }
    void build() override;
    void resized() override;
    void translated() override;
    bool input(const Event& event) override;
    bool input_last(const Event& event) override;

private:
    void fit();

    Head head_;
    Owned<Node> waiting_;                              // until the window stands
    Handle<NeonPanel> window_;
    Handle<Scroll> scroll_;
    Handle<Margin> sheet_;
    Handle<Node> content_;
    Handle<NeonButton> shut_;
};
