#include "base/clock.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"

#include <gtest/gtest.h>

namespace {

constexpr double NOON = 1.9e9;

class Travel : public testing::Test {
protected:
    Travel() {
        wall::pretend(NOON);
        FuelLogic::set_override(0);
        Sim::new_game(7);
        Sim::add_resource("plasma", 10000 - Sim::get_resource("plasma"));
        reach(2);
        near_ = nearest("home");
    }
    ~Travel() override {
        FuelLogic::set_override(-1);
        GalaxyLogic::debug_nav = 0;
    }

    static void reach(int64_t level) { GalaxyLogic::debug_nav = level; }
    static Record galaxy() { return Sim::state().record("galaxy"); }
    static void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
    }

    static int64_t nearest(const Text& zone, double at_least_ly = 0) {
        List systems = GalaxyGen::ensure();
        int64_t best = -1;
        for (int64_t i = 1; i < GalaxyGen::COUNT; ++i) {
            double far = GalaxyGen::distance_ly(systems.at(0), systems.at(i));
            if (systems.at(i).record().text("zone") != zone || far < at_least_ly) continue;
            if (best < 0 || far < GalaxyGen::distance_ly(systems.at(0), systems.at(best))) best = i;
        }
        return best;
    }

    int64_t near_;
};

}


TEST_F(Travel, PaysFliesAndArrives) {
    double plasma = Sim::get_resource("plasma"), price = GalaxyLogic::payment_to(near_).cost.real("plasma");
    Clock::Task task = GalaxyLogic::start_travel(near_);
    ASSERT_FALSE(task.empty());
    EXPECT_EQ(Sim::get_resource("plasma"), plasma - price);
    EXPECT_EQ(Sim::state().record("ship").real("velocity_c"), 0.5);
    EXPECT_EQ(GalaxyLogic::can_travel(near_), "busy");
    EXPECT_EQ(GalaxyLogic::can_travel(0), "busy") << "even where the ship still is";

    pass(GalaxyLogic::duration_to(near_) + 1);
    EXPECT_EQ(GalaxyLogic::current_index(), near_);
    EXPECT_FALSE(GalaxyLogic::is_traveling());
    EXPECT_FALSE(galaxy().has("travel"));
    EXPECT_TRUE(galaxy().list("visited").has(near_) && galaxy().list("known").has(near_));
    EXPECT_EQ(Sim::state().record("ship").real("velocity_c"), 0);
}

TEST_F(Travel, ArrivesWhileTheGameIsClosed) {
    GalaxyLogic::start_travel(near_);
    ASSERT_TRUE(Sim::save());
    wall::advance(86400);
    ASSERT_TRUE(Sim::load());
    EXPECT_EQ(GalaxyLogic::current_index(), near_);
    EXPECT_FALSE(galaxy().has("travel"));
}

TEST_F(Travel, GoesOnWhenTheGameIsOpenedInTime) {
    GalaxyLogic::start_travel(near_);
    ASSERT_TRUE(Sim::save());
    wall::advance(1);
    ASSERT_TRUE(Sim::load());
    EXPECT_TRUE(GalaxyLogic::is_traveling());
    EXPECT_EQ(GalaxyLogic::current_index(), 0);
}

TEST_F(Travel, ATaskThatVanishedCountsAsArrived) {
    Clock::Task task = GalaxyLogic::start_travel(near_);
    Record travel = galaxy().record("travel").copy();
    Clock::cancel_task(task.whole("id"));
    galaxy().set("travel", travel);

    GalaxyLogic::reconcile();
    EXPECT_EQ(GalaxyLogic::current_index(), near_);
    EXPECT_FALSE(galaxy().has("travel"));
}

TEST_F(Travel, ACancelledTripEndsWhereItBegan) {
    Clock::Task task = GalaxyLogic::start_travel(near_);
    Clock::cancel_task(task.whole("id"));
    GalaxyLogic::reconcile();
    EXPECT_EQ(GalaxyLogic::current_index(), 0);
    EXPECT_EQ(Sim::state().record("ship").real("velocity_c"), 0);
}

TEST_F(Travel, OneTaskArrivesOnce) {
    Clock::Task task = GalaxyLogic::start_travel(near_);
    pass(3600);
    galaxy().set("current_system", 0);
    EXPECT_EQ(GalaxyLogic::finish_travel(task), near_);
    EXPECT_EQ(GalaxyLogic::current_index(), 0) << "the second time changes nothing";

    const Clock::Task jump{{"kind", "travel"}, {"payload", Record{{"to", near_}, {"from", 0}}}};
    EXPECT_EQ(GalaxyLogic::finish_travel(jump), near_);
    EXPECT_EQ(GalaxyLogic::current_index(), near_) << "a jump without a task always counts";
    EXPECT_EQ(GalaxyLogic::finish_travel({{"kind", "travel"}, {"payload", Record{{"to", 999}}}}), -1);
    EXPECT_EQ(GalaxyLogic::current_index(), near_);
}


