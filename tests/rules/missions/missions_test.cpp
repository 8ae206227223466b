#include "base/text.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <gtest/gtest.h>

namespace {

struct Missions : testing::Test {
    void SetUp() override { Sim::new_game(7); }

    // Missions of one step each: what it asks for, and what it pays.
    static void plan(const List& steps, const Text& next = {}) {
        List all = List::of(Record{{"id", "first_base"}, {"steps", steps}, {"next", next}},
                            Record{{"id", "second"}, {"steps", List::of(Record())}});
        MissionLogic::catalogue().replace({{"missions", all}});
        Sim::state().erase("missions");
    }
    static Record step(const Record& condition, const Record& reward = {}) { return {{"condition", condition}, {"reward", reward}}; }
    static Record settle(const Text& key, const Record& cells, const Text& role = "mining") {
        Record colony = {{"system", 0}, {"body_index", 1}, {"role", role}, {"pop", 12}, {"cells", cells}};
        Sim::state().ensure_record("colonies").set(key, colony);
        return colony;
    }
    static void move_to(int64_t star) {
        SystemLogic::debug_mark_scanned(star);
        Sim::state().record("galaxy").set("current_system", star);
    }
    static void add_known(int64_t star) {
        SystemLogic::debug_mark_scanned(star);
        GalaxyLogic::visited().append(star);
    }
    static void add_sister(Place post) {
        const Record sister{{"id", "k2"}, {"type", "vessa_frontier"}, {"level", 1}, {"state", "orbit"},
                            {"home_system", post.system}, {"body", post.body}};
        VessaFleetLogic::fleet().record("vessas").set("k2", sister);
        VessaFleetLogic::fleet().list("order").append("k2");
    }
    static bool holds(const Record& condition) { return MissionLogic::check_condition(condition); }
};

}

TEST_F(Missions, LeadFromOneToTheNext) {
    plan(List::of(step({{"type", "flag"}, {"name", "looked"}}, Record{{"resources", Record{{"metal", 5}}}}), step({{"type", "ack"}})),
         "second");
    EXPECT_FALSE(MissionLogic::evaluate());
    EXPECT_EQ(MissionLogic::progress().step, 1);
    EXPECT_EQ(MissionLogic::progress().total, 2);

    MissionLogic::set_flag("looked");
    EXPECT_TRUE(MissionLogic::evaluate());
    EXPECT_EQ(MissionLogic::progress().step, 2);
    MissionLogic::ack();
    Text announced;
    Owner listener;
    MissionLogic::step_changed.connect(&listener, [&](const Text& mission) { announced = mission; });
    EXPECT_TRUE(MissionLogic::evaluate());
    EXPECT_EQ(announced, "second");
    EXPECT_TRUE(MissionLogic::is_done("first_base"));
    EXPECT_FALSE(MissionLogic::evaluate()) << "a step without a condition is never done";
}

TEST_F(Missions, PayOnceEvenWhenTheRewardIsNoticed) {
    plan(List::of(step({{"type", "all"}}, Record{{"resources", Record{{"metal", 5}}}}), step({{"type", "never"}})));
    Owner listener;
    Sim::resources_changed.connect(&listener, [] { MissionLogic::evaluate(); });
    double before = Sim::get_resource("metal");
    MissionLogic::evaluate();
    EXPECT_EQ(Sim::get_resource("metal"), before + 5);
    EXPECT_EQ(MissionLogic::progress().step, 2);
}

TEST_F(Missions, GoTwentyStepsAtMostInOneGo) {
    List steps;
    for (int i = 0; i < 25; ++i) steps.append(step({{"type", "story"}}));
    plan(steps);
    EXPECT_TRUE(MissionLogic::evaluate());
    EXPECT_EQ(MissionLogic::ensure().whole("step"), 20);
    EXPECT_TRUE(MissionLogic::evaluate());
    EXPECT_TRUE(MissionLogic::is_done("first_base"));
}

