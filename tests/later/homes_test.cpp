#include "base/values.h"
#include "later/HomeGen.h"
#include "tests/samples.h"

#include <gtest/gtest.h>
#include <set>

TEST(Homes, AreDifferentAndWorthTheSame) {
    std::set<Text> worlds;
    for (int64_t seed = 1; seed <= samples(20, 1000); ++seed) {
        Record home = HomeGen::generate(seed, "Home");
        ASSERT_TRUE(HomeGen::validate(home).empty()) << seed << " " << canonical(HomeGen::validate(home)).view();
        ASSERT_NEAR(home.real("value"), HomeGen::VALUE_REF, 0.1 * HomeGen::VALUE_REF) << seed;
        ASSERT_EQ(home.text("star_id"), HomeGen::star_id_for(seed));
        for (Record body : home.list("bodies")) worlds.insert(body.text("id"));
    }
    EXPECT_GE(worlds.size(), 20u);
}

