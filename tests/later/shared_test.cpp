#include "rules/galaxy/GalaxyGen.h"
#include "later/SharedGalaxyGen.h"

#include <gtest/gtest.h>
#include <map>

TEST(SharedGalaxy, GivesEveryPlayerAHomeOnTheRim) {
    List systems = SharedGalaxyGen::generate(5);
    ASSERT_EQ(int64_t(systems.size()), SharedGalaxyGen::total_systems(500));
    std::map<int64_t, int> sectors;
    for (int64_t home = 0; home < 500; ++home) {
        Record system = systems.at(home);
        EXPECT_TRUE(system.flag("home"));
        EXPECT_EQ(system.whole("home_no"), home);
        EXPECT_EQ(system.whole("home_seed"), SharedGalaxyGen::home_seed(5, home));
        ++sectors[system.whole("sector")];
    }
    EXPECT_EQ(sectors.size(), 10u);
    for (auto [sector, homes] : sectors) EXPECT_EQ(homes, 50) << sector;

    std::set<Text> names;
    for (Record system : systems) {
        EXPECT_TRUE(names.insert(system.text("name")).second) << system.text("name").view();
        EXPECT_FALSE(system.has("_d"));
        if (!system.has("landmark")) continue;
        EXPECT_EQ(system.text("belt"), GalaxyGen::is_core_landmark(system.text("landmark")) ? "core" : "mid");
    }
}

TEST(SharedGalaxy, WorksForOnePlayerToo) {
    EXPECT_EQ(SharedGalaxyGen::total_systems(0), 6);
    List systems = SharedGalaxyGen::generate(9, -3);
    EXPECT_LE(systems.size(), 6u);
    EXPECT_EQ(systems.at(0).record().whole("sector", -1), 0);
}
