#include "rules/control/ControlLogic.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/late_game/playing.h"
#include "tests/rules/fleet/fleet_game.h"

namespace {

// Five planets, the third with a moon, and a belt.
constexpr const char* PLANETS =
    R"([{"id": "b_mars", "name": "one"}, {"id": "b_mars", "name": "two"}, {"id": "b_mars", "name": "three"},
    {"id": "m_captured", "kind": "moon", "parent": 2, "name": "moon"}, {"id": "b_mars"}, {"id": "b_mars"},
    {"id": "s_belt_c", "kind": "belt"}])";

class Sisters : public FleetGame {
protected:
    Sisters() { bodies(PLANETS); }

    static void add_sister(const char* id, const Record& more = {}) {
        Record sister{{"id", id},          {"type", "vessa_frontier"}, {"level", 1},
                      {"state", "hangar"}, {"home_system", -1},        {"deployed_bodies", List()}};
        for (auto [key, value] : more) sister.set(key, value);
        VessaFleetLogic::fleet().record("vessas").set(id, sister);
        VessaFleetLogic::fleet().list("order").append(id);
    }
    // Settles what the clock has finished, as a player does who looks.
    static Record orbit() { return VessaOrbit::state(); }
    bool logged(const char* key) {
        for (Record entry : Sim::state().list("log"))
            if (entry.text("key") == key) return true;
        return false;
    }
};

using Orbit = Sisters;

}


TEST_F(Sisters, TakeOverTheSystemWhereTheyAre) {
    using namespace VessaFleetLogic;
    EXPECT_TRUE(main_controls(0));
    EXPECT_EQ(main().home(), 0);

    add_sister("k2", {{"state", "orbit"}, {"home_system", 0}, {"body", 2}});
    EXPECT_FALSE(main_controls(0));
    EXPECT_EQ(main().home(), -1);
    EXPECT_TRUE(VessaOrbit::is_orbiting({0, 3})) << "a moon of the planet below";
    EXPECT_FALSE(VessaOrbit::is_orbiting({0, 1}));
    EXPECT_EQ(check_deploy("k2", {0, 1}), "");
    EXPECT_EQ(check_deploy("k2", {0, 6}), "no_body") << "a belt";
    SystemGen::body({0, 4}).set("devoured", true);
    EXPECT_EQ(check_deploy("k2", {0, 4}), "no_body");

    add_sister("k3");
    EXPECT_EQ(check_deploy("k3", {0, 1}), "vessa_present");
    EXPECT_EQ(check_deploy("k3", {7, 1}), "no_system");
    EXPECT_EQ(check_deploy("k1", {0, 1}), "main");
}


// The next level asks for more colonies in her system than she has levels: she must be able to lead them.
TEST_F(Sisters, CanReachEveryLevel) {
    for (int64_t level = 1; level < 5; ++level) {
        add_sister("k2", {{"level", level}, {"state", "orbit"}, {"home_system", 0}});
        EXPECT_GE(ControlLogic::limit_for_level(level), VessaFleetLogic::level_needs("k2").planets);
    }
}


TEST_F(Sisters, ArriveWhileTheGameIsClosed) {
    using namespace VessaFleetLogic;
    add_sister("k2", {{"state", "orbit"}, {"home_system", 0}, {"body", 2}});
    double seconds = deploy_seconds("k2", {0, 1});
    EXPECT_EQ(seconds, TRANSIT_SAME + deploy_base_seconds(1));
    ASSERT_FALSE(start_deploy("k2", {0, 1}).empty());
    EXPECT_EQ(vessa("k2").state, State::Moving);

    come_back_after(seconds);
    EXPECT_EQ(vessa("k2").state, State::Orbit);
    EXPECT_EQ(vessa("k2").post.body, 1);
    EXPECT_TRUE(is_familiar("k2", {0, 1}));
}


TEST_F(Sisters, BonusesAreReadAsTheCatalogueSays) {
    using namespace VessaFleetLogic;
    catalogue().replace(read_json(R"({"types": [{"id": "t",
        "star": {"any": {"science": 0.05}, "sys_ancient": {"science": 0.2}},
        "planet": {"any": {"metal": 0.1}, "!pl_gas": {"metal": 0.1}, "pl_ice": {"metal": 0.5}}}]})").record());
    EXPECT_EQ(star_bonus("t", "sys_ancient").real("science"), 0.2);
    EXPECT_EQ(star_bonus("t", "sys_calm").real("science"), 0.05);
    const std::pair<const char*, double> metal[] = {{"pl_ore", 0.2}, {"pl_gas", 0.1}, {"pl_ice", 0.7}};
    for (auto [planet, bonus] : metal) EXPECT_DOUBLE_EQ(planet_bonus("t", planet).real("metal"), bonus) << planet;
}


