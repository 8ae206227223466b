// What the main screen offers to links and panels anywhere in the interface, and what screens may offer to it.
#pragma once
#include "platform/tree/Node.h"
#include "rules/core/Destination.h"

class Navigator {
public:
    Navigator() : Navigator(true) {}
    virtual ~Navigator() { if (current_ == this) current_ = nullptr; }
    static Navigator* current();                       // never null: where panels stand alone, it knows no screen

    static bool go(const Destination& to);             // false when there is no such screen
    static bool open_hub(const Text& section) { return go({"hub", "section", section}); }

    virtual Text current_screen() const { return {}; }
    virtual bool modal_open() const { return false; }  // something is up that all other windows wait for

    virtual void covered(bool) {}                      // something lies over all screens: nobody needs to paint them
    virtual void show_screen(const Text&, bool = true) {}          // and remember it for the way back
    virtual Node* screen(const Text&) { return nullptr; }          // null until it was shown once
    virtual void open_storage(const Text&) {}                      // at a resource
    virtual void open_lobby() {}
    virtual Text resource_at(Vec2) { return {}; }                  // of the chip of the top bar at this point of the window

protected:
    Destination asked_;                                // until its card is open

private:
    explicit Navigator(bool leads) { if (leads) current_ = this; }

    static inline Navigator* current_ = nullptr;
};

// Cards and branches that a link may ask a screen for. Each answers what it has.
class LinkTarget {
public:
    virtual ~LinkTarget() = default;
    virtual bool open_card(const Text& kind, const Text& id) = 0;   // "tech", "building", "ship"; none for the screen as it is
    virtual Destination here() const { return {}; }    // the card that leads back to what it shows, if there is one
};
