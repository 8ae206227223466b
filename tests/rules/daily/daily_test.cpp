#include "base/clock.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyLogic.h"
#include "rules/daily/DailyMeasures.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/PlanetRenewLogic.h"

#include "tests/late_game/late_game.h"

#include <gtest/gtest.h>

namespace {

constexpr double NOON = 20000.5 * DailyLogic::DAY_SECONDS;

struct Daily : testing::Test {
    void SetUp() override {
        wall::pretend(NOON);
        Sim::new_game(7);
    }

    static Record task(const char* id, const char* kind, const char* act, double target = 1) {
        return {{"id", id}, {"block", "all"}, {"kind", kind}, {"act", act}, {"target", target},
                {"reward", Record{{"resources", Record{{"metal", 5}}}, {"items", Record{{"skip_build_1h", 1}}}}}};
    }
    static void offer(const List& tasks, int64_t count = 3) {
        DailyLogic::catalogue().replace({{"templates", tasks},
                                         {"blocks", List::of(Record{{"id", "all"}, {"count", List::of(count, count)}})},
                                         {"bonus", Record{{"resources", Record{{"metal", 100}}}}},
                                         {"history_days", 3}});
    }
    static void scan(bool scanned = true) { SystemGen::ensure(0).set("scanned", scanned); }
    static double metal() { return Sim::get_resource("metal"); }
};

}


TEST_F(Daily, RewardsArePaidOnce) {
    offer(List::of(task("chart", "scan_system", "chart")));
    EXPECT_EQ(DailyLogic::progress().claimable, 0);
    EXPECT_FALSE(DailyLogic::claim("chart")) << "nothing was done yet";

    scan();
    EXPECT_EQ(DailyLogic::claimable_count(), 1);
    EXPECT_FALSE(DailyLogic::claim_bonus()) << "done is not claimed";
    double before = metal();
    Owner listener;
    Sim::resources_changed.connect(&listener, [] { DailyLogic::claim("chart"); });
    EXPECT_TRUE(DailyLogic::claim("chart"));
    EXPECT_FALSE(DailyLogic::claim("chart"));
    EXPECT_EQ(metal(), before + 5);
    EXPECT_EQ(Sim::state().record("inventory").whole("skip_build_1h"), 1);

    EXPECT_EQ(DailyLogic::claimable_count(), 1) << "the bonus";
    EXPECT_TRUE(DailyLogic::claim_bonus());
    EXPECT_FALSE(DailyLogic::claim_bonus());
    EXPECT_EQ(metal(), before + 105);
    EXPECT_EQ(DailyLogic::claimable_count(), 0);
}

TEST_F(Daily, ADamagedListOfRewardsPaysOnceToo) {
    offer(List::of(task("chart", "scan_system", "chart")));
    DailyLogic::record().set("claimed", 1);
    scan();
    EXPECT_EQ(DailyLogic::claimable_count(), 1);
    EXPECT_TRUE(DailyLogic::claim("chart"));
    EXPECT_FALSE(DailyLogic::claim("chart"));
}

TEST_F(Daily, WhatWasDoneStaysDone) {
    offer(List::of(task("chart", "scan_system", "chart")));
    DailyLogic::sync(true);
    scan();
    DailyLogic::sync(true);
    scan(false);
    EXPECT_TRUE(DailyLogic::can_claim("chart"));
}

TEST_F(Daily, TheDayTurnsWhileTheGameIsClosed) {
    offer(List::of(task("chart", "scan_system", "chart")));
    DailyLogic::sync(true);
    scan();
    ASSERT_EQ(DailyLogic::claimable_count(), 1);
    ASSERT_TRUE(Sim::save());

    wall::advance(DailyLogic::DAY_SECONDS / 2);
    EXPECT_EQ(DailyLogic::time_left(), DailyLogic::DAY_SECONDS) << "midnight belongs to the new day";
    ASSERT_TRUE(Sim::load());
    EXPECT_EQ(DailyLogic::progress().day, 20001);
    EXPECT_FALSE(DailyLogic::claim("chart")) << "yesterday's reward is gone";
}

