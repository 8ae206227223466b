// What is heard of a fight, without a sound device.
#include "base/preferences.h"
#include "base/text.h"
#include "kit/audio/AudioHub.h"
#include "platform/input/Robot.h"
#include "screens/planetary_ops/FieldSounds.h"

#include <gtest/gtest.h>

TEST(FieldSounds, EqualCuesKeepTheirDistanceAndShotsAlternate) {
    Stage stage;
    Robot robot(stage);
    preferences::reload();
    AudioHub::start(stage.root());
    auto& sounds = stage.root().add<FieldSounds>();
    robot.frames(2);

    const std::pair<const char*, double> moments[] = {{"shot", 0.1}, {"shot", 0.1}, {"support-shot", 0.05}, {"shot", 0.2}, {"shot", 0.1},
                                                      {"order", 0.05}, {"order", 0.1}, {"order", 0}, {"nonsense", 0}};
    for (auto [cue, later] : moments) {
        sounds.cue(cue);
        robot.seconds(later);
    }
    EXPECT_EQ(text::join(sounds.played(), " "), "shot support-shot shot-soft shot order order");

    for (const char* cue : {"order", "nav-lock", "cargo-latch", "drive-online", "shot", "shot-soft", "support-shot", "hit", "construction",
                            "destruction", "warning", "drone-launch", "drone-dock"})
        EXPECT_TRUE(Sound::load(fmt("assets/planetary_ops/art/audio/%s.wav", cue))) << cue;
}
