// All that is seen, from back to front, with its place in the window. Drawing walks it forwards, the pointer backwards.
// It is made anew after something moved, came, went, was shown or hidden.
#pragma once
#include "platform/tree/Node.h"

class DrawOrder {
public:
    struct Seen {
        Node* node;
        Transform at;                                  // from the node to the window
        Rect clip;                                     // in the window
        float clip_radius, opacity;
        int order;
        bool clipped;
        bool near;                                     // close enough to the visible part to be drawn
    };

    void stale() { stale_ = true; }
    // `scale`: pixels for a unit. Clips end at whole pixels, as the boxes of the nodes do that clip.
    const std::vector<Seen>& list(Node& root, const std::vector<Node*>& layers, Vec2 window, float scale);
    const std::vector<Seen>& list_inside(Node& node, Vec2 size, float scale);   // its children alone, from its own corner
    void keep(bool in_use) { in_use_ = in_use; }        // somebody walks the list: what goes stale stays for now

    Node* at(Vec2 point) const;                        // whom the pointer meets there

private:
    void add(Node& node, const Seen& parent);
    void add_canvas(Node& top);
    Rect on_pixels(const Rect& rect) const;

    std::vector<Seen> list_;
    Rect window_;
    float scale_ = 1;
    bool stale_ = true, in_use_ = false, ordered_ = false;
};
