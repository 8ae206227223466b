// Records the nodes that asked to be drawn anew and keeps the list that the compositor shows.
#pragma once
#include "platform/canvas/Compositor.h"
#include "platform/tree/DrawOrder.h"

class Painter {
public:
    void wanted() { wanted_ = true; }                  // some node asked
    void list_changed() { relist_ = true; }            // something moved, came or went

    void record(DrawOrder& order, const std::vector<DrawOrder::Seen>& list);
    void list(const std::vector<DrawOrder::Seen>& seen, Vec2 view);

    bool changed() const { return wanted_ || relist_ || changed_; }
    void shown() { changed_ = false; }
    const std::vector<Drawn>& drawn() const { return drawn_; }

private:
    void draw(Node& node);
    static const DrawOrder::Seen* lowest_visible(const std::vector<DrawOrder::Seen>& list, Vec2 view);
    static void fill(Drawn& drawn, const DrawOrder::Seen& seen);

    Canvas canvas_;
    std::vector<Drawn> drawn_;
    bool wanted_ = true, relist_ = true, changed_ = true;
};
