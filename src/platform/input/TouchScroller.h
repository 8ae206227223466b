// An area that a finger can drag. Dragging begins after a few units, voids the press below and lasts until the finger
// is lifted. It also brings to sight what gets the focus inside.
#pragma once
#include "base/geometry.h"

class Node;

class TouchScroller {
public:
    virtual ~TouchScroller() = default;
    virtual bool can_drag(Vec2 direction) const = 0;
    virtual void drag_began() = 0;
    virtual void dragged(Vec2 by) = 0;                 // in window units
    virtual void drag_released(bool throws) = 0;
    virtual void focus_came(const Node& node) = 0;
};
