#include "platform/window/EventTranslator.h"

#include "platform/window/Device.h"

#include <algorithm>

namespace {

struct Named { SDL_Keycode code; int key; };

constexpr Named NAMED[] = {
    {SDLK_RETURN, Keys::Enter}, {SDLK_KP_ENTER, Keys::Enter}, {SDLK_ESCAPE, Keys::Escape}, {SDLK_TAB, Keys::Tab},
    {SDLK_BACKSPACE, Keys::Backspace}, {SDLK_DELETE, Keys::Delete}, {SDLK_LEFT, Keys::Left}, {SDLK_RIGHT, Keys::Right},
    {SDLK_UP, Keys::Up}, {SDLK_DOWN, Keys::Down}, {SDLK_HOME, Keys::Home}, {SDLK_END, Keys::End},
    {SDLK_PAGEUP, Keys::PageUp}, {SDLK_PAGEDOWN, Keys::PageDown}, {SDLK_INSERT, Keys::Insert},
    {SDLK_AC_BACK, Keys::Back},
    {SDLK_LSHIFT, Keys::Shift}, {SDLK_RSHIFT, Keys::Shift}, {SDLK_LCTRL, Keys::Control}, {SDLK_RCTRL, Keys::Control},
    {SDLK_LALT, Keys::Alt}, {SDLK_RALT, Keys::Alt}, {SDLK_LGUI, Keys::Command}, {SDLK_RGUI, Keys::Command},
    {SDLK_KP_PLUS, '+'}, {SDLK_KP_MINUS, '-'}, {SDLK_KP_MULTIPLY, '*'}, {SDLK_KP_DIVIDE, '/'}, {SDLK_KP_PERIOD, '.'},
};

int key_of(SDL_Keycode code) {
    for (const Named& named : NAMED)
        if (named.code == code) return named.key;
    if (code >= SDLK_F1 && code <= SDLK_F12) return Keys::F1 + int(code - SDLK_F1);
    if (code == SDLK_KP_0) return '0';
    if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return '1' + int(code - SDLK_KP_1);
    return code > 0 && code < 0x1000 ? int(code) : int(Keys::None);
}

// Where the key lies, as the letter that an American keyboard has there.
int place_of(SDL_Scancode place) {
    if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z) return 'a' + int(place - SDL_SCANCODE_A);
    if (place == SDL_SCANCODE_0) return '0';
    if (place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_9) return '1' + int(place - SDL_SCANCODE_1);
    return key_of(SDL_GetKeyFromScancode(place));
}

Mouse button_of(Uint8 button) {
    switch (button) {
        case SDL_BUTTON_LEFT: return Mouse::Left;
        case SDL_BUTTON_MIDDLE: return Mouse::Middle;
        case SDL_BUTTON_RIGHT: return Mouse::Right;
        default: return Mouse::None;
    }
}

void add_modifiers(Event& event, int state) {
    event.shift = state & KMOD_SHIFT;
    event.control = state & KMOD_CTRL;
    event.alt = state & KMOD_ALT;
    event.command = state & KMOD_GUI;
}

Event mouse(Event::Kind kind, Vec2 pixels, float scale, Mouse button = Mouse::None) {
    Event event;
    event.kind = kind;
    event.mouse = button;
    event.window = pixels / scale;
    add_modifiers(event, SDL_GetModState());
    return event;
}

Event key(const SDL_KeyboardEvent& from) {
    Event event;
    event.kind = from.type == SDL_KEYDOWN ? Event::KeyPress : Event::KeyRelease;
    event.key = key_of(from.keysym.sym);
    event.place = place_of(from.keysym.scancode);
    event.repeat = from.repeat;
    event.keypad = from.keysym.scancode >= SDL_SCANCODE_KP_DIVIDE && from.keysym.scancode <= SDL_SCANCODE_KP_PERIOD;
    add_modifiers(event, from.keysym.mod);
    return event;
}

Event letters(Event::Kind kind, const char* text) {
    Event event;
    event.kind = kind;
    event.text = text;
    return event;
}

}


