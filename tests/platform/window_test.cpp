#include "platform/graphics/Offscreen.h"
#include "platform/graphics/Sdl.h"
#include "platform/input/Robot.h"
#include "platform/layout/Containers.h"
#include "platform/tree/Snapshot.h"
#include "platform/widgets/TextField.h"
#include "platform/window/Device.h"
#include "platform/window/Window.h"

#include <gtest/gtest.h>

TEST(Window, shows_a_wide_window_and_a_phone_at_their_scale) {
    struct Case { Vec2 pixels, units; };
    const Case cases[] = {
        {{960, 540}, {1280, 720}}, {{1100, 700}, {1280, 815}}, {{1280, 720}, {1280, 720}}, {{1920, 1080}, {1920, 1080}},
        {{3840, 2160}, {1920, 1080}}, {{400, 800}, {640, 1280}}, {{390, 844}, {640, 1385}},
    };
    Stage stage;
    for (const Case& c : cases) {
        stage.resize(c.pixels);
        EXPECT_EQ(stage.size(), c.units) << c.pixels.x;
    }
}

TEST(Window, is_as_high_as_it_would_be_without_the_keyboard_on_the_screen) {
    struct Case { Vec2 first, lower, last, whole; };
    const Case cases[] = {
        {{390, 744}, {390, 420}, {844, 150}, {844, 390}},      // a phone that is turned while somebody writes, and a tablet
        {{1024, 690}, {1024, 330}, {768, 640}, {768, 1024}},
        {{1280, 1000}, {1280, 990}, {1270, 980}, {1270, 980}}, // a desktop's window that is drawn smaller by its corner
    };
    for (const Case& c : cases) {
        Stage stage;
        stage.resize(c.first);
        stage.root().add<TextField>().grab_focus();
        stage.resize(c.lower);
        EXPECT_EQ(stage.whole(), c.first) << c.first.x;
        stage.resize(c.last);
        EXPECT_EQ(stage.whole(), c.whole) << c.first.x;
    }
}

TEST(Window, is_no_turned_phone_when_it_leaves_the_whole_screen_while_its_player_has_a_mouse) {
    Stage stage;
    stage.resize({1920, 1080});
    stage.root().add<TextField>().rect({0, 0, 200, 40});
    stage.frame(0);
    Robot(stage).press({20, 20});
    ASSERT_TRUE(stage.typing());
    for (Vec2 size : {Vec2{1920, 1021}, {1280, 720}}) {
        stage.resize(size);
        EXPECT_EQ(stage.whole(), size);
    }
}

TEST(Window, has_a_first_size_that_suits_its_screen) {
    struct Case { Vec2 screen, size; };
    const Case cases[] = {{{1920, 1080}, {1280, 720}}, {{3840, 2160}, {2560, 1440}}, {{1024, 600}, {1008, 544}},
                          {{1366, 740}, {1280, 684}}, {{1080, 1920}, {1064, 599}}, {{800, 600}, {960, 540}}};
    for (const Case& c : cases) EXPECT_EQ(Window::size_on(c.screen), c.size) << c.screen.x;
}

TEST(Window, draws_without_a_display_and_hears_the_system) {
    Stage stage;
    Window window(stage, {"", {390, 844}, Display::Offscreen});
    if (window.display() == Display::None) GTEST_SKIP() << "no software renderer";

    StyleBox red;
    red.fill = {1, 0, 0, 1};
    auto& panel = stage.root().add<Panel>(red).rect({64, 64, 128, 128});
    panel.focus(Focus::Click);
    ASSERT_TRUE(window.frame());
    const Image picture = window.picture();
    EXPECT_EQ(picture.width(), 390);
    EXPECT_EQ(picture.height(), 844);
    EXPECT_EQ(picture.get(78, 78), Colour(1, 0, 0, 1));
    EXPECT_EQ(picture.get(20, 20), Colour(0, 0, 0, 1));

    SDL_Event press{};
    press.type = SDL_MOUSEBUTTONDOWN;
    press.button.button = SDL_BUTTON_LEFT;
    press.button.x = press.button.y = 78;
    SDL_PushEvent(&press);
    window.frame();
    EXPECT_TRUE(panel.has_focus());

    int resized = 0;
    window.resized.connect([&] { resized += stage.size().y == 800; });
    window.place({0, 0, 1280, 800});
    window.frame();
    EXPECT_EQ(resized, 1);

    std::string order;
    panel.when(Notice::CloseRequest).connect([&] { order += "close "; });
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
    EXPECT_FALSE(window.frame());
    EXPECT_EQ(order, "close ");
}

TEST(Window, takes_shortcuts_from_keyboards_of_any_alphabet) {
    Stage stage;
    Window window(stage, {"", {1280, 720}, Display::Offscreen});
    if (window.display() == Display::None) GTEST_SKIP() << "no software renderer";

    auto& field = stage.root().add<TextField>().rect({0, 0, 300, 40});
    field.text("Привет");
    field.grab_focus();
    window.frame();
    SDL_Event press{}, letter{};
    press.type = SDL_KEYDOWN;
    press.key.keysym = {SDL_SCANCODE_A, 0x444, KMOD_LCTRL, 0};
    letter.type = SDL_TEXTINPUT;
    SDL_strlcpy(letter.text.text, "ф", sizeof letter.text.text);
    SDL_PushEvent(&press);
    SDL_PushEvent(&letter);                            // some systems write it all the same
    window.frame();
    EXPECT_EQ(field.selected(), "Привет");
    SDL_PushEvent(&letter);
    window.frame();
    EXPECT_EQ(field.text(), "ф");
}

TEST(Device, opens_nothing_but_clean_https_addresses) {
    for (const char* address : {"http://a.example", "file:///etc/passwd", "https://a.example/ b", "-x", ""})
        EXPECT_FALSE(device::open_address(address)) << address;
}

TEST(Snapshot, shows_its_children_as_they_were_when_it_was_taken) {
    Stage stage;
    Window window(stage, {"", {1280, 720}, Display::Offscreen});
    if (window.display() == Display::None) GTEST_SKIP() << "no software renderer";

    StyleBox style;
    style.fill = {1, 0, 0, 1};
    auto& snapshot = stage.root().add<Snapshot>(Vec2{10, 10}).rect({100, 100, 200, 200});
    auto& panel = snapshot.add<Panel>(style);
    auto shown = [&] {
        window.frame();
        return window.picture().get(200, 200);
    };
    EXPECT_EQ(shown(), Colour(0, 0, 0, 1));
    snapshot.render();
    EXPECT_EQ(shown(), Colour(1, 0, 0, 1));
    style.fill = {0, 1, 0, 1};
    panel.style(style);
    EXPECT_EQ(shown(), Colour(1, 0, 0, 1));
    snapshot.render();
    EXPECT_EQ(shown(), Colour(0, 1, 0, 1));
    EXPECT_EQ(stage.node_at({200, 200}), nullptr);
}
