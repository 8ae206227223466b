#include "base/preferences.h"
#include "base/text.h"
#include "kit/DesktopInput.h"

#include <gtest/gtest.h>

using namespace DesktopInput;

namespace {

Text shown(const Preferences& prefs) {
    auto pair = [](const std::optional<Vec2>& p) { return p ? fmt("%d,%d", p->x, p->y) : Text("-"); };
    return fmt("%s at %s%s%s", pair(prefs.size), pair(prefs.position), prefs.fullscreen ? " fullscreen" : "",
               prefs.maximized ? " maximized" : "");
}

Event key(int code, const char* held = "", int place = Keys::None) {
    Event event;
    event.kind = Event::KeyPress;
    event.key = code;
    event.place = place;
    std::string_view keys = held;
    event.alt = keys.find('a') != keys.npos;
    event.control = keys.find('c') != keys.npos;
    event.shift = keys.find('s') != keys.npos;
    return event;
}

}


TEST(DesktopInput, WindowsComeBackInSight) {
    const Rect full_hd{0, 0, 1920, 1080}, small{0, 0, 800, 600}, left{-1920, 0, 1920, 1080};
    struct Case {
        Preferences saved;
        std::vector<Rect> screens;
        const char* fitted;
    };
    const Case cases[] = {
        {{Vec2{800, 400}, {}}, {full_hd}, "960,540 at -"},
        {{Vec2{5000, 3000}, {}}, {full_hd}, "1920,1080 at -"},
        {{Vec2{1000, 700}, {}}, {small}, "960,600 at -"},
        {{Vec2{5000, 3000}, Vec2{-9000, 0}}, {}, "5000,3000 at -9000,0"},
        {{Vec2{1000, 700}, Vec2{1820, 0}}, {full_hd}, "1000,700 at -"},
        {{Vec2{1000, 700}, Vec2{1800, 0}}, {full_hd}, "1000,700 at 1800,0"},
        {{Vec2{1000, 700}, Vec2{100, -9}}, {full_hd}, "1000,700 at -"},
        {{Vec2{1000, 700}, Vec2{-1500, 200}}, {full_hd, left}, "1000,700 at -1500,200"},
        {{{}, Vec2{5, 5}, true, true}, {full_hd}, "- at - fullscreen maximized"},
    };
    for (const Case& c : cases) EXPECT_EQ(shown(sanitize(c.saved, c.screens)), c.fitted);
}


TEST(DesktopInput, RemembersThePlainWindowBehindALargeOne) {
    preferences::set("audio", "volume", 0.5);
    Preferences left = capture(WindowMode::Windowed, {10, 20, 1000, 700}, {});
    left = capture(WindowMode::Maximised, {0, 0, 1920, 1080}, left);
    left = capture(WindowMode::Fullscreen, {0, 0, 1920, 1080}, left);
    save_prefs(left);
    preferences::reload();
    EXPECT_EQ(shown(load_prefs()), "1000,700 at 10,20 fullscreen maximized");
    EXPECT_EQ(preferences::get("audio", "volume").real(), 0.5);
}


TEST(DesktopInput, KeysLeadToScreens) {
    const List screens = List::of("galaxy", "system", "fleet");
    auto action = [&](const Event& event) {
        KeyAction found = key_action(event, screens);
        return fmt("%d%s", int(found.kind), found.screen);
    };
    EXPECT_EQ(action(key(Keys::F11, "s")), "1");
    EXPECT_EQ(action(key(Keys::F11, "c")), "0");
    EXPECT_EQ(action(key(Keys::Enter, "a")), "1");
    EXPECT_EQ(action(key(Keys::Enter, "ac")), "0");
    EXPECT_EQ(action(key(Keys::Escape, "s")), "2");
    EXPECT_EQ(action(key('3')), "3fleet");
    EXPECT_EQ(action(key('"', "", '3')), "3fleet");
    EXPECT_EQ(action(key('3', "s")), "0");
    EXPECT_EQ(action(key('4')), "0");
    EXPECT_EQ(action(key('0')), "0");
    EXPECT_EQ(tip("Fleet", "fleet", screens), "Fleet  [3]");
    EXPECT_EQ(tip("Chat", "chat", screens), "Chat");
    EXPECT_EQ(tip("Fleet", "fleet", screens, false), "Fleet");
}


TEST(DesktopInput, BackClosesWhatLiesOnTop) {
    const Record parents{{"body", "system"}};
    EXPECT_EQ(back_target("body", true, true, parents), "overlay");
    EXPECT_EQ(back_target("body", false, true, parents), "modal");
    EXPECT_EQ(back_target("body", false, false, parents), "screen:system");
    EXPECT_EQ(back_target("system", false, false, parents), "");
}
