/*
 * Checks that the fleet's counts stay in step when ships are lost, sent away, promoted or read
 * from an older save. A test writes a raw fleet with own(), calls FleetLogic and mostly compares
 * the stored section as JSON text. Ranks have four places, the first for ships without a rank,
 * while the stored vet lists leave that place out.
 */
#include "tests/rules/fleet/fleet_game.h"

using namespace FleetLogic;

namespace {

using Roster = FleetGame;

std::string text_of(const Ranks& ranks) { return write_json(rank_list(ranks)); }

}


TEST_F(Roster, SharesWholeShipsByTheLargestRemainder) {
    struct Case {
        int64_t total;
        Ranks weights;
        const char* shares;
    };
    // Five over three equal weights is 1.67 each: each gets 1, and the two left over go to the
    // earliest. A weight below zero counts as zero, and with no weight at all nothing is dealt
    // out.
    const Case cases[] = {
        {5, {1, 1, 1, 0}, "[2,2,1,0]"}, {2, {2, 1, 0, 0}, "[1,1,0,0]"}, {2, {5, -3, 5, 0}, "[1,0,1,0]"},
        {0, {1, 1, 1, 1}, "[0,0,0,0]"}, {3, {0, 0, 0, 0}, "[0,0,0,0]"}, {2, {2, 1, 1, 0}, "[1,1,0,0]"},
    };
    for (const Case& c : cases) EXPECT_EQ(text_of(apportion(c.total, c.weights)), c.shares);
}


TEST_F(Roster, BringsOlderSavesUpToDate) {
    Record data = catalogue()().copy();
    // heavy_1 is also an alias of itself, so following aliases has to come to an end there. The 2
    // cruisers join the 1 heavy_1 and make 3.
    data.record("meta").set("aliases", Record{{"cruiser", "heavy_1"}, {"heavy_1", "heavy_1"}});
    catalogue().replace(data);
    Sim::state().set("asteroids_harvesters", 3);
    own(R"({"ships": {"cruiser": 2, "heavy_1": 1, "devourer": 1}, "vet": {"cruiser": [1, 0, 0], "heavy_1": [0, 1, 0]},
        "pending": {"7": "cruiser"}, "damaged": []})");

    EXPECT_EQ(fleet("ships"), R"({"heavy_1":3,"devourer":1,"harvester_1":3})");
    EXPECT_EQ(fleet("vet"), R"({"heavy_1":[1,1,0]})");
    EXPECT_EQ(fleet("pending"), R"({"7":"heavy_1"})");
    EXPECT_EQ(count("cruiser"), 3) << "also where others still call it so";
    EXPECT_EQ(fleet("damaged"), "{}");
    EXPECT_FALSE(Sim::state().has("asteroids_harvesters"));
    List known = Sim::state().record("research").list("done");
    EXPECT_TRUE(known.has("spc_maw") && known.has("bio_leviathan"));
}


TEST_F(Roster, WaitsForResearchBeforeItTeachesDevourers) {
    Record research = Sim::state().record("research");
    research.set("v", 1);
    own(R"({"ships": {"devourer": 1}})");
    EXPECT_EQ(fleet().whole("v"), 0);

    // Nothing but the research version changes here; the next look at the section does the waiting
    // update.
    research.set("v", 2);
    EXPECT_EQ(fleet().whole("v"), VERSION);
    EXPECT_TRUE(research.list("done").has("spc_maw"));
}


TEST_F(Roster, LosesReadyShipsFirstAndTheYoungest) {
    own(R"({"ships": {"heavy_1": 5, "agile_1": 1}, "damaged": {"heavy_1": 1}, "away": {"heavy_1": 1}, "disabled": {"heavy_1": 1},
        "order": ["heavy_1", "heavy_1", "agile_1", "heavy_1", "heavy_1", "heavy_1"]})");
    // Of five, one is damaged, one away and one disabled, which leaves two ready. Those go first,
    // and the disabled one is the third.
    remove_ships({{"heavy_1", 3}});
    EXPECT_EQ(fleet("ships"), R"({"heavy_1":2,"agile_1":1})");
    EXPECT_EQ(fleet("order"), R"(["heavy_1","heavy_1","agile_1"])");
    EXPECT_EQ(damaged("heavy_1"), 1);
    EXPECT_EQ(away("heavy_1"), 1);
    EXPECT_EQ(disabled("heavy_1"), 0);
}


TEST_F(Roster, NeverCountsMoreSwitchedOffShipsThanThereAre) {
    own(R"({"ships": {"agile_1": 1}, "away": {"agile_1": 1}, "disabled": {"agile_1": 1}})");
    remove_ships({{"agile_1", 1}}, true);
    add_ships("agile_1");
    EXPECT_EQ(active("agile_1"), 1);
}


TEST_F(Roster, LosesVeteransInProportion) {
    own(R"({"ships": {"heavy_1": 4}, "vet": {"heavy_1": [1, 1, 0]}})");
    // The ranks are [2,1,1,0], so two losses split into 1, 0.5 and 0.5. The tie goes to the lower
    // rank, and [1,1,0,0] are lost.
    remove_ships({{"heavy_1", 2}});
    EXPECT_EQ(fleet("vet"), R"({"heavy_1":[0,1,0]})");

    own(R"({"ships": {"heavy_1": 5}, "vet": {"heavy_1": [2, 1, 0]}, "damaged": {"heavy_1": 1}, "vet_dmg": {"heavy_1": [1, 0, 0]},
        "away": {"heavy_1": 2}})");
    // Without the damaged veteran [2,1,1,0] remain, and the two ships away are taken to be the
    // unranked ones.
    EXPECT_EQ(text_of(ranks_active("heavy_1")), "[0,1,1,0]");

    own(R"({"ships": {"heavy_1": 1}})");
    promote({{"heavy_1", List::of(2, 0, 0)}});
    EXPECT_EQ(fleet("vet"), R"({"heavy_1":[1,0,0]})");
}


TEST_F(Roster, LosesAShareOfItsWarshipsOnly) {
    own(R"({"ships": {"heavy_1": 6, "scout": 9, "agile_1": 4},
        "order": ["agile_1", "agile_1", "agile_1", "heavy_1", "heavy_1", "heavy_1", "heavy_1", "heavy_1", "heavy_1", "agile_1"]})");
    // A quarter of ten warships is 2.5, taken as three from the young end of the order. The nine
    // scouts don't count.
    EXPECT_EQ(write_json(apply_losses_fraction(0.25)), R"({"agile_1":1,"heavy_1":2})");
    EXPECT_EQ(write_json(apply_losses_fraction(-1)), "{}");
    EXPECT_EQ(count("scout"), 9);
}


TEST_F(Roster, SendsAGroupAsAWholeOrNotAtAll) {
    own(R"({"ships": {"heavy_1": 2, "agile_1": 1}})");
    EXPECT_FALSE(send_away({{"heavy_1", 2}, {"agile_1", 0}}));
    EXPECT_FALSE(send_away({{"heavy_1", 1}, {"agile_1", 2}}));
    EXPECT_EQ(active("heavy_1"), 2);

    EXPECT_TRUE(send_away({{"heavy_1", 2}}));
    EXPECT_EQ(active("heavy_1"), 0);
    // More come back than were sent; the surplus must not turn into extra active ships.
    return_away({{"heavy_1", 5}});
    EXPECT_EQ(active("heavy_1"), 2);
}
