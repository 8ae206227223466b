// Where a player watches, pictures are read in small steps. Whatever page is opened, and whatever its buttons show, in the
// end none is missing.
#include "platform/textures/TextureSource.h"
#include "platform/window/Device.h"
#include "tests/screens/walk.h"

#include <gtest/gtest.h>

namespace {

class Onlooker : walk::Walker {
public:
    Onlooker() : Walker({"en", {1280, 720}}), window_(stage_, {"", {1280, 720}, Display::Offscreen}) {
        device::set_headless(false);
        graphics::mute(true);                          // what is asked for counts, not how it looks
    }
    ~Onlooker() {
        graphics::mute(false);
        device::set_headless(true);
    }
    bool sees() const { return window_.display() != Display::None; }

    Text findings() {
        each_room([this](const Text& room, auto come_back) {
            press_all(room, come_back, [this](const Text& where, const Text&) { wait(where); });
        });
        return found_;
    }

private:
    void wait(const Text& where) {
        constexpr int LEAST = 30, MOST = 1000;         // frames; a busy machine reads little in each
        for (int frames = 0; frames < LEAST || Texture::Source::reading(); ++frames) {
            if (!found_.empty()) return;               // all that follows waits for the same
            if (frames == MOST) found_ = where;
            stage_.frame(1.0 / 60, &compositor_);
        }
    }

    Window window_;
    Compositor compositor_;
};

}


TEST(PicturesWalk, AllArrive) {
    walk::LateGame game;
    Onlooker player;
    if (!player.sees()) GTEST_SKIP() << "no software renderer";
    EXPECT_EQ(player.findings(), "") << "never has all its pictures";
}
