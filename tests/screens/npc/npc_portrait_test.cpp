#include "screens/npc/NpcPortrait.h"

#include <gtest/gtest.h>

TEST(NpcPortrait, ShowsTheTopOfACell) {
    EXPECT_EQ(NpcPortrait::fit_region({0, 0, 100, 100}, 1), Rect(1.5f, 1.5f, 97, 97));
    EXPECT_EQ(NpcPortrait::fit_region({0, 0, 23, 13}, 1), Rect(6.5f, 1.5f, 10, 10));
}
