#include "rules/fleet/DevourerLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Orders.h"
#include "rules/fleet/StarLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/rules/fleet/fleet_game.h"

namespace {

// A planet with three moons: two small ones and a large one.
constexpr const char* MOONS =
    R"([{"id": "b_mars", "name": "Host"}, {"id": "m_captured", "kind": "moon", "parent": 0, "radius_rel": 0.01, "name": "Crumb"},
    {"id": "m_captured", "kind": "moon", "parent": 0, "radius_rel": 0.02},
    {"id": "m_captured", "kind": "moon", "parent": 0, "radius_rel": 0.5}])";

class Devourer : public FleetGame {
protected:
    Devourer() { system_ = bodies(MOONS); }
    Record body(int64_t index) { return system_.list("bodies").at(index); }
    Record system_;
};

using StarArcs = FleetGame;

}


TEST_F(Devourer, SaysWhyItDoesNotEat) {
    struct Case {
        const char* ships;
        int64_t system, body;
        const char* code;
    };
    const Case cases[] = {
        {"{}", 0, 1, "no_devourer"},
        {R"({"ships": {"devourer_2": 1}, "damaged": {"devourer_2": 1}})", 0, 1, "no_devourer"},
        {R"({"ships": {"devourer_2": 1}})", 5, 1, "far"},
        {R"({"ships": {"devourer_2": 1}})", 0, 9, "no_body"},
        {R"({"ships": {"devourer_2": 1}})", 0, 0, "class"},
        {R"({"ships": {"devourer_2": 1}})", 0, 3, "class"},
        {R"({"ships": {"devourer": 1}})", 0, 1, ""},
    };
    for (const Case& c : cases) {
        own(c.ships);
        EXPECT_EQ(DevourerLogic::check_devour({c.system, c.body}), c.code) << c.ships << " " << c.body;
    }
    EXPECT_EQ(DevourerLogic::moon_status({0, 3}), "class");
    const std::pair<const char*, int64_t> tiers[] = {
        {"devourer", 2}, {"devourer_4", 4}, {"devourer_9", 5}, {"devourer_x", 0}, {"heavy_1", 0}};
    for (auto [id, tier] : tiers) EXPECT_EQ(DevourerLogic::tier_of_id(id), tier) << id;
}


TEST_F(Devourer, EatsNoMoonWherePeopleLandAndNobodyLandsOnItsMeal) {
    own(R"({"ships": {"devourer_1": 1}})");
    grant(R"({"metal": 1000, "water": 1000})");
    settle(0, "b_mars", {}, 1);
    VessaOrbit::place({0, 1});
    ASSERT_TRUE(CaptureLogic::settle({0, 1})) << CaptureLogic::check_capture({0, 1}).c_str();
    EXPECT_EQ(DevourerLogic::check_devour({0, 1}), "colonized");

    CaptureLogic::cancel({0, 1});
    ASSERT_FALSE(DevourerLogic::devour({0, 1}).empty());
    EXPECT_EQ(CaptureLogic::check_capture({0, 1}), "no_body");
}


TEST_F(Devourer, EatsWhileTheGameIsClosedAndRestsFromThen) {
    own(R"({"ships": {"devourer_1": 2}})");
    double seconds = DevourerLogic::devour_seconds(1);
    EXPECT_EQ(seconds, 1800);
    Record promised = DevourerLogic::payout({0, 1}).gain;
    ASSERT_FALSE(DevourerLogic::devour({0, 1}).empty());
    EXPECT_EQ(DevourerLogic::check_devour({0, 1}), "busy");
    EXPECT_FALSE(DevourerLogic::devour({0, 2}).empty());

    double metal = Sim::get_resource("metal");
    come_back_after(seconds + 3600);
    system_ = Sim::state().record("systems").record("0");
    EXPECT_TRUE(body(1).flag("devoured") && body(2).flag("devoured"));
    EXPECT_EQ(Sim::get_resource("metal"), metal + 2 * promised.real("metal"));
    EXPECT_NEAR(DevourerLogic::cooldown_remaining(), DevourerLogic::cooldown_seconds() - 3600, 1);
}