TEST_F(Travel, EveryRefusalHasItsReason) {
    int64_t far = nearest("arm", 10), core = nearest("core"), gate = GalaxyGen::gate_index("g_home");
    reach(5);
    GalaxyGen::ensure();
    int64_t abroad = GalaxyGen::gate_index("g_low_lamp");
    struct Case { const char* why; int64_t level, to; const char* code; };
    const Case cases[] = {
        {"here", 5, 0, "same"},
        {"outside the list", 5, 260, "range"},
        {"the first level leads nowhere", 1, near_, "nav"},
        {"the arms open at the third", 2, far, "nav"},
        {"the core at the fourth", 3, core, "nav"},
        {"too far for one jump", 4, far, "jump"},
        {"the last level knows no distance", 6, far, ""},
        {"other galaxies open at the fifth", 4, abroad, "nav"},
        {"and only from gate to gate", 5, abroad, "galaxy"},
    };
    for (const Case& c : cases) {
        reach(c.level);
        EXPECT_EQ(GalaxyLogic::can_travel(c.to), c.code) << c.why;
        EXPECT_EQ(GalaxyLogic::start_travel(c.to).empty(), *c.code != 0) << c.why;
        for (Clock::Task task : Clock::tasks()) Clock::cancel_task(task.whole("id"));
    }

    reach(5);
    galaxy().set("current_system", gate);
    Sim::add_resource("exotic", -Sim::get_resource("exotic"));
    EXPECT_EQ(GalaxyLogic::can_travel(abroad), "cost");
    Sim::add_resource("exotic", 1000);
    EXPECT_EQ(GalaxyLogic::can_travel(abroad), "");
    Sim::add_resource("plasma", 1 - Sim::get_resource("plasma"));
    EXPECT_EQ(GalaxyLogic::can_travel(abroad), "plasma");
}

TEST_F(Travel, VisitedSystemsStayOpen) {
    int64_t far = nearest("arm", 10);
    galaxy().list("visited").append(far);
    reach(1);
    EXPECT_EQ(GalaxyLogic::check_route(far), "");
}

TEST_F(Travel, ToAnotherGalaxyAndBackCostsTheSame) {
    reach(6);
    GalaxyGen::ensure();
    int64_t home = GalaxyGen::gate_index("g_home"), abroad = GalaxyGen::gate_index("g_far_pantry");
    Sim::add_resource("exotic", 1000);
    galaxy().set("current_system", home);
    Record price = GalaxyLogic::payment_to(abroad).cost;
    double hours = GalaxyLogic::duration_to(abroad) / 3600;
    EXPECT_EQ(price.real("exotic"), 260);
    EXPECT_EQ(hours, 20);

    Clock::Task task = GalaxyLogic::start_travel(abroad);
    EXPECT_EQ(task.text("kind"), "travel_galaxy");
    pass(21 * 3600);
    EXPECT_EQ(GalaxyLogic::current_galaxy(), "g_far_pantry");
    EXPECT_EQ(Value(GalaxyLogic::payment_to(home).cost), Value(price));
    EXPECT_EQ(GalaxyLogic::duration_to(home) / 3600, hours);
}


TEST_F(Travel, Prices) {
    EXPECT_EQ(GalaxyLogic::plasma_cost(2.5), 23);
    EXPECT_EQ(GalaxyLogic::plasma_cost(10), 68);
    EXPECT_EQ(GalaxyLogic::travel_duration(3), 30);
    EXPECT_EQ(GalaxyLogic::travel_duration(0), 1);
    EXPECT_EQ(GalaxyLogic::payment_to(0).cost.real("plasma"), 0);
    EXPECT_EQ(GalaxyLogic::duration_to(-1), 0);
    Sim::state().record("ship").record("districts").set("drive", 3);
    EXPECT_EQ(GalaxyLogic::plasma_cost(10), 54) << "two levels of the drive save on the way and on the plasma";
}

TEST_F(Travel, WarpRisesAndFalls) {
    struct Case { double progress; int64_t speed; };
    for (Case c : {Case{-1, 1}, {0, 1}, {0.07, 12}, {0.5, 24}, {0.9, 14}, {1, 1}})
        EXPECT_EQ(GalaxyLogic::warp_speed_c(c.progress), c.speed) << c.progress;
}


// The rare fuel pays where the player wants it to, and between galaxies unless told otherwise.
TEST_F(Travel, Vantorium) {
    FuelLogic::set_override(1);
    FuelLogic::grant_vantorium(100);
    EXPECT_FALSE(GalaxyLogic::payment_to(near_).in_vantorium);

    FuelLogic::set_pay_mode("vantorium");
    Sim::add_resource("plasma", -Sim::get_resource("plasma"));
    double price = GalaxyLogic::vantorium_cost_to(near_), stock = FuelLogic::stock("vantorium");
    EXPECT_GE(price, 0.5);
    EXPECT_EQ(GalaxyLogic::can_travel(near_), "") << "no plasma needed";
    GalaxyLogic::start_travel(near_);
    EXPECT_EQ(galaxy().record("travel").text("paid"), "vantorium");
    EXPECT_NEAR(FuelLogic::stock("vantorium"), stock - price, 1e-6);
}
