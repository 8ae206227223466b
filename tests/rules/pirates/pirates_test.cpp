#include "base/text.h"
#include "rules/pirates/PirateLogic.h"

#include "rules/economy/StorageLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "tests/late_game/playing.h"
#include "tests/rules/space/home_game.h"

namespace {

constexpr double HOUR = 3600, DAY = 86400;

class Pirates : public HomeGame {
protected:
    ~Pirates() override {
        ThreatLogic::reset_hooks();
        PirateLogic::reset_hooks();
    }

    static Text lair() { return PirateLogic::lairs().at(0).id; }

    void stand_before_lair() {
        Sim::state().record("galaxy").set("current_system", PirateLogic::lair_def(lair()).system);
    }

    ThreatLogic::Slot announced(Place home, double in) {
        const ThreatLogic::Slot slot{.day = 5, .key = "5:0", .at = Clock::base_seconds() + in, .warn_at = Clock::base_seconds()};
        PirateLogic::announce_raid(slot, {"pirate_skarn", home, 0, 50});
        return slot;
    }
};

}


TEST_F(Pirates, LairsLieApart) {
    for (int64_t seed = 1; seed < 15; ++seed) {
        Sim::new_game(seed);
        const std::vector<PirateLogic::Lair> lairs = PirateLogic::lairs();
        List systems = GalaxyGen::ensure();
        EXPECT_TRUE(lairs.size() == 3 || lairs.size() == 4);   // not every galaxy has room for the fourth
        for (const auto& a : lairs) {
            EXPECT_GE(GalaxyGen::distance_ly(systems.at(0), systems.at(a.system)), PirateLogic::num("lairs", "min_home_ly"));
            for (const auto& b : lairs)
                if (a.id != b.id) {
                    EXPECT_GE(GalaxyGen::distance_ly(systems.at(a.system), systems.at(b.system)), PirateLogic::num("lairs", "min_sep_ly"));
                }
        }
    }
}


TEST_F(Pirates, GroupsRoamNearTheirLair) {
    List systems = GalaxyGen::ensure();
    for (int64_t step = 0; step < 200; ++step) {
        pass(step % 50 == 49 ? 5 * DAY : HOUR);
        for (const PirateLogic::Roaming& group : PirateLogic::groups_view()) {
            EXPECT_LE(GalaxyGen::distance_ly(systems.at(group.home), systems.at(group.to)), PirateLogic::num("", "leash_ly"));
            EXPECT_GT(PirateLogic::group_state(group.id).real("leave"), Clock::base_seconds());
        }
    }
    for (const char* broken : {"", "G", "G_", "Gx_1", "G5", "G99999_0", "L1"})
        EXPECT_TRUE(PirateLogic::group_state(broken).empty()) << broken;
}


TEST_F(Pirates, GroupsComeBackFromRaidsInOtherGalaxies) {
    GalaxyGen::ensure_extras();
    pass(4 * DAY);
    const Place far = {GalaxyGen::COUNT, 0};
    PirateLogic::announce_raid({.day = 5, .key = "5:0", .at = Clock::base_seconds() + HOUR}, {"pirate_skarn", far, far.system, 50});
    for (int64_t day = 0; day < 2; ++day) {
        pass(DAY);
        PirateLogic::advance();
    }
    for (const PirateLogic::Roaming& group : PirateLogic::groups_view()) EXPECT_NE(group.from, far.system);
}


