#include "rules/control/ControlLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "tests/rules/economy/game.h"

using namespace PlanetControl;


TEST_F(ColonyGame, WorldsFallIntoClasses) {
    struct Case {
        const char* id;
        Record more;
        const char* kind;
    };
    const Case cases[] = {
        {"b_earthlike", {}, "life"},
        {"b_desert", {}, "life"},
        {"b_iron", {}, "ore"},
        {"b_cold_jovian", {}, "gas"},
        {"m_captured", {}, "moon"},
        {"b_iron", {{"kind", "moon"}}, "moon"},
        {"b_iron", {{"kind", "belt"}}, ""},
        {"b_iron", {{"devoured", true}}, ""},
        {"star_g", {}, ""},
    };
    for (const Case& c : cases) EXPECT_EQ(word_of(control_class({0, world(c.id, c.more)})), c.kind) << c.id;
    EXPECT_EQ(control_class({0, 99}), WorldClass::None);
    EXPECT_EQ(ControlLogic::can_take({0, 99}), "not_colonizable");
    EXPECT_EQ(ControlLogic::can_take({0, world("m_captured")}), "need_parent");
}


// A super world needs a mothership of the third level: at home it would end the game before it began.
TEST_F(ColonyGame, SuperWorldsAreRareAndNeverAtHome) {
    int64_t supers = 0, worlds = 400;
    for (int64_t i = 0; i < worlds; ++i) EXPECT_EQ(control_class({0, world("b_earthlike")}), WorldClass::Life);
    Sim::state().record("systems").set("1", Sim::state().record("systems").record("0").copy());
    for (int64_t i = 0; i < worlds; ++i) supers += control_class({1, i}) == WorldClass::Super;
    EXPECT_NEAR(double(supers), 0.03 * double(worlds), 8);
}


TEST_F(ColonyGame, MinersLeaveForMetalOrStayForEnergy) {
    std::vector<int64_t> mined;
    while (mined.size() < 2)
        if (int64_t index = world("b_iron"); has_miner({0, index})) mined.push_back(index);
    EXPECT_DOUBLE_EQ(miner_factor({0, mined[0]}), MINER_FACTOR);

    hold("energy", 199);
    EXPECT_EQ(check_miner({0, mined[0]}, Miners::Contract), "resources");
    hold("energy", 200);
    EXPECT_TRUE(contract({0, mined[0]}));
    EXPECT_EQ(miner_state({0, mined[0]}), Miners::Contract);
    EXPECT_DOUBLE_EQ(miner_factor({0, mined[0]}), 1);
    EXPECT_FALSE(evict({0, mined[0]}));

    hold("metal", 300);
    EXPECT_TRUE(evict({0, mined[1]}));
    EXPECT_EQ(Sim::state().record("reputation").whole("marauder"), 1);
    EXPECT_EQ(Sim::get_resource("metal"), 0);
}


TEST_F(ColonyGame, AStormLastsAMinuteAndTakesItsYield) {
    VessaFleetLogic::catalogue().replace({});   // motherships can keep storms away
    Place at = colony("b_cold_jovian", {"power_solar", "power_solar", "gas_siphon"}, 2);
    int64_t storms = 0;
    for (int64_t period = 0; period < 1000; ++period) storms += is_storm(at, period, storm_chance(at));
    EXPECT_NEAR(double(storms), 1000 * STORM_CHANCE, 40);

    hold("volatiles", 0);
    hold("water", 1000);
    double rate = ColonyLogic::stats(at).yield.real("volatiles");
    pass(3600);
    ColonyLogic::advance_all();
    int64_t calm = 0;
    for (int64_t period = 0; period < 60; ++period) calm += !is_storm(at, period, storm_chance(at));
    EXPECT_NEAR(Sim::get_resource("volatiles"), rate * double(calm), 1e-6);
}


TEST_F(ColonyGame, OldControlResearchIsPaidBackOnce) {
    Sim::state().set("control", Record{{"levels", Record{{"life", 2}, {"gas", 1}}}});
    Clock::start_task("control_research", 1000, {{"cls", "super"}, {"level", 2}});
    hold("science", 0);
    ControlLogic::migrate();
    ControlLogic::migrate();
    EXPECT_EQ(Sim::get_resource("science"), 60 + 108 + 80 + 270);
    EXPECT_TRUE(Clock::tasks().empty());
}