TEST_F(Missions, AskForWhatStandsInColonies) {
    EXPECT_FALSE(holds({{"type", "colony_exists"}}));
    settle("0:1", Record{{"2,2", Record{{"module", "command_center"}}},
                         {"3,2", Record{{"module", "mine"}}},
                         {"4,2", Record{{"part_of", "3,2"}, {"module", "mine"}}}});
    EXPECT_TRUE(holds({{"type", "colony_exists"}}));
    EXPECT_FALSE(holds({{"type", "colony_exists"}, {"other_than_first", true}}));
    EXPECT_TRUE(holds({{"type", "building"}, {"id", "mine"}}));
    EXPECT_FALSE(holds({{"type", "building"}, {"id", "mine"}, {"count", 2}})) << "a wide building counts once";
    EXPECT_FALSE(holds({{"type", "building"}})) << "nothing was named";
    EXPECT_TRUE(holds({{"type", "colony_pop"}, {"min", 12}}));

    settle("0:2", Record{{"1,1", Record{{"module", "mine"}}}});
    EXPECT_TRUE(holds({{"type", "building"}, {"category", ColonyLogic::building("mine").category}, {"scope", "not_first"}}));
    EXPECT_TRUE(holds({{"type", "colony_exists"}, {"other_than_first", true}}));
    EXPECT_FALSE(holds({{"type", "colony_exists"}, {"different_role", true}}));
}

TEST_F(Missions, RememberAClaimedWeek) {
    Sim::state().set("weekly", Record{{"claimed", List::of("scans")}});
    EXPECT_TRUE(holds({{"type", "weekly_claimed"}}));
    Sim::state().record("weekly").set("claimed", List());
    EXPECT_TRUE(holds({{"type", "weekly_claimed"}}));
}

TEST_F(Missions, FollowTheWayThatWasTaken) {
    const Record rank = {{"type", "power_rank"}, {"min", 5}}, mine = {{"type", "building"}, {"id", "mine"}};
    const Record either = {{"type", "any"}, {"conditions", List::of(mine, rank)}};
    Record colony = settle("0:1", Record());
    const Clock::Task task = Clock::start_task("build", 1000);
    colony.ensure_record("pending").set(text::number(task.real("id")),
                                        Record{{"cell", "1,1"}, {"module", "mine"}, {"task", task.whole("id")}});
    EXPECT_EQ(MissionAim::of(either).screen, "colony") << "it rises";
    EXPECT_EQ(MissionAim::of(rank).screen, "hub");
}

TEST_F(Missions, LeadToTheSecondTurretWhileTheFirstIsBeingBuilt) {
    const Place home = {0, 0};
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place(home);
    ASSERT_EQ(ColonyLogic::found(home, true), home);
    ResearchLogic::complete(ColonyLogic::building("turret").tech);
    for (const char* card : {"site", "site", ""}) {
        EXPECT_EQ(MissionAim::of({{"type", "defense_ready"}, {"min", 20}}).card, card);
        const Clock::Task task = Clock::start_task("build", 1000);
        Sim::state().record("colonies").record(home.key()).ensure_record("pending").set(text::number(task.real("id")),
            Record{{"cell", "1,1"}, {"module", "turret"}, {"task", task.whole("id")}});
    }
}

// The first colony's moon has titanium, for which the mission's last step asks; the dwarf planet far out is more habitable.
TEST_F(Missions, LeadToGroundThatHasWhatTheyAskFor) {
    const Place home = {0, 0}, moon = {0, 1}, dwarf = {0, 8};
    const std::vector<MissionLogic::Step>& steps = MissionLogic::mission("two_roofs").steps;
    EXPECT_EQ(MissionAim::of(steps[0].condition).screen, "system") << "it isn't scanned yet";
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place(home);
    ASSERT_EQ(ColonyLogic::found(home, true), home);
    EXPECT_EQ(MissionAim::of(steps[0].condition), (Destination{"system", "base", moon.key()}));

    const int64_t away = MissionLogic::system_of("first_knock");
    SystemLogic::debug_mark_scanned(away);
    Sim::state().record("galaxy").set("current_system", away);
    EXPECT_EQ(MissionAim::of(steps[0].condition), (Destination{"galaxy", "system", "0"})) << "there is titanium here, too";

    GalaxyLogic::debug_nav = 6;
    const int64_t gate = GalaxyGen::gate_index("g_far_pantry");
    SystemLogic::debug_mark_scanned(gate);
    Sim::state().record("galaxy").set("current_system", gate);
    const Destination far = MissionAim::of(steps[0].condition);
    GalaxyLogic::debug_nav = 0;
    EXPECT_EQ(far.screen, "system") << "home is in another galaxy";
    Sim::state().record("galaxy").set("current_system", 0);

    VessaOrbit::place(dwarf);
    ASSERT_EQ(ColonyLogic::found(dwarf, true), dwarf);
    EXPECT_EQ(MissionAim::of(steps[2].condition), (Destination{"system", "orbit", home.key()})) << "from there she reaches the moon";
    Sim::state().record("galaxy").set("current_system", 3);
    EXPECT_EQ(MissionAim::of(steps[2].condition), (Destination{"galaxy", "system", "0"}));
}

