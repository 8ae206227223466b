#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Absence.h"
#include "rules/core/Orders.h"
#include "rules/mega/MegaLogic.h"

#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/mega/NexusLogic.h"
#include "rules/shop/ShopLogic.h"
#include "tests/rules/space/home_game.h"

#include <set>

namespace {

constexpr double HOUR = 3600;

class Mega : public HomeGame {
protected:
    Mega() { MegaLogic::reveal_all(); }

    static Text kind_of_last(const Text& id) { return MegaLogic::log_of(id, 1).at(0).kind; }

    void fly_to(int64_t system) { Sim::state().record("galaxy").set("current_system", system); }

    void stand_before(const Text& id) { fly_to(MegaLogic::get_object(id).system); }

    void hold_node(const Text& id) {
        Sim::state().record("nexus").record("nodes").set(
            id, Record{{"owner", "player"}, {"strength", 1.0}, {"since", 0.0}});
    }

    static Text first_fortress() {
        for (const NexusLogic::Site& site : NexusLogic::sites())
            if (!site.nexus()) return site.id;
        return {};
    }
};

using Nexus = Mega;

}


TEST_F(Mega, PlacesFollowFromTheSeed) {
    for (int64_t seed = 1; seed <= 20; ++seed) {
        Sim::new_game(seed);
        List systems = GalaxyGen::ensure();
        std::set<int64_t> taken;
        std::vector<int64_t> once, again;
        for (const MegaLogic::Structure& object : MegaLogic::objects()) {
            EXPECT_TRUE(taken.insert(object.system).second);
            EXPECT_EQ(GalaxyGen::galaxy_of(systems.at(object.system)), GalaxyGen::HOME_ID);
            once.push_back(object.system);
        }
        EXPECT_EQ(taken.size(), MegaLogic::catalogue()().list("objects").size());
        for (const NexusLogic::Site& site : NexusLogic::sites()) EXPECT_TRUE(taken.insert(site.system).second);
        EXPECT_EQ(NexusLogic::sites().size(), 3u);
        Sim::new_game(seed);
        for (const MegaLogic::Structure& object : MegaLogic::objects()) again.push_back(object.system);
        EXPECT_EQ(again, once);
    }
}


TEST_F(Mega, AssaultsAreDecidedWhenTheyStart) {
    EXPECT_EQ(MegaLogic::check_assault("nothing"), "unknown");
    EXPECT_EQ(MegaLogic::check_assault("keel_yard"), "core_locked");
    EXPECT_EQ(MegaLogic::check_assault("hearth"), "wrong_system");
    stand_before("hearth");
    EXPECT_EQ(MegaLogic::check_assault("hearth"), "no_power");

    FleetLogic::add_ships("heavy_2", 20);
    Clock::Task task = MegaLogic::start_assault("hearth", 0);
    ASSERT_FALSE(task.empty());
    EXPECT_EQ(MegaLogic::check_assault("pantry"), "busy");
    FleetLogic::remove_ships({{"heavy_2", 19}});   // changes nothing any more
    pass(task.real("ends_at") - Clock::base_seconds());
    EXPECT_TRUE(MegaLogic::is_player("hearth"));
    EXPECT_EQ(kind_of_last("hearth"), "win");
    EXPECT_GT(MegaLogic::bonus("energy_mult"), 0);
    Orders::settle(task);
    EXPECT_EQ(MegaLogic::log_of("hearth").size(), 1u);   // told twice, settled once
}


TEST_F(Mega, TheShieldOfTheVessaHalvesTheLossesOfAnAssault) {
    double lost[2];
    for (bool shielded : {false, true}) {
        new_game();
        MegaLogic::reveal_all();
        stand_before("hearth");
        FleetLogic::add_ships("heavy_2", 20);
        const Clock::Task task = MegaLogic::start_assault("hearth", 1);
        if (shielded) ShopLogic::add_item("shield_vessa_8h"), ShopLogic::use("shield_vessa_8h");
        pass(Clock::task_remaining(task));
        lost[shielded] = double(MegaLogic::log_of("hearth", 1).at(0).losses);
    }
    EXPECT_GT(lost[true], 0);
    EXPECT_NEAR(lost[true], lost[false] / 2, 1);
}


