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
    stage().after(this, FRAMED, [this] { undo_drift(); });
}

// The frame pushes a new window down by its title. Without this it would stand lower at each start.
void DesktopShell::undo_drift() {
    if (!placement_.position || window_.mode() != WindowMode::Windowed) return;
    if (!(window_.place().position() == *placement_.position)) window_.place({*placement_.position, window_.place().size()});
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
        window_.mode(placement_.maximized ? WindowMode::Maximised : WindowMode::Windowed);
        if (!placement_.maximized && placement_.size) {
            Vec2 place = placement_.position.value_or(window_.place().position());
            window_.place({place, *placement_.size});
        }
    }
    store();
}