TEST_F(Missions, LeadToAWorldWhereTheVessaNeedNotMoorForDays) {
    const Place home = {0, 0}, moon = {0, 1}, dwarf = {0, 8};
    const Record another = {{"type", "colony_exists"}, {"other_than_first", true}};
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place(home);
    ASSERT_EQ(ColonyLogic::found(home, true), home);
    EXPECT_EQ(MissionAim::of(another), (Destination{"system", "orbit", dwarf.key()})) << "the better one";
    VessaOrbit::state().set("deploys", 5);
    EXPECT_EQ(MissionAim::of(another), (Destination{"system", "base", moon.key()}));

    const int64_t away = MissionLogic::system_of("first_knock");
    SystemLogic::debug_mark_scanned(away);
    Sim::state().record("galaxy").set("current_system", away);
    VessaOrbit::state().set("deployed_bodies", List::of(home.key()));
    EXPECT_EQ(MissionAim::of(another), (Destination{"galaxy", "system", "0"})) << "she is back within minutes";
    Sim::state().record("galaxy").set("current_system", 0);
    VessaOrbit::state().set("deployed_bodies", List());

    VessaOrbit::place({0, -1});                        // now the moon would take days, too, but for a sister
    SystemLogic::debug_mark_scanned(5);
    add_sister({5, 0});
    EXPECT_EQ(MissionAim::of(another), (Destination{"system", "base", "5:0"}));
}

// All start at the first colony, above which a moon with titanium can be settled at once.
TEST_F(Missions, LeadToTheWorldWherePeopleLiveSoonest) {
    struct Case {
        const char* when;
        void (*given)();
        Text ground;
        Destination way;
    };
    const Case cases[] = {
        {"elsewhere she would moor for hours", [] { VessaOrbit::state().set("deploys", 2); }, "", {"system", "base", "0:1"}},
        {"she is mooring already", [] { VessaOrbit::state().set("deploys", 3), VessaOrbit::start_move({0, 8}); }, "",
         {"system", "orbit", "0:8"}},
        {"plasma for another star came in meanwhile",
         [] { add_known(5), VessaOrbit::state().set("deploys", 3), VessaOrbit::start_move({0, 8}), Sim::add_resource("plasma", 1000); }, "",
         {"system", "orbit", "0:8"}},
        {"nobody would come to the first one, which is scorched", [] { move_to(108); }, "", {"system", "orbit", "108:7"}},
        {"a sister is there", [] { move_to(46), add_sister({0, 0}); }, "titanium", {"system", "base", "0:1"}},
    };
    for (const Case& test : cases) {
        Sim::new_game(7);
        SystemLogic::debug_mark_scanned(0);
        VessaOrbit::place({0, 0});
        VessaOrbit::state().list("deployed_bodies").append("0:0");
        ASSERT_FALSE(ColonyLogic::found({0, 0}, true).empty());
        test.given();
        EXPECT_EQ(MissionAim::of({{"type", "colony_exists"}, {"other_than_first", true}, {"ground", test.ground}}), test.way) << test.when;
    }
}

TEST_F(Missions, LeadThoseWhoSettledOnADeadWorldToOneWhereATownCanStand) {
    const Place home = {0, 0}, dwarf = {0, 8};
    const Record town = {{"type", "building"}, {"id", "colony_settlement"}};
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place(dwarf);
    ASSERT_EQ(ColonyLogic::found(dwarf, true), dwarf);
    EXPECT_EQ(MissionAim::of(town), (Destination{"system", "orbit", home.key()}));

    Record galaxy = Sim::state().record("galaxy");
    auto is_green = [](int64_t star) {
        for (Body body : SystemGen::ensure(star).bodies())
            if (ColonyLogic::is_habitable(body.id())) return true;
        return false;
    };
    int64_t barren = 1;
    while (is_green(barren)) ++barren;
    galaxy.set("current_system", barren);
    EXPECT_EQ(MissionAim::of(town), Destination{"system"}) << "who knows what is here";
    SystemLogic::debug_mark_scanned(barren);
    EXPECT_EQ(MissionAim::of(town), (Destination{"galaxy", "system", "0"}));
    galaxy.set("visited", List());
    EXPECT_EQ(MissionAim::of(town).screen, "research") << "another dead world won't do";
    galaxy.set("current_system", 0);

    VessaOrbit::place(home);
    ASSERT_EQ(ColonyLogic::found(home, true), home);
    EXPECT_NE(MissionAim::of(town).screen, "system") << "the second colony can have it";
}

