#include "kit/Navigator.h"

Navigator* Navigator::current() {
    static Navigator nowhere(false);
    return current_ ? current_ : &nowhere;
}

bool Navigator::go(const Destination& to) {
    if (to.empty()) return false;

    Navigator& main = *current();
    main.show_screen(to.screen);
    main.asked_ = to;
    Node* shown = main.screen(to.screen);
    // The screen may have been made just now: it is asked when it has its size.
    if (auto* target = dynamic_cast<LinkTarget*>(shown))
        shown->after_frames(2, [target, to] {
            current()->asked_ = {};
            target->open_card(to.card, to.id);
        });
    return shown;
}
