#include "base/numbers.h"
#include "base/text.h"
#include "rules/factions/ThreatLogic.h"

#include "rules/battle/BattleLogic.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Orders.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "tests/rules/space/home_game.h"

#include <cmath>
#include <set>

namespace {

constexpr double HOUR = 3600, DAY = 86400;

class Raids : public HomeGame {
protected:
    Raids() {
        ThreatLogic::force_sod = 0;
        PirateLogic::enabled = false;   // all raids are fought right here
    }
    ~Raids() override {
        ThreatLogic::reset_hooks();
        PirateLogic::reset_hooks();
    }

    void configure(const char* changes) {
        Record data = FactionLogic::catalogue().get().copy(), threat = data.record("threat");
        for (auto [name, value] : read_json(changes).record()) threat.set(name, value);
        FactionLogic::catalogue().replace(data);
    }

    void raids_a_day(int64_t raids) {
        configure(text::replace(
                      R"({"bands": [{"d0": 2, "d1": 90, "per": [N, N], "warn": 60, "k": 0.8, "rmin": 50, "rmax": 300,
                                               "tiers": [1, 1], "fac": "pirate", "loss": 0.1}], "elite_days": []})",
                      "N", fmt("%d", raids))
                      .c_str());
    }

    void go_to(double t) { pass(t - Clock::base_seconds()); }
    static size_t fought() { return FactionLogic::raid_log(99).size(); }
};

}


TEST_F(Raids, FallIntoThePlayersDay) {
    raids_a_day(3);
    EXPECT_TRUE(ThreatLogic::schedule(1).empty());
    for (double began_at : {0.0, 22 * HOUR}) {   // his time of day when the game began
        ThreatLogic::force_sod = began_at;
        for (int64_t d = 2; d < 40; ++d) {
            const std::vector<ThreatLogic::Slot> slots = ThreatLogic::schedule(d);
            ASSERT_EQ(slots.size(), 3u);
            for (const ThreatLogic::Slot& slot : slots) {
                EXPECT_EQ(to_whole(slot.at / DAY) + 1, d);
                const double local = std::fmod(slot.at + began_at, DAY), share = (local / HOUR - 8) / 5 - double(slot.number);
                EXPECT_TRUE(share >= 0.15 && share <= 0.85) << share;
                EXPECT_EQ(slot.at - slot.warn_at, HOUR);
            }
        }
    }
}


TEST_F(Raids, StrengthFollowsDefence) {
    raids_a_day(1);
    configure(R"({"elite_mult": 1.5, "offline_mult": 0.75})");
    const ThreatLogic::Band band{.calm = false, .share = 1.2, .weakest = 50, .strongest = 300};
    struct {
        double defence, threat;
        bool elite, offline;
        double strength;
    } cases[] = {{100, 2, false, false, 180},
                 {100, 2, true, false, 270},
                 {100, 2, true, true, 202.5},
                 {0, 1, false, false, 50},
                 {1000, 1, false, false, 300}};
    for (auto& [defence, threat, elite, offline, strength] : cases)
        EXPECT_DOUBLE_EQ(ThreatLogic::strength_from(defence, band, threat, elite, offline), strength);
    EXPECT_EQ(ThreatLogic::strength_from(100, {}), 0);

    const ThreatLogic::Raiders fleet = ThreatLogic::compose("pirate_khorr", 1, 5 * ThreatLogic::tier_power(1));
    EXPECT_EQ(fleet.ships, 5);
    EXPECT_EQ(fleet.stacks.record("raid_heavy_1").whole("n"), 3);
    EXPECT_EQ(fleet.stacks.record("raid_lance_1").whole("n"), 2);
}