TEST_F(Daily, AClockSetBackGivesNothingTwice) {
    offer(List::of(task("chart", "scan_system", "chart")));
    DailyLogic::sync(true);
    scan();
    ASSERT_TRUE(DailyLogic::claim("chart"));
    ASSERT_TRUE(DailyLogic::claim_bonus());
    double before = metal();

    for (double day : {1.0, 2.0, 0.0}) {
        wall::pretend(NOON + day * DailyLogic::DAY_SECONDS);
        DailyLogic::sync(true);
        EXPECT_FALSE(DailyLogic::claim("chart"));
        EXPECT_FALSE(DailyLogic::claim_bonus());
    }
    EXPECT_EQ(metal(), before);
}

TEST_F(Daily, ListsVaryAndRepeatNoDeed) {
    offer(List::of(task("a", "scan_system", "x"), task("b", "scan_system", "x"), task("c", "scan_system", "y"),
                   task("d", "scan_system", "z"),
                   task("never", "story_of_old", "w")), 2);
    List before;
    for (int64_t day = 0; day < 20; ++day) {
        wall::pretend(NOON + double(day) * DailyLogic::DAY_SECONDS);
        List ids = DailyLogic::record().list("ids");
        EXPECT_EQ(DailyLogic::pick(DailyLogic::day_id()).list("ids"), ids) << "a day draws the same list again";
        EXPECT_EQ(ids.size(), 2u);
        EXPECT_FALSE(ids.has("a") && ids.has("b"));
        EXPECT_FALSE(ids.has("never"));
        EXPECT_FALSE(ids == before);
        before = ids;
    }
    EXPECT_EQ(Sim::state().record("daily").record("days").size(), 3u) << "older days are forgotten";
}

TEST_F(Daily, AFurtherLevelOfATechCountsAlsoWhenAnotherHasJustEnded) {
    for (const char* id : {"science", "energy", "metal"}) Sim::add_resource(id, 1e6);
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) ResearchLogic::complete(tech.id);
    const auto begun = [] { return DailyMeasures::measure("research_branch", {{"branch", "army"}}, {}); };
    ResearchLogic::start("army_optics");
    const double dawn = begun();
    wall::advance(2 * ResearchLogic::duration("army_optics"));
    Clock::advance_to_now();
    ResearchLogic::start("army_treads");
    EXPECT_EQ(begun(), dawn + 1);
}

// A system remembers only its latest comets: one leaves the list for each that comes.
TEST_F(Daily, CometsCountAlsoWhenOlderOnesAreForgotten) {
    Record comets = {{"taken", List::of(1, 2)}};
    Sim::state().ensure_record("comets").set("0", comets);
    Record day = {{"snap", DailyMeasures::snapshot()}};
    EXPECT_EQ(DailyMeasures::measure("comet_harvest", {}, day), 0);
    comets.set("taken", List::of(2, 3));
    EXPECT_EQ(DailyMeasures::measure("comet_harvest", {}, day), 1);
}

TEST_F(Daily, ADealCountsAlsoWhenAnotherHasJustRunOut) {
    const auto deal = [] {
        FactionLogic::st().record("truce").set("pirate_skarn", Clock::base_seconds() + 3600);
        FactionLogic::st().record("trades").ensure_list(text::number(Clock::day())).append(0);
    };
    deal();
    const Record day = {{"snap", DailyMeasures::snapshot()}};
    const auto made = [&](const char* kind) { return DailyMeasures::measure(kind, {}, day); };
    const double truces = made("truce"), trades = made("faction_trade");
    wall::advance(DailyLogic::DAY_SECONDS);
    Clock::advance_to_now();
    deal();
    EXPECT_EQ(made("truce"), truces + 1);
    EXPECT_EQ(made("faction_trade"), trades + 1);
}

TEST_F(Daily, AnOperationCountsAlsoWhenAnotherHasJustEnded) {
    const auto begin = [] {
        FactionLogic::start_task(FactionLogic::KIND_CLEANSE, {{"kind", FactionLogic::KIND_CLEANSE}, {"system", 5}}, 3600);
    };
    begin();
    const Record day = {{"snap", DailyMeasures::snapshot()}};
    const double dawn = DailyMeasures::measure("hostile_op", {}, day);
    wall::advance(3600);
    Clock::advance_to_now();
    begin();
    EXPECT_EQ(DailyMeasures::measure("hostile_op", {}, day), dawn + 1);
}

