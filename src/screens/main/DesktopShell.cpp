#include "screens/main/DesktopShell.h"

#include "platform/tree/Stage.h"

#include <utility>

namespace {

constexpr double SETTLED = 1;                          // seconds after the last change of its size
constexpr double FRAMED = 0.5;                         // until the desktop has put its frame around a new window
constexpr float TITLE = 100;                           // pixels: higher than any

}

DesktopShell::DesktopShell(Window& window) : window_(window), placement_(DesktopInput::restore(window)) {
    settle_ = stage().after(this, SETTLED, [this] { store(); });
    settle_.stop();
    window.resized.connect(this, [this] {
        settle_.restart();
        expect_frame();
    });
    left_ = placement_.position;
    expect_frame();
}

// A window that begins as large as the screen gets its frame when it first is a plain one.
void DesktopShell::expect_frame() {
    if (left_) stage().after(this, FRAMED, [this] { undo_drift(); });
}

// The frame pushes a new window down by its title. Without this it would stand lower at each start. Some systems tell no
// places, and it was "left" in a corner: there the title stays in reach. Farther off somebody has carried it himself.
void DesktopShell::undo_drift() {
    if (!left_ || window_.mode() != WindowMode::Windowed) return;
    const Vec2 left = *std::exchange(left_, {}), drift = window_.place().position() - left;
    if (drift != Vec2() && drift.length() < TITLE && left.y - drift.y >= window_.screen().y)
        window_.place({left, window_.place().size()});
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
