// On desktops: the window comes back where it was left, and full screen comes and goes.
#pragma once
#include "kit/DesktopInput.h"

class DesktopShell : public Owner {
public:
    explicit DesktopShell(Window& window);

    void store();
    void toggle_fullscreen();

private:
    void undo_drift(Vec2 left);

    Window& window_;
    DesktopInput::Preferences placement_;
    Timer settle_;
};
