// Events of the system as the stage hears them.
#pragma once
#include "platform/graphics/Sdl.h"
#include "platform/input/Event.h"

#include <optional>
#include <vector>

constexpr Uint32 FINGERS_TAKEN = SDL_USEREVENT;        // by the device: those that are lifted next have pressed nothing

class EventTranslator {
public:
    // `window` in its own pixels, `scale` pixels for a unit. Nothing: it is no input.
    std::optional<Event> translate(const SDL_Event& event, Vec2 window, float scale);

private:
    std::optional<Event> wheel(const SDL_MouseWheelEvent& event, float scale);
    std::optional<Event> gesture(const SDL_MultiGestureEvent& event, Vec2 window, float scale);
    int finger(SDL_FingerID id, bool lifted);          // a small number for as long as it touches

    std::vector<SDL_FingerID> fingers_;
    std::vector<bool> touching_;
    bool taken_ = false;                               // the fingers that are lifted now
    bool shortcut_ = false;                            // the last key was one
};
