#include "base/random.h"
#include "base/text.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/battle/recon_reports.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/rules/fleet/fleet_game.h"

using namespace ReconLogic;

namespace {

class Recon : public FleetGame {
protected:
    Recon() { catalogue().replace({}); }               // the rules without any tuning

    const Text lair = "lair:" + PirateLogic::lairs().at(0).id;

    Record report(double accuracy) const {
        const double now = Clock::base_seconds();
        return {{"v", 1}, {"tid", lair}, {"at", now}, {"expires_at", now + 600}, {"accuracy", accuracy}, {"power", 50},
                {"side", Record{{"heavy_1", 5}}}, {"loot", Record()}, {"lines", Record()}};
    }
};

using Scouts = FleetGame;

}


TEST_F(Recon, ReportsAreAsGoodAsTheirScouts) {
    EXPECT_EQ(fnv("abc"), 482950588);
    struct Seen {
        int64_t alive, tier;
        double tech, counter, accuracy, error;
    };
    for (const Seen& c :
         {Seen{0, 5, 0.2, 0, 0, 0.6}, Seen{1, 0, 0, 0, 0.42, 0.348}, Seen{3, 0, 0, 0, 0.535, 0.279},
          Seen{6, 0, 0, 0, 0.586, 0.248}, Seen{6, 5, 0.2, 0, 0.95, 0.03}, Seen{3, 2, 0, 0.08, 0.655, 0.207}}) {
        double accuracy = accuracy_of(c.alive, c.tier, c.tech, c.counter);
        EXPECT_DOUBLE_EQ(accuracy, c.accuracy) << c.alive;
        EXPECT_DOUBLE_EQ(rel_err(accuracy), c.error) << c.alive;
    }
    EXPECT_DOUBLE_EQ(loss_chance(0, 0, 0, 0), 0.03);
    EXPECT_DOUBLE_EQ(loss_chance(200, 0.08, 0, 0), 0.164);
    EXPECT_DOUBLE_EQ(loss_chance(1e15, 0.85, 0, 0), 0.505);
    EXPECT_EQ(ttl_of("exp", 2), 3600);
    EXPECT_EQ(mission_seconds(lair), 450);
}


TEST_F(Recon, ReportsAreTheSameOnEveryBuild) {
    Record loot{{"metal", 31.5}};
    Record pirates{{"pirate_agile_2", Record{{"n", 12}, {"atk", 28}, {"def", 11}, {"hull", 62}, {"line", "agile"}, {"loot", loot}}},
                   {"boss", Record{{"n", 1}, {"atk", 300}, {"def", 90}, {"hull", 900}, {"line", "heavy"}}}};
    Target target{.kind = Battle::Kind::Siege, .side = pirates, .loot = {{"metal", 4000}, {"he3", 90}}, .name = "Lair"};
    Look look{.world = 5, .sent = 3, .alive = 2, .tier = 1, .at = 1000, .ttl = 600};
    EXPECT_EQ(hash_value(build_report("lair:test", target, look)), 2946068557);
}


TEST_F(Recon, MissionsEndWhenTheyEndAndNotWhenSomebodyLooks) {
    EXPECT_EQ(send(lair, 9).whole("n"), 3) << "as many as there are";
    EXPECT_EQ(check_send(lair), "en_route");
    EXPECT_EQ(ScoutLogic::free_count(), 0);
    double end = Clock::base_seconds() + 450;

    come_back_after(1000);
    const Knowledge seen = knowledge(lair);
    const Result told = last_result(lair);
    EXPECT_TRUE(seen.scouted);
    EXPECT_DOUBLE_EQ(seen.report.at(), end);
    EXPECT_EQ(ScoutLogic::total(), 3 - told.lost);
    EXPECT_EQ(told.alive + told.lost, 3);

    pass(3000);
    EXPECT_TRUE(knowledge(lair).stale);
}


TEST_F(Recon, TargetsAndRulesCanComeFromElsewhere) {
    EXPECT_FALSE(truth("raid:none").there);
    register_truth("camp:1", [] { return Target{.there = true, .power = 200, .dist = 2}; });
    EXPECT_EQ(mission_seconds("camp:1"), 600);
    catalogue().replace({{"flight", Record{{"base_seconds", 50}}}, {"send", Record{{"max", 2}}}});
    EXPECT_EQ(mission_seconds("camp:1"), 400);
    EXPECT_EQ(send("camp:1", 9).whole("n"), 2);
}


