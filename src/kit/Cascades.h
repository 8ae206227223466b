// Lists whose items come in one after another, screens that change places, and the one control that pulses.
#pragma once
#include "kit/Motion.h"

// Hears when it becomes, or stops being, the one thing to do next.
class CallToAction {
public:
    virtual ~CallToAction() = default;
    virtual void cta_changed() = 0;
};

namespace UiKit {

Tween cascade(Node& host, float distance = SHIFT_S, double step = STAGGER, double delay = 0);     // its children
Tween cascade(const std::vector<Node*>& items, float distance = SHIFT_S, double step = STAGGER, double delay = 0);
void mark_cascade(Node& container);                    // comes in with its screen
int open_screen(Node& root, int most_panels = 6);      // how many panels were brought in
Tween switch_screens(Node* old, Node& next, int direction, Then hide_old = {});

void set_cta(Node* node);                              // null: nobody
void offer_cta(Node* node);                            // of a screen: while it is seen, and no window lies over it
bool is_cta(const Node& node);
float cta_glow(double seconds);

}