// What came due while nobody played is settled once, six a tick, and nothing older than a day.
TEST_F(Raids, MissedOnesAreCaughtUp) {
    raids_a_day(8);
    configure(R"({"cooldown_h": 0})");   // else the only colony would be left alone for a while
    colony({"mine"}).key();
    struct {
        double away;
        size_t at_once, in_all;
    } cases[] = {{60, 0, 0}, {DAY, 6, 8}, {10 * DAY, 6, 8}};
    for (auto& [away, at_once, in_all] : cases) {
        FactionLogic::st().set("raids", List());
        go_to((std::floor(Clock::base_seconds() / DAY) + 3) * DAY);   // in the night: everything before is done
        while (ThreatLogic::advance() > 0) {
        }
        FactionLogic::st().set("raids", List());
        pass(away);
        ThreatLogic::advance();
        EXPECT_EQ(fought(), at_once) << away;
        ThreatLogic::advance();
        ThreatLogic::advance();
        EXPECT_EQ(fought(), in_all) << away;
    }
    EXPECT_LT(FactionLogic::st().record("threat").record("done").size(), 60u);   // old days are forgotten
}


TEST_F(Raids, NobodyIsWarnedOfWhatIsOverWhenHeReturns) {
    raids_a_day(3);
    colony({"mine"});
    go_to(3 * DAY);                                    // in the night
    for (double step : {HOUR / 2, DAY}) {
        Sim::state().set("log", List());
        for (double passed = 0; passed < DAY; passed += step) {
            wall::advance(step);
            Clock::catch_up();
        }
        bool warned = false;
        for (Sim::LogEntry entry : Sim::log()) warned = warned || entry.key() == "log.threat.warn";
        EXPECT_EQ(warned, step < DAY);
    }
}


TEST_F(Raids, AProtectionHidesOnlyThoseItKeepsAway) {
    for (const bool truce : {true, false})
        for (const double outlasts : {-60, 60}) {
            new_game();
            colony({"mine"});
            const ThreatLogic::Slot slot = ThreatLogic::schedule(3).at(0);
            if (truce) FactionLogic::st().record("truce").set("pirate_skarn", slot.at + outlasts);
            else Sim::state().ensure_record("effects").set(ShopLogic::SHIELD_PLANET, slot.at + outlasts);
            go_to(slot.warn_at);
            ThreatLogic::advance();
            EXPECT_EQ(ThreatLogic::ts().record("warned").has(slot.key), outlasts < 0) << truce;
        }
}


TEST_F(Raids, ALostClockDoesNotStopThem) {
    raids_a_day(1);
    colony({}).key();
    FactionLogic::st().set("raid_at", 400 * DAY);
    go_to(2 * DAY);
    ThreatLogic::advance();
    go_to(4 * DAY);
    ThreatLogic::advance();
    EXPECT_GT(fought(), 0u);
}


TEST_F(Raids, WinnersAreRewardedLosersRobbed) {
    raids_a_day(1);
    const Place home = colony({});
    go_to(3 * DAY);
    hold("metal", 1000);
    ThreatLogic::force_strength = 60;
    Record lost = ThreatLogic::fire(home, "pirate_skarn");
    EXPECT_FALSE(lost.flag("won"));
    EXPECT_EQ(lost.record("stolen").whole("metal"), 100);
    EXPECT_EQ(Sim::get_resource("metal"), 900);
    EXPECT_EQ(ThreatLogic::base_info("pirate_skarn").window_left, 0);

    FleetLogic::add_ships("heavy_2", 30);
    Record won = ThreatLogic::fire(home, "pirate_skarn");
    EXPECT_TRUE(won.flag("won"));
    EXPECT_EQ(won.record("loot").whole("metal"), 480);
    EXPECT_GE(Sim::get_resource("metal"), 900 + 480);   // and what the wrecks are worth
    EXPECT_DOUBLE_EQ(ThreatLogic::base_info("pirate_skarn").window_left, DAY);
    EXPECT_EQ(FactionLogic::st().record("bounties").real("pirate_skarn"), 30);
    EXPECT_TRUE(ThreatLogic::fire({9, 9}, "pirate_skarn").empty());
}


