#include "tests/rules/economy/game.h"
#include "rules/core/Orders.h"

using namespace ColonyLogic;

namespace {

// A few buildings with round numbers in place of the real ones.
class Builders : public ColonyGame {
protected:
    Builders() {
        Record center{
            {"id", CC_ID},
            {"category", "infrastructure"},
            {"cost", Record{{"metal", 100}}},
            {"levels",
             List::of(Record{},
                      Record{{"cost", Record{{"metal", 50}}}, {"time", 60}, {"need_count", 2}, {"need_level", 1}},
                      Record{{"need_count", 3}, {"need_level", 2}}, Record{}, Record{})}};
        catalogue().replace(
            {{"resource_groups", Record{{"metal", List::of("metal")}}},
             {"buildings",
              List::of(center, plain("hut"), plain("wide", {{"size", List::of(2, 1)}}),
                       plain("only", {{"unique", true}}), plain("lone", {{"unique_system", true}}),
                       plain("late", {{"step", 2}}), plain("instant", {{"time", 0}}), plain("old", {{"hidden", true}}),
                       plain("mine", {{"category", "extraction"}, {"needs_group", "metal"}}),
                       plain("plot", {{"category", "extraction"}, {"needs_group", "exotic"}}),
                       plain("vein", {{"category", "extraction"}, {"needs_group", "exotic"}, {"step", 2}}),
                       plain("rival", {{"exclusive_with", List::of("only")}}),
                       plain("dear", {{"cost", Record{{"metal", 1e6}}}}))}});
        hold("metal", 10000);
    }

    static Record plain(const char* id, const Record& more = {}) {
        Record entry{
            {"id", id}, {"category", "settlement"}, {"cost", Record{{"metal", 100}, {"water", 10}}}, {"time", 60}};
        for (auto [name, value] : more) entry.set(name, value);
        return entry;
    }
};

int64_t area_used(Place at) { return ColonyLogic::colony(at).built + ColonyLogic::colony(at).ordered; }

size_t slots_used(Place at) { return ColonyLogic::colony(at).orders.size(); }

int64_t count_built(Place at, const char* id) { return ColonyLogic::colony(at).count_built(id); }

}


TEST_F(Builders, CostsAndTimesGrowWithTheLevel) {
    struct Case {
        int64_t level;
        Record cost;
        double seconds;
    };
    const Case cases[] = {
        {0, {{"metal", 100}, {"water", 10}}, 60},
        {2, {{"metal", 180}, {"water", 18}}, 150},
        {3, {{"metal", 325}, {"water", 30}, {"titanium", 7}}, 375},
        {4, {{"metal", 585}, {"water", 60}, {"titanium", 12}, {"composite", 3}}, 1800},
        {5, {{"metal", 1050}, {"water", 105}, {"tungsten", 21}, {"composite", 11}}, 7200},
        {9, {{"metal", 1050}, {"water", 105}, {"tungsten", 21}, {"composite", 11}}, 7200},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Value(cost_at("hut", c.level)), c.cost) << c.level;
        EXPECT_DOUBLE_EQ(building("hut").effect_at(c.level).seconds, c.seconds) << c.level;
    }
}


TEST_F(Builders, EveryRefusalHasItsCode) {
    Place ore = colony("b_iron", {"hut"}), living = colony("b_earthlike", {"only"});
    struct Case {
        const char* name;
        Place at;
        int64_t x, y;
        const char *id, *code;
    };
    const Case cases[] = {
        {"no such colony", {9, 9}, 3, 0, "hut", "no_colony"},
        {"hidden", ore, 3, 0, "old", "unknown"},
        {"command level", ore, 3, 0, "late", "core_level"},
        {"over the edge", ore, 5, 0, "wide", "space"},
        {"taken", ore, 0, 0, "hut", "occupied"},
        {"not in this ground", ore, 1, 0, "plot", "need_resource"},
        {"never in this ground, whatever the command level", ore, 0, 0, "vein", "need_resource"},
        {"beside a rival", living, 3, 0, "rival", "exclusive"},
        {"a second one", living, 3, 0, "only", "unique"},
        {"not its quarter", ore, 3, 0, "mine", "wrong_sector"},
        {"free ground for the living", living, 3, 0, "mine", ""},
        {"too dear", ore, 3, 0, "dear", "resources"},
        {"fine", ore, 3, 0, "hut", ""},
    };
    for (const Case& c : cases) EXPECT_EQ(check_build(c.at, {c.x, c.y}, c.id), c.code) << c.name;

    start_build(ore, {3, 0}, "hut");
    EXPECT_EQ(check_build(ore, {3, 0}, "hut"), "occupied");
    start_build(ore, {3, 1}, "only");
    EXPECT_EQ(check_build(ore, {4, 0}, "only"), "unique");
    EXPECT_EQ(check_build(ore, {4, 0}, "hut"), "slots");
    start_build(living, {3, 0}, "lone");   // one in the whole system, its own colony included
    EXPECT_EQ(check_build(living, {4, 0}, "lone"), "unique");
    EXPECT_EQ(check_build(ore, {4, 0}, "lone"), "unique");
    const Spot turned = find_placement(living, {5, 0}, "wide");
    EXPECT_TRUE(turned.turned && turned.code.empty());

    Place full = colony("b_earthlike", {"hut", "hut", "hut", "hut", "hut", "hut", "hut", "hut"});
    EXPECT_EQ(check_build(full, {4, 4}, "hut"), "area");
}


