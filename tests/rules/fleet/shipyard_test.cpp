/*
 * Follows ships through building, repair and upkeep, with time moved by hand. Orders are paid when
 * they start and finish when time is settled, be it by a reload, by Orders::reconcile() or by the
 * next order. The fleet section holds pending builds and repairs by task id, which is how they
 * survive a lost task. Upkeep runs on its own mark, last_tick_at, which own() sets to the present.
 */
#include "rules/battle/ScoutLogic.h"
#include "tests/rules/fleet/fleet_game.h"
#include "rules/core/Economy.h"
#include "rules/core/Orders.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"

using namespace FleetLogic;

namespace {

using Shipyard = FleetGame;
using Docks = FleetGame;
using Upkeep = FleetGame;

}


TEST_F(Shipyard, FinishesShipsWhileTheGameIsClosed) {
    grant(R"({"metal": 1000})");
    int64_t drones = ScoutLogic::total();
    Clock::Task task = start_build("scout");
    ASSERT_FALSE(task.empty());
    EXPECT_EQ(Sim::get_resource("metal"), 1000 - build_cost("scout").real("metal"));
    EXPECT_EQ(pending_count("scout"), 1);

    // The state goes through JSON and back, so the build has to be finished from what was saved,
    // not from anything kept in memory.
    come_back_after(3600);
    EXPECT_EQ(count("scout"), 1);
    EXPECT_EQ(pending_count("scout"), 0);
    EXPECT_EQ(ScoutLogic::total(), drones + 1);

    // The task was already settled on loading; settling it a second time must not deliver a second
    // scout.
    Orders::settle(task);
    EXPECT_EQ(count("scout"), 1);
}


TEST_F(Shipyard, CommissionsAShipWhoseTaskWasLost) {
    // No task has the ids 99 and 98. The known ship is delivered because it was paid for, and the
    // unknown one is dropped from pending.
    own(R"({"pending": {"99": "scout", "98": "no_such_ship"}})");
    Orders::reconcile();
    EXPECT_EQ(fleet("ships"), R"({"scout":1})");
    EXPECT_EQ(fleet("pending"), "{}");
}


TEST_F(Shipyard, SaysWhyItRefuses) {
    struct Case {
        const char *ship, *fleet, *code;
    };
    const Case cases[] = {
        {"no_such_ship", "{}", "unknown"},
        {"devourer", "{}", "legacy"},
        {"heavy_5", "{}", "tech"},
        {"scout", R"({"ships": {"heavy_5": 200}})", "cp"},
        {"collector", "{}", "resources"},
        {"scout", "{}", ""},
    };
    // 65 metal is enough for a scout but not for a collector, so the last two rows differ by price
    // alone.
    grant(R"({"metal": 65})");
    for (const Case& c : cases) {
        // Replaces the whole fleet, so the 200 ships of one row don't weigh on the next.
        own(c.fleet);
        EXPECT_EQ(check_build(c.ship), c.code) << c.ship;
    }

    Record data = catalogue()().copy();
    data.list("ships").append(Record{{"id", "x"}, {"need_node", "mil_tactics"}, {"need_also", List::of("spc_survey")}});
    data.list("ships").append(Record{{"id", "y"}, {"need_tech", Record{{"ship", 99}}}});
    data.list("ships").append(Record{{"id", "z"}, {"need_ship", 99}});
    catalogue().replace(data);
    EXPECT_EQ(write_json(missing_nodes("x")), R"(["mil_tactics","spc_survey"])");
    EXPECT_EQ(check_build("y"), "tech_ship");
    EXPECT_EQ(check_build("z"), "tech");
}


TEST_F(Shipyard, GivesBackWhatItCouldNotUse) {
    Record data = catalogue()().copy();
    // Price and materials now both ask for metal. 100 covers either of them but not the sum, so
    // check_build() agrees and the payment still fails halfway; what was already taken has to come
    // back.
    for (Record ship : data.list("ships"))
        if (ship.text("id") == "scout") ship.set("materials", Record{{"metal", 60}});
    catalogue().replace(data);
    grant(R"({"metal": 100})");
    EXPECT_EQ(check_build("scout"), "");
    EXPECT_TRUE(start_build("scout").empty());
    EXPECT_EQ(Sim::get_resource("metal"), 100);
}


TEST_F(Docks, GoOnFromTheEndOfEachRepair) {
    own(R"({"ships": {"agile_1": 4}, "damaged": {"agile_1": 4}})");
    grant(R"({"metal": 100000, "energy": 100000})");
    double seconds = repair_seconds("agile_1");
    ASSERT_EQ(repair_slots(), 1);
    EXPECT_EQ(auto_repair(), 1);

    double start = Clock::base_seconds();
    come_back_after(2.5 * seconds);
    EXPECT_EQ(damaged("agile_1"), 2);
    // Two repairs fit into 2.5 times the duration. The third began when the second ended, not on
    // return, so it ends at 3 times the duration.
    EXPECT_NEAR(repair_task("agile_1").real("ends_at"), start + 3 * seconds, 0.01);
}


