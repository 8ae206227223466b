// What players do with mouse, fingers and keys, as a node hears it.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

enum class Mouse : unsigned char { None, Left, Middle, Right, WheelUp, WheelDown, WheelLeft, WheelRight };

// Printable keys are their small letter: event.key == 'f'.
namespace Keys {
enum : int {
    None = 0, Backspace = 8, Tab = 9, Enter = 13, Escape = 27, Space = ' ', Delete = 127,
    Left = 0x1000, Right, Up, Down, Home, End, PageUp, PageDown, Insert, Back,      // Back: of a phone
    Shift, Control, Alt, Command,
    F1 = 0x1100, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
};
}

struct Event {
    enum Kind : unsigned char {
        Press, Release, Move, Wheel,                   // mouse
        Magnify, Pan,                                  // trackpad
        TouchPress, TouchMove, TouchRelease,
        KeyPress, KeyRelease, Typed, Composing,        // composing: text that an input method has not settled yet
    };

    Kind kind = Move;
    Mouse mouse = Mouse::None;
    bool emulated = false;                             // mouse event made from the first finger
    bool also_mouse = false;                           // touch of that finger
    bool cancelled = false;                            // release of a press that became a drag or a gesture of the device: not a click
    bool doubled = false;                              // second press of a double click
    bool repeat = false, keypad = false;
    bool shift = false, control = false, alt = false, command = false;
    unsigned char held = 0;                            // mouse buttons that are down, see holds()
    int finger = 0;
    int key = Keys::None;                              // what is written on it
    int place = Keys::None;                            // the same place on an American keyboard
    float factor = 1;                                  // notches of the wheel, magnification
    Vec2 at;                                           // in the node that hears it
    Vec2 window;                                       // in the window
    Vec2 by;                                           // movement since the last event, in the node's units
    Text text;

    bool press(Mouse button) const { return kind == Press && mouse == button; }
    bool release(Mouse button) const { return kind == Release && mouse == button; }
    bool holds(Mouse button) const { return held >> int(button) & 1; }
    bool pointer() const { return kind <= TouchRelease; }
    bool touch() const { return kind >= TouchPress && kind <= TouchRelease; }
    bool pressed(int code) const { return kind == KeyPress && key == code; }

    // Once for each press of the left button or of any finger. The first finger also comes as a left button, which
    // counts here; its raw touch does not.
    bool primary() const { return press(Mouse::Left) || (kind == TouchPress && !also_mouse); }
    bool primary_release() const { return release(Mouse::Left) || (kind == TouchRelease && !also_mouse); }

    bool accept() const { return kind == KeyPress && !repeat && (key == Keys::Enter || key == Keys::Space); }
    bool cancel() const { return kind == KeyPress && !repeat && (key == Keys::Escape || key == Keys::Back); }
};