TEST_F(Pirates, DockSparesWhatWasDestroyed) {
    const Record battle = read_json(R"({"losses": {"attacker": {"heavy_1": 10}, "defender": {"x": 3}},
        "destroyed": {"attacker": {"heavy_1": 10}, "defender": {"x": 3}}, "damaged": {"attacker": {}, "defender": {}},
        "rank_hits": {"attacker": {"heavy_1": {"destroyed": [4, 3, 2, 1], "damaged": [0, 0, 0, 0]}}}})");
    Record spared = PirateLogic::dock_result(battle, Battle::ATTACKER, 18);
    EXPECT_EQ(spared.record("destroyed").record("attacker").whole("heavy_1"), 1);
    EXPECT_EQ(spared.record("damaged").record("attacker").whole("heavy_1"), 9);
    EXPECT_EQ(spared.record("destroyed").record("defender").whole("x"), 3);
    Record ranks = spared.record("rank_hits").record("attacker").record("heavy_1");
    int64_t destroyed = 0, damaged = 0;
    for (Value n : ranks.list("destroyed")) destroyed += n.whole();
    for (Value n : ranks.list("damaged")) damaged += n.whole();
    EXPECT_EQ(destroyed, 1);
    EXPECT_EQ(damaged, 9);
    EXPECT_TRUE(PirateLogic::dock_result(battle, Battle::ATTACKER).destroyed(Battle::ATTACKER).empty());
    EXPECT_EQ(battle.record("destroyed").record("attacker").whole("heavy_1"), 10);
}


// The strongest lairs: boss and regular ships are of the same tier, and both must be there.
TEST_F(Pirates, TheBossKeepsItsOwnStack) {
    for (int64_t level : {1, 5, 10}) {
        Record stacks = PirateLogic::lair_stacks("pirate_skarn", level, 100000, 0.3);
        EXPECT_EQ(stacks.size(), 2u) << level;
        int64_t bosses = 0;
        for (auto [key, stack] : stacks) {
            bosses += text::starts(key, "pirate_boss_");
            EXPECT_FALSE(FleetLogic::ship(PirateLogic::ship_of(key)).empty());
        }
        EXPECT_EQ(bosses, 1);
    }
    EXPECT_EQ(PirateLogic::ship_of("pirate_boss_5"), "heavy_5");
    EXPECT_EQ(PirateLogic::ship_of("pirate_light_9"), "heavy_1");
}


TEST_F(Pirates, RaidsAreMetAsThePlayerChose) {
    struct {
        const char* choice;
        int64_t ships;
        const char* outcome;
    } cases[] = {{"fight", 40, "won"}, {"fight", 0, "lost"}, {"evac", 40, "evac"}, {"nobody came", 0, "gone"}};
    for (auto& [choice, ships, outcome] : cases) {
        new_game();
        pass(4 * DAY);
        const Place home = colony({});
        if (ships > 0) FleetLogic::add_ships("heavy_2", ships);
        for (Text id : Sim::ALL_RESOURCES) hold(id, 2000);
        const ThreatLogic::Slot slot = announced(home, HOUR);
        ASSERT_EQ(PirateLogic::inbound().size(), 1u);
        const bool settled = std::string_view(choice) != "nobody came";
        if (settled) {
            EXPECT_TRUE(PirateLogic::set_stance("5:0", named(choice, PirateLogic::Stance::Shield)));
        }
        pass(HOUR);
        if (settled)
            PirateLogic::resolve_raid(slot, "pirate_skarn", home);
        else
            pass(121);
        PirateLogic::advance();

        EXPECT_EQ(PirateLogic::raid_rec("5:0").text("outcome"), outcome);
        EXPECT_TRUE(PirateLogic::inbound().empty());
        EXPECT_EQ(FleetLogic::count("heavy_2"), ships);
        EXPECT_GE(Sim::get_resource("metal"), StorageLogic::protected_amount("metal"));
        for (const Text& gid : PirateLogic::group_ids()) EXPECT_TRUE(PirateLogic::group_state(gid).record("mission").empty());
        pass(3 * DAY + 1);
        PirateLogic::advance();
        EXPECT_TRUE(PirateLogic::raid_rec("5:0").missing());
    }
}


// New players are protected for a day, and a colony may be founded when the others have long been warned.
TEST_F(Pirates, TheFirstRaidIsAnnouncedLikeAllOthers) {
    ThreatLogic::force_sod = 0;
    ThreatLogic::force_sod = ThreatLogic::schedule(2).at(0).at - DAY - HOUR;   // it comes at one o'clock of the second day
    for (const double founded : {22 * HOUR, DAY + HOUR / 2}) {
        new_game();
        for (const double t : {22 * HOUR, DAY + HOUR / 2}) {
            pass(t - Clock::base_seconds());
            if (t == founded) colony({});
            ThreatLogic::advance();
        }
        EXPECT_EQ(PirateLogic::inbound().size(), 1u) << "founded at " << founded;
    }
}