TEST_F(Docks, PayOnceForEachShip) {
    own(R"({"ships": {"agile_1": 2}, "damaged": {"agile_1": 2}})");
    double price = repair_cost("agile_1").real("metal"), seconds = repair_seconds("agile_1");
    grant(R"({"metal": 100000, "energy": 100000})");
    auto_repair();

    wall::advance(seconds);                            // ends in the very moment in which the next one is ordered
    // The order first settles the finished repair, and automatic repair then takes the second
    // ship. Nothing is left to order, and two prices have been paid in all, not three.
    EXPECT_TRUE(start_repair("agile_1").empty());
    EXPECT_EQ(Sim::get_resource("metal"), 100000 - 2 * price);
    EXPECT_EQ(repairing(), 1);
    EXPECT_EQ(damaged("agile_1"), 1);
}


TEST_F(Docks, MendScoutsFirstThenTheCheapest) {
    own(R"({"ships": {"scout_3": 1, "heavy_1": 1, "agile_2": 1}, "damaged": {"scout_3": 1, "heavy_1": 1, "agile_2": 1}})");
    EXPECT_EQ(write_json(auto_repair_order()), R"(["scout_3","heavy_1","agile_2"])");

    grant(R"({"metal": 100, "energy": 0})");           // enough for the warship, but the scout is first in line
    EXPECT_EQ(auto_repair(), 0);
    // Only the head of the line reports the shortage; those behind it wait for their turn, even if
    // they could be paid.
    EXPECT_EQ(auto_repair_status("scout_3"), "resources");
    EXPECT_EQ(auto_repair_status("agile_2"), "queue");
}


TEST_F(Docks, CostAVeteranOneRank) {
    own(R"({"ships": {"heavy_1": 2}, "damaged": {"heavy_1": 1}, "vet": {"heavy_1": [0, 1, 0]}, "vet_dmg": {"heavy_1": [0, 1, 0]},
        "repairs": {"99": "heavy_1"}})");
    // Repair 99 has no task and is finished here. The mended ship falls from the second rank to
    // the first, and its entry among the damaged veterans goes.
    Orders::reconcile();
    EXPECT_EQ(fleet("vet"), R"({"heavy_1":[1,0,0]})");
    EXPECT_EQ(fleet("vet_dmg"), "{}");
    EXPECT_EQ(active("heavy_1"), 2);
}


TEST_F(Upkeep, SettlesWholeMinutesAndADayAtMost) {
    own(R"({"ships": {"scout": 10}})");
    double upkeep = upkeep_per_min(), start = Clock::base_seconds();
    ASSERT_GT(upkeep, 0);
    struct Case {
        double away;
        int64_t minutes;
    };
    // The rest of a minute is carried over: 150 seconds pay 2 minutes and leave 30, 29 more make
    // 59 and pay nothing, and 1 more completes the third. Three days pay for 1440 minutes.
    for (const Case& c : {Case{150, 2}, Case{29, 0}, Case{1, 1}, Case{3 * 86400, 1440}}) {
        grant(R"({"energy": 100000})");
        pass(c.away);
        advance();
        EXPECT_NEAR(Sim::get_resource("energy"), 100000 - upkeep * double(c.minutes), 1e-6);
    }
    // The mark moves over the whole absence, so the days beyond the first are not charged later.
    EXPECT_EQ(fleet().real("last_tick_at"), start + 180 + 3 * 86400);
}


TEST_F(Upkeep, SwitchesOffTheYoungestAndTheOldestBackOn) {
    own(R"({"ships": {"heavy_1": 3, "agile_1": 3}, "order": ["heavy_1", "heavy_1", "heavy_1", "agile_1", "agile_1", "agile_1"]})");
    double all = upkeep_per_min();
    grant("{}");
    // One unit short of an hour's upkeep, so switching off a single ship is enough.
    Sim::state().record("resources").set("energy", all * 60 - 1);
    pass(3600);
    advance();
    EXPECT_EQ(fleet("disabled"), R"({"agile_1":1})");
    EXPECT_LT(Sim::get_resource("energy"), all * 60);

    Sim::state().record("resources").set("energy", all * 100);
    pass(60);
    advance();
    EXPECT_EQ(fleet("disabled"), "{}");
}

TEST_F(Upkeep, TakesNothingFromAStoreThatRunsOver) {
    settle(1, "s_earth", {"power_solar", "power_solar", "power_solar"}, 1).key();
    own(R"({"ships": {"heavy_1": 4}})");
    ASSERT_GT(EnergyLogic::balance_per_min(), 0);
    Economy::tick();
    hold("energy", StorageLogic::cap("energy") - 10);
    pass(9 * 3600);
    Economy::tick();
    // Income and upkeep must be set against each other before the cap applies. Nine hours of
    // upkeep taken from an already capped store would cost 540 minutes' worth; less than 60 is
    // allowed here.
    EXPECT_GT(Sim::get_resource("energy"), StorageLogic::cap("energy") - 60 * upkeep_per_min());
}
