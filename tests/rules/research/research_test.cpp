#include "rules/research/ColonialArmy.h"
#include "rules/research/ResearchLogic.h"
#include "tests/rules/economy/game.h"

#include <cmath>

using namespace ResearchLogic;

namespace {

Record tech(const Text& id, Record more = {}) {
    Record node{{"id", id},       {"branch", "eng"},   {"tier", 1}, {"cost", Record{{"science", 10}}},
                {"seconds", 100}, {"requires", List()}};
    for (auto [name, value] : more) node.set(name, value);
    return node;
}

// A small tree in place of the real one.
class Research : public ColonyGame {
protected:
    void grow(const List& techs, const Record& legacy = {}) {
        tree().replace({{"techs", techs}, {"legacy", legacy}, {"branches", List::of("eng", "bio")}});
    }
    List done() { return data().list("done"); }
    void finish(const Text& id) {
        Sim::add_resource("science", 1e6);
        Clock::Task task = start(id);
        pass(task.real("ends_at") - task.real("started_at") + 1);
    }
};

}


TEST_F(Research, OldLevelsBecomeTechsWithEverythingTheyNeed) {
    grow(List::of(tech("root"), tech("a", {{"requires", List::of("root")}}),
                  tech("b", {{"requires", List::of("b", "a")}}), tech("c")),
         {{"life", List::of("b", "c")}});
    Sim::state().set("research", Record{{"levels", Record{{"life", 1}}}, {"done", List::of("nonsense")}});

    EXPECT_EQ(Value(done()), List::of("root", "a", "b"));   // "b" asks for itself, which must not hang
    EXPECT_EQ(data().record("lv").whole("life"), 1);
}


TEST_F(Research, TechsFollowLevelsThatOthersWrite) {
    List techs, life = List::of("l1", "l2", "l3", "l4", "l5");
    for (Text id : life) techs.append(tech(id));
    struct Case {
        const char* name;
        List before;
        int64_t level;
        List after;
    };
    const Case cases[] = {
        {"raised", List::of("l1"), 3, List::of("l1", "l2", "l3")},
        {"raised over a gap", List::of("l4"), 2, List::of("l4", "l1")},
        {"lowered", List::of("l1", "l2", "l3"), 1, List::of("l1")},
        {"lowered to nothing", List::of("l2"), 0, List()},
    };
    for (const Case& c : cases) {
        new_game();
        grow(techs, {{"life", life}});
        for (Text id : c.before) complete(id);
        data().record("levels").set("life", c.level);
        EXPECT_EQ(Value(done()), c.after) << c.name;
        EXPECT_EQ(legacy_level("life"), int64_t(c.after.size())) << c.name;
    }
}


TEST_F(Research, ADamagedLevelOfASavedGameTakesNoTechAway) {
    grow(List::of(tech("l1"), tech("l2")), {{"life", List::of("l1", "l2")}});
    for (const char* id : {"l1", "l2"}) complete(id);
    data().record("levels").set("life", 0);
    ASSERT_TRUE(Sim::save() && Sim::load());

    EXPECT_EQ(Value(done()), List::of("l1", "l2"));
    EXPECT_EQ(legacy_level("life"), 2);
}


TEST_F(Research, FurtherLevelsCostMoreAndAddLess) {
    grow(List::of(tech("passive", {{"effects", Record{{"metal_mult", 0.1}}}}),
                  tech("endless", {{"effects", Record{{"water_mult", 1}}}, {"repeat", Record{{"cost_growth", 2}}}}),
                  tech("opener", {{"effects", Record{{"metal_mult", 0.1}}}, {"unlocks", Record{{"nav", 1}}}})));
    for (int i = 0; i < 3; ++i) finish("passive");
    for (int i = 0; i < 3; ++i) finish("endless");
    finish("opener");

    EXPECT_DOUBLE_EQ(effect("metal_mult"), 0.175 + 0.1);
    EXPECT_DOUBLE_EQ(effect("water_mult"), 2.44);
    EXPECT_DOUBLE_EQ(cost_of("passive").real("science"), std::round(10 * std::pow(1.8, 3)));
    EXPECT_DOUBLE_EQ(cost_of("endless").real("science"), 80);
    EXPECT_EQ(check_start("opener"), "done");

    finish("passive");
    finish("passive");
    EXPECT_EQ(check_start("passive"), "done");
    EXPECT_EQ(check_start("endless"), "");
    EXPECT_EQ(done_count(), 3);
}