TEST_F(Pirates, AnEliteRaidComesAsStrongAsForecast) {
    pass(6 * DAY);
    colony({}).key();
    const ThreatLogic::Slot slot{.day = 7, .key = "7:0", .at = Clock::base_seconds() + HOUR, .elite = true};
    const ThreatLogic::Plan forecast = ThreatLogic::plan_for(slot);
    PirateLogic::announce_raid(slot, forecast);
    EXPECT_GT(forecast.strength, 0);
    EXPECT_DOUBLE_EQ(forecast.strength, PirateLogic::raid_rec("7:0").real("power"));
}

TEST_F(Pirates, CrewsWhoLeaveBeforeARaidAreNoHelpAgainstIt) {
    ThreatLogic::force_sod = 0;                        // the schedule has the next one in the morning
    pass(4 * DAY);
    const ThreatLogic::Slot slot = announced(colony({}), 3 * HOUR);
    auto forecast = [&] {
        PirateLogic::advance();
        return std::tuple(PirateLogic::inbound().at(0).power, PirateLogic::raid_forecast(slot.key).power_me, ThreatLogic::outlook().power);
    };
    const auto alone = forecast();
    for (const double stay : {2, 4}) {
        FactionLogic::st().set("mercs", Record{{"defense", 120}, {"until", Clock::base_seconds() + stay * HOUR}});
        EXPECT_EQ(forecast() == alone, stay < 3) << stay;
    }
}

TEST_F(Pirates, ARaidSparesNobodyWhoHasComeBack) {
    pass(4 * DAY);
    colony({}).key();
    ThreatLogic::ts().set("seen_at", Clock::base_seconds() - 9 * HOUR);
    const ThreatLogic::Slot slot{.day = 5, .key = "5:0", .at = Clock::base_seconds() + HOUR, .warn_at = Clock::base_seconds()};
    PirateLogic::announce_raid(slot, ThreatLogic::plan_for(slot));
    const double sighted = PirateLogic::inbound()[0].power;
    ThreatLogic::ts().set("seen_at", Clock::base_seconds());
    PirateLogic::advance();
    EXPECT_GT(PirateLogic::inbound()[0].power, sighted);
    EXPECT_DOUBLE_EQ(PirateLogic::inbound()[0].power, ThreatLogic::plan_for(slot).strength) << "one raid, one strength";
}


TEST_F(Pirates, RaidersTurnToAnotherColonyInSight) {
    pass(4 * DAY);
    const Place home = colony({}), other = colony({});
    announced(home, HOUR);
    ThreatLogic::ts().record("last_col").set(home.key(), Clock::base_seconds() - 2 * HOUR);
    PirateLogic::advance();
    EXPECT_EQ(PirateLogic::inbound().at(0).colony.key(), other.key());

    ThreatLogic::ts().record("last_col").set(other.key(), Clock::base_seconds());
    PirateLogic::advance();
    EXPECT_EQ(PirateLogic::inbound().at(0).colony.key(), other.key()) << "no colony is left, so they will wait";
}


// A comet may take the only colony while raiders fly to it.
TEST_F(Pirates, NobodyIsAlarmedWhoHasNoColony) {
    pass(4 * DAY);
    const Place home = colony({});
    announced(home, HOUR);
    ColonyLogic::colonies().erase(home.key());
    pass(HOUR - 600);
    Sim::state().set("log", List());
    PirateLogic::advance();
    EXPECT_TRUE(Sim::log().empty());
    EXPECT_TRUE(PirateLogic::inbound().empty());
    colony({});
    PirateLogic::advance();
    EXPECT_EQ(Sim::LogEntry(Sim::log().last()).key(), "log.pirate.alarm") << "who settles again is found";
}


