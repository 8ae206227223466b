// What drifts in a system is gathered, and enemies are scouted, asked about and fought, without a display.
#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonDialog.h"
#include "platform/input/Robot.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Economy.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/shop/ShopLogic.h"
#include "screens/factions/FactionCards.h"
#include "screens/factions/ThreatOutlook.h"
#include "screens/factions/ThreatsPanel.h"
#include "screens/fleet/AsteroidPanel.h"
#include "screens/fleet/BattleQuestion.h"
#include "screens/fleet/ReconBar.h"
#include "screens/pirates/PiratePanel.h"
#include "screens/space/SpaceTexts.h"
#include "tests/pages/text_walk.h"
#include "tests/rules/space/home_game.h"

#include <algorithm>

namespace {

struct Threats : HomeGame {
    Stage stage;
    Robot robot{stage};

    Threats() { stage.resize({1200, 2400}); }

    bool press(const char* name, Node* in = nullptr) {
        auto* button = (in ? in : &stage.root())->find<NeonButton>(name);
        if (!button || !button->visible_in_tree() || !button->enabled()) return false;
        button->press();
        robot.seconds(0.5);
        return true;
    }

    bool shows(std::string_view name) { return stage.root().find<Label>(name) != nullptr; }
};

}


TEST_F(Threats, RocksAndWrecksAreGatheredUnderTheFleet) {
    DebrisLogic::add(0, {{"metal", 300}});
    auto& panel = stage.root().add<AsteroidPanel>().cover();
    panel.set_system(0);
    robot.frames(2);
    EXPECT_FALSE(press("Harvest")) << "nobody is there to do it";

    FleetLogic::add_ships("harvester_1", 2);
    robot.seconds(0.5);
    ASSERT_TRUE(press("Harvest")) << "wrecks are seen without a scope";
    EXPECT_FALSE(AsteroidLogic::running_harvest({0, 0, AsteroidLogic::Goal::Debris}).empty());

    colony({"kepler_scope"}).key();
    AsteroidLogic::advance();
    pass(1300);
    AsteroidLogic::advance();
    robot.seconds(0.5);
    Node* rock = panel.find<Node>("Rock 0");
    ASSERT_TRUE(rock);
    ASSERT_TRUE(press("Harvest", rock));
    pass(20000);
    EXPECT_TRUE(AsteroidLogic::asteroid(0, 0).is_harvested);
}

TEST_F(Threats, AScopeIsMissedWhereItWouldStand) {
    struct Ways : Navigator {
        void show_screen(const Text& name, bool) override { shown = name; }
        Text shown;
    } ways;
    auto& panel = stage.root().add<AsteroidPanel>().cover();
    const auto follow = [&](int64_t system) {
        panel.set_system(system);
        robot.seconds(0.5);
        for (Label* label : stage.all<Label>())
            if (text::starts(label->text(), tr("ui.asteroids.no_scope"))) robot.press(*label);
        return std::exchange(ways.shown, {});
    };
    colony({});
    EXPECT_EQ(follow(0), "colony");
    EXPECT_EQ(follow(3), "") << "nobody lives there";
}

TEST_F(Threats, HarvestersThatAreSwitchedOffArentMissing) {
    const Text missing = SpaceTexts::harvest_refusal("no_harvester").text;
    FleetLogic::add_ships("harvester_1", 2);
    FleetLogic::counts(FleetLogic::DISABLED).set("harvester_1", 2);
    EXPECT_NE(SpaceTexts::harvest_refusal("no_harvester").text, missing);
}

