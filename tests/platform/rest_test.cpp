// What nobody looks at costs nothing, and a slow device is not asked for more than it can do.
#include "platform/input/Robot.h"
#include "platform/widgets/Picture.h"
#include "platform/window/Strength.h"

#include <gtest/gtest.h>

namespace {

struct Living {
    Living() { stage.frame(0.01, &compositor); }

    int beats(double seconds) {
        int found = 0;
        for (double left = seconds; left > 0; left -= 0.05) {
            stage.frame(0.05, &compositor);
            found += stage.beats();
        }
        return found;
    }

    Stage stage;
    Robot robot{stage};
    Compositor compositor{false};
};

void show(Strength& strength, double seconds_each, double seconds) {
    for (; seconds > 0; seconds -= seconds_each) strength.picture(seconds_each);
}

}


TEST(Rest, life_slows_down_when_nobody_is_there_and_stops_behind_other_windows) {
    Living game;
    game.robot.move({10, 10});
    EXPECT_NEAR(game.beats(10), 100, 2);
    game.beats(50);
    EXPECT_FALSE(game.stage.awake());
    EXPECT_LE(game.beats(60), 3);
    game.robot.move({20, 20});
    EXPECT_NEAR(game.beats(1), 10, 1) << "a touch wakes it";
    for (int i = 0; i < 100; ++i) {
        game.stage.stay_awake();
        EXPECT_NEAR(game.beats(1), 10, 1) << "a battle is watched without a touch";
    }

    game.stage.tell_all(Notice::WindowFocusOut);
    EXPECT_EQ(game.beats(60), 0);
    game.stage.tell_all(Notice::WindowFocusIn);
    EXPECT_TRUE(game.stage.awake());
}

TEST(Rest, frames_come_when_something_is_due) {
    Living game;
    auto& box = game.stage.root().add<ColourRect>().size({10, 10});
    game.robot.move({20, 20});
    game.beats(2);
    EXPECT_GT(game.stage.idle(), 0);
    EXPECT_LE(game.stage.idle(), 0.1);
    box.animate().opacity(0, 1, 0.2);
    EXPECT_EQ(game.stage.idle(), 0) << "something moves";
    game.beats(0.5);
    box.after(0.01, [] {});
    EXPECT_LE(game.stage.idle(), 0.01);

    game.beats(70);
    EXPECT_GT(game.stage.idle(), 1) << "nobody is there";
    box.after(0.5, [] {});
    EXPECT_NEAR(game.stage.idle(), 0.5, 0.01);
}

TEST(Rest, clocks_go_on_though_nobody_is_there) {
    Living game;
    auto& clock = game.stage.root().add<ColourRect>().size({10, 10});
    auto& countdown = game.stage.root().add<ColourRect>().size({10, 10});
    auto pictures_in_ten_seconds = [&](auto change_all) {
        int pictures = 0;
        for (int frame = 0; frame < 200; ++frame) {
            change_all(frame);
            pictures += game.stage.frame(0.05, &game.compositor);
        }
        return pictures;
    };
    auto each_second = [&](int frame) {
        if (frame % 20 == 0) clock.colour({float(frame / 20 % 2), 0, 0});
        if (frame % 20 == 8) countdown.colour({float(frame / 20 % 2), 0, 0});
    };
    game.beats(80);
    EXPECT_EQ(pictures_in_ten_seconds(each_second), 20);

    game.stage.tell_all(Notice::WindowFocusOut);
    EXPECT_NEAR(pictures_in_ten_seconds(each_second), 10, 1) << "behind other windows";
    EXPECT_NEAR(pictures_in_ten_seconds([&](int frame) { clock.colour({0, float(frame % 2), 0}); }), 50, 3) << "a story";
}

TEST(Rest, a_window_of_a_new_size_is_painted_at_once) {
    Living game;
    game.stage.tell_all(Notice::WindowFocusOut);
    game.beats(0.1);
    game.stage.resize({800, 600});
    EXPECT_TRUE(game.stage.frame(0.01, &game.compositor)) << "behind other windows it would be black until the next picture";
}

TEST(Rest, a_device_is_weak_when_most_pictures_take_long) {
    Strength strength;
    show(strength, 0.016, 5);
    EXPECT_FALSE(strength.weak());
    for (int i = 0; i < 200; ++i) strength.picture(i % 4 == 0 ? 0.1 : 0.016);
    EXPECT_FALSE(strength.weak()) << "now and then something else was slow";
    show(strength, 0.06, 5);
    EXPECT_TRUE(strength.weak());
    show(strength, 0.016, 30);
    EXPECT_TRUE(strength.weak()) << "no change back and forth";
    show(strength, 0.016, 60);
    EXPECT_FALSE(strength.weak()) << "another chance";
    show(strength, 0.06, 5);
    show(strength, 0.016, 100);
    EXPECT_TRUE(strength.weak()) << "after a failure the next one comes later";

    Strength without_card;
    without_card.no_card();
    show(without_card, 0.01, 500);
    EXPECT_TRUE(without_card.weak());
}