TEST_F(Pirates, ADelayedRaidIsAlarmedAnew) {
    pass(4 * DAY);
    const ThreatLogic::Slot slot = announced(colony({}), 600);
    PirateLogic::advance();
    PirateLogic::delay_raid(slot, {}, slot.at + 3 * HOUR);
    EXPECT_FALSE(PirateLogic::inbound().at(0).alarmed);
    pass(3 * HOUR);
    Sim::state().set("log", List());
    PirateLogic::advance();
    EXPECT_EQ(Sim::LogEntry(Sim::log().last()).key(), "log.pirate.alarm");
}


TEST_F(Pirates, ALairFallsInThreeStages) {
    pass(10 * DAY);
    EXPECT_EQ(PirateLogic::check_attack("L0"), "unknown");
    EXPECT_EQ(PirateLogic::check_attack(lair()), "away");
    stand_before_lair();
    EXPECT_EQ(PirateLogic::check_attack(lair()), "no_fleet");
    FleetLogic::add_ships("heavy_4", 60);
    PirateLogic::lair_state(lair()).record("hoard").set("metal", 500.0);

    const int64_t level = PirateLogic::lair_state(lair()).whole("lv");
    for (int64_t stage = 0; stage < 3; ++stage) {
        ASSERT_EQ(PirateLogic::launch_replay(lair()), "");
        EXPECT_EQ(PirateLogic::launch_replay(lair()), "travel");
        EXPECT_EQ(FleetLogic::active("heavy_4"), 0);
        pass(260);
        PirateLogic::advance();
        EXPECT_EQ(FleetLogic::away("heavy_4"), 0);
        EXPECT_EQ(PirateLogic::replay().record("outcome").flag("cleared"), stage == 2);
    }
    EXPECT_TRUE(PirateLogic::lair_state(lair()).flag("cleared"));
    EXPECT_EQ(PirateLogic::check_attack(lair()), "cleared");
    EXPECT_EQ(PirateLogic::report_for_system(PirateLogic::lair_def(lair()).system).whole("serial"), 1);
    PirateLogic::replay().erase("phase");              // as older games have it
    EXPECT_TRUE(PirateLogic::replay_ready());
    PirateLogic::acknowledge_report(3);
    EXPECT_TRUE(PirateLogic::replay().empty());
    EXPECT_FALSE(PirateLogic::replay_ready());

    pass(PirateLogic::num("lairs", "respawn_hours") * HOUR);
    PirateLogic::settle_lairs();
    EXPECT_EQ(PirateLogic::lair_state(lair()).whole("lv"), level + 1);
    EXPECT_TRUE(PirateLogic::lair_state(lair()).record("hoard").empty());
}


TEST_F(Pirates, AnAssaultIsDrawnAgainstThoseWhoFight) {
    stand_before_lair();
    FleetLogic::add_ships("heavy_1", 18);
    ASSERT_EQ(PirateLogic::launch_replay(lair()), "");
    pass(260);
    PirateLogic::advance();
    const Battle::Report battle = PirateLogic::replay().battle();
    int64_t drawn = 0, fought = 0;
    for (auto [ship, n] : PirateLogic::replay().enemy()) drawn += n.whole();
    for (const Record& part : {battle.survivors(Battle::DEFENDER), battle.losses(Battle::DEFENDER)})
        for (auto [pirate, n] : part) fought += n.whole();
    EXPECT_EQ(drawn, fought);
}


TEST_F(Pirates, WhoIsOnTheWayGoesOnWithTheSiegeHoweverLongTheGameIsClosed) {
    pass(10 * DAY);
    stand_before_lair();
    FleetLogic::add_ships("heavy_4", 60);
    for (int64_t stage = 0; stage < 3; ++stage) {
        ASSERT_EQ(PirateLogic::launch_replay(lair()), "");
        pass(3 * HOUR);
        ThreatLogic::advance();
        EXPECT_EQ(PirateLogic::replay().record("outcome").whole("stage", -1), stage);
    }
}


TEST_F(Pirates, ASiegeDoesntLapseWhileAFleetIsOnItsWay) {
    pass(10 * DAY);
    stand_before_lair();
    FleetLogic::add_ships("heavy_4", 60);
    PirateLogic::attack_stage(lair(), FleetLogic::strike_group());
    pass(2 * HOUR - 30);
    ASSERT_EQ(PirateLogic::launch_replay(lair()), "");
    for (int i = 0; i < 52; ++i) {
        pass(5);
        PirateLogic::advance();
    }
    EXPECT_EQ(PirateLogic::replay().record("outcome").whole("stage", -1), 1);
}