// A node's assault has ended but the economy has not ticked yet: its result must survive a new order.
TEST_F(Nexus, AFinishedAssaultIsNeverOverwritten) {
    NexusLogic::reveal_all();
    const Text fort = first_fortress(), node = NexusLogic::site_nodes(fort).at(0).id;
    fly_to(NexusLogic::get_site(fort).system);
    FleetLogic::add_ships("heavy_3", 20);
    Clock::Task task = NexusLogic::start_assault(node, 0);
    ASSERT_FALSE(task.empty());
    pass(task.real("ends_at") - Clock::base_seconds());

    EXPECT_TRUE(NexusLogic::start_assault(node, 1).empty());
    EXPECT_TRUE(NexusLogic::is_player(node));
    EXPECT_EQ(NexusLogic::section().list("log").size(), 1u);
}


TEST_F(Nexus, NewsOfANodeLeadToItsStar) {
    NexusLogic::reveal_all();
    const NexusLogic::Site& fort = NexusLogic::get_site(first_fortress());
    fly_to(fort.system);
    FleetLogic::add_ships("heavy_3", 20);
    Absence::see();
    pass(NexusLogic::start_assault(NexusLogic::site_nodes(fort.id).at(0).id, 0).real("ends_at") - Clock::base_seconds());
    EXPECT_EQ(Absence::lines().at(1).to, (Destination{"galaxy", "system", text::number(fort.system)})) << "lost ships stand first";
}


TEST_F(Nexus, ItsNewsFollowTheLanguage) {
    NexusLogic::reveal_all();
    const Text fort = first_fortress(), last = NexusLogic::site_nodes(fort).back().id;
    for (const NexusLogic::Node& node : NexusLogic::site_nodes(fort))
        if (node.id != last) hold_node(node.id);
    fly_to(NexusLogic::get_site(fort).system);
    FleetLogic::add_ships("heavy_3", 20);
    pass(Clock::task_remaining(NexusLogic::start_assault(last, 0)));

    translations::set_locale("de");
    std::string news;
    for (const Sim::LogEntry entry : Sim::log()) news += std::string(Sim::log_text(entry)) + "\n";
    for (const Text& name : {NexusLogic::node_name(last), NexusLogic::site_name(fort)}) EXPECT_TRUE(text::has(news, name)) << news;
    translations::set_locale("en");
}


TEST_F(Nexus, StagesOpenOneAfterTheOther) {
    NexusLogic::section();
    const Text fort = first_fortress();
    const Text citadel = NexusLogic::site_nodes(fort).back().id;
    const double untouched = NexusLogic::defender_strength(citadel);
    EXPECT_FALSE(NexusLogic::nexus_unlocked());
    EXPECT_FALSE(NexusLogic::stage_open(fort, 1));

    for (const NexusLogic::Node& node : NexusLogic::stage_nodes(fort, 0)) hold_node(node.id);
    EXPECT_TRUE(NexusLogic::stage_open(fort, 1));
    EXPECT_LT(NexusLogic::defender_strength(citadel), untouched);
    Sim::state()
        .record("nexus")
        .record("nodes")
        .record(NexusLogic::stage_nodes(fort, 0).at(0).id)
        .set("owner", "quorum");
    EXPECT_FALSE(NexusLogic::stage_open(fort, 1));

    hold_node(citadel);
    EXPECT_TRUE(NexusLogic::site_complete(fort));
    EXPECT_TRUE(NexusLogic::is_known("nexus"));
    for (const char* broken :
         {"", "nexus", "nexus:core", "nexus:core:9", "fort:x:outer:1:2", "fort:5:none:0", "nexus:core:-1"})
        EXPECT_TRUE(NexusLogic::node_def(broken).empty()) << broken;
}