TEST_F(Daily, WhatIsRaisedCountsAlsoWhenACometHasTakenMore) {
    offer(List::of(task("higher", "upgrade_bld", "improve")));
    const Place struck = {0, 0}, other = {0, 1};
    const Record mine = {{"module", "mine"}, {"level", 3}};
    for (Place at : {struck, other}) ColonyLogic::colonies().set(at.key(), Record{{"cells", Record{{"0,0", mine.copy()}}}});
    DailyLogic::record().set("ids", List::of("higher"));
    DailyLogic::record().base().set("higher", 4);
    PlanetRenewLogic::evacuate(struck);
    EXPECT_FALSE(DailyLogic::can_claim("higher"));
    ColonyLogic::get_colony(other).cells().record("0,0").set("level", 4);
    EXPECT_TRUE(DailyLogic::can_claim("higher"));
}

TEST_F(Daily, AnExpeditionIsAskedForThatCanBeSent) {
    offer(List::of(task("trip", "expedition_kind", "trip")));
    DailyLogic::record().set("ids", List::of("trip"));
    DailyLogic::record().record("param").set("trip", Record{{"kind", "of yesterday"}});
    FleetLogic::add_ships("scout");
    EXPECT_EQ(DailyLogic::progress().blocks.at(0).tasks.at(0).about, ExpeditionLogic::target(0).kind);
    ASSERT_FALSE(ExpeditionLogic::send(0, {{"scout", 1}}).empty());
    EXPECT_TRUE(DailyLogic::claim("trip"));
}

// Nothing that the game ships may promise what is never paid, or ask for what nobody can do.
TEST_F(Daily, FirstDaysOfANewGameHaveTasks) {
    for (const DailyLogic::Template& one : DailyLogic::templates()) EXPECT_TRUE(has_tr("daily.t." + one.kind)) << one.id.c_str();
    for (int64_t day = 0; day < 10; ++day) {
        wall::pretend(NOON + double(day) * DailyLogic::DAY_SECONDS);
        const DailyLogic::Progress today = DailyLogic::progress();
        for (const DailyLogic::Block& block : today.blocks) {
            EXPECT_EQ(block.done, 0) << "nobody has done anything: " << block.id.view();
            for (const DailyLogic::Task& entry : block.tasks) EXPECT_FALSE(text::has(entry.text, "%")) << entry.id.view();
        }
        EXPECT_GE(today.total, DailyLogic::MIN_TASKS);
    }
}

TEST_F(Daily, NothingIsDoneBeforeTheDayBegins) {
    late_game::build();
    List all;
    for (const char* kind : {"build_cat", "build_new", "upgrade_bld", "found_colony", "research_branch", "vessa_module", "vessa_district",
                             "biocode", "station_build", "story_claim", "power_gain", "rank_up", "scan_new_type", "scan_system", "jump_new",
                             "expedition_kind", "asteroid_harvest", "comet_harvest", "bio_survey", "deep_survey", "ruin_study",
                             "moon_survey",
                             "scout_send", "vessa_orbit", "ship_new", "ship_tier", "harvester_build", "npc_reply", "first_contact",
                             "diplomacy", "hostile_op", "faction_trade", "truce", "hire_mercs", "repair"})
        all.append(task(kind, kind, kind));
    offer(all, 35);
    const std::vector<DailyLogic::Task> tasks = DailyLogic::progress().blocks.at(0).tasks;
    EXPECT_GE(tasks.size(), 12u);
    for (const DailyLogic::Task& entry : tasks) {
        EXPECT_EQ(entry.value, 0) << entry.id.view();
        EXPECT_FALSE(text::has(entry.text, "%")) << entry.text.view();
        EXPECT_FALSE(text::has(entry.text, "_")) << "a name is missing: " << entry.text.view();
    }
}
