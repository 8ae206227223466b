// The window of the system with its graphics context. It feeds the stage with input and time and shows its picture.
#pragma once
#include "base/signal.h"
#include "platform/textures/Image.h"
#include "platform/tree/Stage.h"

// Offscreen: real pixels without a display. None: everything but pixels works, on the stage alone.
enum class Display : unsigned char { Screen, Offscreen, None };
enum class WindowMode : unsigned char { Windowed, Maximised, Fullscreen, Exclusive };

class Window : public Owner {
public:
    struct Options {
        Text title;
        Vec2 size;                                     // none: as suits the screen
        Display display = Display::Screen;
        Image icon;                                    // for desktops that don't take it from the menu
    };
    Window(Stage& stage, const Options& options);      // without graphics it goes on as None
    ~Window() override;

    void run();                                        // until it is closed
    bool frame();                                      // one, without the rest until the next; false: closed
    bool frame(double seconds);                        // the same, after a time that is told
    void close();                                      // everybody hears the request first

    Display display() const;
    WindowMode mode() const;
    void mode(WindowMode mode);
    Rect place() const;                                // on the desktop
    void place(const Rect& rect);
    std::vector<Rect> screens() const;                 // their usable rectangles
    static Vec2 size_on(Vec2 screen);                  // of a window that nobody has sized yet
    Rect screen() const;                               // the one it is on
    Signal<> resized;                                  // all sizes are valid by then

    void frame_cap(int front, int background);         // frames a second
    void low_power(bool on);                           // fewer samples a pixel
    bool weak() const;                                 // no graphics card, or a slow one
    Signal<bool> strength_found;                       // weak or not: at the first frame, and when that changes

    Image picture() const;                             // what is shown; empty without graphics

private:
    struct Work;
    std::unique_ptr<Work> work_;
};
