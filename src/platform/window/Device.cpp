#include "platform/window/Device.h"

#include "platform/window/EventTranslator.h"

#ifdef __EMSCRIPTEN__
#include <emscripten.h>
#else
#include <fstream>
#include <iterator>
#include <unistd.h>
#endif

namespace {

bool no_display = true;
Text copied;                                           // the clipboard of a program without a window

bool has_video() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

}

Signal<bool> device::files_kept;

// What only the page can hear: pasted texts, those of phone keyboards and input methods, the browser's way back, touches that
// the phone takes for gestures of its own, and what became of saved files.
#ifdef __EMSCRIPTEN__

extern "C" EMSCRIPTEN_KEEPALIVE void device_kept(bool kept) { device::files_kept(kept); }

extern "C" EMSCRIPTEN_KEEPALIVE void device_back() {
    SDL_Event event = {};
    event.type = SDL_KEYDOWN;
    event.key.state = SDL_PRESSED;
    event.key.keysym = {SDL_SCANCODE_AC_BACK, SDLK_AC_BACK, 0, 0};
    SDL_PushEvent(&event);
}

// The library then tells of fingers that were lifted.
extern "C" EMSCRIPTEN_KEEPALIVE void device_fingers_taken() {
    SDL_Event event = {};
    event.type = FINGERS_TAKEN;
    SDL_PushEvent(&event);
}

extern "C" EMSCRIPTEN_KEEPALIVE void device_pasted(const char* text) { SDL_SetClipboardText(text); }

extern "C" EMSCRIPTEN_KEEPALIVE void device_typed(const char* text) {
    SDL_Event event = {};
    event.type = SDL_TEXTINPUT;
    SDL_strlcpy(event.text.text, text, SDL_TEXTINPUTEVENT_TEXT_SIZE);
    SDL_PushEvent(&event);
}

// Of any length: on phones every word is half written until the next one begins.
extern "C" EMSCRIPTEN_KEEPALIVE void device_composing(const char* text) {
    SDL_Event event = {};
    event.type = SDL_TEXTEDITING_EXT;
    event.editExt.text = SDL_strdup(text);             // whoever takes the event frees it
    SDL_PushEvent(&event);
}

#endif

bool device::browser() {
#ifdef __EMSCRIPTEN__
    return true;
#else
    return false;
#endif
}

bool device::phone() {
#ifdef __EMSCRIPTEN__
    static const bool phone = EM_ASM_INT({ return /Android|iPhone|iPad|Mobile/.test(navigator.userAgent) ? 1 : 0; });
    return phone;
#else
    const std::string_view platform = SDL_GetPlatform();
    return platform == "Android" || platform == "iOS";
#endif
}

bool device::headless() { return no_display; }

void device::set_headless(bool headless) { no_display = headless; }

Text device::language() {
    SDL_Locale* locales = SDL_GetPreferredLocales();
    const Text language = locales && locales[0].language ? locales[0].language : "";
    SDL_free(locales);
    return language;
}

void device::typing(const Rect* field) {
    if (!field) SDL_StopTextInput();
    const Rect at = field ? *field : Rect();
    const SDL_Rect place{int(at.x), int(at.y), int(at.w), int(at.h)};
    if (field) {
        SDL_SetTextInputRect(&place);
        if (!SDL_IsTextInputActive()) SDL_StartTextInput();    // else what is half written would be lost
    }
#ifdef __EMSCRIPTEN__
    EM_ASM({ Module.typing($0, $1, $2, $3); }, field != nullptr, place.x, place.y, place.h);
#endif
}

Text device::clipboard() {
    if (!has_video()) return copied;
    char* text = SDL_GetClipboardText();
    const Text answer = text ? text : "";
    SDL_free(text);
    return answer;
}

void device::clipboard(const Text& text) {
    copied = text;
    if (has_video()) SDL_SetClipboardText(std::string(text.view()).c_str());
#ifdef __EMSCRIPTEN__
    EM_ASM({ Module.copy(UTF8ToString($0)); }, text.c_str());
#endif
}

void device::vibrate([[maybe_unused]] int milliseconds) {
#ifdef __EMSCRIPTEN__
    EM_ASM({                                           // before the first tap has ended, browsers refuse with an error
        const user = navigator.userActivation;
        if (navigator.vibrate && (!user || user.hasBeenActive)) navigator.vibrate($0);
    }, milliseconds);
#endif
}

// The address goes to the system as one argument, never through a shell.
bool device::open_address(const Text& address) {
    const std::string_view view = address.view();
    const bool clean = std::all_of(view.begin(), view.end(), [](unsigned char c) { return c > ' ' && c != 127; });
    if (!view.starts_with("https://") || !clean) return false;
#ifdef __EMSCRIPTEN__
    return EM_ASM_INT({ Module.openPage(UTF8ToString($0)); return 1; }, address.c_str());
#else
    return SDL_OpenURL(std::string(view).c_str()) == 0;
#endif
}

// It knows few letters besides the English ones.
void device::warn([[maybe_unused]] const char* title, [[maybe_unused]] const char* words) {
#ifndef __EMSCRIPTEN__
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title, words, nullptr);
#endif
}

void device::keep_files() {
#ifdef __EMSCRIPTEN__
    EM_ASM({ Module.keepFiles(); });
#endif
}

void device::keep_for_long() {
#ifdef __EMSCRIPTEN__
    EM_ASM({ Module.keepForLong(); });
#endif
}

void device::speak([[maybe_unused]] const Text& language) {
#ifdef __EMSCRIPTEN__
    EM_ASM({ Module.useLanguage(UTF8ToString($0)); }, language.c_str());
#endif
}

void device::leave_page() {
#ifdef __EMSCRIPTEN__
    EM_ASM({ Module.leavePage(); });
#endif
}

void device::restart() {
#ifdef __EMSCRIPTEN__
    EM_ASM({ location.reload(); });
#else
    std::ifstream file("/proc/self/cmdline", std::ios::binary);
    std::string line(std::istreambuf_iterator<char>(file), {});
    std::vector<char*> arguments;
    for (size_t at = 0; at < line.size(); at = line.find('\0', at) + 1) {
        arguments.push_back(&line[at]);
        if (line.find('\0', at) == line.npos) break;
    }
    arguments.push_back(nullptr);
    execv("/proc/self/exe", arguments.data());
#endif
}
