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
