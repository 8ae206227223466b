// On desktops: the window comes back where it was left, and full screen comes and goes.
#pragma once
#include "kit/DesktopInput.h"

class DesktopShell : public Owner {
public:
    explicit DesktopShell(Window& window);

    void store();
    void toggle_fullscreen();

private:
    void expect_frame();
    void undo_drift();

    Window& window_;
    DesktopInput::Preferences placement_;
    std::optional<Vec2> left_;                         // where it was at the end, until it stands there again
    Timer settle_;
};
