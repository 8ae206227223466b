#include "base/translate.h"
#include "rules/core/Orders.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/StellarArchitecture.h"
#include "rules/system/SystemLogic.h"
#include "tests/rules/system/planets.h"

using SystemScan = PlanetGame;

TEST_F(SystemScan, RevealsAllBodiesAndPaysOnce) {
    Record system = SystemGen::ensure(3);
    double bodies = double(system.list("bodies").size()), science = Sim::get_resource("science");
    Clock::Task task = SystemLogic::start_scan(3);
    ASSERT_FALSE(task.empty());
    EXPECT_TRUE(SystemLogic::start_scan(3).empty()) << "it already runs";

    pass(60);
    EXPECT_TRUE(SystemLogic::is_scanned(3));
    EXPECT_EQ(Sim::get_resource("science"), science + 5 * bodies);
    for (Record body : system.list("bodies")) EXPECT_TRUE(body.flag("scanned"));
    EXPECT_FALSE(system.has("scan_task"));
    EXPECT_EQ(SystemLogic::finish_scan(task), -1) << "a second listener brings nothing";
    EXPECT_EQ(Sim::get_resource("science"), science + 5 * bodies);
}

TEST_F(SystemScan, IsSettledWhenItsTaskVanished) {
    SystemGen::ensure(3).set("scan_task", 7);
    Orders::reconcile();
    EXPECT_TRUE(SystemLogic::is_scanned(3));
}

TEST_F(SystemScan, ALensNeedsNoTask) {
    EXPECT_EQ(SystemLogic::finish_scan({{"kind", "scan_system"}, {"payload", Record{{"system", 5}}}}), 5);
    EXPECT_EQ(SystemLogic::finish_scan({{"kind", "travel"}, {"payload", Record{{"system", 6}}}}), -1);
}

TEST_F(SystemScan, ShowsABodyAsItLooksNow) {
    int64_t world = planet("b_mars");
    Record shown = Sim::state().ensure_record("body");
    EXPECT_FALSE(SystemLogic::select_body({0, world + 1}));
    EXPECT_TRUE(SystemLogic::select_body({0, world}));
    EXPECT_EQ(shown.text("current_id"), "b_mars");
    EXPECT_EQ(shown.whole("index"), world);

    PlanetRenewLogic::debug_force({0, world}, "hot");
    SystemLogic::select_body({0, world});
    EXPECT_EQ(shown.text("current_id"), "b_lava");
    EXPECT_FALSE(shown.has("texture_id"));
}

TEST_F(SystemScan, AWorldLooksTheSameInEveryLanguage) {
    Record home = SystemGen::ensure(0).list("bodies").at(0);
    int64_t seed = SystemLogic::body_seed(home, 0);
    translations::set_locale("ja");
    SystemGen::ensure(0);
    EXPECT_NE(home.text("name"), "Green Shore");
    EXPECT_EQ(SystemLogic::body_seed(home, 0), seed);
    EXPECT_NE(SystemLogic::body_seed(home, 1), seed);
}


namespace {

double weighed(const StellarArchitecture::Component& star) { return star.mass * double(star.offset.length()); }

}

TEST(StellarArchitecture, TheCentreOfMassesStaysPut) {
    for (double time : {0.0, 1e4, 1e8}) {
        auto pair = StellarArchitecture::components("binary_system", 1, 2, time, 100, false);
        ASSERT_EQ(pair.size(), 2u);
        EXPECT_NEAR(weighed(pair[0]), weighed(pair[1]), 0.01);

        Vec2 centre;
        for (const auto& star : StellarArchitecture::components("triple_system", 1, 2, time, 100, false, true))
            centre += star.offset * float(star.mass);
        EXPECT_NEAR(centre.length(), 0, 0.01);
    }
}

TEST(StellarArchitecture, SingleStarsAndReducedMotionStandStill) {
    EXPECT_TRUE(StellarArchitecture::components("star_g", 1, 2, 0, 100, false).empty());
    EXPECT_TRUE(StellarArchitecture::components("binary_system", 1, 2, 0, 100, false, false, 0).empty());
    EXPECT_EQ(StellarArchitecture::planet_angle("star_g", 1.5, 1, 1e6, false), 1.5);
    EXPECT_EQ(StellarArchitecture::planet_angle("binary_system", 1.5, 1, 1e6, true), 1.5);
    EXPECT_EQ(StellarArchitecture::moon_angle(1.5, 0, 1e6, false), 1.5);
    EXPECT_NEAR(StellarArchitecture::moon_angle(0, 1, 1, false), 1.62018, 1e-4);
    EXPECT_EQ(StellarArchitecture::components("binary_system", 1, 2, 0, 100, false, false, 1, 3.54)[0].mass, 2.1);
}
