// The shipyard as a player uses it, without a display.
#include "base/text.h"
#include "base/translate.h"
#include "kit/widgets/NeonButton.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/research/ResearchLogic.h"
#include "screens/fleet/AsteroidPanel.h"
#include "screens/fleet/BattleReport.h"
#include "screens/fleet/ExpeditionCard.h"
#include "screens/fleet/ExpeditionReport.h"
#include "screens/fleet/FleetScreen.h"
#include "screens/fleet/FleetSummary.h"
#include "screens/fleet/ShipCard.h"
#include "screens/fleet/ShipTexts.h"
#include "screens/fleet/ShipView.h"
#include "screens/fleet/Shipyard.h"
#include "tests/pages/text_walk.h"
#include "tests/watching.h"

#include <algorithm>

namespace {

class InTheYard : public Watching {
protected:
    InTheYard() : Watching({1600, 3000}) {
        Sim::add_resource("metal", 5000);
        screen = &stage.root().add<FleetScreen>().cover();
        yard = screen->find<Shipyard>();
        robot.seconds(0.5);
    }

    bool press(const Text& ship, const char* what) {
        ShipCard* card = yard->card_of(ship);
        auto* button = card ? card->find<NeonButton>(what + ship) : nullptr;
        if (!button || !button->visible_in_tree() || !button->enabled()) return false;
        button->press();
        robot.seconds(0.5);
        return true;
    }

    FleetScreen* screen = nullptr;
    Shipyard* yard = nullptr;
};

}


TEST_F(InTheYard, AShipIsBuilt) {
    ASSERT_TRUE(press("scout", "Build "));
    EXPECT_EQ(FleetLogic::pending_count("scout"), 1);

    wall::pretend(1.9e9 + 3600);
    Clock::step(1);
    robot.seconds(0.5);
    EXPECT_EQ(FleetLogic::count("scout"), 1);
}

TEST_F(InTheYard, EachOfSeveralQuickPressesOrdersAShipAlthoughTheFirstMovesTheCard) {
    stage.resize({2560, 1440});                        // all of it is seen, and nothing scrolls
    robot.seconds(0.5);
    const Vec2 at = yard->card_of("scout")->order().window_rect().center();
    for (int ships = 1; ships <= 3; ++ships) {
        robot.press(at);
        robot.seconds(0.3);
        EXPECT_EQ(FleetLogic::pending_count("scout"), ships);
    }
    EXPECT_FALSE(screen->find<ShipDossier>());

    robot.seconds(0.5);
    robot.press(at);
    EXPECT_TRUE(screen->find<ShipDossier>()) << "what lies there now is pressed on purpose";
}

TEST_F(InTheYard, OnAPhoneTheButtonStaysBelowAFingerThatOrdersSeveralShips) {
    stage.resize({390, 844});
    robot.seconds(0.5);
    auto& order = yard->card_of("scout")->order();
    order.above<Scroll>()->reveal(order);
    robot.seconds(0.5);
    const Vec2 at = order.window_rect().center();
    for (int ships = 1; ships <= 3; ++ships) {
        robot.press(at);
        robot.seconds(2);
        EXPECT_EQ(FleetLogic::pending_count("scout"), ships);
    }
}

TEST_F(InTheYard, OneOrderShinesThatOfTheChosenShipIfItCanBeGiven) {
    EXPECT_TRUE(UiKit::is_cta(yard->card_of("scout")->order()));
    yard->show_tab("mining");
    robot.seconds(0.5);
    EXPECT_TRUE(UiKit::is_cta(yard->card_of("collector")->order()));

    yard->show_tab("recon");
    yard->choose("recon_3");
    robot.seconds(0.5);
    EXPECT_TRUE(UiKit::is_cta(yard->card_of("scout")->order())) << "the chosen one is out of reach";
}

TEST_F(InTheYard, AnEmptyHangarLeadsToTheFirstShip) {
    screen->find<NeonButton>("FirstShip")->press();
    robot.seconds(0.5);
    EXPECT_TRUE(screen->find<ShipDossier>());
    FleetLogic::add_ships("scout", 1);
    robot.seconds(0.5);
    EXPECT_FALSE(screen->find<NeonButton>("FirstShip")->visible());
}

TEST_F(InTheYard, AllOfTheHangarIsInSightWhenAPhoneIsLaidOnItsSide) {
    stage.resize({390, 844});
    for (const char* ship : {"scout", "recon_2", "collector", "heavy_1", "heavy_2", "agile_1", "agile_2"}) FleetLogic::add_ships(ship);
    robot.seconds(0.5);
    stage.resize({844, 390});
    robot.seconds(0.5);
    const auto* hangar = screen->find<FleetSummary>();
    for (const ShipView* ship : stage.all<ShipView>())
        EXPECT_TRUE(!hangar->contains(*ship) || ship->window_rect().right() <= hangar->window_rect().right() + 1);
}

TEST_F(InTheYard, AnExpeditionLeavesWithWhoeverIsThere) {
    yard->show_tab("expedition");
    robot.seconds(0.5);
    auto* send = screen->find<ExpeditionCard>()->find<NeonButton>("Send");
    EXPECT_FALSE(send->enabled()) << "nobody is there to go";

    FleetLogic::add_ships("scout", 2);
    robot.seconds(0.5);
    send = screen->find<ExpeditionCard>()->find<NeonButton>("Send");
    ASSERT_TRUE(send->enabled());
    send->press();
    robot.seconds(0.5);
    EXPECT_EQ(ExpeditionLogic::active().size(), 1);
    EXPECT_EQ(FleetLogic::away("scout"), 1);
    EXPECT_FALSE(screen->find<ExpeditionCard>()->find<NeonButton>("Send")->enabled()) << "one group for each place";
}

