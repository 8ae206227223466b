#include "screens/main/DesktopShell.h"

#include "platform/tree/Stage.h"

namespace {

constexpr double SETTLED = 1;                          // seconds after the last change of its size
constexpr double FRAMED = 0.5;                         // until the desktop has put its frame around a new window

}

DesktopShell::DesktopShell(Window& window) : window_(window), placement_(DesktopInput::restore(window)) {
    settle_ = stage().after(this, SETTLED, [this] { store(); });
    settle_.stop();
    window.resized.connect(this, [this] { settle_.restart(); });
    if (placement_.position) stage().after(this, FRAMED, [this, left = *placement_.position] { undo_drift(left); });
}

// The frame pushes a new window down by its title. Without this it would stand lower at each start. Some systems tell no
// places, and it was "left" in a corner: there the title stays in reach.
void DesktopShell::undo_drift(Vec2 left) {
    const Vec2 drift = window_.place().position() - left;
    if (drift == Vec2() || window_.mode() != WindowMode::Windowed) return;
    if (left.y - drift.y >= window_.screen().y) window_.place({left, window_.place().size()});
}

void DesktopShell::store() {
    placement_ = DesktopInput::capture(window_.mode(), window_.place(), placement_);
    DesktopInput::save_prefs(placement_);
}

void DesktopShell::toggle_fullscreen() {
    if (!DesktopInput::is_fullscreen(window_)) {
        store();
        window_.mode(WindowMode::Fullscreen);
    } else {
        placement_ = DesktopInput::sanitize(placement_, window_.screens());   // its screen may be gone by now
        window_.mode(placement_.maximized ? WindowMode::Maximised : WindowMode::Windowed);
        if (!placement_.maximized && placement_.size) window_.place(DesktopInput::plain_place(window_, placement_));
    }
    store();
}
