// For tests that play the game in a browser: where on the page a player finds something. It changes nothing, so the
// game that is tested is the one that players get.
#ifdef __EMSCRIPTEN__
#include "base/translate.h"
#include "platform/input/Robot.h"
#include "platform/widgets/Button.h"

#include <emscripten.h>

namespace {

// By the name of a node, or by what a button says.
Node* seen(const Text& name) {
    if (Node* named = Robot(stage()).find(name.view())) return named;
    for (Button* button : stage().all<Button>())
        if (button->visible_in_tree() && button->text() == name) return button;
    return nullptr;
}

}

// The middle of what has this name or the text of this key, as "x y" in pixels of the page; empty when it isn't shown.
extern "C" EMSCRIPTEN_KEEPALIVE const char* web_probe(const char* name) {
    static Text place;
    place = {};
    if (Node* found = stage_if_any() ? seen(tr_or(name, name)) : nullptr) {
        const Vec2 middle = found->window_rect().center() * stage().scale();
        place = fmt("%s %s", int64_t(middle.x), int64_t(middle.y));
    }
    return place.c_str();
}
#endif
