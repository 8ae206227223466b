#include "rules/shop/ShopLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/playing.h"

namespace {

constexpr double HOUR = 3600;

class Items : public Playing {
protected:
    bool use(const Text& item, const ShopLogic::Target& target = {}) {
        ShopLogic::add_item(item);
        return ShopLogic::use(item, target);
    }
    void pass(double seconds) {
        Playing::pass(seconds);
        ShopLogic::advance();
    }
};

}


TEST_F(Items, ATrunkHoldsWhatItSays) {
    const double metal = Sim::get_resource("metal");
    ASSERT_TRUE(use("pack_settler"));
    EXPECT_EQ(Sim::get_resource("metal"), metal + 150);
    EXPECT_EQ(ShopLogic::owned("skip_build_15m"), 2);
    EXPECT_EQ(ShopLogic::owned("pack_settler"), 0);
    EXPECT_EQ(ShopLogic::check_use("pack_settler"), "none");
}

TEST_F(Items, ShieldsAddUpWhileTheyRun) {
    use("shield_planet_8h");
    pass(HOUR);
    use("shield_planet_8h");
    EXPECT_EQ(ShopLogic::effect_remaining(ShopLogic::SHIELD_PLANET), 15 * HOUR);
    pass(16 * HOUR);
    EXPECT_FALSE(ShopLogic::shield_active());
}

TEST_F(Items, HasteHelpsWhatIsBegunMeanwhile) {
    use("haste_1h");
    EXPECT_EQ(ShopLogic::speed_factor("colony_build"), 0.8);
    EXPECT_EQ(ShopLogic::speed_factor("no_such_kind"), 1);
    pass(HOUR);
    EXPECT_EQ(ShopLogic::speed_factor("colony_build"), 1);
}

TEST_F(Items, AGeneratorPaysUpToItsEnd) {
    const double plasma = Sim::get_resource("plasma");
    use("plasma_drip_8h");
    pass(2 * HOUR);
    EXPECT_NEAR(Sim::get_resource("plasma"), plasma + 0.3 * 120, 1e-6);
    pass(9 * HOUR);
    EXPECT_NEAR(Sim::get_resource("plasma"), plasma + 0.3 * 480, 1e-6);
}

TEST_F(Items, TasksAreShortenedOnlyByTheirOwnGoods) {
    const Clock::Task build = Clock::start_task("colony_build", 4 * HOUR);
    EXPECT_FALSE(use("skip_research_15m")) << "no research runs";
    EXPECT_FALSE(use("skip_research_15m", {.task = build.whole("id")}));
    EXPECT_TRUE(use("skip_build_15m"));
    EXPECT_NEAR(Clock::task_remaining(build), 3.75 * HOUR, 1);
    EXPECT_FALSE(use("finish_build")) << "less than half of it is done";
}

TEST_F(Items, TheVessaLeaps) {
    SystemLogic::debug_mark_scanned(0);
    EXPECT_FALSE(use("tp_recall")) << "she is at home";
    EXPECT_FALSE(use("tp_system", {.system = 3})) << "nobody has been there";
    ASSERT_TRUE(use("tp_orbit", {.body = 0}));
    EXPECT_TRUE(VessaOrbit::is_orbiting({0, 0}) || VessaOrbit::is_deploying_at({0, 0}));
}