TEST_F(Devourer, LeavesWhatItCannotHold) {
    own(R"({"ships": {"devourer_1": 1}})");
    double metal = Sim::get_resource("metal");
    DevourerLogic::Payout meal = DevourerLogic::payout({0, 3}, 1);
    ASSERT_TRUE(meal.capped);
    EXPECT_DOUBLE_EQ(meal.share, DevourerLogic::cap_for(1) / double(meal.total));
    EXPECT_EQ(meal.gain.whole("metal") + meal.left.whole("metal"), DevourerLogic::yield_for({0, 3}, 1).whole("metal"));

    DevourerLogic::pending().set("99", Record{{"system", 0}, {"body", 3}, {"tier", 1}});
    Orders::reconcile();
    EXPECT_EQ(Sim::get_resource("metal"), metal + meal.gain.real("metal"));
    EXPECT_FALSE(body(3).flag("devoured"));
    EXPECT_NEAR(body(3).real("eaten"), meal.share, 1e-5);
    EXPECT_NEAR(double(DevourerLogic::payout({0, 3}, 1).total), double(meal.total) * (1 - meal.share), 3);
}


TEST_F(Devourer, GrowsByATierInItsPlace) {
    own(R"({"ships": {"devourer_1": 2, "heavy_1": 1}, "order": ["devourer_1", "devourer_1", "heavy_1"]})");
    EXPECT_EQ(DevourerLogic::check_evolve(), "tech");
    Sim::state().record("research").list("done").append("bio_leviathan");
    EXPECT_EQ(DevourerLogic::check_evolve(), "cost");
    for (auto [resource, amount] : DevourerLogic::evolve_cost())
        Sim::state().record("resources").set(resource, amount.real());
    Clock::Task task = DevourerLogic::evolve();
    ASSERT_FALSE(task.empty());
    EXPECT_EQ(DevourerLogic::ready_count(), 1);
    EXPECT_EQ(DevourerLogic::check_evolve(), "evolving");

    come_back_after(DevourerLogic::evolve_seconds(1) + 1);
    EXPECT_EQ(fleet("ships"), R"({"devourer_1":1,"heavy_1":1,"devourer_2":1})");
    EXPECT_EQ(fleet("order"), R"(["devourer_1","devourer_2","heavy_1"])");
    EXPECT_EQ(fleet("away"), "{}");
    Orders::settle(task);
    EXPECT_EQ(DevourerLogic::count(), 2);
}


TEST_F(StarArcs, GrowWithTheStar) {
    Record system = bodies("[]"), star = system.record("star");
    const std::pair<double, int64_t> tiers[] = {{0, 1}, {0.49, 1}, {0.5, 2}, {5, 3}, {50, 4}};
    for (auto [light, tier] : tiers) {
        star.set("lum", light);
        EXPECT_EQ(StarLogic::star_tier(0), tier) << light;
    }
    EXPECT_EQ(write_json(StarLogic::cost(0)), R"({"metal":800.0,"he3":320.0,"exotic":20.0})");
    star.set("lum", 0.1);
    EXPECT_EQ(StarLogic::check_build(0), "tech");
    star.set("kind", "hole");
    EXPECT_EQ(StarLogic::star_tier(0), 4);
}


TEST_F(StarArcs, PayByTheMinuteForADayAtMost) {
    bodies("[]");
    StarLogic::arcs().set("0", Record{{"level", 1}, {"last_tick_at", Clock::base_seconds()}, {"pending_task", 99}});
    double rate = StarLogic::energy_per_min(0);
    EXPECT_GT(rate, 0);
    const std::pair<double, int64_t> waits[] = {{59, 0}, {91, 2}, {30, 1}, {2 * 86400, 1440}};
    for (auto [seconds, minutes] : waits) {
        pass(seconds);
        grant(R"({"energy": 0})");
        EXPECT_EQ(StarLogic::advance(0), minutes);
        EXPECT_NEAR(Sim::get_resource("energy"), rate * double(minutes), 1e-6);
    }
    Orders::reconcile();                            // the task was lost: the work is done
    EXPECT_EQ(StarLogic::level(0), 2);
    EXPECT_EQ(StarLogic::arc(0).whole("pending_task"), 0);
}
