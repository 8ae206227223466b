#include "rules/control/PlanetControl.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/research/ResearchLogic.h"
#include "tests/rules/economy/game.h"

using namespace ColonyLogic;


TEST_F(ColonyGame, EachLayerIsTheSameSeamGrown) {
    int64_t desert = world("b_desert"), other = world("b_desert");
    double first = roll_deposit({0, desert}, "metal"), growth = next_layer_mult();
    EXPECT_GT(first, 0);
    EXPECT_EQ(roll_deposit({0, desert}, "metal"), first);
    EXPECT_NE(roll_deposit({0, other}, "metal"), first);
    EXPECT_NEAR(roll_deposit({0, desert}, "metal", 2), first * growth, 1);

    SystemGen::body({0, desert}).set("renew_era", 1);
    EXPECT_NE(roll_deposit({0, desert}, "metal"), first);

    Place giant = colony("b_cold_jovian", {"gas_siphon"});
    EXPECT_TRUE(deposit(giant, "volatiles").endless());
    EXPECT_FALSE(has_layers(giant));
    EXPECT_EQ(check_scan(giant), "no_layers");
}


// It takes also what no mine below digs.
TEST_F(ColonyGame, AStationAboveLeavesTheNextLayerOpen) {
    const Place at = colony("b_desert", {"mine", "power_solar"});
    for (Record seam : {deposits(at).record("metal"), deposits(at).record("titanium")}) seam.set("left", seam.real("total") / 2);
    SystemGen::body(at).set("scanned", true);
    ASSERT_TRUE(OrbitalLogic::start_build(at));
    EXPECT_EQ(check_scan(at), "not_exhausted");
    deposits(at).record("metal").set("left", 0);
    EXPECT_EQ(check_scan(at), "resources");
    ASSERT_TRUE(OrbitalLogic::demolish(at));
    EXPECT_EQ(check_scan(at), "not_exhausted") << "a seam left half dug";
}


TEST_F(ColonyGame, AnEmptySeamTapersAndOpensTheNextLayer) {
    Place at = colony("b_desert", {"mine", "power_solar"});
    Record metal = deposits(at).record("metal");
    double below = dep_cfg().real("taper_below"), total = metal.real("total");
    metal.set("left", total * below / 2);
    EXPECT_DOUBLE_EQ(deposit_factor(at, "metal"), 0.5);
    EXPECT_EQ(check_scan(at), "not_exhausted");

    metal.set("left", 0);
    EXPECT_DOUBLE_EQ(deposit_factor(at, "metal", building("mine").trickle), 0.2);
    EXPECT_EQ(check_scan(at), "resources");
    hold("science", 15000);
    EXPECT_FALSE(start_scan(at).empty());
    EXPECT_EQ(check_scan(at), "busy");

    pass(600);
    EXPECT_EQ(layer_of(at), 2);
    EXPECT_DOUBLE_EQ(deposit(at, "metal").share(), 1);
    EXPECT_EQ(scan_cost(at).real("science"), 37500);
}


TEST_F(ColonyGame, ADepositLastsAsLongAsItSays) {
    const Place at = colony("b_desert", {"mine", "power_solar", "habitat_module"});
    for (const double share : {0.3, 0.05}) {
        Record metal = deposits(at).record("metal");
        metal.set("left", share * metal.real("total"));
        const double told = deposit_minutes(at, deposit(at, "metal"), stats(at).extract_raw.real("metal"));
        double minutes = 0;
        for (; deposit_left(at, "metal") > 0 && minutes < 2 * told; ++minutes) {
            hold("water", 100);
            pass(60);
            advance_all();
        }
        EXPECT_NEAR(minutes / told, 1, 0.01) << share;
    }
}


TEST_F(ColonyGame, ThirstSlowsAColonyAndHealsInTime) {
    Place at = colony("b_desert", {"power_solar", "power_solar", "observatory", "habitat_module"});
    int64_t grace = upkeep_cfg().whole("dry_grace_min");
    hold("water", 0);
    double before = stats(at).yield.real("science");
    pass(double(grace) * 60);
    advance_all();
    EXPECT_TRUE(is_dry(at));
    EXPECT_NEAR(stats(at).yield.real("science") / before, upkeep_cfg().real("dry_eff"), 0.01);

    pass(86400);
    advance_all();
    EXPECT_EQ(get_colony(at).whole("dry_min"), grace + 1440);
    hold("water", 1000);
    pass(double(grace) * 60);
    advance_all();
    EXPECT_EQ(get_colony(at).whole("dry_min"), 1440 - grace) << "two minutes are healed in one";
}


TEST_F(ColonyGame, StonesAreSoughtInAWayOfTheirOwn) {
    const Place at = colony("b_desert", {"power_solar:5", "power_solar:5", "gem_mine", "titanium_mine"}, 5);
    const Record before = stats(at).mat_yield;
    ASSERT_TRUE(ResearchLogic::complete("res_deepcore"));
    const Record after = stats(at).mat_yield;
    EXPECT_GT(after.real("gems"), before.real("gems"));
    EXPECT_EQ(after.real("titanium"), before.real("titanium"));
}


TEST_F(ColonyGame, OneColonysWaterKeepsAnotherAlive) {
    Place dry = colony("b_desert", {"habitat_module"}),
         wet = colony("b_ocean", {"power_solar", "power_solar", "water_intake"});
    hold("water", 5);
    pass(12 * 3600);
    advance_all();
    EXPECT_EQ(get_colony(dry).whole("dry_min"), 0);
    EXPECT_GT(Sim::get_resource("water"), 100);
    EXPECT_EQ(get_colony(wet).real("last_tick_at"), Clock::base_seconds());
}
