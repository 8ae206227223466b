#include "base/clock.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/factions/FactionLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/story/StoryLogic.h"
#include "tests/late_game/late_game.h"

#include <gtest/gtest.h>

namespace {

constexpr double HOUR = 3600;
constexpr int64_t FIRST = 3200;                        // a week with the first event

struct Weeks : testing::Test {
    void SetUp() override {
        go_to(FIRST);
        Sim::new_game(7);
    }

    static void go_to(int64_t week, double hours = 1) { wall::pretend(double(week) * WeeklyEvents::WEEK_SECONDS + hours * HOUR); }
    static void restart() {
        ASSERT_TRUE(Sim::save());
        Sim::new_game(1);
        ASSERT_TRUE(Sim::load());
    }

    // One step of what a goal counts.
    static void do_once(const Text& kind) {
        static int64_t last = 0;
        Text name = fmt("%d:1", ++last);
        auto meet = [&](const char* status) { NativesLogic::section().set(name, Record{{"status", status}}); };
        if (kind == "visited") Sim::state().record("galaxy").list("visited").append(last);
        else if (kind == "colonies") Sim::state().ensure_record("colonies").set(name, Record{{"system", last}, {"body_index", 1}});
        else if (kind == "research") learn();
        else if (kind == "biocode") BiocodeLogic::state().list("done").append(BiocodeLogic::next_stage().id);
        else if (kind == "mega") MegaLogic::section().ensure_record("owners").set(free_structure(), Record{{"owner", MegaLogic::PLAYER}});
        else if (kind == "treaties") meet("alliance");
        else if (kind == "ruins") meet("studied");
        else if (kind == "pirates_killed") FactionLogic::note_kill("pirate_skarn");
        else if (kind == "swarm_killed") FactionLogic::note_kill("biomorph");
        else WeeklyEvents::track(kind);
    }
    static void learn() {
        for (const ResearchLogic::Tech& tech : ResearchLogic::techs())
            if (!ResearchLogic::is_done(tech.id)) return ResearchLogic::data().list("done").append(tech.id);
    }
    static Text free_structure() {
        for (const MegaLogic::Structure& object : MegaLogic::objects())
            if (!MegaLogic::is_player(object.id)) return object.id;
        return {};
    }

    static void reach_all_goals() {
        for (const auto& goal : WeeklyEvents::progress().goals) {
            const Text& kind = goal.kind;
            const double missing = goal.target - WeeklyEvents::value(kind);
            for (int i = 0; i < missing; ++i) do_once(kind);
            EXPECT_EQ(WeeklyEvents::value(kind), goal.target) << kind.c_str();
        }
    }
    // How many goals and tiers paid.
    static int64_t claim_all() {
        int64_t paid = 0;
        for (int64_t i = 0; i < 10; ++i) paid += WeeklyEvents::claim(i) + WeeklyEvents::claim_tier(i);
        return paid;
    }
};

}


TEST_F(Weeks, EachGoalCanBeReachedAndAllPayOnce) {
    for (int64_t week = FIRST; week < FIRST + WeeklyEvents::EVENT_COUNT; ++week) {
        go_to(week);
        WeeklyEvents::advance();
        EXPECT_EQ(WeeklyEvents::week_index(), week - FIRST);
        EXPECT_EQ(claim_all(), 0) << "nothing was done yet";

        go_to(week, 7 * 24 - 1);
        reach_all_goals();
        restart();
        const WeeklyEvents::Progress progress = WeeklyEvents::progress();
        int64_t waiting = int64_t(progress.goals.size() + progress.tiers.size());
        EXPECT_EQ(progress.points, progress.total_points);
        EXPECT_EQ(WeeklyEvents::claimable_count(), waiting) << "the last evening";

        Owner listener;
        double before = Sim::get_resource("dark_matter");
        Sim::resources_changed.connect(&listener, [] { WeeklyEvents::claim_tier(1); });
        EXPECT_EQ(claim_all(), waiting - 1) << "one was claimed by whoever heard of the first reward";
        EXPECT_EQ(Sim::get_resource("dark_matter"), before + 16);
        restart();
        EXPECT_EQ(claim_all(), 0);
    }
    for (int64_t week : {FIRST + 3, FIRST, FIRST + 7}) {
        go_to(week, 100);
        EXPECT_EQ(claim_all(), 0) << "the clock was set back";
    }
}