TEST_F(Recon, ForecastsTellNoMoreThanIsKnown) {
    Record mine{{"heavy_1", 14}};
    Battle::Forecast rough = forecast_for(lair, mine);
    EXPECT_LT(rough.win, 0);
    EXPECT_NE(rough.guess, Battle::Guess::None);
    EXPECT_TRUE(forecast_for(lair, {}).no_fleet);
    EXPECT_TRUE(forecast_for("lair:none", mine).empty());

    ASSERT_TRUE(store_report(lair, report(0.6)));
    Battle::Forecast odds = forecast_for(lair, mine);
    EXPECT_EQ(odds.win, 1) << "against the five ships of the report, not the twenty there are";
    EXPECT_LE(odds.win_low, odds.win);

    EXPECT_EQ(power_odds(lair, 50).win, 0.5);
    EXPECT_EQ(power_odds(lair, 5000).win, 0.97);
    EXPECT_EQ(power_odds(lair, 0).win, 0.03);
}


TEST_F(Recon, ForecastsFollowAnEnemyWhoGrows) {
    const Record mine{{"heavy_1", 4}};
    send(lair, 3);
    pass(450);
    EXPECT_EQ(forecast_for(lair, mine).win, 1);
    PirateLogic::lair_state(PirateLogic::lairs().at(0).id).set("run", Record{{"stage", 2}, {"last", Clock::base_seconds()}});
    EXPECT_EQ(forecast_for(lair, mine).win, 0) << "against the last line of the lair";
}


TEST_F(Recon, ForgetsTheTargetsOfPastDays) {
    const Text name = ExpeditionLogic::target(0).code, goal = "exp:" + ExpeditionLogic::target(0).id;
    send(goal, 1);
    pass(5 * 86400);
    knowledge(goal);
    EXPECT_TRUE(text::has(Sim::log_text(Sim::log().last()), name)) << Sim::log_text(Sim::log().last()).view();
    send(lair, 1);
    pass(86400);
    knowledge(lair);
    EXPECT_FALSE(state().record("reports").has(goal));
    EXPECT_FALSE(state().record("seq").has(goal));
    EXPECT_TRUE(state().record("seq").has(lair));
}


TEST_F(Scouts, FlyThereAndBack) {
    bodies(R"([{"id": "b_mars"}, {"id": "b_mars"}, {"id": "b_mars"}, {"id": "m_captured", "kind": "moon", "parent": 2},
               {"id": "b_mars"}, {"id": "b_mars"}])");
    EXPECT_EQ(ScoutLogic::flight_seconds({0, 5}), 90);
    EXPECT_EQ(ScoutLogic::flight_seconds({0, 0}), 210);
    VessaOrbit::place({0, 2});
    EXPECT_EQ(ScoutLogic::flight_seconds({0, 0}), 120);
    EXPECT_EQ(ScoutLogic::flight_seconds({0, 3}), 60);

    ASSERT_FALSE(ScoutLogic::send({0, 0}).empty());
    EXPECT_EQ(ScoutLogic::check_send({0, 0}), "en_route");
    pass(130);
    EXPECT_EQ(ScoutLogic::flight_to({0, 0}).homeward, true);
    EXPECT_EQ(ScoutLogic::free_count(), 2);
    come_back_after(110);                              // the way home began when the scout arrived
    EXPECT_EQ(ScoutLogic::free_count(), 3);

    ScoutLogic::send({0, 1});
    come_back_after(5000);
    EXPECT_EQ(ScoutLogic::free_count(), 3);

    Clock::Task task = ScoutLogic::send({0, 4});
    Clock::cancel_task(task.whole("id"));
    ScoutLogic::reconcile();
    EXPECT_EQ(ScoutLogic::free_count(), 3);
}


// The three of the beginning have no ship.
TEST_F(Scouts, ALostScoutLeavesItsPlaceInTheFleet) {
    ScoutLogic::add(2);
    own(R"({"ships": {"scout_2": 1, "scout": 1, "heavy_1": 1}})");
    ScoutLogic::lose(3);
    EXPECT_EQ(fleet("ships"), R"({"scout_2":1,"scout":1,"heavy_1":1})");
    ScoutLogic::lose(1);
    EXPECT_EQ(fleet("ships"), R"({"scout_2":1,"heavy_1":1})");

    own(R"({"ships": {"scout": 90}})");                // all but one were lost in an older game
    EXPECT_EQ(FleetLogic::check_build("scout"), "cp");
    ScoutLogic::reconcile();
    EXPECT_EQ(FleetLogic::count("scout"), 1);

    own(R"({"ships": {"scout": 9}})");
    Sim::state().erase("scouts");                      // a game from before they were counted has lost none
    ScoutLogic::reconcile();
    EXPECT_EQ(FleetLogic::count("scout"), 9);
}
