#include "rules/core/Absence.h"
#include "tests/playing.h"

namespace {

struct Away : Playing {
    Away() { Absence::see(); }
};

}

TEST_F(Away, IsToldAfterALongTimeAndWhenARaidWasLost) {
    pass(60);
    EXPECT_FALSE(Absence::is_due());
    Sim::log_event("log.fac.raid_lost", {{"system", 0}, {"pct", 5}, {"faction", "x"}});
    EXPECT_TRUE(Absence::is_due()) << "a lost raid is never silent";

    pass(Absence::LEAST);
    Sim::log_event("log.research_done", {{"tech", "eng_frames"}});
    Sim::add_resource("metal", 40);
    const auto lines = Absence::lines();
    ASSERT_GE(lines.size(), 3u);
    EXPECT_TRUE(lines[0].lost);
    EXPECT_EQ(lines[1].to.screen, "research");
    Absence::see();
    EXPECT_FALSE(Absence::is_due());
    EXPECT_TRUE(Absence::lines().empty());
}
