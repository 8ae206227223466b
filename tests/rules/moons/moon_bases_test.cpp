#include "rules/moons/MoonLogic.h"

#include "rules/core/Orders.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/StationLogic.h"
#include "tests/rules/space/home_game.h"

namespace {

class MoonBases : public HomeGame {
protected:
    MoonBases() {
        List bodies = SystemGen::ensure(0).list("bodies");
        for (moon_ = 0;
             bodies.at(moon_).record().text("kind") != "moon" || bodies.at(moon_).record().whole("parent", -1) < 0;)
            ++moon_;
        at_ = Place{0, moon_};
        for (const ResearchLogic::Tech& tech : ResearchLogic::techs())
            if (!tech.unlocks.buildings.empty()) ResearchLogic::complete(tech.id);
    }

    void survey() {
        Clock::Task task = MoonLogic::start_survey({0, moon_});
        EXPECT_FALSE(task.empty());
        pass(60);
        EXPECT_TRUE(MoonLogic::is_surveyed({0, moon_}));
    }

    // A colony with a landing pad on the planet below.
    Place found_below(int64_t pad, int64_t cc = 5) {
        return colony_at(MoonLogic::parent_of({0, moon_}).body, {fmt("landing_pad:%d", pad).c_str(), "mine"}, cc);
    }

    void finish_building() {
        for (Clock::Task task : Clock::tasks_of_kind(MoonLogic::BUILD_KIND))
            pass(task.real("ends_at") - Clock::base_seconds() + 1);
    }

    int64_t moon_ = 0;
    Place at_;
};

}


TEST_F(MoonBases, CompositionSumsToAHundred) {
    for (int64_t system = 0; system < 5; ++system) {
        const int64_t bodies = int64_t(SystemGen::ensure(system).list("bodies").size());
        for (int64_t body = 0; body < bodies; ++body) {
            int64_t sum = 0;
            for (auto [group, percent] : MoonLogic::composition({system, body})) sum += percent.whole();
            EXPECT_EQ(sum, 100);
        }
    }
    EXPECT_EQ(canonical(MoonLogic::composition({0, 999})), R"({"metal":100})");
}


TEST_F(MoonBases, RefusalsComeInTheirOrder) {
    auto check = [&] { return MoonLogic::check_building({0, moon_}, MoonLogic::TERMINAL); };
    EXPECT_EQ(MoonLogic::check_building({0, 999}, MoonLogic::TERMINAL), "not_moon");
    EXPECT_EQ(check(), "not_surveyed");
    survey();
    EXPECT_EQ(MoonLogic::check_building({0, moon_}, "moon_nothing"), "unknown");
    EXPECT_EQ(check(), "spaceport");
    found_below(1, 1).key();
    EXPECT_EQ(MoonLogic::check_building({0, moon_}, "moon_cyborg_dome"), "parent_cc");
    hold("metal", 0);
    EXPECT_EQ(check(), "cost");
    for (Text id : Sim::ALL_RESOURCES) hold(id, 1900);
    EXPECT_FALSE(MoonLogic::start_building({0, moon_}, MoonLogic::TERMINAL).empty());
    EXPECT_EQ(check(), "building");
    EXPECT_TRUE(MoonLogic::in_use({0, moon_}));   // what is being built already takes its slot
    finish_building();
    EXPECT_EQ(MoonLogic::terminal_level({0, moon_}), 1);
    EXPECT_EQ(check(), "pad_level");
}


TEST_F(MoonBases, TerminalsPayWhatTheMoonIsMadeOf) {
    survey();
    found_below(3).key();
    Record entry = MoonLogic::get_entry(at_);
    entry.set("composition", read_json(R"({"metal": 50, "iridium": 50})"));
    entry.record("terminal").set("level", 2);
    entry.record("terminal").set("last_tick_at", Clock::base_seconds());

    const double rate = 3 * 1.75 * MoonLogic::richness_mult({0, moon_});
    Record yield = MoonLogic::yield_per_min({0, moon_});
    for (const char* id : {"metal", "iridium"})
        EXPECT_DOUBLE_EQ(yield.real(id), rate / 2);

    hold("iridium", 0);
    hold("energy", 1000);
    pass(150);
    MoonLogic::advance_all();
    EXPECT_NEAR(Sim::get_resource("iridium"), 2 * yield.real("iridium"), 1e-9);
}


// An upgrade that ended while nobody looked: until then the old level has worked, and is paid.
TEST_F(MoonBases, FinishedUpgradeFirstPaysTheOldLevel) {
    survey();
    found_below(3).key();
    Record entry = MoonLogic::get_entry(at_);
    entry.set("composition", read_json(R"({"titanium": 100})"));
    entry.record("terminal").set("level", 1);
    entry.record("terminal").set("last_tick_at", Clock::base_seconds());
    const double old_rate = MoonLogic::yield_per_min({0, moon_}).real("titanium");

    entry.record("bt").set("moon_terminal", Record{{"task", 4711}, {"target", 2}});
    hold("titanium", 0);
    hold("energy", 1000);
    pass(3600);
    Orders::reconcile();
    EXPECT_EQ(MoonLogic::terminal_level({0, moon_}), 2);
    EXPECT_NEAR(Sim::get_resource("titanium"), 60 * old_rate, 1e-9);
    EXPECT_EQ(entry.record("terminal").real("last_tick_at"), Clock::base_seconds());
}


TEST_F(MoonBases, DomesAndDriversHelpTheColonyBelow) {
    survey();
    const Place below = found_below(3);
    Record entry = MoonLogic::get_entry(at_);
    entry.record("b").set("moon_cyborg_dome", Record{{"level", 1}});
    entry.record("b").set("moon_mass_driver", Record{{"level", 2}});
    entry.record("b").set("moon_depot", Record{{"level", 2}});
    const int64_t parent = MoonLogic::parent_of({0, moon_}).body;
    EXPECT_EQ(MoonLogic::cyborgs({0, parent}), 30);
    EXPECT_DOUBLE_EQ(MoonLogic::storage_total(), 500 * 1.8);
    EXPECT_GT(MoonLogic::energy_provider().use, 0);

    hold("metal", 0);
    hold("energy", 1000);
    entry.record("terminal").set("last_tick_at", Clock::base_seconds());
    pass(60);
    MoonLogic::advance({0, moon_});
    EXPECT_NEAR(Sim::get_resource("metal"),
                ColonyLogic::stats(below).yield_base.real("metal") * (0.05 + 0.12 * 1.75), 1e-6);
}
