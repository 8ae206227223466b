#include "platform/window/Window.h"

#include "base/log.h"
#include "platform/graphics/Graphics.h"
#include "platform/window/Device.h"
#include "platform/window/EventTranslator.h"
#include "platform/window/Strength.h"

#include <chrono>
#include <csignal>
#include <thread>

#ifdef __GLIBC__
#include <malloc.h>
#endif

#ifdef __EMSCRIPTEN__
#include <emscripten.h>
#endif

namespace {

using Clock = std::chrono::steady_clock;

constexpr Vec2 USUAL = {1280, 720}, SMALLEST = {960, 540}, FRAME = {16, 56};   // frame: of any desktop, with the title
constexpr double STILL = 0.25, LONGEST_REST = 0.2;     // seconds

double seconds(Clock::duration time) { return std::chrono::duration<double>(time).count(); }

// Pictures on their way to the card go back to the system at once, instead of leaving holes between all that stays.
void give_back_large_blocks() {
#ifdef __GLIBC__
    constexpr int LARGE = 512 * 1024;
    mallopt(M_MMAP_THRESHOLD, LARGE);
#endif
}

// When the terminal that started the program is closed, it ends as it does with the system: there is time to save. A file that
// may not grow any further is a failed write like any other.
void hear_signals() {
    std::signal(SIGXFSZ, SIG_IGN);
    const auto before = std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    if (before == SIG_IGN) std::signal(SIGHUP, SIG_IGN);       // it was told to outlive the terminal
}

Rect rect_of(const SDL_Rect& r) { return {float(r.x), float(r.y), float(r.w), float(r.h)}; }

Rect usable_part(int screen) {
    SDL_Rect usable;
    return SDL_GetDisplayUsableBounds(screen, &usable) ? Rect() : rect_of(usable);
}

Vec2 size_of(const Window::Options& options) {
    if (options.size.x > 0) return options.size;
    const Rect screen = options.display == Display::Screen && !device::browser() ? usable_part(0) : Rect();
    return screen.empty() ? USUAL : Window::size_on(screen.size());
}

void set_icon(SDL_Window* window, Image icon) {
    if (!icon) return;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.at(0, 0), icon.width(), icon.height(), 32, icon.width() * 4,
                                                              SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

}

struct Window::Work {
    Stage& stage;
    Window& owner;
    Display display = Display::None;
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::unique_ptr<Compositor> compositor;
    EventTranslator translator;
    Strength strength;
    int known_weak = -1;                               // as told last
    Clock::time_point last = Clock::now(), due = last;
    double still = 0;                                  // seconds without a change but on the beat
    int front_cap = 60, background_cap = 5;
    bool in_front = true, closed = false, lost_picture = false, typing = false, moved = false;
    bool maximised = false;                            // the library forgets it once the window was minimised
    Rect field;                                        // in which the player writes
    const Node* written = nullptr;                     // the same; only to be compared
    SDL_Cursor* cursors[3] = {};
    Cursor cursor = Cursor::Arrow;

    Work(Stage& stage, Window& owner) : stage(stage), owner(owner) {}

    bool open(const Options& options);
    void shut();
    void measure();
    void hear_system();
    void hear_window(const SDL_WindowEvent& event);
    void come_to_front(bool front);
    void follow_stage();
    void judge_strength(bool changed, double dt);
    void rest();
};


// Opening and closing

bool Window::Work::open(const Options& options) {
    give_back_large_blocks();
    if (options.display == Display::Offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");     // the stage makes a mouse of the first finger itself
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");       // a press counts, also one that comes from another window
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");      // else only the end of a long phrase is seen
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");        // the game stays open for days: the screen may go dark,
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");     // and the desktop keeps its shadows and glass
    if (SDL_InitSubSystem(SDL_INIT_VIDEO)) return false;
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen") && !SDL_GetHint(SDL_HINT_VIDEODRIVER)) {
        SDL_SetError("there is no screen");            // the library took that driver by itself
        return false;
    }
    hear_signals();

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    const Vec2 size = size_of(options);
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x), int(size.y), flags);
    if (window) context = SDL_GL_CreateContext(window);
    if (!context || SDL_GL_MakeCurrent(window, context)) return false;
    set_icon(window, options.icon);
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();

    display = options.display;
    graphics::started();
    if (display == Display::Screen && graphics::software()) strength.no_card();
    compositor = std::make_unique<Compositor>();
    const SDL_SystemCursor shapes[] = {SDL_SYSTEM_CURSOR_ARROW, SDL_SYSTEM_CURSOR_HAND, SDL_SYSTEM_CURSOR_IBEAM};
    for (int i = 0; i < 3; ++i) cursors[i] = SDL_CreateSystemCursor(shapes[i]);
    return true;
}

void Window::Work::shut() {
    if (std::exchange(compositor, nullptr)) graphics::ended();
    for (SDL_Cursor* cursor : cursors)
        if (cursor) SDL_FreeCursor(cursor);
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    context = nullptr;
    window = nullptr;
}

