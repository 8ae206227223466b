#include "screens/npc/NpcPortrait.h"

#include <gtest/gtest.h>

TEST(NpcPortrait, ShowsTheTopOfACell) {
    EXPECT_EQ(NpcPortrait::fit_region({0, 0, 100, 100}, 1), Rect(1.5f, 1.5f, 97, 97));
    EXPECT_EQ(NpcPortrait::fit_region({0, 0, 20, 30}, 1), Rect(0, 0, 20, 20)) << "small cells have no rim to lose";
    EXPECT_EQ(NpcPortrait::fit_region({0, 0, 24, 12}, 1), Rect(6, 0, 12, 12));
}
