#include "base/random.h"

#include "base/text.h"

#include <gtest/gtest.h>

// Saved games and generated worlds depend on these numbers for ever.
TEST(Random, HashesArePinned) {
    EXPECT_EQ(hash_text(""), 1112372382);
    EXPECT_EQ(hash_text("7"), 4119145348);
    EXPECT_EQ(hash_text("abc"), 2127028624);
    EXPECT_EQ(hash_text("Привет"), 1472195336);
    EXPECT_EQ(hash_value(List::of(12345, "tech", 3)), 598969742);
    EXPECT_EQ(hash_value(List::of(12345.0, "tech", 3.0)), 598969742);
    EXPECT_EQ(hash_numbers({1, 2, 3}), 3497215824);
    EXPECT_EQ(fmix32(fnv1a32("abc")), 482950588u);
}


TEST(Random, DrawsArePinned) {
    Random random(12345);
    EXPECT_EQ(random.raw(), 571572824u);
    EXPECT_EQ(random.raw(), 879680741u);
    EXPECT_EQ(random.raw(), 513431484u);
}
