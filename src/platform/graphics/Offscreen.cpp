#include "platform/graphics/Offscreen.h"

#include "base/log.h"
#include "platform/graphics/Graphics.h"
#include "platform/graphics/Sdl.h"

namespace {

struct HiddenContext { SDL_Window* window = nullptr; SDL_GLContext context = nullptr; };

HiddenContext make_context() {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO)) return {};
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    HiddenContext made;
    made.window = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    if (made.window) made.context = SDL_GL_CreateContext(made.window);
    return made;
}

}


bool graphics::start_offscreen() {
    if (ready()) return true;
    static const HiddenContext hidden = make_context();
    if (!hidden.context || SDL_GL_MakeCurrent(hidden.window, hidden.context)) {
        log_warning(Text("no graphics without a window: ") + SDL_GetError());
        return false;
    }
    started();
    return true;
}