TEST_F(Missions, LeadToAColonyWithRoom) {
    const Place full = {0, 0}, dwarf = {0, 8};
    SystemLogic::debug_mark_scanned(0);
    for (Place world : {full, dwarf}) {
        VessaOrbit::place(world);
        ASSERT_EQ(ColonyLogic::found(world, true), world);
    }
    const Record depot = {{"type", "building"}, {"id", "depot"}};
    const Record town = {{"type", "building"}, {"id", "colony_settlement"}};
    Record colony = ColonyLogic::get_colony(full), cells = colony.record("cells");
    for (const int64_t taken : {ColonyLogic::area_total(full), int64_t(ColonyLogic::grid().size())}) {
        for (Cell cell : ColonyLogic::grid())
            if (int64_t(cells.size()) < taken && !cells.has(cell.key()))
                cells.set(cell.key(), Record{{"module", "mine"}, {"level", 1}, {"legacy_fp", true}});
        Sim::state_changed("colonies");
        EXPECT_EQ(MissionAim::of(depot), (Destination{"colony", "site", dwarf.key() + "/depot"})) << taken << " cells are taken";
    }
    EXPECT_EQ(MissionAim::of(town), (Destination{"colony", "site", full.key() + "/colony_settlement"})) << "only here it can stand";

    const Clock::Task task = Clock::start_task("build", 1000);
    cells.erase("1,1");
    colony.ensure_record("pending").set(text::number(task.real("id")),
                                        Record{{"cell", "1,1"}, {"module", "depot"}, {"task", task.whole("id")}});
    EXPECT_EQ(MissionAim::of(depot), Destination{"colony"}) << "it rises on the last free cell";
}

// Its next levels take titanium, which the moon has.
TEST_F(Missions, LeadPastAFullColonyThatCannotGrow) {
    const Place home = {0, 0};
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place(home);
    ASSERT_EQ(ColonyLogic::found(home, true), home);
    ResearchLogic::complete(ColonyLogic::building("turret").tech);
    Record cells = ColonyLogic::get_colony(home).record("cells");
    cells.record(ColonyLogic::CENTER.key()).set("level", 3);
    for (Cell cell : ColonyLogic::grid())
        if (int64_t(cells.size()) < ColonyLogic::area_total(home) && !cells.has(cell.key()))
            cells.set(cell.key(), Record{{"module", "mine"}, {"level", 2}, {"legacy_fp", true}});
    Sim::state_changed("colonies");
    EXPECT_EQ(MissionAim::of({{"type", "defense_ready"}}), (Destination{"system", "base", "0:1"}));
}

TEST_F(Missions, LeadToATechThatCanBeBegunWhereAnyWillDo) {
    const Text closed = ColonyLogic::building("turret").tech;
    ResearchLogic::tree().replace({{"tier_gate", List::of(0, 1)},
                                   {"techs", List::of(Record{{"id", closed}, {"tier", 2},
                                                             {"unlocks", Record{{"buildings", List::of("turret")}}}},
                                                      Record{{"id", "dear"}, {"tier", 1}, {"cost", Record{{"composite", 7}}}},
                                                      Record{{"id", "open"}, {"tier", 1}, {"cost", Record{{"science", 1}}}})}});
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place({0, 0});
    ASSERT_FALSE(ColonyLogic::found({0, 0}, true).empty());
    for (const double science : {0, 1}) {
        Sim::add_resource("science", science - Sim::get_resource("science"));
        EXPECT_EQ(MissionAim::of({{"type", "defense_ready"}}), (Destination{"research", "tech", science > 0 ? "open" : "dear"}));
    }
}

TEST_F(Missions, LeadToStarsOfTheGalaxyWhereTheVessaIs) {
    const Text there = "g_far_pantry";
    GalaxyLogic::debug_nav = 6;
    const int64_t gate = GalaxyGen::gate_index(there);
    Sim::state().record("galaxy").set("current_system", gate);
    const Destination to = MissionAim::of({{"type", "visited"}});
    const Destination back = MissionAim::of({{"type", "landmark_visited"}, {"name", "first_knock"}});
    GalaxyLogic::debug_nav = 0;
    EXPECT_EQ(GalaxyGen::galaxy_of_index(Place::of(to.id).system), there);
    EXPECT_EQ(back, (Destination{"galaxy", "system", text::number(double(MissionLogic::system_of("first_knock")))}));
}