Window::Window(Stage& stage, const Options& options) : work_(std::make_unique<Work>(stage, *this)) {
    if (options.display != Display::None && !work_->open(options)) {
        log_error(Text("no graphics: ") + SDL_GetError());
        work_->shut();
    }
    device::set_headless(work_->display != Display::Screen);
    if (work_->window) {
        work_->measure();
        const bool fits = stage.pixels().x >= SMALLEST.x && stage.pixels().y >= SMALLEST.y;   // phone pictures are smaller
        if (fits && !device::browser()) SDL_SetWindowMinimumSize(work_->window, int(SMALLEST.x), int(SMALLEST.y));
    } else {
        stage.resize(size_of(options));
    }
}

Window::~Window() { work_->shut(); }

void Window::close() {
    if (std::exchange(work_->closed, true)) return;
    work_->stage.tell_all(Notice::CloseRequest);
    work_->stage.tell_all(Notice::Exit);
}


// A frame

void Window::Work::measure() {
    int width = 0, height = 0, real_width = 0, real_height = 0;
    SDL_GetWindowSize(window, &width, &height);
    SDL_GL_GetDrawableSize(window, &real_width, &real_height);
    if (width <= 0 || height <= 0) return;
    stage.density(float(real_width) / float(width));
    stage.resize({float(width), float(height)});
}

void Window::Work::hear_window(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_MAXIMIZED: maximised = true; break;
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            maximised = SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED;
            measure();
            owner.resized();
            break;
        case SDL_WINDOWEVENT_EXPOSED: lost_picture = true; break;
        case SDL_WINDOWEVENT_CLOSE: owner.close(); break;
        case SDL_WINDOWEVENT_LEAVE: stage.pointer_left(); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
        case SDL_WINDOWEVENT_SHOWN: come_to_front(true); break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
        case SDL_WINDOWEVENT_HIDDEN: come_to_front(false); break;
        default: break;
    }
}

void Window::Work::come_to_front(bool front) {
    if (display != Display::Screen) return;            // no other windows there
    if (std::exchange(in_front, front) != front) stage.tell_all(front ? Notice::WindowFocusIn : Notice::WindowFocusOut);
}

void Window::Work::hear_system() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_QUIT: owner.close(); break;
            case SDL_WINDOWEVENT: hear_window(event.window); break;
            case SDL_APP_WILLENTERBACKGROUND: stage.tell_all(Notice::Paused); break;
            case SDL_APP_DIDENTERFOREGROUND: stage.tell_all(Notice::Resumed); break;
            default:
                if (auto heard = translator.translate(event, stage.pixels(), stage.scale())) stage.send(*heard);
        }
    }
}

// The cursor's shape, and the keyboard of a phone or an input method where text is wanted. A page follows the field by itself.
void Window::Work::follow_stage() {
    if (std::exchange(cursor, stage.cursor()) != cursor) SDL_SetCursor(cursors[int(cursor)]);
    const Rect window = stage.typing() ? stage.focused()->window_rect() : Rect();
    const Rect place = {window.position() * stage.scale(), window.size() * stage.scale()};
    const bool slid = !(std::exchange(field, place) == place) && !device::browser();
    const Node* now = stage.typing() ? stage.focused() : nullptr;
    if (std::exchange(written, now) != now && typing) {
        device::typing(nullptr);                       // what is half written stays in the field that was left
        typing = false;
    }
    if (std::exchange(typing, stage.typing()) != typing || slid) device::typing(typing ? &place : nullptr);
}

// While nothing moves, until the next beat, timer or event. Else it counts from when the last frame was due, not from when
// it began: small delays don't add up against the screen's pace.
void Window::Work::rest() {
    const int cap = in_front ? front_cap : background_cap;
    const double idle = display == Display::Screen && std::min(still, stage.untouched()) > STILL ? std::min(stage.idle(), LONGEST_REST) : 0;
    if (idle * std::max(cap, 1) > 1) {
        SDL_WaitEventTimeout(nullptr, int(std::ceil(idle * 1000)));
        due = Clock::now();
        moved = false;                                 // the time until the next picture says nothing of the device
        return;
    }
    if (cap <= 0) return;
    due += std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / cap));
    due = std::max(due, Clock::now());
    std::this_thread::sleep_until(due);
}

// Only pictures that follow each other at once tell how long one takes.
void Window::Work::judge_strength(bool changed, double dt) {
    if (display == Display::Screen && in_front && changed && moved) strength.picture(dt);
    moved = changed;
    if (known_weak == int(strength.weak())) return;
    known_weak = int(strength.weak());
    owner.strength_found(strength.weak());
}

bool Window::frame() {
    const auto now = Clock::now();
    return frame(seconds(now - std::exchange(work_->last, now)));
}

