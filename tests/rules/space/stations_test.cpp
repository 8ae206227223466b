#include "rules/space/StationLogic.h"

#include "rules/core/Orders.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "tests/rules/space/home_game.h"

namespace {

class Stations : public HomeGame {
protected:
    int64_t body_of_class(PlanetClass wanted) {
        int64_t index = 0;
        for (Record body : SystemGen::ensure(0).list("bodies")) {
            if (SystemGen::moon_planet_class(body) == wanted)
                return index;
            ++index;
        }
        ADD_FAILURE() << "no body of class " << int(wanted);
        return -1;
    }

    void station(const char* id, int64_t body, int64_t level) {
        StationLogic::entries(0).set(StationLogic::uid(id, body),
                                     Record{{"id", id}, {"body", body}, {"level", level}, {"task", 0}, {"target", 0}});
    }

    void be_rich() {
        for (Text id : Sim::ALL_RESOURCES) hold(id, 1e6);
    }
};

}


TEST_F(Stations, PricesOfLevels) {
    const Record base{{"metal", 400}, {"he3", 30}};
    struct {
        int64_t level;
        const char* cost;
    } cases[] = {
        {1, R"({"metal":400,"he3":30})"},
        {2, R"({"metal":720,"he3":55})"},
        {3, R"({"metal":1295,"he3":95,"titanium":26})"},
        {4, R"({"metal":2335,"he3":175,"titanium":47,"composite":12})"},
        {5, R"({"metal":4200,"he3":315,"tungsten":84,"composite":42})"},
    };
    for (auto& [level, cost] : cases) EXPECT_EQ(canonical(StationLogic::scaled_cost(base, level)), cost);
    EXPECT_EQ(canonical(StationLogic::discounted(StationLogic::scaled_cost(base, 3), 0.25)),
              R"({"metal":970,"he3":70,"titanium":20})");
    EXPECT_DOUBLE_EQ(StationLogic::scaled_time(3600, 2), 9000);
    EXPECT_DOUBLE_EQ(StationLogic::scaled_time(14400, 5), 259200);
    EXPECT_DOUBLE_EQ(StationLogic::scaled_time(10, 5), 7200);
}


TEST_F(Stations, RefusalsComeInTheirOrder) {
    const Place home = colony({}, 1);
    const int64_t body = ColonyLogic::get_colony(home).whole("body_index");
    auto check = [&](int64_t at) { return StationLogic::check_build({0, at}, "sp_defense"); };

    EXPECT_EQ(StationLogic::check_build({0, body}, "sp_nothing"), "unknown");
    EXPECT_EQ(check(body), "tech");
    ResearchLogic::complete(ResearchLogic::tech_of_building("sp_defense"));
    Sim::state().record("galaxy").set("current_system", 3);
    EXPECT_EQ(check(body), "vessa");
    Sim::state().record("galaxy").set("current_system", 0);
    EXPECT_EQ(check(body), "colony");
    ColonyLogic::get_colony(home).record("cells").record("2,2").set("level", 4);
    EXPECT_EQ(check(-1), "body");
    EXPECT_EQ(check(body), "resources");

    be_rich();
    Clock::Task task = StationLogic::start_build({0, body}, "sp_defense");
    EXPECT_FALSE(task.empty());
    EXPECT_EQ(check(body), "building");
    EXPECT_EQ(StationLogic::defense(0), 0);
    pass(task.real("ends_at") - Clock::base_seconds());
    EXPECT_EQ(StationLogic::entry({0, body}, "sp_defense").level(), 1);
    EXPECT_EQ(StationLogic::defense(0), 120);

    Orders::settle(task);   // a task that nobody waits for
    EXPECT_EQ(StationLogic::entry({0, body}, "sp_defense").level(), 1);
    StationLogic::start_build({0, body}, "sp_defense");
    Clock::cancel_task(Clock::tasks_of_kind(StationLogic::KIND).at(0).record().whole("id"));
    Orders::reconcile();   // lost with the clock: what was paid is built
    EXPECT_EQ(StationLogic::entry({0, body}, "sp_defense").level(), 2);
}


TEST_F(Stations, WhatTheyDoForOthers) {
    EXPECT_EQ(StationLogic::shipyard_level(0), 5);   // no yard can be built yet, so none is asked for
    station("sp_shipyard", 1, 1);
    station("sp_shipyard", 2, 3);
    EXPECT_EQ(StationLogic::shipyard_level(0), 3);
    EXPECT_DOUBLE_EQ(StationLogic::discount_at(StationLogic::yard_built(0)), 0.2);

    station("sp_harvester_dock", body_of_class(PlanetClass::GasGiant), 4);
    Record yield = StationLogic::dock_yield(0);
    EXPECT_DOUBLE_EQ(yield.real("tritium"), StationLogic::def("sp_harvester_dock").tritium * 1.3);
    EXPECT_DOUBLE_EQ(yield.real("he3"), 0.4 * 1.3);
    EXPECT_DOUBLE_EQ(StationLogic::harvest_mult(0), 1 + 0.2 * 3.25);
    EXPECT_EQ(StationLogic::extra_harvesters(0), 1);
}


