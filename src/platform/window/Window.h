// The window of the system with its graphics context. It feeds the stage with input and time and shows its picture.
// Without a display (`Display::None`) there is none: everything but pixels works on the stage alone.
#pragma once
#include "base/signal.h"
#include "base/values.h"
#include "platform/canvas/Compositor.h"
#include "platform/tree/Stage.h"

enum class Display : unsigned char { Screen, Offscreen, None };   // Offscreen: real pixels without a display
enum class WindowMode : unsigned char { Windowed, Maximised, Fullscreen, Exclusive };

class Window {
public:
    struct Options {
        Text title;
        Vec2 size = {1280, 720};
        Vec2 least_size = {960, 540};                  // the player can't make it smaller
        Display display = Display::Screen;
    };
    explicit Window(Stage& stage, const Options& options);
    ~Window();
    bool ready() const;                                // false: no display or no graphics; the stage goes on without

    bool frame();                                      // input, one frame, its picture, rest until the next; false: closed
    void run();                                        // until closed

    WindowMode mode() const;
    void mode(WindowMode mode);
    Rect place() const;                                // on the desktop, in pixels
    void place(const Rect& rect);
    std::vector<Rect> screens() const;                 // their usable rectangles
    int screen() const;                                // the one it is on
    Signal<> resized;                                  // all sizes are valid by then

    void frame_cap(int front, int background);
    void low_power(bool on);                           // draws only when something changed
    bool in_front() const;

    bool save_picture(const std::string& file) const;  // PNG of what was shown last
    std::vector<unsigned char> pixels(int& width, int& height) const;   // RGBA, from the top left

private:
    struct Work;
    std::unique_ptr<Work> work_;
};