bool Window::frame(double dt) {
    Work& work = *work_;
    if (work.window) work.hear_system();
    if (work.closed) return false;

    const bool changed = work.stage.frame(dt, work.compositor.get());
    work.still = changed && !work.stage.beats() ? 0 : work.still + dt;
    work.judge_strength(changed, dt);
    if (work.window) {
        const bool lost = std::exchange(work.lost_picture, false);
        if (lost && !changed) work.compositor->show();
        if (lost || changed) SDL_GL_SwapWindow(work.window);
        work.follow_stage();
    }
    return !work.closed;
}

#ifdef __EMSCRIPTEN__

static Window* shown = nullptr;

extern "C" EMSCRIPTEN_KEEPALIVE void window_frame(void* window) { static_cast<Window*>(window)->frame(); }

// A hidden page gets no frames, and may be closed without another word: it gets one more, to hear the last press in, and
// is told, so that everybody saves and falls silent.
extern "C" EMSCRIPTEN_KEEPALIVE void window_hidden(bool hidden) {
    if (!shown) return;
    if (hidden) shown->frame();
    stage().tell_all(hidden ? Notice::Paused : Notice::Resumed);
}

// The library hears nothing of a pinch on a trackpad.
extern "C" EMSCRIPTEN_KEEPALIVE void window_pinched(float x, float y, float factor) {
    Event event;
    event.kind = Event::Magnify;
    event.window = Vec2{x, y} / stage().scale();
    event.factor = factor;
    stage().send(event);
}

// Whether the field in which the player writes lies there.
extern "C" EMSCRIPTEN_KEEPALIVE bool window_writes_at(float x, float y) {
    return stage().typing() && stage().focused()->window_rect().has(Vec2{x, y} / stage().scale());
}

void Window::run() {
    shown = this;
    EM_ASM({ document.addEventListener("visibilitychange", () => _window_hidden(document.hidden)); });
    emscripten_set_main_loop_arg(window_frame, this, 0, true);
}

#else

void Window::run() {
    while (frame()) work_->rest();
}

#endif


// Settings

Display Window::display() const { return work_->display; }

WindowMode Window::mode() const {
    const Uint32 flags = work_->window ? SDL_GetWindowFlags(work_->window) : 0;
    if ((flags & SDL_WINDOW_FULLSCREEN_DESKTOP) == SDL_WINDOW_FULLSCREEN_DESKTOP) return WindowMode::Fullscreen;
    if (flags & SDL_WINDOW_FULLSCREEN) return WindowMode::Exclusive;
    return work_->maximised || flags & SDL_WINDOW_MAXIMIZED ? WindowMode::Maximised : WindowMode::Windowed;
}

void Window::mode(WindowMode mode) {
    if (!work_->window || mode == this->mode()) return;
    Uint32 full = 0;
    if (mode == WindowMode::Fullscreen) full = SDL_WINDOW_FULLSCREEN_DESKTOP;
    if (mode == WindowMode::Exclusive) full = SDL_WINDOW_FULLSCREEN;
    SDL_SetWindowFullscreen(work_->window, full);
    if (mode == WindowMode::Maximised) SDL_MaximizeWindow(work_->window);
    if (mode == WindowMode::Windowed) SDL_RestoreWindow(work_->window);
}

Rect Window::place() const {
    if (!work_->window) return {Vec2(), work_->stage.pixels()};
    SDL_Rect rect;
    SDL_GetWindowPosition(work_->window, &rect.x, &rect.y);
    SDL_GetWindowSize(work_->window, &rect.w, &rect.h);
    return rect_of(rect);
}

void Window::place(const Rect& rect) {
    if (!work_->window) return work_->stage.resize(rect.size());
    SDL_SetWindowSize(work_->window, int(rect.w), int(rect.h));
    SDL_SetWindowPosition(work_->window, int(rect.x), int(rect.y));
}

// One that was switched off is still listed, without any room.
std::vector<Rect> Window::screens() const {
    std::vector<Rect> screens;
    for (int i = 0; work_->window && i < SDL_GetNumVideoDisplays(); ++i)
        if (const Rect usable = usable_part(i); !usable.empty()) screens.push_back(usable);
    return screens;
}

Rect Window::screen() const {
    const std::vector<Rect> screens = this->screens();
    const Rect own = usable_part(SDL_GetWindowDisplayIndex(work_->window));
    return own.empty() && !screens.empty() ? screens.front() : own;
}

// Two thirds of its width, so that letters are large enough on the finest screens; a small one is filled, but for the frame.
Vec2 Window::size_on(Vec2 screen) {
    const float wide = std::max(std::min(std::max(screen.x * 2 / 3, USUAL.x), screen.x - FRAME.x), SMALLEST.x);
    const float high = std::max(std::min(wide * USUAL.y / USUAL.x, screen.y - FRAME.y), SMALLEST.y);
    return {std::round(wide), std::round(high)};
}

void Window::frame_cap(int front, int background) {
    work_->front_cap = front;
    work_->background_cap = background;
}

void Window::low_power(bool on) { Compositor::smooth(!on); }

bool Window::weak() const { return work_->strength.weak(); }


Image Window::picture() const { return work_->compositor ? work_->compositor->image() : Image(); }
