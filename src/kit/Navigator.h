// What the main screen offers to links and panels anywhere in the interface, and what screens may offer to it.
#pragma once
#include "platform/tree/Node.h"

class Navigator {
public:
    Navigator() { current_ = this; }
    virtual ~Navigator() { if (current_ == this) current_ = nullptr; }
    static Navigator* current() { return current_; }   // null where panels stand alone, in tests for example

    virtual Text current_screen() const { return {}; }
    virtual bool modal_open() const { return false; }  // something is up that all other windows wait for

    virtual void covered(bool) {}                      // something lies over all screens: nobody needs to paint them
    virtual void show_screen(const Text& name, bool remember = true) = 0;
    virtual Node* screen(const Text& name) = 0;        // null until it was shown once
    virtual bool open_hub(const Text& section) = 0;
    virtual void open_storage(const Text& resource) = 0;
    virtual void open_lobby() {}
    virtual Text resource_at(Vec2 window_point) = 0;   // of the chip of the top bar; "" when there is none

private:
    static inline Navigator* current_ = nullptr;
};

// Cards and branches that a link may ask a screen for. Each answers what it has.
class LinkTarget {
public:
    virtual ~LinkTarget() = default;
    virtual bool open_card(const Text& kind, const Text& id) = 0;   // "tech", "building", "ship"
};