TEST_F(Weeks, LeaveOutWhatNobodyCanReachAnyMore) {
    while (!BiocodeLogic::is_complete()) do_once("biocode");
    go_to(FIRST + 7);                                  // its third goal asks for more of it
    WeeklyEvents::advance();
    EXPECT_EQ(WeeklyEvents::progress().goals.size(), WeeklyEvents::current().goals.size() - 1);

    reach_all_goals();
    EXPECT_FALSE(WeeklyEvents::claim(2));
    EXPECT_TRUE(WeeklyEvents::claim(3)) << "the others keep their places";
    EXPECT_TRUE(WeeklyEvents::claim_tier(3)) << "and are enough for everything";
}

TEST_F(Weeks, CountFromTheirFirstMoment) {
    do_once("colonies");
    WeeklyEvents::track("scans", 3);
    WeeklyEvents::track("scans", -1);
    WeeklyEvents::track("colonies", 5);
    EXPECT_EQ(WeeklyEvents::value("scans"), 3);
    go_to(FIRST + 1, 0);
    EXPECT_EQ(WeeklyEvents::time_left(), WeeklyEvents::WEEK_SECONDS);
    EXPECT_EQ(WeeklyEvents::value("scans"), 0);
    EXPECT_EQ(WeeklyEvents::value("colonies"), 0);
    Sim::state().set("colonies", Record());
    EXPECT_EQ(WeeklyEvents::value("colonies"), 0) << "a loss is no debt";
}

TEST_F(Weeks, EachMomentOfATimeAwayHasItsOwn) {
    go_to(FIRST, 7 * 24 - 2.1);
    Sim::new_game(7);
    List lived;
    Owner ears;
    Clock::stretch_passed.connect(&ears, [&] { lived.append(WeeklyEvents::week_index() == FIRST % WeeklyEvents::EVENT_COUNT); });
    wall::advance(4.5 * HOUR);
    Clock::catch_up();
    EXPECT_EQ(lived.find(false), 6) << lived;          // a stretch is 20 minutes long
    EXPECT_TRUE(lived.last() == Value(false));
}

TEST_F(Weeks, BendRulesOnlyInTheGame) {
    translations::load();
    auto danger = [] {
        double all = 0;
        for (int64_t system = 1; system < 40; ++system) all += FactionLogic::threat(system);
        return all;
    };
    const double usual = danger();
    EXPECT_EQ(WeeklyEvents::mult("solar_yield"), 1);
    WeeklyEvents::follow_calendar();
    EXPECT_EQ(WeeklyEvents::mult("solar_yield"), 1.3);
    EXPECT_EQ(WeeklyEvents::mult("bounty"), 1);
    EXPECT_LT(danger(), usual) << "fewer pirates are about";

    struct { const char* name; double value; bool good; const char* text; } customs[] = {
        {"solar_yield", 1.3, true, "Energy from stars ×1.3"}, {"solar_yield", 0.9, false, "Energy from stars −10%"},
        {"ship_build_time", 0.75, true, "Ship build time −25%"}, {"ship_build_time", 2, false, "Ship build time ×2"},
        {"pirate_spawn", 0.5, false, "Threat from pirates −50%"}};
    for (auto& custom : customs) {
        EXPECT_EQ(WeeklyEvents::is_beneficial(custom.name, custom.value), custom.good) << custom.text;
        EXPECT_EQ(WeeklyEvents::modifier_text(custom.name, custom.value), custom.text);
    }
}

// Its first step asks for the reward of a goal.
TEST_F(Weeks, LetTheLastMissionEnd) {
    late_game::build();
    MissionLogic::ensure().set("active", "longer_table");
    MissionLogic::ensure().set("step", 0);
    StoryLogic::reconcile();
    MissionLogic::evaluate();
    EXPECT_EQ(MissionLogic::progress().step, 1);

    WeeklyEvents::advance();
    reach_all_goals();
    ASSERT_TRUE(WeeklyEvents::claim(0));
    EXPECT_TRUE(MissionLogic::evaluate());
    EXPECT_TRUE(MissionLogic::is_done("longer_table")) << MissionLogic::progress().step << " rank " << PowerLogic::rank_index();
}

TEST_F(Weeks, AskForNoNewStarsOnceAllWereVisited) {
    List visited = Sim::state().record("galaxy").list("visited");
    for (int64_t i = 0; i < int64_t(GalaxyGen::ensure().size()); ++i)
        if (!visited.has(i)) visited.append(i);
    go_to(FIRST + 2);                                  // its first goal
    WeeklyEvents::advance();
    for (const WeeklyEvents::Goal& goal : WeeklyEvents::progress().goals) EXPECT_NE(goal.kind, "visited");
}