TEST_F(Stations, AYardCanBeRaisedAlsoWhenItsColonyIsGone) {
    const Place first = colony({}, 4);
    colony({}, 4);
    be_rich();
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) ResearchLogic::complete(tech.id);
    station("sp_shipyard", first.body, 1);
    ColonyLogic::colonies().erase(first.key());        // as a comet does it
    EXPECT_EQ(StationLogic::check_build(first, "sp_shipyard"), "");
    station("sp_shipyard", first.body, 0);
    EXPECT_EQ(StationLogic::targets(0, "sp_shipyard").size(), 2u) << "one that only rises yet keeps its place in the list";
}


// Whole minutes, at most a day, whatever the clock has been through.
TEST_F(Stations, DocksPayWholeMinutes) {
    station("sp_harvester_dock", body_of_class(PlanetClass::GasGiant), 3);
    const double per_minute = StationLogic::dock_yield(0).real("he3");
    StationLogic::advance_all();
    struct {
        double pass;
        int64_t minutes;
    } cases[] = {{59, 0}, {1, 1}, {150, 2}, {30, 1}, {2 * 86400, 1440}, {59, 0}};
    for (auto& [seconds, minutes] : cases) {
        hold("he3", 0);
        pass(seconds);
        StationLogic::advance_all();
        EXPECT_NEAR(Sim::get_resource("he3"), per_minute * double(minutes), 1e-6) << seconds;
    }
    StationLogic::section().set("tick_at", Clock::base_seconds() + 1e6);
    StationLogic::advance_all();
    EXPECT_EQ(StationLogic::section().real("tick_at"), Clock::base_seconds());
}


TEST_F(Stations, WhatDocksRingsAndShipsBringIsInTheIncomeShown) {
    station("sp_harvester_dock", body_of_class(PlanetClass::GasGiant), 3);
    StationLogic::section().record("ring").set("0", Record{{"level", 1}, {"last_tick_at", Clock::base_seconds()}});
    SystemGen::ensure(0).list("bodies").append(Record{{"kind", "belt"}, {"scanned", true}});
    FleetLogic::add_ships("collector", 10);
    auto settle = [] {
        StationLogic::advance_all();
        FleetLogic::advance();
    };
    settle();
    const Record shown = StorageLogic::income_all();
    for (auto [id, by_the_hour] : shown) hold(id, 500);
    pass(3600);
    settle();
    for (const char* id : {"metal", "xenon", "he3", "tritium"}) {
        EXPECT_GT(shown.real(id), 0) << id;
        EXPECT_NEAR(Sim::get_resource(id) - 500, shown.real(id), 1e-6) << id;
    }
}


// The half ring and the collectors have rules of their own, and are asked for in the same way.
TEST_F(Stations, AllThatSurroundsAStarIsAskedAlike) {
    const char* collector = "sp_solar_collector";
    EXPECT_FALSE(StationLogic::own_ids().has(collector));
    EXPECT_EQ(StationLogic::check_build({0}, HalfRingLogic::ID), HalfRingLogic::check_build(0));
    EXPECT_EQ(StationLogic::def(HalfRingLogic::ID).max_level, HalfRingLogic::max_level());
    EXPECT_EQ(StationLogic::check_build({0}, collector), StarLogic::check_build(0));

    be_rich();
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) ResearchLogic::complete(tech.id);
    const Clock::Task task = StationLogic::start_build({0}, collector);
    EXPECT_EQ(StationLogic::active_task({0}, collector).whole("id"), task.whole("id"));
    pass(task.real("ends_at") - Clock::base_seconds());
    EXPECT_EQ(StationLogic::level({0}, collector), 1);
}


TEST_F(Stations, HalfRingPaysByTheStar) {
    const double hours = HalfRingLogic::cfg().list("hours").at(0).real();
    EXPECT_EQ(canonical(HalfRingLogic::cost_at(0, 0)), canonical(HalfRingLogic::cost_at(1, 0)));
    EXPECT_EQ(canonical(HalfRingLogic::cost_at(9, 0)), canonical(HalfRingLogic::cost_at(5, 0)));
    EXPECT_DOUBLE_EQ(HalfRingLogic::build_seconds(1, 0), hours * 3600 * StationLogic::time_mult(0));
    EXPECT_DOUBLE_EQ(HalfRingLogic::build_seconds(1), hours * 3600);
    EXPECT_EQ(HalfRingLogic::check_build(0), "tech");

    StationLogic::section().record("ring").set(
        "0", Record{{"level", 0}, {"last_tick_at", 0.0}, {"task", 77}, {"target", 1}});
    EXPECT_EQ(HalfRingLogic::output(0, "energy"), 0);
    pass(7200);
    Orders::reconcile();
    EXPECT_EQ(HalfRingLogic::level(0), 1);
    hold("tritium", 0);
    EXPECT_EQ(HalfRingLogic::advance(0), 120);   // the time of its building is paid, too
    EXPECT_GT(Sim::get_resource("tritium"), 0);
    EXPECT_EQ(HalfRingLogic::advance(0), 0);
    EXPECT_GT(HalfRingLogic::energy_provider().output, 0);
    EXPECT_DOUBLE_EQ(HalfRingLogic::angle(0, 21600), HalfRingLogic::angle(0, 0));

    StationLogic::section().record("ring").record("0").set("level", HalfRingLogic::max_level());
    EXPECT_EQ(HalfRingLogic::check_build(0), "max") << "whatever else is missing";
}