TEST_F(Threats, AChanceIsToldOnceScoutsHaveLooked) {
    const PirateLogic::Lair lair = PirateLogic::lairs().at(0);
    Sim::state().record("galaxy").ensure_list("known").append(lair.system);
    Sim::state().record("galaxy").set("current_system", lair.system);
    FleetLogic::add_ships("heavy_2", 12);
    FleetLogic::add_ships("scout", 6);
    auto& panel = stage.root().add<PiratePanel>(PiratePanel::System).cover();
    panel.set_system(lair.system);
    robot.seconds(0.5);
    EXPECT_FALSE(shows("Chance")) << "nobody has been there";
    ASSERT_TRUE(press("SendScouts"));
    EXPECT_FALSE(ReconLogic::missions().empty());

    pass(1000);
    robot.seconds(1.5);
    EXPECT_TRUE(shows("Chance"));

    ASSERT_TRUE(press("LairAttack"));
    auto* question = stage.root().find<NeonDialog>();
    ASSERT_TRUE(question) << "ships leave only after a question";
    EXPECT_TRUE(PirateLogic::replay().empty());
    question->close("ok");
    robot.seconds(0.5);
    EXPECT_FALSE(PirateLogic::replay().empty());

    pass(PirateLogic::replay().arrives() - Clock::base_seconds());
    PirateLogic::advance_replay();
    robot.seconds(1);
    EXPECT_FALSE(press("LairAttack"));
    pass(PirateLogic::replay().ends() - Clock::base_seconds());
    robot.seconds(1);
    EXPECT_TRUE(press("LairAttack")) << "nothing announces the end of a battle";
}

TEST_F(Threats, TheOrderToScoutsIsReadInTheNarrowCardsOfATablet) {
    stage.resize({820, 1180});
    stage.root().add<ReconBar>("lair:" + PirateLogic::lairs().at(0).id).rect({0, 0, 270, 400});
    robot.seconds(0.5);
    for (const Text& finding : unreadable_texts(stage)) ADD_FAILURE() << finding.c_str();
}

TEST_F(Threats, TheQuestionNamesWhoFliesAndNoStrengthThatNobodyKnows) {
    const Record ships{{"heavy_2", 12}};
    const Text guess = BattleQuestion::text({ships, {.guess = Battle::Guess::Stronger}});
    const Text known = BattleQuestion::text({ships, {.win = 1, .power_me = 120.4, .power_foe = 80}});
    EXPECT_NE(guess.view().find("×12"), std::string_view::npos);
    EXPECT_EQ(guess.view().find("120"), std::string_view::npos);
    EXPECT_NE(known.view().find("120"), std::string_view::npos);
}


// --- the room of the headquarters

namespace {

// The first clan that comes for a colony with something to lose.
struct Raided : Threats {
    PirateLogic::Raid raid;
    Node* room = nullptr;
    double metal = 0;

    ~Raided() override { ThreatLogic::reset_hooks(); }

    void expect_raid(double strength) {
        ThreatLogic::force_strength = strength;
        colony({"power_solar", "mine"}).key();
        Clock::skip(3 * 86400);                        // newcomers are left alone
        for (int64_t tries = 0; PirateLogic::inbound().empty() && tries < 2000; ++tries) let_it_pass(900);
        ASSERT_FALSE(PirateLogic::inbound().empty());
        raid = PirateLogic::inbound().front();
        hold("metal", 3000);
        room = &stage.root().add<ThreatsPanel>().cover();
        robot.seconds(0.7);
        metal = Sim::get_resource("metal");
    }

    void let_it_pass(double seconds) {
        pass(seconds);
        Economy::tick();
    }

    // What the log says of it; nothing when they never came.
    Record outcome() {
        const size_t before = FactionLogic::raid_log().size();
        hold("metal", metal);
        let_it_pass(raid.left + 60);
        return FactionLogic::raid_log().size() > before ? FactionLogic::raid_log(1).at(0).record() : Record();
    }
};

}


TEST_F(Raided, AFleetThatFightsBeatsThemOffAndMayStrikeBack) {
    FleetLogic::add_ships("heavy_3", 30);
    expect_raid(60);
    ASSERT_TRUE(press("Answer fight"));
    const Record fought = outcome();
    EXPECT_TRUE(fought.flag("won"));
    EXPECT_FALSE(fought.record("loot").empty()) << "a beaten raid pays";

    robot.seconds(1);
    Node* base = room->find<Node>("Base " + raid.faction);
    ASSERT_TRUE(base);
    auto* strike = base->find<Button>("Strike 100");
    ASSERT_TRUE(strike && strike->enabled()) << "the trail is warm";
    strike->press();
    EXPECT_FALSE(FactionLogic::active_task(FactionLogic::KIND_STRIKE).empty());
}

