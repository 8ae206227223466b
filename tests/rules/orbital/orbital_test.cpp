#include "rules/orbital/OrbitalLogic.h"

#include "rules/galaxy/SystemGen.h"
#include "tests/rules/space/home_game.h"

#include <cmath>

namespace {

class Orbital : public HomeGame {
protected:
    Orbital() {
        for (Text id : Sim::ALL_RESOURCES) hold(id, 1900);
        int64_t index = 0;
        for (Record body : SystemGen::ensure(0).list("bodies")) {
            body.set("scanned", true);
            if (body.text("kind", "planet") == "planet" && !OrbitalLogic::is_gas({0, index}) &&
                !OrbitalLogic::open_resources({0, index}).empty())
                rock_ = index;
            if (OrbitalLogic::is_gas({0, index})) gas_ = index;
            ++index;
        }
        rock_at_ = Place{0, rock_};
    }

    Place build(int64_t body) {
        EXPECT_EQ(OrbitalLogic::check_build({0, body}), "");
        EXPECT_TRUE(OrbitalLogic::start_build({0, body}));
        pass(OrbitalLogic::level_def(1).build_seconds);
        const Place at = Place{0, body};
        OrbitalLogic::advance(at);
        EXPECT_EQ(OrbitalLogic::level(at), 1);
        return at;
    }

    int64_t rock_ = -1, gas_ = -1;
    Place rock_at_;
};

}


TEST_F(Orbital, ChecksAndLimits) {
    EXPECT_EQ(OrbitalLogic::check_build({0, 999}), "body");
    SystemGen::ensure(0).list("bodies").at(rock_).record().set("scanned", false);
    EXPECT_EQ(OrbitalLogic::check_build({0, rock_}), "scan");
    SystemGen::ensure(0).list("bodies").at(rock_).record().set("scanned", true);

    EXPECT_TRUE(OrbitalLogic::start_build({0, rock_}));
    EXPECT_EQ(OrbitalLogic::check_build({0, rock_}), "exists");
    EXPECT_EQ(OrbitalLogic::check_upgrade(rock_at_), "none");
    EXPECT_TRUE(OrbitalLogic::is_new_build(rock_at_));
    if (OrbitalLogic::limit() == 1) {
        EXPECT_EQ(OrbitalLogic::check_build({0, gas_}), "limit");
    }

    hold("metal", 0);
    EXPECT_TRUE(OrbitalLogic::demolish(rock_at_));
    EXPECT_DOUBLE_EQ(Sim::get_resource("metal"), std::floor(OrbitalLogic::level_def(1).cost.real("metal") * 0.25));
    EXPECT_FALSE(OrbitalLogic::demolish(rock_at_));
}


// A minute, a day, ten days; then a clock that went back.
TEST_F(Orbital, PaysWholeMinutesUpToAWeek) {
    const Place at = build(gas_);
    const Text res = OrbitalLogic::active_resources(at).first();
    const double per_minute = OrbitalLogic::rate_per_hour(at).real(res) / 60;
    Record station = OrbitalLogic::entry(at);
    struct {
        double pass, minutes;
    } cases[] = {{59, 0}, {1, 1}, {86400, 1440}, {10 * 86400, 10080}};
    for (auto& [seconds, minutes] : cases) {
        hold(res, -1e6);   // room for everything
        const double before = OrbitalLogic::reserve_left(at, res);
        station.set("tick_at", station.real("tick_at") - seconds);
        OrbitalLogic::advance(at);
        EXPECT_NEAR(Sim::get_resource(res) + 1e6, per_minute * minutes, 1e-3) << seconds;
        EXPECT_NEAR(before - OrbitalLogic::reserve_left(at, res), per_minute * minutes, 1e-3);
    }
    station.set("tick_at", Clock::base_seconds() + 5000);
    EXPECT_EQ(OrbitalLogic::advance(at), 0);
    EXPECT_EQ(station.real("tick_at"), Clock::base_seconds());
}


