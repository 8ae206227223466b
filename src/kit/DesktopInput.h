// What the desktop adds: the window comes back where it was left, keys for screens, and what "back" closes.
#pragma once
#include "platform/input/Event.h"
#include "platform/window/Window.h"

#include <optional>

namespace DesktopInput {

constexpr Vec2 MIN_SIZE = {960, 540};

// The window as it was left, in pixels. Position and size are those of the plain window, also while it fills the screen.
struct Preferences {
    std::optional<Vec2> size, position;
    bool fullscreen = false, maximized = false;
};

struct KeyAction {
    enum Kind : unsigned char { None, Fullscreen, Back, Screen };

    Kind kind = None;
    Text screen;
};

bool is_desktop();                                     // a window of our own that can be placed
bool has_keys();                                       // also in a browser, but not on a phone

Preferences load_prefs();
void save_prefs(const Preferences& prefs);
Preferences sanitize(const Preferences& prefs, const std::vector<Rect>& screens);   // fits them to what is connected now
Preferences capture(WindowMode mode, const Rect& place, const Preferences& previous);
Rect plain_place(const Window& window, const Preferences& prefs);      // in the middle of its screen, unless it has its own
Preferences restore(Window& window);                   // what was applied
bool is_fullscreen(const Window& window);

KeyAction key_action(const Event& key, const List& screens);
Text tip(const Text& label, const Text& screen, const List& screens, bool desktop = true);   // "Fleet  [3]"

// "overlay", "modal", "screen:" with its name, or "".
Text back_target(const Text& current, bool overlay_open, bool modal_open, const Record& parents);

}