TEST_F(Raided, WhoEvacuatesLosesLittleAndNoShips) {
    expect_raid(4000);
    ASSERT_TRUE(press("Answer evac"));
    const Record left = outcome();
    EXPECT_TRUE(left.flag("evac"));
    EXPECT_LT(left.record("stolen").real("metal"), 0.1 * metal);
}

TEST_F(Raided, BehindShuttersNothingIsLost) {
    Sim::state().ensure_record("inventory").set("shield_planet_8h", 1);
    expect_raid(4000);
    ASSERT_TRUE(press("Answer shield"));
    EXPECT_TRUE(outcome().empty());
    EXPECT_EQ(Sim::state().record("inventory").whole("shield_planet_8h"), 0) << "that is what it cost";
}

TEST_F(Raided, ATruceThatWasPaidForKeepsThemAway) {
    expect_raid(4000);
    hold("energy", 3000);
    const Text clan = raid.faction;
    int64_t theirs = 1;
    while (FactionLogic::present(theirs, clan).empty()) ++theirs;
    auto& cards = stage.root().add<FactionCards>().cover();
    cards.set_system(theirs);
    robot.frames(2);
    auto* pay = cards.find<Node>("Faction " + clan)->find<Button>("Deal");
    ASSERT_TRUE(pay && pay->enabled());
    pay->press();
    EXPECT_TRUE(FactionLogic::is_truce(clan));
    EXPECT_LT(Sim::get_resource("metal"), metal);
    EXPECT_TRUE(outcome().empty());
}

TEST_F(Threats, HiredCrewsSayHowLongTheyStay) {
    const Text clan = "pirate_skarn";
    int64_t theirs = 1;
    while (FactionLogic::present(theirs, clan).empty()) ++theirs;
    auto& column = stage.root().add<Column>().cover();
    column.add<ThreatOutlook>();
    auto& cards = column.add<FactionCards>();
    cards.set_system(theirs);
    cards.lead_to("hire_mercs");
    for (const auto& [left, times] : {std::pair{"6:00:00", 1}, {"5:50:00", 2}}) {
        robot.seconds(1);
        const std::vector<Text> said = texts_in_sight(stage);
        EXPECT_EQ(std::count(said.begin(), said.end(), left), times) << left;
        FactionLogic::start_hire_mercs(clan);
        pass(600);
    }
}

TEST_F(Threats, CrewsAndShieldsThatAreGoneStandInNoList) {
    stage.root().add<ThreatOutlook>().cover();
    FactionLogic::start_hire_mercs("pirate_skarn");
    ShopLogic::add_item("shield_planet_8h");
    ShopLogic::use("shield_planet_8h");
    for (double hours : {6, 2}) {
        robot.seconds(1);
        pass(3600 * hours);
        robot.seconds(1);
        const std::vector<Text> said = texts_in_sight(stage);
        EXPECT_EQ(std::count(said.begin(), said.end(), "0:00"), 0) << hours;
    }
}

TEST_F(Raided, TurretsAreAskedForWhereTheRaidGoes) {
    while (FleetLogic::cp_free() > 0) FleetLogic::add_ships("heavy_1");
    ThreatLogic::force_defense = 1;
    expect_raid(4000);
    struct Colony : Node, LinkTarget {
        bool open_card(const Text&, const Text& id) override { return asked = id, true; }
        Text asked;
    };
    struct Ways : Navigator {
        Node* screen(const Text&) override { return colony; }
        Colony* colony = nullptr;
    } ways;
    ways.colony = &stage.root().add<Colony>();
    colony({"turret"});
    robot.seconds(0.5);
    for (Label* label : stage.all<Label>())
        if (text::starts(label->text(), tr("hubb.thr.prepare"))) robot.press(*label);
    robot.frames(5);
    EXPECT_EQ(ways.colony->asked, ThreatLogic::outlook().next.colony.key() + "/turret");
}

TEST_F(Threats, TheRoomStandsInAnEmptyGame) {
    auto& room = stage.root().add<ThreatsPanel>().cover();
    robot.seconds(1);
    EXPECT_TRUE(room.find<ThreatOutlook>()->visible());
}