// Where only an upright place is left, a wide building turns, whether it can be paid or not.
TEST_F(Builders, WhatFitsOnlyTurnedCanBeBuilt) {
    Place at = colony("b_earthlike", {});
    Record cells = get_colony(at).record("cells");
    for (int64_t y = 0; y < GRID; ++y)
        for (int64_t x = 0; x < GRID; ++x)
            if (x != 0 || y < 4) cells.set(Cell{x, y}.key(), Record{{"module", "hut"}, {"part_of", "2,2"}});

    EXPECT_TRUE(auto_place(at, "wide").turned);
    EXPECT_FALSE(is_place_code(building_code(at, "wide")));
    EXPECT_FALSE(is_place_code(find_placement(at, {0, 4}, "wide").code));
}


TEST_F(Builders, AnOrderBecomesABuildingOnce) {
    Place at = colony("b_earthlike", {});
    start_build(at, {0, 0}, "wide", true);
    EXPECT_EQ(Sim::get_resource("metal"), 9900);
    EXPECT_EQ(area_used(at), 3);
    EXPECT_TRUE(building_at(at, {0, 1}).rising);

    pass(60);
    EXPECT_EQ(building_at(at, {0, 1}).at, (Cell{0, 0}));
    EXPECT_FALSE(building_at(at, {0, 1}).rising);
    EXPECT_EQ(slots_used(at), 0);
    Orders::reconcile();
    EXPECT_EQ(area_used(at), 3);

    start_build(at, {1, 0}, "instant");   // ends within the call: no order may be left behind
    EXPECT_EQ(count_built(at, "instant"), 1);
    EXPECT_EQ(slots_used(at), 0);
    double metal = Sim::get_resource("metal");
    Orders::reconcile();
    EXPECT_EQ(Sim::get_resource("metal"), metal);

    EXPECT_EQ(Value(demolish(at, {0, 1})), (Record{{"metal", 50}, {"water", 5}}));
    EXPECT_EQ(area_used(at), 2);
    EXPECT_TRUE(demolish(at, {2, 2}).empty());
}


TEST_F(Builders, ALostTaskIsSettledAndABlockedPlaceRefunded) {
    Place at = colony("b_earthlike", {});
    for (int64_t x : {0, 1}) Clock::cancel_task(start_build(at, {x, 0}, "hut").whole("id"));
    get_colony(at).record("cells").set("1,0", Record{{"module", "hut"}, {"level", 1}});
    double metal = Sim::get_resource("metal");
    Orders::reconcile();
    EXPECT_EQ(count_built(at, "hut"), 2);
    EXPECT_EQ(Sim::get_resource("metal"), metal + 100);
    EXPECT_EQ(slots_used(at), 0);
}


TEST_F(Builders, TheCommandCentreLeadsTheWay) {
    Place at = colony("b_earthlike", {"hut"});
    EXPECT_EQ(check_upgrade(at, {0, 0}), "core_level");
    EXPECT_EQ(check_upgrade(at, {2, 2}), "core_need");
    start_build(at, {1, 0}, "hut");
    pass(60);
    EXPECT_EQ(next_step(at).kind, Step::Core);
    start_upgrade(at, {2, 2});
    EXPECT_EQ(check_upgrade(at, {2, 2}), "busy");
    pass(60);
    EXPECT_EQ(cc_level(at), 2);

    const Step step = next_step(at);   // three buildings of level 2 are wanted now
    EXPECT_EQ(step.kind, Step::Upgrade);
    EXPECT_EQ(step.level, 2);
    start_upgrade(at, step.at);
    EXPECT_TRUE(demolish(at, step.at).empty());
    pass(150);
    EXPECT_EQ(level_at(at, step.at), 2);
}


TEST_F(Builders, ColoniesOfTheFirstVersionKeepWhatTheyHad) {
    reset_catalogues();
    std::vector<const char*> many(19, "landing_pad");
    many[18] = "transport_hub";
    Place at = colony("b_earthlike", many);
    get_colony(at).set("depot", Record{{"metal", 7}});
    double metal = Sim::get_resource("metal");
    Sim::state().erase("col");

    EXPECT_EQ(count_built(at, "landing_pad"), 1);
    EXPECT_EQ(count_built(at, "depot"), 18);
    EXPECT_EQ(cc_level(at), 3);   // the lowest that has room for twenty
    EXPECT_EQ(Sim::get_resource("metal"), metal + 7);
}
