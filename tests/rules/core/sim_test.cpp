#include "base/clock.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/core/SaveMigration.h"
#include "rules/core/Sim.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

class Game : public testing::Test, protected Owner {
protected:
    Game() {
        wall::pretend(1.9e9);
        Sim::new_game(5, "cube");
        state_ = Sim::state();
    }
    Record state_;
};

using Wallet = Game;
using EventLog = Game;
using Mothership = Game;

}


TEST_F(Game, StartsWithEverythingThatOthersRelyOn) {
    EXPECT_EQ(state_.whole("seed"), 5);
    EXPECT_EQ(state_.record("ship").text("hull"), "ring");
    EXPECT_EQ(state_.record("ship").record("districts").size(), 9u);
    EXPECT_EQ(state_.record("research").record("levels").size(), 10u);
    EXPECT_EQ(state_.record("resources").size(), 25u);
    EXPECT_EQ(canonical(state_.record("galaxy")), R"({"current_system":0,"visited":[0],"known":[0],"v":2,"nav_floor":1})");

    Sim::new_game();
    EXPECT_EQ(Sim::seed(), 1900000000);
}


TEST_F(Game, RepairsWhatItReads) {
    Record damaged = read_json(R"({"seed": "five", "colonies": [], "log": [{"key": "old"}, 3], "ship": {"districts": {"drive": 2.0}},
        "resources": {"metal": "much", "water": 7.5}, "galaxy": {"current_system": 3.0, "visited": [0.0, 3.0]},
        "fleet": {"ships": {"a": 2.0, "b": 2.5}}})").record();
    Sim::adopt(damaged, {});
    Record state = Sim::state();
    EXPECT_TRUE(state.same(damaged));
    EXPECT_EQ(state.whole("version"), 2);
    EXPECT_EQ(state.whole("seed"), 1);
    EXPECT_EQ(state.record("resources").size(), 25u);
    EXPECT_EQ(Sim::get_resource("metal"), 0);
    EXPECT_EQ(Sim::get_resource("water"), 7.5);
    EXPECT_FALSE(state.list("log").at(0).record().record("params").missing());
    EXPECT_EQ(state.record("galaxy").get("current_system").kind(), Kind::Whole);
    EXPECT_EQ(state.record("galaxy").list("visited").at(1).kind(), Kind::Whole);
    EXPECT_EQ(state.record("fleet").record("ships").real("b"), 2.5);
}


TEST_F(Game, RunsAllMigrationStepsInOrder) {
    Record report = SaveMigration::run_all();
    EXPECT_EQ(canonical(report.list("steps")),
              R"(["resources","research","control","colonies","vessa_deck","vessa_fleet","fleet","space","moons","devourer",)"
              R"("galaxy","threat","natives","expeditions","ancient","shop","missions","mind","cyber"])");
    EXPECT_TRUE(report.list("errors").empty());
}


TEST_F(Game, SavesAtMostOnceASecondUnlessItCloses) {
    EXPECT_TRUE(Sim::save_on_lifecycle());
    EXPECT_FALSE(Sim::save_on_lifecycle());
    EXPECT_TRUE(Sim::save_on_lifecycle(true));
    wall::advance(1.5);
    EXPECT_TRUE(Sim::save_on_lifecycle());
}


TEST_F(Wallet, PaysAllOrNothing) {
    EXPECT_FALSE(Sim::spend({{"metal", 50}, {"water", 500}}));
    EXPECT_EQ(Sim::get_resource("metal"), 200);
    EXPECT_TRUE(Sim::spend({{"metal", 50}, {"water", 200}}));
    EXPECT_EQ(Sim::get_resource("metal"), 150);
    EXPECT_TRUE(Sim::spend({}));

    EXPECT_EQ(Sim::add_resource("water", -30), -30);
    EXPECT_EQ(Sim::get_resource("water"), -30);
    EXPECT_TRUE(Sim::can_afford({{"water", 0}}));
}


TEST_F(Wallet, RefusesWhatIsNoAmount) {
    for (Value nonsense : {Value(NAN), Value(INFINITY), Value(-INFINITY), Value("5")}) {
        EXPECT_FALSE(Sim::can_afford({{"metal", nonsense}}));
        EXPECT_FALSE(Sim::spend({{"metal", nonsense}}));
        EXPECT_EQ(Sim::add_resource("metal", nonsense.kind() == Kind::Real ? NAN : INFINITY), 0);
    }
    EXPECT_EQ(Sim::get_resource("metal"), 200);
}


