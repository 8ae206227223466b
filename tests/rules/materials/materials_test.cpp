#include "rules/materials/MaterialsLogic.h"
#include "tests/rules/economy/game.h"
#include "rules/core/Orders.h"

using namespace MaterialsLogic;

namespace {

class Workshop : public ColonyGame {
protected:
    Workshop() {
        catalogue().replace(
            {{"materials",
              List::of(Record{{"id", "ore"}, {"source_tags", List::of("rock")}},
                       Record{{"id", "rare"}, {"tier", 3}, {"source_tags", List::of("rock")}},
                       Record{{"id", "dark_matter"}, {"source_tags", List::of("rock")}},
                       Record{{"id", "alloy"}, {"recipe", Record{{"ore", 2}, {"energy", 50}}}, {"craft_seconds", 30}},
                       Record{{"id", "instant"}, {"recipe", Record{{"ore", 1}}}})}});
    }
};

}


TEST_F(Workshop, PaysAtTheStartAndDeliversAtTheEnd) {
    hold("ore", 6);
    hold("energy", 149);
    EXPECT_EQ(check_craft("alloy", 3), "resources");
    hold("energy", 150);
    Clock::Task task = start_craft("alloy", 3);
    EXPECT_DOUBLE_EQ(task.real("ends_at") - task.real("started_at"), 90);
    EXPECT_EQ(check_craft("alloy"), "busy");
    EXPECT_EQ(amount("ore") + amount("energy"), 0);

    pass(90);
    EXPECT_EQ(amount("alloy"), 3);
    EXPECT_TRUE(crafts().empty());
    Orders::reconcile();
    EXPECT_EQ(amount("alloy"), 3);
}


TEST_F(Workshop, AnInstantCraftIsDeliveredAtOnce) {
    hold("ore", 1);
    start_craft("instant");
    EXPECT_EQ(amount("instant"), 1);
    EXPECT_TRUE(crafts().empty());
}


TEST_F(Workshop, LootIsTheSameForTheSameSeed) {
    List tags = List::of("rock");
    EXPECT_EQ(Value(roll_for_tags(tags, 5, 8)), roll_for_tags(tags, 5, 8));
    EXPECT_TRUE(roll_for_tags(tags, 5, 0).empty());
    EXPECT_TRUE(roll_for_tags(List::of("ruin"), 5, 8).empty());

    double ore = 0, rare = 0, dark = 0;
    for (int64_t seed = 0; seed < 2000; ++seed) {
        Record loot = roll_for_tags(tags, seed, 10);
        ore += loot.real("ore");
        rare += loot.real("rare");
        dark += loot.real("dark_matter");
    }
    EXPECT_NEAR(ore / 2000, 2 * 9, 0.5);   // ten draws of one to three, nine in ten of them plain
    EXPECT_NEAR(rare / 2000, 2 * 1, 0.2);
    EXPECT_NEAR(dark, 8, 8);
}