int EventTranslator::finger(SDL_FingerID id, bool lifted) {
    size_t at = 0;
    while (at < fingers_.size() && !(touching_[at] && fingers_[at] == id)) ++at;
    if (at == fingers_.size()) at = size_t(std::find(touching_.begin(), touching_.end(), false) - touching_.begin());
    if (at == fingers_.size()) {
        fingers_.push_back(id);
        touching_.push_back(true);
    }
    fingers_[at] = id;
    touching_[at] = !lifted;
    return int(at);
}

std::optional<Event> EventTranslator::wheel(const SDL_MouseWheelEvent& from, float scale) {
    const float flip = from.direction == SDL_MOUSEWHEEL_FLIPPED ? -1.0f : 1.0f;
    const float sideways = device::browser() ? flip / 100 : flip;   // there the library hands on pixels, but upright steps
    const float x = from.preciseX * sideways, y = from.preciseY * flip;
    if (x == 0 && y == 0) return {};

    Event event = mouse(Event::Wheel, {float(from.mouseX), float(from.mouseY)}, scale);
    const bool upright = std::fabs(y) >= std::fabs(x);
    if (upright) event.mouse = y > 0 ? Mouse::WheelUp : Mouse::WheelDown;
    else event.mouse = x > 0 ? Mouse::WheelRight : Mouse::WheelLeft;
    event.factor = std::fabs(upright ? y : x);
    return event;
}

// Fingers on the screen come one by one; only a trackpad's gestures are taken whole.
std::optional<Event> EventTranslator::gesture(const SDL_MultiGestureEvent& from, Vec2 window, float scale) {
    if (SDL_GetTouchDeviceType(from.touchId) == SDL_TOUCH_DEVICE_DIRECT || from.dDist == 0) return {};
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    Event event = mouse(Event::Magnify, {float(x), float(y)}, scale);
    event.factor = 1 + from.dDist * window.x / 400;
    return event;
}

std::optional<Event> EventTranslator::translate(const SDL_Event& from, Vec2 window, float scale) {
    switch (from.type) {
        case SDL_MOUSEMOTION: {
            if (from.motion.which == SDL_TOUCH_MOUSEID) return {};
            Event event = mouse(Event::Move, {float(from.motion.x), float(from.motion.y)}, scale);
            event.by = Vec2{float(from.motion.xrel), float(from.motion.yrel)} / scale;
            return event;
        }
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            const Mouse button = button_of(from.button.button);
            if (from.button.which == SDL_TOUCH_MOUSEID || button == Mouse::None) return {};
            const Event::Kind kind = from.type == SDL_MOUSEBUTTONDOWN ? Event::Press : Event::Release;
            return mouse(kind, {float(from.button.x), float(from.button.y)}, scale, button);
        }
        case SDL_MOUSEWHEEL: return wheel(from.wheel, scale);
        case SDL_MULTIGESTURE: return gesture(from.mgesture, window, scale);
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            if (SDL_GetTouchDeviceType(from.tfinger.touchId) != SDL_TOUCH_DEVICE_DIRECT) return {};
            Event event = mouse(Event::TouchPress, Vec2{from.tfinger.x, from.tfinger.y} * window, scale);
            if (from.type == SDL_FINGERMOTION) event.kind = Event::TouchMove;
            if (from.type == SDL_FINGERUP) event.kind = Event::TouchRelease;
            event.by = Vec2{from.tfinger.dx, from.tfinger.dy} * window / scale;
            event.finger = finger(from.tfinger.fingerId, from.type == SDL_FINGERUP);
            if (from.type == SDL_FINGERDOWN) taken_ = false;
            event.cancelled = taken_;
            return event;
        }
        case FINGERS_TAKEN:
            taken_ = true;
            return {};
        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            const Event event = key(from.key);
            shortcut_ = event.kind == Event::KeyPress && event.key < Keys::Left && event.control && !event.alt;
            return event;
        }
        case SDL_TEXTINPUT:
            if (std::exchange(shortcut_, false)) return {};   // keyboards of other alphabets write a letter with it
            return letters(Event::Typed, from.text.text);
        case SDL_TEXTEDITING: return letters(Event::Composing, from.edit.text);
        case SDL_TEXTEDITING_EXT: {
            const Event event = letters(Event::Composing, from.editExt.text);
            SDL_free(from.editExt.text);
            return event;
        }
        default: return {};
    }
}