TEST_F(Research, RefusalsComeInTheirOrder) {
    grow(List::of(tech("a"), tech("b"), tech("c", {{"requires", List::of("a")}}), tech("high", {{"tier", 2}}),
                  tech("secret", {{"secret", true}, {"reveal", "first_ak"}}),
                  tech("secret_needing", {{"secret", true}, {"reveal", "first_ak"}, {"requires", List::of("a")}}),
                  tech("late", {{"min_day", 3}}), tech("plan", {{"blueprint", "veil"}}),
                  tech("dear", {{"cost", Record{{"science", 5000}, {"metal", 9e9}}}}),
                  tech("alloyed", {{"cost", Record{{"metal", 9e9}, {"titanium", 9}}}}),
                  tech("rich", {{"cost", Record{{"metal", 9e9}}}})));
    hold("science", 1000);
    struct Case {
        const char *id, *code;
    };
    for (const Case& c :
         {Case{"nothing", "unknown"}, Case{"c", "requires"}, Case{"high", "tier_gate"}, Case{"secret", "hidden"},
          Case{"secret_needing", "requires"}, Case{"late", "day"}, Case{"plan", "blueprint"}, Case{"dear", "science"},
          Case{"alloyed", "materials"}, Case{"rich", "resources"}, Case{"a", ""}})
        EXPECT_EQ(check_start(c.id), c.code) << c.id;

    start("a");
    EXPECT_EQ(check_start("a"), "busy");
    start("b");
    EXPECT_EQ(check_start("c"), "slots") << "whatever else it lacks";
    EXPECT_EQ(check_open("c"), "requires") << "a free place would not help it";
    EXPECT_EQ(check_start("dear"), "slots");
    EXPECT_EQ(Sim::get_resource("science"), 980);
    EXPECT_EQ(data().list("queue").size(), 2u);

    pass(200);
    EXPECT_TRUE(is_done("a") && is_done("b"));
    EXPECT_TRUE(data().list("queue").empty());
    EXPECT_EQ(check_start("high"), "");
    Sim::add_resource("ancient_knowledge", 1);
    EXPECT_EQ(check_start("secret"), "");
}


TEST_F(Research, AnInstantTechLeavesNothingInTheQueue) {
    grow(List::of(tech("now", {{"seconds", 0}})));
    hold("science", 10);
    start("now");
    EXPECT_TRUE(is_done("now"));
    EXPECT_TRUE(data().list("queue").empty());
}


TEST_F(Research, NavigationNeedsBothTechsOfThePair) {
    grow(List::of(tech("three", {{"unlocks", Record{{"nav", 3}}}}), tech("left", {{"unlocks", Record{{"nav", 5}}}}),
                  tech("right", {{"unlocks", Record{{"nav", 5}}}})));
    complete("three");
    complete("left");
    EXPECT_EQ(nav_level(), 3);
    complete("right");
    EXPECT_EQ(nav_level(), 5);
    Sim::state().record("galaxy").set("nav_floor", 6);
    EXPECT_EQ(nav_level(), 6);
}


TEST_F(Research, APlanTakesTheCheapestOpenStepAndElseAFiller) {
    grow(List::of(tech("target", {{"requires", List::of("dear", "cheap")}}),
                  tech("dear", {{"cost", Record{{"science", 90}}}}), tech("cheap"), tech("gated", {{"tier", 4}}),
                  tech("filler", {{"branch", "bio"}, {"cost", Record{{"science", 70}}}})));
    EXPECT_EQ(plan_for("target"), "cheap");
    complete("cheap");
    EXPECT_EQ(plan_for("target"), "dear");
    EXPECT_EQ(plan_for("gated", List::of("eng")), "filler");
    EXPECT_EQ(plan_for("cheap"), "");
}


TEST_F(Research, OlderGamesKeepTheirGroundTroops) {
    EXPECT_TRUE(ColonialArmy::researched_units().empty());
    Sim::state().erase("colonial_science_v");
    EXPECT_EQ(Value(ColonialArmy::researched_units()), List::of("scout", "standard", "support"));

    grow(List::of(tech("drill", {{"effects", Record{{"army_cycle", 0.2}, {"army_hull", 0.05}}}})));
    complete("drill");
    EXPECT_DOUBLE_EQ(ColonialArmy::field_bonuses().real("cycle"), 0.91);
    EXPECT_DOUBLE_EQ(ColonialArmy::field_bonuses().real("hull"), 1.05);
}