TEST_F(Orbit, FlightsTakeLongerWithEveryOrbit) {
    Record districts = Sim::state().record("ship").record("districts");
    EXPECT_EQ(VessaOrbit::move_seconds({0, 1}), 110);
    districts.set("drive", 3);
    EXPECT_EQ(VessaOrbit::move_seconds({0, 1}), 88);
    districts.set("drive", 1);
    VessaOrbit::place({0, 0});
    EXPECT_EQ(VessaOrbit::move_seconds({0, 5}), 180);
    EXPECT_EQ(VessaOrbit::move_seconds({0, 3}), VessaOrbit::move_seconds({0, 2}));

    const std::pair<int64_t, const char*> codes[] = {{0, "same"}, {6, "no_body"}, {99, "no_body"}, {1, ""}};
    for (auto [body, code] : codes) EXPECT_EQ(VessaOrbit::check_move({0, body}), code) << body;
}


TEST_F(Orbit, SavesUpForTheFirstLandingWhateverWasSpent) {
    VessaOrbit::place({0, 0});
    EnergyLogic::register_provider("pumps", [] { return EnergyLogic::Figures{0, 30}; });       // more than she makes
    for (const bool settled : {false, true}) {
        if (settled) settle(4, "b_mars", {}, 1);
        for (auto [id, price] : ColonyLogic::FOUND_COST) hold(id, 0);
        let_time_pass(1800);
        EXPECT_EQ(Sim::can_afford(ColonyLogic::FOUND_COST), !settled);
    }
    EnergyLogic::unregister_provider("pumps");
}


// Who has no colony yet looks for a home.
TEST_F(Orbit, IsShortForWhoeverHasNoColonyHoweverManyWorldsWereSeen) {
    for (int64_t body : {0, 1, 2}) {
        VessaOrbit::start_move({0, body});
        come_back_after(3600);
        EXPECT_EQ(VessaOrbit::body_in(0), body);
    }
    EXPECT_EQ(VessaOrbit::next_deploy_seconds({0, 4}), 300);
    settle(0, "b_mars", {}, 1);
    EXPECT_EQ(VessaOrbit::next_deploy_seconds({0, 4}), 4 * 3600);
}


TEST_F(Orbit, EndsWhileTheGameIsClosed) {
    settle(4, "b_mars", {}, 1);
    orbit().set("deploys", 2);
    VessaOrbit::start_move({0, 1});
    come_back_after(3 * 86400);
    EXPECT_EQ(VessaOrbit::body_in(0), 1);
    EXPECT_EQ(VessaOrbit::deploys_done(), 3);
    EXPECT_TRUE(logged("log.vessa_orbit"));
    EXPECT_FALSE(logged("log.vessa_deploy_start"));
    EXPECT_EQ(VessaOrbit::next_deploy_seconds({0, 1}), 300);
    EXPECT_EQ(VessaOrbit::next_deploy_seconds({0, 2}), 86400);
}


TEST_F(Orbit, SetsUpFromTheEndOfTheFlight) {
    settle(4, "b_mars", {}, 1);
    orbit().set("deploys", 2);
    double start = Clock::ship_seconds(), flight = VessaOrbit::move_seconds({0, 1});
    VessaOrbit::start_move({0, 1});
    come_back_after(3600);
    EXPECT_EQ(VessaOrbit::now().phase, VessaOrbit::Phase::Deploy);
    EXPECT_NEAR(Clock::task(VessaOrbit::now().task).real("ends_at"), start + flight + 4 * 3600, 0.01);
    EXPECT_EQ(VessaOrbit::body_in(0), -1);
}


TEST_F(Orbit, IsLeftByTravelAndByOrdersCalledOff) {
    VessaOrbit::place({0, 2});
    Clock::Task task = VessaOrbit::start_move({0, 1});
    Clock::cancel_task(task.whole("id"));
    EXPECT_EQ(VessaOrbit::body_in(0), 2);

    VessaOrbit::start_move({0, 1});
    Sim::state().record("galaxy").set("current_system", 4);
    EXPECT_FALSE(VessaOrbit::is_moving());
    EXPECT_TRUE(Clock::tasks_of_kind(VessaOrbit::KIND).empty());
    EXPECT_EQ(orbit().whole("system"), 4);
}