TEST_F(Wallet, TurnsRemovedResourcesIntoPresentOnes) {
    EXPECT_EQ(Sim::add_resource("oxygen", 2), 10);
    EXPECT_EQ(Sim::get_resource("water"), 210);
    EXPECT_EQ(Sim::add_resource("semiconductor_alloy", 3), 45);
    EXPECT_EQ(Sim::get_resource("iridium"), 3);

    state_.set("materials", Record{{"sapphire", 2}, {"ruby", 2}, {"alien_tech", 4}, {"titanium", 5}, {"unheard_of", 1}});
    EXPECT_EQ(Sim::get_resource("diamond"), 2);
    EXPECT_EQ(Sim::get_resource("ancient_knowledge"), 20);
    EXPECT_EQ(Sim::get_resource("titanium"), 8);
    EXPECT_EQ(Sim::get_resource("unheard_of"), 1);
    EXPECT_FALSE(state_.has("materials"));

    state_.set("materials", Record{{"alien_tech", 4}});
    EXPECT_EQ(Sim::get_resource("ancient_knowledge"), 24);
}


TEST_F(EventLog, JoinsRepeatsAndForgetsTheOldest) {
    auto at = [](double base, const char* key, int64_t number) {
        wall::pretend(1.9e9 + base);
        Clock::advance_to_now();
        Sim::log_event(key, {{"number", number}});
    };
    at(0, "a", 1);
    at(50, "a", 1);
    at(100, "a", 1);
    at(161, "a", 1);
    at(161, "a", 2);
    at(161, "b", 1);
    at(161, "a", 2);
    List log = state_.list("log");
    ASSERT_EQ(log.size(), 5u);
    EXPECT_EQ(log.at(0).record().whole("n"), 3);
    EXPECT_EQ(log.at(0).record().real("t"), 100);

    for (int64_t i = 0; i < 300; ++i) at(200, "c", i);
    EXPECT_EQ(log.size(), 200u);
    EXPECT_EQ(log.at(199).record().record("params").whole("number"), 299);
}


TEST_F(EventLog, ReadsAsASentence) {
    Record entry{{"key", "{who} took {what}, {left} is left"}, {"params", Record{{"who", "{what}"}, {"what_tr", "res.metal"}}}, {"n", 4}};
    EXPECT_EQ(Sim::log_text(entry), "{what} took " + tr("res.metal") + ", {left} is left ×4");
}


TEST_F(EventLog, NamesWorldsInTheLanguageThatIsReadNow) {
    Sim::log_event("log.colony_founded", {{"name", "Green Shore"}});
    translations::set_locale("de");
    EXPECT_TRUE(text::ends(Sim::log_text(Sim::log().last()), "Grünes Ufer")) << Sim::log_text(Sim::log().last()).view();
    translations::set_locale("en");
}


TEST_F(Mothership, KnowsItsLimits) {
    Sim::set_velocity(1.5);
    EXPECT_DOUBLE_EQ(state_.record("ship").real("velocity_c"), 0.999);
    EXPECT_NEAR(Clock::gamma(), 22.366, 0.001);
    Sim::set_velocity(-1);
    EXPECT_EQ(Clock::gamma(), 1);
    EXPECT_TRUE(Sim::set_hull("needle"));
    EXPECT_FALSE(Sim::set_hull("cube"));
    EXPECT_TRUE(Sim::set_skin("forge"));
    EXPECT_FALSE(Sim::set_skin("unheard_of"));
    EXPECT_TRUE(Sim::start_research("music").empty());
}


TEST_F(Mothership, RaisesDistrictsUpToTheirHighestLevel) {
    Clock::start_task("district", 0, {{"district", "drive"}, {"level", 6}});
    Clock::start_task("district", 0, {{"district", "defense"}});
    Clock::start_task("cyber_strike", 0, {{"district", "digital"}, {"level", 3}});
    Record districts = state_.record("ship").record("districts");
    EXPECT_EQ(districts.whole("drive"), 4);
    EXPECT_EQ(districts.whole("defense"), 1);
    EXPECT_EQ(districts.whole("digital"), 0);
}


TEST_F(Mothership, ForgetsOnlyTheTripThatWasCalledOff) {
    Record galaxy = state_.record("galaxy");
    int64_t old_trip = Clock::start_task("travel", 100).whole("id");
    int64_t trip = Clock::start_task("travel", 100).whole("id");
    galaxy.set("travel", Record{{"task", trip}, {"to", 3}});
    Clock::cancel_task(old_trip);
    EXPECT_TRUE(galaxy.has("travel"));
    Clock::cancel_task(trip);
    EXPECT_FALSE(galaxy.has("travel"));
}