TEST_F(Missions, LeadOnToAnotherGalaxyWhoHasSeenAllStarsOfHisOwn) {
    GalaxyLogic::debug_nav = GalaxyLogic::GALAXY_NAV_MIN;
    for (int64_t star = 1; star < GalaxyGen::COUNT; ++star) Sim::state().record("galaxy").list("visited").append(star);
    const Destination to = MissionAim::of({{"type", "visited"}});
    const Destination gate = {"galaxy", "system", fmt("%d", GalaxyGen::gate_index("g_low_lamp"))};
    GalaxyLogic::debug_nav = 0;
    EXPECT_EQ(to, gate);
}

// From the far end of the galaxy First Knock is too far for one jump, but not from home.
TEST_F(Missions, LeadFarStarsByWayOfThoseWhereTheVessaHasBeen) {
    const int64_t goal = MissionLogic::system_of("first_knock");
    const List stars = GalaxyGen::ensure();
    GalaxyLogic::debug_nav = 4;
    int64_t far = 1;
    while (GalaxyGen::distance_ly(stars.at(far), stars.at(goal)) <= GalaxyLogic::jump_limit_ly()) ++far;
    Sim::state().record("galaxy").set("current_system", far);
    const Destination way = MissionAim::of({{"type", "landmark_visited"}, {"name", "first_knock"}});
    GalaxyLogic::debug_nav = 0;
    EXPECT_EQ(way, (Destination{"galaxy", "system", "0"}));
}

TEST_F(Missions, LeadFarStarsByWayOfThoseThatNobodyHasSeen) {
    Sim::new_game(1);
    const Record structure = {{"type", "mega_discovered"}};
    GalaxyLogic::debug_nav = 2;
    const int64_t stop = system_index(MissionAim::of(structure).id);
    Sim::state().record("galaxy").set("current_system", stop);
    const int64_t goal = system_index(MissionAim::of(structure).id);
    GalaxyLogic::debug_nav = 0;
    EXPECT_NE(stop, goal);
    EXPECT_EQ(goal, MissionAim::star_of(structure));
}

// Always on to the nearest one, she comes to stars from which all others are too far.
TEST_F(Missions, LeadBackFromADeadEndToWhereTheWayGoesOn) {
    const List stars = GalaxyGen::ensure();
    List been = GalaxyLogic::visited();
    GalaxyLogic::debug_nav = 3;
    for (int64_t trips = 0; trips < 2 * GalaxyGen::COUNT; ++trips) {
        const Destination way = MissionAim::of({{"type", "visited"}});
        if (way.screen != "galaxy") break;
        const int64_t star = system_index(way.id);
        Sim::state().record("galaxy").set("current_system", star);
        if (!been.has(star)) been.append(star);
    }
    const double limit = GalaxyLogic::jump_limit_ly();
    GalaxyLogic::debug_nav = 0;
    for (int64_t star = 0; star < GalaxyGen::COUNT; ++star)
        for (Value known : been.has(star) || SystemEntry(stars.at(star)).zone() == Zone::Core ? List() : been)
            EXPECT_GT(GalaxyGen::distance_ly(stars.at(star), stars.at(known.whole())), limit) << star;
}

// Each step can be done, is told by somebody, and pays what exists.
TEST_F(Missions, OfTheGameAreWhole) {
    translations::load();
    for (const MissionLogic::Mission& mission : MissionLogic::all_missions()) {
        EXPECT_TRUE(mission.next.empty() || !MissionLogic::mission(mission.next).empty());
        for (const MissionLogic::Step& step : mission.steps) {
            for (const Text& key : {step.title_key, step.text_key, step.hint_key}) EXPECT_TRUE(has_tr(key)) << key.c_str();
            EXPECT_FALSE(MissionLogic::crew(step.speaker).empty()) << step.title_key.c_str();
            EXPECT_FALSE(step.condition.text("type").empty()) << step.title_key.c_str();
            EXPECT_FALSE(text::has(step.reward.reward_text(), "res.")) << step.title_key.c_str();
        }
    }
}
