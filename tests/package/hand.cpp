// The hand of a player for a program without a display: it presses Enter, which leads into the game, and after a
// while closes the window. For LD_PRELOAD.
#include <SDL.h>
#include <cstdio>
#include <dlfcn.h>

namespace {

void send(Uint32 type, SDL_Keycode key = 0) {
    SDL_Event event = {};
    event.type = type;
    event.key.keysym.sym = key;
    SDL_PushEvent(&event);
}

void press(SDL_Keycode key) {
    send(SDL_KEYDOWN, key);
    send(SDL_KEYUP, key);
}

// Once a second, and less often where pictures take long.
void act() {
    constexpr int PRESSES = 10, PICTURES = 4;
    static int turn = 0, looks = 0;
    static Uint32 last = 0;
    if (++looks < PICTURES || SDL_GetTicks() - last < 1000) return;

    looks = 0;
    last = SDL_GetTicks();
    if (turn == 0 && !SDL_IsScreenSaverEnabled()) std::fputs("error: the screen would never go dark\n", stderr);
    if (++turn > PRESSES) send(SDL_QUIT);
    else press(SDLK_RETURN);
}

}

extern "C" int SDL_PollEvent(SDL_Event* event) {
    static const auto poll = reinterpret_cast<decltype(&SDL_PollEvent)>(dlsym(RTLD_NEXT, "SDL_PollEvent"));
    act();
    return poll(event);
}
