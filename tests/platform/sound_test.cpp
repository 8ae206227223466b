// Players without a device: silent, but as long as the sound is.
#include "base/files.h"
#include "base/text.h"
#include "platform/input/Robot.h"
#include "platform/sound/SoundOutput.h"
#include "platform/sound/SoundPlayer.h"

#include <chrono>
#include <cmath>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <thread>
#include <unistd.h>

namespace {

const Text CLICK = "assets/audio/sfx/ui_confirm.wav";

struct Playing : testing::Test {
    Stage stage;
    Robot robot{stage};
    SoundPlayer& player = stage.root().add<SoundPlayer>("SFX");
    int ends = 0;

    Playing() {
        player.finished.connect([this] { ++ends; });
    }
};

}


TEST_F(Playing, TellsOnlyOfANaturalEnd) {
    auto click = Sound::load(CLICK);
    ASSERT_TRUE(click);
    EXPECT_NEAR(click->seconds(), 0.15, 0.05);

    player.play(click);
    EXPECT_TRUE(player.playing());
    robot.seconds(0.5);
    EXPECT_FALSE(player.playing());
    EXPECT_EQ(ends, 1);

    player.play(click);
    player.stop();
    robot.seconds(0.5);
    EXPECT_EQ(ends, 1);

    player.play(click, true);
    robot.seconds(2);
    EXPECT_TRUE(player.playing());
    EXPECT_EQ(ends, 1);
}

TEST_F(Playing, APauseHoldsItsPlace) {
    player.play(Sound::load(CLICK));
    player.pause(true);
    robot.seconds(1);
    EXPECT_TRUE(player.playing());
    player.pause(false);
    robot.seconds(0.5);
    EXPECT_EQ(ends, 1);
}

TEST_F(Playing, IsHeardAgainOnANewDevice) {
    setenv("ALSOFT_DRIVERS", "null", 1);               // one that takes its time, and needs no hardware
    ASSERT_TRUE(sound_output::open());
    player.play(Sound::load(CLICK));
    sound_output::close();
    ASSERT_TRUE(sound_output::open());
    for (int i = 0; i < 200 && player.playing(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        robot.frames(1);
    }
    EXPECT_EQ(ends, 1);
    sound_output::close();
}

// One that is starting takes calls before it answers them.
TEST(SoundOutput, NeitherAPictureNorTheEndWaitsForASoundService) {
    testing::GTEST_FLAG(death_test_style) = "threadsafe";      // a new process: the library chooses its service once
    EXPECT_EXIT({
        sockaddr_in at = {};
        socklen_t size = sizeof at;
        const int service = socket(AF_INET, SOCK_STREAM, 0);
        if (listen(service, 9) || getsockname(service, reinterpret_cast<sockaddr*>(&at), &size)) _exit(1);
        setenv("PULSE_SERVER", fmt("tcp:127.0.0.1:%d", ntohs(at.sin_port)).c_str(), 1);
        setenv("ALSOFT_DRIVERS", "pulse", 1);
        alarm(5);
        sound_output::open();
        exit(0);
    }, testing::ExitedWithCode(0), "");
}

TEST_F(Playing, TheLastFadeCounts) {
    player.level(-50);
    player.fade(0, 1);
    robot.seconds(0.5);
    EXPECT_NEAR(player.level(), -25, 2);
    player.fade(-50, 0.5).done([&] { player.stop(); });
    player.fade(-9, 0.5);
    robot.seconds(1);
    EXPECT_FLOAT_EQ(float(player.level()), -9);
}

TEST(Sounds, MissingAndBrokenFilesAreSilent) {
    EXPECT_FALSE(Sound::load("assets/audio/sfx/nobody_made_this.wav"));
    EXPECT_FALSE(Sound::load("README.md"));
}

TEST(SoundOutput, BusesHaveALevelOfTheirOwn) {
    sound_output::set_bus("Nowhere", -6, false);
    EXPECT_FALSE(sound_output::has_bus("Nowhere"));
    sound_output::add_bus("Deck");
    sound_output::set_bus("Deck", -20, false);
    sound_output::add_bus("Deck");
    EXPECT_DOUBLE_EQ(sound_output::gain("Deck"), 0.1);
    sound_output::set_bus("Deck", -20, true);
    EXPECT_EQ(sound_output::gain("Deck"), 0);
}