// Settled long after the upgrade was done: before it the old rate holds, after it the new one.
TEST_F(Orbital, UpgradeSplitsTheTimeExactly) {
    const Place at = build(gas_);
    const Text res = OrbitalLogic::active_resources(at).first();
    const double old_rate = OrbitalLogic::rate_per_hour(at).real(res), now = Clock::base_seconds();
    OrbitalLogic::entry(at).set("build", Record{{"to", 2}, {"start_at", now}, {"done_at", now + 4 * 3600}});
    hold(res, -1e6);
    pass(10 * 3600);
    OrbitalLogic::advance(at);
    EXPECT_EQ(OrbitalLogic::level(at), 2);
    EXPECT_NEAR(Sim::get_resource(res) + 1e6, 4 * old_rate + 6 * OrbitalLogic::rate_per_hour(at).real(res), 1e-3);
}


// A colony founded below finds what the station has taken missing from the ground, once.
TEST_F(Orbital, SharesTheGroundWithAColony) {
    const Place at = build(rock_);
    const Text res = OrbitalLogic::active_resources(at).first();
    OrbitalLogic::deposit(at, res);
    OrbitalLogic::entry(at).record("drawn").set(res, 500.0);

    colony_at(rock_, {}).key();
    ColonyLogic::get_colony(at).set("body_id", SystemGen::ensure(0).list("bodies").at(rock_).record().text("id"));
    Record ground = ColonyLogic::deposits(at).record(res);
    if (ground.missing()) GTEST_SKIP() << "the colony does not dig for " << res.c_str();

    const double left = ground.real("left");
    EXPECT_NEAR(OrbitalLogic::peek_deposit(at, res).real("left"), std::max(left - 500, 0.0), 1e-6);
    EXPECT_TRUE(OrbitalLogic::deposit(at, res).same(ground));
    OrbitalLogic::deposit(at, res);
    EXPECT_NEAR(ground.real("left"), std::max(left - 500, 0.0), 1e-6);
}


TEST_F(Orbital, CargoShipsFlyOnASchedule) {
    const Place at = build(gas_);
    for (double t = 0; t < 2000; t += 50) {
        const std::vector<OrbitalLogic::Carrier> ships = OrbitalLogic::ship_phases(at, t, 3);
        EXPECT_GE(ships.size(), 1u);
        EXPECT_LE(ships.size(), 2u);
        for (const OrbitalLogic::Carrier& ship : ships) EXPECT_TRUE(ship.way >= 0 && ship.way < 1);
    }
    EXPECT_TRUE(OrbitalLogic::ship_phases({9, 9}, 0, 1).empty());
}


TEST_F(Orbital, WhatWasTakenStaysTaken) {
    Place at = build(gas_);
    const Text res = OrbitalLogic::active_resources(at).first();
    hold(res, -1e6);
    pass(5 * 86400);
    OrbitalLogic::advance(at);
    const double left = OrbitalLogic::reserve_left(at, res), total = OrbitalLogic::peek_deposit(at, res).real("total");
    ASSERT_LT(left, total);
    ASSERT_TRUE(OrbitalLogic::demolish(at));
    for (Text id : Sim::ALL_RESOURCES) hold(id, 1900);
    at = build(gas_);
    EXPECT_NEAR(OrbitalLogic::reserve_left(at, res), left, 1) << "a new station finds what is left";

    OrbitalLogic::deposit(at, res).set("left", 5);
    hold(res, 0);
    pass(5 * 86400);
    OrbitalLogic::advance(at);
    EXPECT_NEAR(Sim::get_resource(res), 5, 1e-6) << "and no more than that";
}


TEST_F(Orbital, AStationGoesWithTheMoonThatItCircled) {
    build(rock_);
    SystemGen::ensure(0).list("bodies").at(rock_).record().set("devoured", true);
    OrbitalLogic::advance_all();
    EXPECT_EQ(OrbitalLogic::count(), 0);
}
