#include "base/colour.h"
#include "base/geometry.h"
#include "base/numbers.h"
#include "base/random.h"

#include <gtest/gtest.h>

TEST(Numbers, RoundAsStated) {
    EXPECT_EQ(clamp(4, 5, 3), 5);
    EXPECT_EQ(nearest(-2.5), -3);
    EXPECT_EQ(snapped(-2.5, 1), -2);
    EXPECT_EQ(snapped(7, 0), 7);
    EXPECT_EQ(to_whole(-1e30), INT64_MIN);
    EXPECT_EQ(posmod(-1, 5), 4);
    EXPECT_EQ(posmod(INT64_MIN, int64_t(-1)), 0);
    EXPECT_DOUBLE_EQ(posmod(-0.5, 3.0), 2.5);
    EXPECT_EQ(move_toward(5, 3, 10), 3);
    EXPECT_TRUE(nearly(100000, 100000.9));
    EXPECT_FALSE(nearly(0, 0.0001));
}


TEST(Random, RangesIncludeBothEnds) {
    Random random(3);
    bool low = false, high = false;
    for (int i = 0; i < 200; ++i) {
        int64_t drawn = random.whole(3, -2);
        low |= drawn == -2;
        high |= drawn == 3;
        ASSERT_TRUE(drawn >= -2 && drawn <= 3);
    }
    EXPECT_TRUE(low && high);
    random.whole(INT64_MIN, INT64_MAX);

    EXPECT_EQ(random.weighted(List::of(0, -1, 0.0)), -1);
    EXPECT_EQ(random.weighted(List::of(0, 2, -5)), 1);
}


TEST(Colours, ReadAndWrite) {
    EXPECT_EQ(Colour::from("#ff8000").to_hex(), "ff8000");
    EXPECT_EQ(Colour::from("ff800040").to_hex(true), "ff800040");
    EXPECT_EQ(Colour::from("red", {0, 0, 0}), Colour(0, 0, 0));
    for (const char* text : {"3366cc", "ffffff", "000000", "10ff20"}) {
        Colour colour = Colour::from(text);
        EXPECT_EQ(Colour::hsv(colour.hue(), colour.saturation(), colour.value()).to_hex(), text);
    }
    EXPECT_EQ(Colour(1, 0, 0, 0.5f).over({0, 0, 1}), Colour(0.5f, 0, 0.5f));
}


TEST(Rectangles, OwnTheirLeftAndTopEdges) {
    Rect rect(0, 0, 10, 10);
    EXPECT_TRUE(rect.has(Vec2{0, 0}));
    EXPECT_FALSE(rect.has(Vec2{10, 5}));
    EXPECT_FALSE(rect.overlaps({10, 0, 5, 5}));
    EXPECT_EQ(rect.clipped({5, 5, 10, 10}), Rect(5, 5, 5, 5));
    EXPECT_EQ(rect.clipped({50, 5, 10, 10}), Rect());
    EXPECT_EQ(Vec2().normalized(), Vec2());
}


TEST(Transforms, CanBeUndone) {
    Transform turn = Transform::of({5, 7}, 0.7f, {2, 3}) * Transform::of({1, 2}, -0.2f);
    Vec2 back = turn.inverse()(turn({3, 4}));
    EXPECT_NEAR(back.x, 3, 1e-5);
    EXPECT_NEAR(back.y, 4, 1e-5);
    EXPECT_EQ(Transform::of({}, 0, {0, 1}).inverse(), Transform());
}