// Another clan may take the place of one that has been paid, or beaten at home. Then the announcement names it, and so does the history.
TEST_F(Raids, WhoComesIsWhoIsNamed) {
    PirateLogic::enabled = true;
    raids_a_day(1);
    colony({"mine"}).key();
    Record truces = FactionLogic::st().record("truce");
    for (int64_t d = 3; d < 12; ++d) {
        const ThreatLogic::Slot slot = ThreatLogic::schedule(d).at(0);
        FactionLogic::st().set("rep", Record());       // whoever hates a beaten raider would become a friend
        go_to(slot.warn_at + 1);
        ThreatLogic::advance();
        auto named = [] { return PirateLogic::inbound().at(0).faction; };
        const Text announced = named();
        ASSERT_FALSE(announced.empty()) << d;
        (d % 2 == 0 ? truces : ThreatLogic::ts().record("quiet")).set(announced, slot.at + 60);
        const Text instead = named();
        EXPECT_FALSE(instead.empty() || instead == announced) << d;
        EXPECT_EQ(ThreatLogic::upcoming(1).at(0).faction, instead);

        const bool peace = d % 3 == 0;
        if (peace)
            for (const FactionLogic::Faction& faction : FactionLogic::factions())
                if (faction.kind == FactionLogic::Kind::Pirate) truces.set(faction.id, slot.at + 60);
        EXPECT_EQ(PirateLogic::inbound().empty(), peace);
        const size_t before = fought();
        go_to(slot.at + 1);
        ThreatLogic::advance();
        EXPECT_EQ(fought() > before, !peace) << d;
        if (peace) continue;
        EXPECT_EQ(FactionLogic::raid_log(1).at(0).record().text("faction"), instead);
        EXPECT_EQ(PirateLogic::st().list("log").last().record().text("faction"), instead);
    }
}


// A colony that was just raided is left alone for hours. Whoever comes meanwhile waits, and is seen waiting.
TEST_F(Raids, WaitInSightWhileTheColonyRests) {
    for (bool game_closed : {false, true}) {
        new_game();
        PirateLogic::enabled = true;
        raids_a_day(8);
        const std::vector<ThreatLogic::Slot> day = ThreatLogic::schedule(5);
        go_to(day.at(0).warn_at - 1);
        ThreatLogic::advance();                        // so far nobody had anything to lose
        colony({"mine"}).key();
        for (const double end = day.at(1).at + 1; Clock::base_seconds() < end;) {
            go_to(game_closed ? end : std::min(end, Clock::base_seconds() + 600));
            ThreatLogic::advance();
        }
        ASSERT_EQ(fought(), 1u);
        pass(300);
        ThreatLogic::advance();
        const Record second = PirateLogic::raid_rec(day.at(1).key);
        EXPECT_EQ(second.text("status"), "inbound");
        EXPECT_EQ(second.real("arrive_at"), ThreatLogic::rest_until());
        EXPECT_EQ(ThreatLogic::upcoming(1).at(0).at, second.real("arrive_at"));
        go_to(second.real("arrive_at") + 1);
        ThreatLogic::advance();
        EXPECT_EQ(second.text("outcome"), "lost");
    }
}


TEST_F(Raids, RaiseNoAlarmOnceAShieldHasTurnedThemBackWhileTheyWaited) {
    PirateLogic::enabled = true;
    raids_a_day(8);
    const std::vector<ThreatLogic::Slot> day = ThreatLogic::schedule(5);
    colony({"mine"});
    for (const ThreatLogic::Slot& slot : {day.at(0), day.at(1)}) {
        go_to(slot.at + 1);
        ThreatLogic::advance();
    }
    const Record waiting = PirateLogic::raid_rec(day.at(1).key);
    ASSERT_EQ(waiting.text("status"), "inbound");

    Sim::state().ensure_record("effects").set(ShopLogic::SHIELD_PLANET, Clock::base_seconds() + HOUR);
    ThreatLogic::advance();
    EXPECT_EQ(waiting.text("outcome"), "shield") << "it won't come, although the shield is down by then";
}


TEST_F(Raids, ComeOnDemandInDeveloperBuilds) {
    colony({}).key();
    ThreatLogic::demo_setup();
    EXPECT_EQ(fought(), 0u);
    PirateLogic::enabled = true;
    DebugArgs::set(List::of("--threat-demo", "--pirate-demo", "--pirate-lair"));
    ThreatLogic::demo_setup();
    PirateLogic::maybe_demo();
    DebugArgs::set({});
    EXPECT_GE(fought(), 3u) << "and who came in the week before";
    EXPECT_EQ(ThreatLogic::day(), 9);
    EXPECT_EQ(PirateLogic::inbound().size(), 1u);
    EXPECT_EQ(PirateLogic::check_attack(PirateLogic::lairs().at(0).id), "");
}


