#include "screens/npc/NpcBackdrop.h"

#include <gtest/gtest.h>

TEST(NpcBackdrop, ChoosesAmongTheScenesThatSuitBest) {
    struct Case { const char *background, *kind, *context; };
    for (Case c : {Case{"wreck_field", "", "ruin"}, {"wreck_field", "threat", "ruin"}, {"bazaar", "", "trade"}})
        for (int64_t seed : {-13, 0, 5}) {
            const NpcBackdrop::Scene scene = NpcBackdrop::pick_scene(seed, c.background, c.kind);
            EXPECT_TRUE(scene.contexts.has(c.context)) << c.background << ": " << scene.id.view();
            EXPECT_EQ(scene.id, NpcBackdrop::pick_scene(seed, c.background, c.kind).id);
        }
}

TEST(NpcBackdrop, HasNoPictureWhereNothingSuits) {
    NpcBackdrop backdrop;
    backdrop.setup("somewhere", palette::CYAN, 1);
    EXPECT_FALSE(backdrop.has_image());
    backdrop.setup("storm", palette::CYAN, 1);
    EXPECT_TRUE(backdrop.has_image());
    EXPECT_FALSE(backdrop.scene_id().empty());
}