TEST_F(InTheYard, ExpeditionsAreShownAsTheyWouldGoNow) {
    auto far_goal = [] {
        int64_t index = 0;
        while (index < ExpeditionLogic::target_count() && !ExpeditionLogic::nav_locked(index)) ++index;
        return index;
    };
    for (int day = 1; far_goal() == ExpeditionLogic::target_count(); ++day) {
        wall::pretend(1.9e9 + day * 86400);
        Clock::step(1);
    }
    const size_t far = size_t(far_goal());
    FleetLogic::add_ships("scout", 1);
    yard->show_tab("expedition");
    auto can_go = [&] {
        robot.seconds(0.5);
        return screen->find<ExpeditionCard>()->parent()->children<ExpeditionCard>()[far]->find<NeonButton>("Send")->enabled();
    };
    EXPECT_FALSE(can_go());
    Sim::state().record("galaxy").set("nav_floor", 3);
    Sim::state_changed("research");
    EXPECT_TRUE(can_go());
}

TEST_F(InTheYard, ALinkOpensTheDossierOfAShipAndEscapeClosesIt) {
    EXPECT_FALSE(screen->open_card("ship", "ark"));
    ASSERT_TRUE(screen->open_card("ship", "heavy_2"));
    robot.seconds(0.5);
    EXPECT_TRUE(yard->card_of("heavy_2")) << "its tab is shown behind";
    ASSERT_TRUE(screen->find<ShipDossier>());

    robot.key(Keys::Escape);
    robot.seconds(1);
    EXPECT_FALSE(screen->find<ShipDossier>());
}

TEST_F(InTheYard, CardAndDossierTellWhatAShipGathersSinceResearch) {
    ASSERT_TRUE(screen->open_card("ship", "collector_5"));
    robot.seconds(0.5);
    ASSERT_TRUE(ResearchLogic::complete("cyb_drones"));
    robot.seconds(0.5);
    const auto chips = stage.all<Chip>();
    const auto labels = stage.all<Label>();
    EXPECT_TRUE(std::any_of(chips.begin(), chips.end(), [](Chip* chip) { return chip->content().value == "+7.2"; }));
    for (const char* each : {"Metal +7.2", "Metal ×432"})              // minute, hour
        EXPECT_TRUE(std::any_of(labels.begin(), labels.end(), [&](Label* label) { return text::has(label->text(), each); })) << each;
}

TEST_F(InTheYard, LongNamesOfTradesCanBeReadOnAPhoneOnItsSide) {
    translations::set_locale("pt");
    stage.resize({640, 360});
    screen->free();
    stage.root().add<FleetScreen>().cover();
    robot.seconds(0.5);
    for (const Text& finding : too_small_for_phones(stage)) ADD_FAILURE() << finding.c_str();
    translations::set_locale("en");
}

TEST(ShipTexts, APercentSignStaysWithItsNumber) {
    for (const auto& [language, value] : {std::pair("en", "−5 %"), {"tr", "−%5"}}) {
        translations::set_locale(language);
        const ShipTexts::Facts facts = ShipTexts::effects("scout");
        auto is_it = [value = value](const ShipTexts::Fact& fact) { return fact.value == value; };
        EXPECT_TRUE(std::any_of(facts.begin(), facts.end(), is_it)) << language;
    }
}

TEST_F(InTheYard, LinksLeadToAsteroidsAndToTheTabOfATrade) {
    stage.resize({1200, 700});
    robot.frames(3);
    ASSERT_TRUE(screen->open_card("part", "asteroids"));
    robot.seconds(1);
    EXPECT_LE(screen->find<AsteroidPanel>()->window_rect().bottom(), screen->height()) << "it is in sight";
    FleetLogic::add_ships("scout", 2);
    ASSERT_TRUE(screen->open_card("part", "expedition"));
    robot.seconds(1);
    const Rect send = screen->find<ExpeditionCard>()->find<NeonButton>("Send")->window_rect();
    EXPECT_TRUE(screen->window_rect().has(send.center())) << "the order is in sight";

    Sim::add_resource("he3", 100);
    ASSERT_FALSE(ExpeditionLogic::send(0, ExpeditionLogic::auto_group()).empty());
    Clock::skip(86400);
    ASSERT_TRUE(screen->open_card("part", "report"));
    robot.seconds(1);
    ASSERT_TRUE(screen->find<ExpeditionReport>());
    EXPECT_TRUE(screen->window_rect().has(screen->find<ExpeditionReport>()->window_rect().center())) << "what came of it";
}

TEST_F(InTheYard, ALinkOpensTheReportOfTheLastBattle) {
    FleetLogic::add_ships("heavy_1", 2);
    const Record pirate = {{"pirate_agile_1", Record{{"n", 1}, {"atk", 1}, {"hull", 5}, {"line", "agile"}}}};
    BattleLogic::fight(pirate);
    robot.frames(2);
    ASSERT_FALSE(screen->find<BattleReport>());
    ASSERT_TRUE(screen->open_card("part", "battle"));
    robot.frames(3);
    ASSERT_TRUE(screen->find<BattleReport>());
    EXPECT_TRUE(screen->find<BattleReport>()->visible_in_tree());
    EXPECT_GT(screen->find<BattleReport>()->width(), screen->width() / 2) << "both sides have room beside each other";
}