TEST_F(Pirates, AnAssaultIsFoughtAlsoWhenEnergyRunsOutOnTheWay) {
    stand_before_lair();
    FleetLogic::add_ships("heavy_4", 60);
    hold("energy", 1000);
    ASSERT_EQ(PirateLogic::launch_replay(lair()), "");
    hold("energy", 0);
    pass(60);
    FleetLogic::advance();
    EXPECT_EQ(FleetLogic::disabled("heavy_4"), 60);
    pass(200);
    PirateLogic::advance();
    EXPECT_TRUE(PirateLogic::replay().record("outcome").flag("won"));
}


TEST_F(Pirates, ARetreatCallsBackWhoIsOnTheWay) {
    pass(10 * DAY);
    stand_before_lair();
    FleetLogic::add_ships("heavy_4", 60);
    PirateLogic::attack_stage(lair(), FleetLogic::strike_group());
    ASSERT_EQ(PirateLogic::launch_replay(lair()), "");
    PirateLogic::retreat(lair());
    EXPECT_EQ(FleetLogic::active("heavy_4"), 60);
    pass(260);
    PirateLogic::advance();
    EXPECT_FALSE(PirateLogic::lair_info(lair()).running) << "nobody begins the siege anew";
}


// Nobody came back to the siege: what was earned is paid as after a retreat.
TEST_F(Pirates, AnAbandonedSiegeLapses) {
    pass(10 * DAY);
    Record lair_now = PirateLogic::lair_state(lair());
    lair_now.set(
        "run",
        read_json(
            R"({"stage": 1, "earned": {"metal": 199.0}, "contrib": {}, "last": 0, "started": 0, "n": 1, "fights": 1})"));
    lair_now.record("run").set("last", Clock::base_seconds());
    hold("metal", 0);
    pass(2 * HOUR);
    PirateLogic::settle_lairs();
    EXPECT_FALSE(PirateLogic::lair_state(lair()).record("run").empty());
    pass(1);
    PirateLogic::settle_lairs();
    EXPECT_TRUE(PirateLogic::lair_state(lair()).record("run").empty());
    EXPECT_EQ(Sim::get_resource("metal"), 199);
}


TEST_F(Pirates, HuntersWaitForConvoys) {
    pass(5 * DAY);
    Text hunter;
    int64_t at = -1;
    for (int64_t hour = 0; hour < 400 && at < 0; ++hour, pass(HOUR / 2))
        for (const PirateLogic::Roaming& group : PirateLogic::groups_view())
            if (group.band == PirateLogic::Band::Hunters && !group.flying()) at = group.system;
    ASSERT_GE(at, 0);
    FleetLogic::add_ships("agile_1", 2);
    const Record convoy{{"agile_1", 2}};
    for (int64_t hour = 0; PirateLogic::hunter_at(at).empty() && hour < 400; ++hour) pass(HOUR / 4);

    EXPECT_FALSE(PirateLogic::ambush_on_return(at, convoy, {{"metal", 29}}).met);   // not worth it
    EXPECT_FALSE(PirateLogic::ambush_on_return(at, convoy, {{"metal", 500}}, true).met);
    Record truces = FactionLogic::st().record("truce");
    for (const PirateLogic::Roaming& group : PirateLogic::groups_at(at)) truces.set(group.faction, Clock::base_seconds() + 1);
    EXPECT_FALSE(PirateLogic::ambush_on_return(at, convoy, {{"metal", 500}}).met);
    pass(1);
    PirateLogic::force_player_power = 5000;
    const PirateLogic::Ambush ambush = PirateLogic::ambush_on_return(at, convoy, {{"metal", 500}});
    ASSERT_TRUE(ambush.met);
    EXPECT_EQ(ambush.loot.real("metal") + ambush.taken.real("metal"), 500);
    EXPECT_EQ(FleetLogic::count("agile_1"), 2);   // the dock spares them
}