TEST_F(Nexus, WhoHoldsItAllHoldsControl) {
    NexusLogic::section();
    EXPECT_EQ(NexusLogic::bonus("all_mult"), 0);
    NexusLogic::debug_capture("nexus", 99);
    EXPECT_TRUE(NexusLogic::control_held());
    EXPECT_EQ(Sim::state().record("galaxy").list("known").size(), size_t(GalaxyGen::COUNT));
    double sum = NexusLogic::control_bonuses().real("all_mult");
    for (const NexusLogic::Node& node : NexusLogic::site_nodes("nexus")) sum += node.bonus.real("all_mult");
    EXPECT_DOUBLE_EQ(MegaLogic::bonus("all_mult"), sum);

    // Without fleet and walls the rivals take it back some day; the title stays.
    for (int64_t day = 0; day < 200 && NexusLogic::control_held(); ++day) {
        pass(24 * HOUR);
        MegaLogic::advance();
    }
    EXPECT_FALSE(NexusLogic::control_held());
    EXPECT_TRUE(NexusLogic::titles().has("keeper"));
}


// A game from before there was a Nexus has shown its system as an ordinary one.
TEST_F(Nexus, OlderGamesFindItElsewhere) {
    const int64_t before = NexusLogic::nexus_site().system;
    Sim::state().ensure_record("systems").set(fmt("%d", before), Record{{"name", "Old"}, {"bodies", List()}});
    Sim::state().record("galaxy").ensure_list("visited").append(before);
    const int64_t after = NexusLogic::nexus_site().system;
    EXPECT_NE(after, before);
    reset_caches();
    EXPECT_EQ(NexusLogic::nexus_site().system, after);
}


// All command points in heavy ships, as a captain has them in week 4 and in month 3.
TEST_F(Mega, FleetsOfTheirTimeStandAChance) {
    NexusLogic::section();
    const Text outer = NexusLogic::site_nodes(first_fortress()).at(0).id;
    struct {
        const char* ship;
        int64_t ships;
        Text target;
        double least, most;
    } cases[] = {{"heavy_3", 16, "hearth", 0.85, 0.95},
                 {"heavy_3", 16, "cradle", 0.4, 0.6},
                 {"heavy_3", 16, outer, 0.6, 0.8},
                 {"heavy_5", 9, "keel_yard", 0.4, 0.6},
                 {"heavy_5", 9, "nexus:micro:0", 0.55, 0.75}};
    for (auto& [ship, ships, target, least, most] : cases) {
        FleetLogic::remove_ships({{"heavy_3", 99}, {"heavy_5", 99}});
        FleetLogic::add_ships(ship, ships);
        const bool node = !NexusLogic::node_def(target).empty();
        const double chance = node ? NexusLogic::win_chance(target) : MegaLogic::win_chance(target);
        EXPECT_TRUE(chance >= least && chance <= most) << target.c_str() << " " << chance;
    }
}


// Rivals claim what sleeps, each once and in their order, however the hours are cut.
TEST_F(Mega, RivalsCatchUpHourByHour) {
    auto history = [&](double step) {
        new_game();
        MegaLogic::advance();
        for (double t = 0; t < 60 * 24 * HOUR; t += step) {
            Clock::from_dict({{"base_seconds", t + step}});
            MegaLogic::advance();
        }
        return canonical(MegaLogic::section().record("owners"));
    };
    const Text hourly = history(HOUR);
    EXPECT_EQ(history(6 * 24 * HOUR), hourly);
    EXPECT_TRUE(text::has(hourly, "quorum") || text::has(hourly, "cutoff") || text::has(hourly, "ore_house"));

    new_game();
    MegaLogic::advance();
    MegaLogic::section().set("last_tick_at", Clock::base_seconds() - 1000 * HOUR);
    EXPECT_EQ(MegaLogic::advance(), 720);
    EXPECT_EQ(MegaLogic::section().real("last_tick_at"), Clock::base_seconds());
    MegaLogic::section().set("last_tick_at", Clock::base_seconds() + 1e6);   // a clock that was lost
    EXPECT_EQ(MegaLogic::advance(), 0);
    pass(90 * 60);
    EXPECT_EQ(MegaLogic::advance(), 1);
}