// Whatever becomes of a strike, its ships come home.
TEST_F(Raids, StrikeFleetsAlwaysComeHome) {
    const Text raider = "pirate_skarn";
    for (const char* fate : {"won", "void", "lost ships", "vanished task", "no energy"}) {
        new_game();
        go_to(3 * DAY);
        FleetLogic::add_ships("heavy_3", 60);
        ThreatLogic::ts().record("retal").set(
            raider, Record{{"until", Clock::base_seconds() + DAY}, {"R", 10.0}, {"system", 0}});
        ASSERT_EQ(ThreatLogic::check_strike(raider), "") << fate;
        Clock::Task task = ThreatLogic::start_strike(raider);
        ASSERT_FALSE(task.empty());
        EXPECT_EQ(ThreatLogic::check_strike(raider), "busy");
        EXPECT_EQ(FleetLogic::active("heavy_3"), 0);

        const std::string_view what = fate;
        if (what == "void") ThreatLogic::bases().record(raider).set("respawn_at", Clock::base_seconds() + 9 * DAY);
        if (what == "lost ships") FleetLogic::remove_ships({{"heavy_3", 60}}, true);
        if (what == "no energy") {                     // they are switched off, and win all the same
            hold("energy", 0);
            pass(60);
            FleetLogic::advance();
        }
        if (what == "vanished task")
            Clock::cancel_task(task.whole("id"));
        else
            pass(task.real("ends_at") - Clock::base_seconds());
        Orders::reconcile();

        EXPECT_EQ(FleetLogic::away("heavy_3"), 0) << fate;
        EXPECT_TRUE(FactionLogic::st().record("pending").empty()) << fate;
        EXPECT_EQ(ThreatLogic::base_info(raider).alive, what == "lost ships") << fate;
        if (what == "won") {
            EXPECT_GT(ThreatLogic::quiet_left(raider), 0);
        }
    }
}


TEST_F(Raids, WhoWasSwitchedOffOnTheWayIsDamagedLikeOthers) {
    for (const double energy : {1e5, 0.0}) {
        new_game();
        go_to(3 * DAY);
        FleetLogic::add_ships("heavy_2", 7);
        hold("energy", 1e5);
        ThreatLogic::ts().record("retal").set("pirate_skarn", Record{{"until", Clock::base_seconds() + DAY}, {"R", 10.0}, {"system", 0}});
        const Clock::Task task = ThreatLogic::start_strike("pirate_skarn");
        hold("energy", energy);
        pass(60);
        FleetLogic::advance();
        pass(task.ends_at() - Clock::base_seconds());
        EXPECT_EQ(FleetLogic::disabled("heavy_2"), 0) << "until the next upkeep";
        EXPECT_EQ(FleetLogic::damaged("heavy_2"), 2) << energy;
    }
}


TEST_F(Raids, AStrikeBringsHomeWhatItsCardShowed) {
    const Text raider = "cyb_assimilators";
    while (ThreatLogic::day() < 22) pass(DAY);         // stronger bases keep more
    FleetLogic::add_ships("heavy_5", 400);
    ResearchLogic::complete("mil_fortress");
    std::set<bool> cores;
    for (int hour = 0; hour < 12; ++hour) {
        pass(HOUR);
        ThreatLogic::bases().record(raider).set("respawn_at", 0.0);
        ThreatLogic::ts().record("retal").set(raider, Record{{"until", Clock::base_seconds() + DAY}, {"R", 10.0}, {"system", 0}});
        const Record shown = ThreatLogic::strike_loot(raider, ThreatLogic::base_info(raider).level);
        ASSERT_EQ(ThreatLogic::check_strike(raider), "");
        const Clock::Task task = ThreatLogic::start_strike(raider);
        pass(task.ends_at() - Clock::base_seconds());
        EXPECT_EQ(BattleLogic::last().record("rewards"), shown);
        cores.insert(shown.has("tech_core"));
    }
    EXPECT_EQ(cores.size(), 2u) << "now and then";
}
