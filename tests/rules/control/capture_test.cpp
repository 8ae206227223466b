#include "rules/control/CaptureLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Orders.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/rules/economy/game.h"

#include <cmath>

using namespace CaptureLogic;

namespace {

class Capture : public ColonyGame {
protected:
    Capture() {
        for (const char* resource : {"metal", "water", "energy", "plasma"}) hold(resource, 1000);
    }
    int64_t below(const Text& id, const Record& more = {}) {   // a world under the mothership
        int64_t index = world(id, more);
        VessaOrbit::place({0, index});
        return index;
    }
};

}


TEST_F(Capture, EndsInAColony) {
    int64_t ore = below("b_iron"), other = world("b_iron");
    EXPECT_EQ(capture_seconds({0, ore}), 3600);
    EXPECT_FALSE(start_capture({0, ore}).empty());
    EXPECT_EQ(Sim::get_resource("metal"), 900);
    EXPECT_EQ(check_capture({0, ore}), "capturing");
    EXPECT_EQ(check_capture({0, other}), "busy");

    pass(3600);
    Orders::reconcile();
    EXPECT_EQ(ColonyLogic::get_colony(Place{0, ore}).text("captured"), "peaceful");
    EXPECT_TRUE(section().empty());
    EXPECT_EQ(Sim::get_resource("metal"), 900);

    VessaOrbit::place({0, other});
    start_capture({0, other});
    pass(capture_seconds({0, other}));
    Orders::reconcile();
    EXPECT_EQ(ControlLogic::remaining(0), 0);
    EXPECT_EQ(check_capture({0, below("b_iron")}), "limit_vessa");
}


TEST_F(Capture, TheFirstColonyStandsAtOnceAndLaterOnesAfterTheLanding) {
    int64_t first = below("b_iron");
    ASSERT_TRUE(CaptureLogic::settle({0, first}));
    EXPECT_FALSE(ColonyLogic::get_colony(Place{0, first}).empty());
    EXPECT_FALSE(CaptureLogic::settle({0, first}));
    EXPECT_EQ(Sim::get_resource("metal"), 900) << "paid once";

    int64_t moon = below("m_captured", {{"parent", first}});   // moons take no room from the others
    ASSERT_TRUE(CaptureLogic::settle({0, moon})) << check_capture({0, moon}).c_str();
    EXPECT_TRUE(is_capturing({0, moon}));
    EXPECT_TRUE(ColonyLogic::get_colony(Place{0, moon}).empty());
}


TEST_F(Capture, IsLostWithTheOrbitAndHalfIsGivenBack) {
    int64_t ore = below("b_iron"), other = world("b_iron");
    start_capture({0, ore}, true);
    EXPECT_EQ(Sim::get_resource("plasma"), 990);
    VessaOrbit::place({0, other});
    advance();
    EXPECT_TRUE(section().empty());
    EXPECT_TRUE(Clock::tasks_of_kind("planet_capture").empty());
    EXPECT_EQ(Sim::get_resource("metal"), 950);
    EXPECT_EQ(Sim::get_resource("energy"), 900);
    EXPECT_EQ(Sim::get_resource("plasma"), 995);
}


TEST_F(Capture, BeginsNothingThatTheFlightToAnotherStarWouldEnd) {
    const int64_t first = below("b_iron"), moon = world("m_captured", {{"parent", first}});
    ASSERT_TRUE(CaptureLogic::settle({0, first}));
    ASSERT_EQ(check_capture({0, moon}), "");
    GalaxyLogic::visited().append(1);                  // the way there is known
    ASSERT_FALSE(GalaxyLogic::start_travel(1).empty()) << GalaxyLogic::can_travel(1).c_str();
    EXPECT_EQ(check_capture({0, moon}), "need_orbit");
}


TEST_F(Capture, TakesLongerByForceAndWithSize) {
    struct Case {
        const char* id;
        double radius;
        const char* doctrine;
        bool military;
        double seconds;
    };
    for (const Case& c :
         {Case{"b_iron", 1, "balanced", false, 3600}, Case{"b_iron", 1, "balanced", true, 3600 * 1.6 + 1800},
          Case{"b_earthlike", 1, "economy", false, 6300 * 0.9}, Case{"m_captured", 0.05, "economy", false, 1620},
          Case{"b_earthlike", 1, "military", true, (6300 * 1.6 + 1800) / 1.25}}) {
        PowerLogic::section().set("doctrine", c.doctrine);
        EXPECT_EQ(capture_seconds({0, world(c.id, {{"radius_rel", c.radius}})}, c.military), std::round(c.seconds))
            << c.id;
    }
}


TEST_F(Capture, AFailedFoundingIsPaidBackInFull) {
    int64_t ore = below("b_iron");
    start_capture({0, ore});
    ColonyLogic::found({0, ore}, true).key();   // somebody was quicker
    pass(3600);
    EXPECT_TRUE(section().empty());
    EXPECT_EQ(Sim::get_resource("metal"), 1000);
}

TEST_F(Capture, ADamagedOneKeepsNobodyWaiting) {
    int64_t ore = below("b_iron");
    section().set("0:9", Record{{"task", 999}});
    advance();
    EXPECT_EQ(check_capture({0, ore}), "");
}
