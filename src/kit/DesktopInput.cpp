#include "kit/DesktopInput.h"

#include "base/preferences.h"
#include "base/text.h"
#include "platform/window/Device.h"

namespace DesktopInput {

namespace {

constexpr const char* SECTION = "window";
constexpr Vec2 LEAST_IN_SIGHT = {120, 80};     // of a window that hangs over the edge
constexpr float ABOVE_SCREEN = 8;              // how far its title may be cut off

std::optional<Vec2> read_pair(const char* x, const char* y) {
    if (!preferences::has(SECTION, x) || !preferences::has(SECTION, y)) return {};
    return Vec2{float(preferences::get(SECTION, x).whole()), float(preferences::get(SECTION, y).whole())};
}

void write_pair(const char* x, const char* y, const std::optional<Vec2>& pair) {
    if (!pair) return;
    preferences::set(SECTION, x, int64_t(pair->x));
    preferences::set(SECTION, y, int64_t(pair->y));
}

Vec2 fitted(Vec2 size, const std::vector<Rect>& screens) {
    Vec2 largest = MIN_SIZE;
    for (const Rect& screen : screens) largest = {std::max(largest.x, screen.w), std::max(largest.y, screen.h)};
    if (screens.empty()) largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
    return {std::clamp(size.x, MIN_SIZE.x, largest.x), std::clamp(size.y, MIN_SIZE.y, largest.y)};
}

bool in_sight(const Rect& window, const std::vector<Rect>& screens) {
    auto shows = [&](const Rect& screen) {
        Rect seen = window.clipped(screen);
        return seen.w >= LEAST_IN_SIGHT.x && seen.h >= LEAST_IN_SIGHT.y && window.y >= screen.y - ABOVE_SCREEN;
    };
    return screens.empty() || std::any_of(screens.begin(), screens.end(), shows);
}

// The place of a key goes first: on many keyboards the row of digits writes something else.
int64_t digit_index(const Event& key) {
    for (int code : {key.place, key.key})
        if (code >= '1' && code <= '9') return code - '1';
    return -1;
}

// "3", or "".
Text screen_key(const Text& screen, const List& screens) {
    int64_t index = screens.find(screen);
    return index >= 0 && index < 9 ? text::number(double(index + 1)) : Text();
}

}


bool is_desktop() {
    return !device::phone() && !device::browser();
}


bool has_keys() {
    return !device::phone();
}


Preferences load_prefs() {
    return {read_pair("w", "h"), read_pair("x", "y"), preferences::get(SECTION, "fullscreen").flag(),
            preferences::get(SECTION, "maximized").flag()};
}


void save_prefs(const Preferences& prefs) {
    write_pair("w", "h", prefs.size);
    write_pair("x", "y", prefs.position);
    preferences::set(SECTION, "fullscreen", prefs.fullscreen);
    preferences::set(SECTION, "maximized", prefs.maximized);
    preferences::save();
}


Preferences sanitize(const Preferences& prefs, const std::vector<Rect>& screens) {
    Preferences fit{.fullscreen = prefs.fullscreen, .maximized = prefs.maximized};
    if (!prefs.size) return fit;

    fit.size = fitted(*prefs.size, screens);
    if (prefs.position && in_sight({*prefs.position, *fit.size}, screens)) fit.position = prefs.position;
    return fit;
}


Preferences capture(WindowMode mode, const Rect& place, const Preferences& previous) {
    Preferences prefs = previous;
    prefs.fullscreen = mode == WindowMode::Fullscreen || mode == WindowMode::Exclusive;
    if (prefs.fullscreen) return prefs;

    prefs.maximized = mode == WindowMode::Maximised;
    if (!prefs.maximized) {
        prefs.size = place.size();
        prefs.position = place.position();
    }
    return prefs;
}


Rect plain_place(const Window& window, const Preferences& prefs) {
    const Vec2 size = prefs.size.value_or(window.place().size());
    const Rect screen = window.screen();
    return {prefs.position.value_or(screen.empty() ? window.place().position() : screen.center() - size / 2), size};
}


Preferences restore(Window& window) {
    if (window.display() != Display::Screen || !is_desktop()) return {};

    Preferences prefs = sanitize(load_prefs(), window.screens());
    if (prefs.size) {
        window.mode(WindowMode::Windowed);
        window.place(plain_place(window, prefs));
    }
    if (prefs.fullscreen) window.mode(WindowMode::Fullscreen);
    else if (prefs.maximized) window.mode(WindowMode::Maximised);
    return prefs;
}


bool is_fullscreen(const Window& window) {
    return window.mode() == WindowMode::Fullscreen || window.mode() == WindowMode::Exclusive;
}


KeyAction key_action(const Event& key, const List& screens) {
    bool plain = !key.alt && !key.control && !key.command;
    if (key.key == Keys::F11 && plain) return {KeyAction::Fullscreen};
    if (key.key == Keys::Enter && key.alt && !key.control && !key.command) return {KeyAction::Fullscreen};
    if (key.key == Keys::Escape && plain) return {KeyAction::Back};
    if (!plain || key.shift) return {};

    int64_t digit = digit_index(key);
    if (digit < 0 || digit >= int64_t(screens.size())) return {};
    return {KeyAction::Screen, screens.at(digit)};
}


Text tip(const Text& label, const Text& screen, const List& screens, bool desktop) {
    Text key = desktop ? screen_key(screen, screens) : Text();
    return key.empty() ? label : fmt("%s  [%s]", label, key);
}


Text back_target(const Text& current, bool overlay_open, bool modal_open, const Record& parents) {
    if (overlay_open) return "overlay";
    if (modal_open) return "modal";
    Text parent = parents.text(current);
    return parent.empty() ? parent : "screen:" + parent;
}

}
