// From the lobby into a running game, as a player walks, without a display.
#include "base/clock.h"
#include "base/files.h"
#include "base/preferences.h"
#include "base/text.h"
#include "kit/audio/AudioHub.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/HoldButton.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/LegendWindow.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "kit/widgets/RadialMenu.h"
#include "platform/input/Robot.h"
#include "platform/widgets/Choice.h"
#include "platform/widgets/TextField.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/bots/BotWorld.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Loc.h"
#include "rules/core/Sim.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/economy/ResSources.h"
#include "rules/events/EventLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/profile/AvatarLogic.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/research/ResearchLogic.h"
#include "screens/achievements/AchievementToasts.h"
#include "screens/cyber/CyberLegend.h"
#include "screens/economy/StoragePanel.h"
#include "screens/events/ChoiceButton.h"
#include "screens/events/EventDialog.h"
#include "screens/fleet/BattleReport.h"
#include "screens/hub/HubScreen.h"
#include "screens/main/MainScreen.h"
#include "screens/main/Screens.h"
#include "screens/npc/FirstContactDialog.h"
#include "screens/npc/NpcEventDialog.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/tutorial/Codex.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/profile/ProfileSheets.h"
#include "screens/shop/GoodsView.h"
#include "screens/story/ChapterReader.h"
#include "screens/system/SystemScreen.h"
#include "screens/system/cards/StarWorks.h"
#include "screens/system/map/MapWindow.h"
#include "screens/system/map/SystemMap.h"
#include "screens/tutorial/CodexSheet.h"
#include "screens/tutorial/PlanetGuide.h"
#include "screens/tutorial/SettingsPanel.h"
#include "screens/tutorial/TipBlock.h"
#include "screens/tutorial/TourOverlay.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/text_walk.h"

#include <gtest/gtest.h>

namespace {

struct Shell : testing::Test {
    std::unique_ptr<Stage> stage;
    std::unique_ptr<Robot> robot;
    Handle<MainScreen> main;

    void SetUp() override {
        Loc::set_locale("en");
        Sim::new_game(214);
    }

    void TearDown() override {
        stage.reset();
        DebugArgs::set({});
        ToastHub::clock_override = -1;
    }

    void start(const List& switches = {}) {
        DebugArgs::set(switches);
        robot.reset();
        stage = std::make_unique<Stage>();
        stage->resize({1280, 720});
        robot = std::make_unique<Robot>(*stage);
        main = &stage->root().add<MainScreen>(nullptr);
        robot->frames(3);
    }

    template <class T> T* with_text(const char* text) {
        for (T* node : stage->all<T>())
            if (node->visible_in_tree() && node->text() == text) return node;
        return nullptr;
    }
};

}

TEST_F(Shell, TheWayIn) {
    start();
    ASSERT_TRUE(robot->find<Lobby>());
    EXPECT_TRUE(main->modal_open());
    EXPECT_FALSE(robot->find<Hud>()) << "the game waits behind the lobby";

    auto* enter = with_text<NeonButton>("New game");
    ASSERT_TRUE(enter);
    robot->press(*enter);
    robot->seconds(1);
    EXPECT_FALSE(robot->find<Lobby>());
    EXPECT_TRUE(robot->find<Hud>());

    robot->seconds(1);
    ASSERT_TRUE(robot->find<TourOverlay>()) << "a newcomer is shown around";
    robot->press(*with_text<NeonButton>("Skip"));
    robot->seconds(1);
    EXPECT_FALSE(robot->find<TourOverlay>());
    EXPECT_EQ(main->current_screen(), "system");
    EXPECT_FALSE(TipLogic::tour_due());
}

TEST_F(Shell, ANewGameBeginsWhenItIsEntered) {
    wall::pretend(wall::now());
    start();
    wall::advance(9 * 3600);                           // the lobby stayed open over night
    Clock::catch_up();
    robot->press("Play");
    robot->seconds(3);
    EXPECT_TRUE(robot->find<TourOverlay>());
    EXPECT_LT(Clock::base_seconds(), 60);

    main->open_lobby();
    wall::advance(2 * 3600);
    Clock::catch_up();
    EXPECT_GT(Clock::base_seconds(), 3600) << "from then on it goes on there, too";
}

TEST_F(Shell, TheWayInIsSeenAtOnceInEveryWindow) {
    start();
    for (Vec2 window : {Vec2{390, 844}, Vec2{844, 390}, Vec2{667, 375}, Vec2{800, 500}, Vec2{1366, 650}, Vec2{1920, 1080}}) {
        stage->resize(window);
        robot->frames(3);
        for (const char* name : {"Play", "Nick"}) {
            Node* button = robot->find(name);
            ASSERT_TRUE(button);
            const Rect all = button->window_rect(false), seen = all.clipped({Vec2(), stage->size()});
            EXPECT_TRUE(seen.size() == all.size()) << name << " at " << window.x << "×" << window.y;
        }
    }
}

TEST_F(Shell, TheWayBackEndsTheTour) {
    start();
    robot->press(*with_text<NeonButton>("New game"));
    robot->seconds(2);
    ASSERT_TRUE(robot->find<TourOverlay>());
    const Text shown = main->current_screen();
    robot->key('6');
    robot->key(Keys::Tab);
    EXPECT_EQ(main->current_screen(), shown) << "nobody leaves the tour unseen";
    EXPECT_TRUE(robot->find<TourOverlay>()->contains(*stage->focused()));
    robot->key(Keys::Back);
    robot->seconds(1);
    EXPECT_FALSE(robot->find<TourOverlay>());
    EXPECT_EQ(main->current_screen(), "system");
}

TEST_F(Shell, OnAPhoneTheTourLightsUpThePlanetsThatItSpeaksOf) {
    start(List::of("--no-start"));
    stage->resize({390, 844});
    robot->seconds(1);
    auto* tour = robot->find<TourOverlay>();
    ASSERT_TRUE(tour);
    for (int step = 1; step < 4; ++step) tour->next();
    robot->seconds(1);
    const auto* map = robot->find<SystemMap>();
    const Rect lit = tour->children().front()->window_rect();
    for (int64_t body = 0; body < int64_t(map->bodies().size()); ++body) {
        const MapSpot spot = map->body_screen(body);
        EXPECT_TRUE(!spot.shown() || lit.has(map->window_rect().position() + spot.at)) << body;
    }
}

TEST_F(Shell, TheStripLeadsToTheNextStep) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start", "--screen=colony"));
    robot->seconds(1);
    auto* strip = robot->find<TipBlock>();
    ASSERT_TRUE(strip);
    EXPECT_EQ(strip->mode(), TipBlock::Full);
    strip->act();
    robot->seconds(1);
    EXPECT_EQ(main->current_screen(), "system");

    Record here = SystemGen::ensure(GalaxyLogic::current_index());
    here.set("scanned", true);
    robot->seconds(2);
    EXPECT_EQ(MissionLogic::progress().step, 2) << "done, and on to the next";
    strip->set_collapsed(true);
    robot->seconds(1);
    EXPECT_LT(strip->height(), 40);
    TipLogic::set_collapsed(false);
}

TEST_F(Shell, TheStripGivesWayOnASmallPhoneOnceTheScreenIsPressed) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start", "--screen=research"));
    for (Vec2 window : {Vec2{844, 340}, Vec2{390, 844}}) {
        stage->resize(window);
        robot->seconds(1);
        auto* strip = robot->find<TipBlock>();
        ASSERT_TRUE(strip);
        EXPECT_EQ(strip->mode(), TipBlock::Strip) << "turned, it leaves the room to the screen";
        strip->set_collapsed(false);
        robot->seconds(1);
        robot->press(strip->window_rect().center());
        EXPECT_EQ(strip->mode(), TipBlock::Full) << "it is being read";
        EXPECT_GE(robot->find<SignButton>()->width(), std::floor(UiKit::for_thumb())) << "with buttons for a thumb";
        robot->press(main->screen("research")->window_rect().center());
        EXPECT_EQ(strip->mode(), window.y < 700 ? TipBlock::Strip : TipBlock::Full);
    }
    for (Vec2 window : {Vec2{844, 340}, Vec2{390, 844}}) {
        stage->resize(window);
        robot->seconds(1);
    }
    EXPECT_EQ(robot->find<TipBlock>()->mode(), TipBlock::Full) << "turned back, it is as the player left it";
    TipLogic::set_collapsed(false);
}

TEST_F(Shell, WhatGuidesNewcomersCanBeReadOnAPhoneThatWasFolded) {
    start(List::of("--no-start"));
    for (Vec2 window : {Vec2{820, 1180}, Vec2{390, 844}}) {
        stage->resize(window);
        robot->seconds(1);
    }
    ASSERT_TRUE(robot->find<TourOverlay>());
    for (const Text& finding : too_small_for_phones(*stage)) ADD_FAILURE() << finding.c_str();
    robot->find<TourOverlay>()->skip();
    robot->seconds(1);
    ASSERT_EQ(robot->find<TipBlock>()->mode(), TipBlock::Full);
    for (const Text& finding : too_small_for_phones(*stage)) ADD_FAILURE() << finding.c_str();
}

TEST_F(Shell, ALowPhoneShowsAllOfALongTaskWhenAsked) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    stage->resize({640, 280});
    robot->seconds(1);
    auto* strip = robot->find<TipBlock>();
    strip->set_collapsed(false);
    robot->seconds(1);
    const float before = strip->height();
    ASSERT_TRUE(robot->press("Show all"));
    robot->seconds(1);
    EXPECT_GT(strip->height(), before);
}

TEST_F(Shell, ALanguageWhoseTextsAreStillToComeTakesNoRoomFromThePage) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    stage->resize({390, 844});
    robot->seconds(1);
    const auto usual = std::exchange(Loc::send_for, [](const std::string&, const std::function<void()>&) {});
    auto* language = robot->find<Choice>("LocaleButton");
    const float width = language->width();
    language->grab_focus();
    for (int key : {Keys::Enter, Keys::Down, Keys::Enter}) robot->key(key);
    robot->seconds(1);
    EXPECT_EQ(language->text(), "ZH");
    EXPECT_EQ(language->width(), width);
    Loc::send_for = usual;
    Loc::set_locale("en");
}

TEST_F(Shell, AScreenThatIsStillBeingBuiltSaysSoInEveryLanguage) {
    start(List::of("--no-start"));
    robot->seconds(1);
    main->show_screen("cellar");
    for (const char* language : {"en", "de"}) {
        Loc::set_locale(language);
        robot->seconds(1);
        auto* page = robot->find<Center>(Screens::PLACEHOLDER);
        ASSERT_TRUE(page) << language;
        EXPECT_TRUE(text::has(page->find<Label>()->text(), tr("ui.placeholder"))) << language;
        EXPECT_EQ(main->current_screen(), "cellar");
    }
}

TEST_F(Shell, ANewGameOverASavedOneAsksFirst) {
    ASSERT_TRUE(Sim::save());
    int64_t seed = Sim::seed();
    start();
    auto* fresh = with_text<NeonButton>("New game");
    ASSERT_TRUE(fresh);
    robot->press(*fresh);
    robot->frames(30);
    auto* hold = robot->find<HoldButton>();
    ASSERT_TRUE(hold);

    robot->press(*hold);
    robot->frames(5);
    EXPECT_EQ(Sim::seed(), seed) << "a tap is not enough";
    robot->key(Keys::Escape);
    robot->seconds(1);
    EXPECT_EQ(Sim::seed(), seed);
    EXPECT_TRUE(robot->find<Lobby>());
}

TEST_F(Shell, AtHomePlayersHaveANameAFaceAndAWorld) {
    TipLogic::set_tour_done(true);
    start();
    robot->press("Nick");
    robot->frames(2);
    EXPECT_TRUE(stage->typing()) << "one can write at once";
    robot->frames(30);
    robot->type("Al");
    robot->press(*with_text<NeonButton>("Save"));
    EXPECT_TRUE(robot->find<NickSheet>()) << "too short";
    robot->type("m");
    robot->press(*with_text<Label>("Your name"));
    stage->resize({1280, 700});
    robot->seconds(1);
    EXPECT_FALSE(stage->typing()) << "a phone's keyboard may go";
    robot->press(*robot->find<TextField>("Nick"));
    robot->key(Keys::End);
    robot->type("a");
    robot->press(*with_text<NeonButton>("Save"));
    robot->seconds(1);
    EXPECT_FALSE(robot->find<NickSheet>());
    EXPECT_TRUE(with_text<Label>("Alma"));

    robot->press("Avatar");
    robot->frames(30);
    robot->press("f");
    robot->frames(30);
    robot->press("f07");
    robot->key(Keys::Escape);
    robot->seconds(1);
    EXPECT_EQ(AvatarLogic::current(), "f07");

    const int64_t seed = Sim::seed();
    robot->press(*with_text<NeonButton>("New game"));
    robot->seconds(1);
    EXPECT_FALSE(robot->find<Lobby>());
    main->open_lobby();
    robot->seconds(1);
    robot->press("World");
    robot->frames(30);
    robot->press("largo");
    robot->seconds(1);
    EXPECT_EQ(ProfileLogic::server_id(), "largo");
    EXPECT_TRUE(robot->find<NeonToast>());
    EXPECT_NE(Sim::seed(), seed);
    EXPECT_TRUE(with_text<NeonButton>("New game")) << "nobody has played here yet";

    ProfileLogic::change_server("andante");
    robot->frames(3);
    robot->press("WatchCard");
    robot->seconds(1);
    EXPECT_EQ(Sim::seed(), seed);
    EXPECT_EQ(main->current_screen(), "chat");
}

TEST_F(Shell, HalfATabletHasRoomForAllOfTheLobby) {
    start();
    stage->resize({717, 512});
    robot->seconds(1);
    for (const Text& finding : out_of_reach(*stage)) ADD_FAILURE() << finding.c_str();
}

TEST_F(Shell, TheBarsOfTabletsSuitEyesAndThumbs) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    stage->resize({884, 1104});
    main->show_screen("chat");
    robot->seconds(1);
    for (const Text& finding : too_small_for_phones(*stage)) ADD_FAILURE() << finding.c_str();
}

// The keyboard may be put away with the device's own button, and the field goes on waiting for letters.
TEST_F(Shell, AKeyboardOnTheScreenTakesTheBarsAndNothingElse) {
    struct Device { Vec2 window; float above_keyboard; };
    TipLogic::set_tour_done(true);
    const Device devices[] = {{{768, 1024}, 650}, {{820, 1180}, 760}, {{1024, 1366}, 980}, {{1024, 768}, 300},
                              {{360, 520}, 270}, {{740, 310}, 150}};
    for (const Device& device : devices) {
        stage.reset();
        start(List::of("--no-start"));
        stage->resize(device.window);
        robot->seconds(1);
        main->show_screen("chat");
        robot->seconds(1);
        const auto* field = robot->find<TextField>("Input");
        ASSERT_TRUE(field) << device.window.x;
        robot->touch(0, field->rect_on_screen().center());
        robot->lift(0);
        robot->type("Hello");
        for (bool covered : {true, false}) {
            stage->resize({device.window.x, covered ? device.above_keyboard : device.window.y});
            robot->seconds(1);
            EXPECT_TRUE(stage->typing() && robot->find<TextField>("Input") == field) << device.window.x;
            EXPECT_EQ(field->rect_on_screen(), field->window_rect()) << device.window.x;
            EXPECT_EQ(bool(robot->find<NavBar>()), !covered) << device.window.x;
        }
        stage->resize({device.window.x, device.above_keyboard});       // a browser's window on a desktop
        robot->seconds(1);
        main->show_screen("hub");
        robot->seconds(1);
        EXPECT_TRUE(robot->find<NavBar>()) << device.window.x;
    }
}

// The press takes the focus, and for as long as the finger stays the keyboard does, too.
TEST_F(Shell, WhatIsPressedAboveAKeyboardStaysBelowTheFinger) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    stage->resize({390, 844});
    main->show_screen("chat");
    robot->seconds(1);
    auto touch = [&](const char* name) {
        robot->touch(0, robot->find(name)->window_rect().center());
        robot->lift(0);
    };
    touch("Input");
    for (Vec2 above_keyboard : {Vec2{390, 504}, Vec2{844, 180}}) {
        stage->resize(above_keyboard);
        robot->seconds(1);
        const Handle<Node> send = robot->find("Send");
        const Vec2 finger = send->window_rect().center();
        robot->touch(0, finger);
        robot->seconds(0.9);
        EXPECT_TRUE(send && send->window_rect().has(finger)) << above_keyboard.x;
        robot->lift(0);
        touch("Input");
    }
}

TEST_F(Shell, WhoTurnsATabletGoesOnWithWhatHeWasDoing) {
    late_game::build();
    start(List::of("--no-start"));
    stage->resize({820, 1180});
    main->show_screen("chat");
    robot->seconds(0.5);
    ASSERT_TRUE(robot->press("Input"));
    robot->type("half a thou");
    const Text colony = ColonyLogic::keys().at(1).key();
    const Destination places[] = {
        {"colony", "colony", colony}, {"colony", "cell", colony + "/" + ColonyLogic::colony(Place::of(colony)).buildings[0].at.key()},
        {"colony", "menu", colony + "/defense/2,1"}, {"colony", "menu", colony + "/depot"}, {"research", "tech", "eng_frames"},
        {"research", "section", "biocode"}, {"ship", "coats", "linen"}, {"ship", "coats", "manta"}, {"galaxy", "system", "5"},
        {"galaxy", "galaxy", "g_low_lamp"}, {"system", "body", "5:0"}, {"fleet", "ship", "scout"}};
    for (const Destination& place : places) {
        Navigator::go(place);
        robot->seconds(0.5);
        stage->resize({stage->pixels().y, stage->pixels().x});
        robot->seconds(0.5);
        EXPECT_EQ(dynamic_cast<LinkTarget*>(main->screen(place.screen))->here(), place) << place.card.c_str();
    }
    main->show_screen("chat");
    robot->frames(2);
    EXPECT_EQ(robot->find<TextField>("Input")->text(), "half a thou");
}

TEST_F(Shell, WhoTurnsATabletElsewhereComesBackToTheSameColony) {
    late_game::build();
    start(List::of("--no-start"));
    stage->resize({820, 1180});
    robot->frames(2);
    const Destination there = {"colony", "colony", ColonyLogic::keys().at(1).key()};
    Navigator::go(there);
    robot->seconds(0.5);
    main->show_screen("fleet");
    stage->resize({1180, 820});
    robot->seconds(0.5);
    main->show_screen("colony");
    robot->seconds(0.5);
    EXPECT_EQ(dynamic_cast<LinkTarget*>(main->screen("colony"))->here(), there);
}

TEST_F(Shell, WhoTurnsATabletAtHeadquartersCanStillGoBackToTheLastSection) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    for (const char* section : {"power", "shop"}) {
        Navigator::open_hub(section);
        robot->seconds(0.5);
    }
    stage->resize({820, 1180});
    robot->seconds(0.5);
    EXPECT_TRUE(robot->press(*robot->find<HubRoom>()->find<Button>()));
    EXPECT_EQ(robot->find<HubScreen>()->current_section(), "power");
}

TEST_F(Shell, WhatWasOpenedOnAPageStaysOpenWhenATabletIsTurnedElsewhere) {
    late_game::build();
    start(List::of("--no-start"));
    struct { const char *screen, *press, *shows; } pages[] = {
        {"fleet", "Tab expedition", "Odds"}, {"fleet", "LastBattle", "▾ Last battle"}, {"ship", "Granary", "Send k2"},
        {"ship", "Workshop", "Craft diamond"}};
    for (const auto& [screen, press, shows] : pages) {
        main->show_screen(screen);
        robot->seconds(0.5);
        EXPECT_FALSE(robot->find(shows)) << shows;
        dynamic_cast<Button*>(robot->find(press))->press();
        robot->seconds(0.5);
        EXPECT_TRUE(robot->find(shows)) << shows;
        main->show_screen("chat");
        stage->resize({stage->pixels().y, stage->pixels().x});
        robot->seconds(0.5);
        main->show_screen(screen);
        robot->seconds(0.5);
        EXPECT_TRUE(robot->find(shows)) << shows;
    }

    Sim::new_game(215);
    late_game::build();
    for (const auto& [screen, press, shows] : pages) {
        main->show_screen(screen);
        robot->seconds(0.5);
        EXPECT_FALSE(robot->find(shows)) << shows << " in another game";
    }
}

TEST_F(Shell, WhoTurnsATabletStillHasTheBuildingInHand) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place({0, 0});
    const Destination site = {"colony", "site", ColonyLogic::found({0, 0}, true).key() + "/power_solar"};
    Navigator::go(site);
    robot->seconds(0.5);
    stage->resize({720, 1280});
    robot->seconds(0.5);
    EXPECT_EQ(dynamic_cast<LinkTarget*>(main->screen("colony"))->here(), site);
    EXPECT_TRUE(robot->find("here"));
}

TEST_F(Shell, WhoTurnsATabletWhileHeWritesWritesOn) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    const std::pair<Destination, const char*> fields[] = {
        {{"chat", "peer", SocialLogic::captains()[0].id}, "Input"}, {{"chat", "channel", "global"}, "Input"},
        {{"chat", "channel", "friends"}, "Search"}, {{"united"}, "Name"}};
    for (const auto& [place, field] : fields) {
        Navigator::go(place);
        robot->seconds(0.5);
        ASSERT_TRUE(robot->press(field)) << place.screen.c_str();
        robot->type("Night");
        stage->resize({stage->pixels().y, stage->pixels().x});
        robot->seconds(0.5);
        robot->type("s");
        EXPECT_EQ(robot->find<TextField>(field)->text(), "Nights") << place.screen.c_str();
    }
}

TEST_F(Shell, WhatAsksThePlayerWaitsForHisAnswerWhenTheDeviceIsTurned) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    for (Vec2 window : {Vec2{390, 844}, Vec2{820, 1180}}) {
        stage->resize(window);
        robot->frames(2);
        Navigator::open_hub("shop");
        robot->seconds(1);
        const int64_t owned = ShopLogic::owned("skip_build_15m");
        Sim::add_resource("dark_matter", 1);
        main->screen("hub")->find<NeonButton>("buy:skip_build_15m")->press();
        robot->seconds(0.5);
        stage->resize({window.y, window.x});
        robot->seconds(1);
        ASSERT_TRUE(robot->press("Pay 1 dark matter")) << window.x;
        robot->seconds(1);
        EXPECT_EQ(ShopLogic::owned("skip_build_15m"), owned + 1) << window.x;
    }
}

TEST_F(Shell, LinksOfAWindowLeadToTheirCardWhenTheDeviceWasTurnedBelowIt) {
    late_game::build();
    start(List::of("--no-start"));
    ReqLink::open_resource(*main, "metal");
    robot->seconds(0.5);
    stage->resize({820, 1180});
    robot->seconds(0.5);
    const Destination tech = {"research", "tech", "eng_frames"};
    Sheet::leave_all();
    Navigator::go(tech);
    robot->seconds(1);
    EXPECT_EQ(dynamic_cast<LinkTarget*>(main->screen("research"))->here(), tech);
}

TEST_F(Shell, WhatFillsTheScreenCanBeReadOnAFoldedPhone) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    const std::function<void()> open[] = {[this] { NeonToast::push(*main, {.text = "Somebody has come"}); },
                                          [this] { AchievementToasts::present(*main, List::of("never_home")); },
                                          [this] { GoodsView::show_gains(*main, "shop.gift_box", "Found", {.items = {{"haste_1h", 1}}}); },
                                          [] { Navigator::go({"ship", "coats", "vessa"}); }, [this] { StarWorks::open(*main, 0); },
                                          [this] { ChapterReader::open(*main, StoryLogic::chapters()[0]); },
                                          [this] { CyberLegend::open(*main); }};
    for (const auto& fill : open) {
        stage->resize({1280, 720});
        robot->seconds(0.5);
        fill();
        robot->seconds(0.5);
        stage->resize({390, 844});
        robot->seconds(1);
        for (const Text& finding : too_small_for_phones(*stage)) ADD_FAILURE() << finding.c_str();
        const auto* title = with_text<Label>("Around the star");
        EXPECT_TRUE(!title || title->height() < 2 * title->style().size) << "one line is enough";
    }
}

// Letters differ by a unit then. A voice that reads would fall silent, and a phone's keyboard may go with its field.
TEST_F(Shell, WhatIsReadOrWrittenStaysWhenAPhoneIsTurned) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    stage->resize({360, 800});
    robot->seconds(1);
    main->add<SettingsPanel>();
    robot->seconds(0.5);
    const Handle<TextField> field = robot->find<TextField>("GiftInput");
    field->grab_focus();
    stage->resize({800, 360});
    robot->seconds(0.5);
    EXPECT_TRUE(field);
    const Handle<ChapterReader> chapter = &ChapterReader::open(*main, StoryLogic::chapters()[0]);
    stage->resize({360, 800});
    robot->seconds(0.5);
    EXPECT_TRUE(chapter);
}

// Whatever was open in one world means nothing in the other.
TEST_F(Shell, EveryScreenIsLeftForAnotherWorld) {
    late_game::build();
    start(List::of("--no-start"));
    main->show_screen("body");
    robot->seconds(0.5);
    for (Text screen : Screens::order()) {
        main->show_screen(screen);
        robot->seconds(0.2);
        main->open_lobby();
        robot->seconds(0.5);
        const Text there = ProfileLogic::server_id() == "largo" ? "andante" : "largo";
        EXPECT_EQ(ProfileLogic::change_server(there), "") << screen.c_str();
        robot->seconds(0.2);
        robot->press(*robot->find<NeonButton>("Play"));
        robot->seconds(0.5);
        EXPECT_FALSE(robot->find<Lobby>()) << screen.c_str();
        EXPECT_TRUE(Sim::save());
    }
}

TEST_F(Shell, ANewGameBeginsAtItsStar) {
    start(List::of("--no-start"));
    main->show_screen("hub");
    Sim::new_game(1);
    robot->frames(3);
    EXPECT_EQ(main->current_screen(), "system");
}

TEST_F(Shell, LettersOfTheLastGameAreNotOpenInAnother) {
    start(List::of("--no-start"));
    Navigator::go({"chat", "peer", BotWorld::online_at(wall::now()).at(0).id});
    robot->seconds(0.5);
    Sim::new_game(1);
    robot->frames(3);
    main->show_screen("chat");
    robot->seconds(0.5);
    EXPECT_EQ(SocialLogic::open_peer, "");
}

// Whatever waits to be told waits for the lobby to close, and isn't told in another game.
TEST_F(Shell, NewsStayWithTheirGame) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    main->open_lobby();
    AchievementToasts::present(*main, List::of("never_home"));
    robot->seconds(1);
    EXPECT_FALSE(robot->find(AchievementLogic::name_of("never_home")));
    robot->press(*robot->find<NeonButton>("Play"));
    robot->seconds(2);
    Node* card = robot->find(AchievementLogic::name_of("never_home"));
    ASSERT_TRUE(card);
    EXPECT_GT(card->width(), 200);

    main->open_lobby();
    AchievementToasts::present(*main, List::of("many_roofs"));
    ToastHub::shared->submit({.title = "Old news", .important = true});
    EXPECT_EQ(ProfileLogic::change_server("largo"), "");
    EXPECT_EQ(ToastHub::shared->pending_count(), 0);
    robot->press(*robot->find<NeonButton>("Play"));
    robot->seconds(2);
    EXPECT_FALSE(robot->find(AchievementLogic::name_of("many_roofs")));
}

TEST_F(Shell, OnUprightTabletsNewNamesAndNoticesTakeTurns) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    stage->resize({820, 1180});
    robot->seconds(1);
    const Text name = AchievementLogic::name_of("never_home");
    for (double until_name : {0.0, 2.0}) {
        ToastHub::clock_override = 1000 * (until_name + 1);
        ToastHub::shared->submit({.text = "Raid", .priority = ToastHub::TIER_ALERT});
        bool told = false, named = false;
        for (double time = 0; time < 15; time += 0.1) {
            if (std::fabs(time - until_name) < 0.05) AchievementToasts::present(*main, List::of("never_home"));
            ToastHub::clock_override = 1000 * (until_name + 1) + time;
            robot->seconds(0.1);
            const bool notice = !NeonToast::visible_cards(*main).empty(), card = robot->find(name);
            EXPECT_FALSE(notice && card) << time;
            told = told || notice;
            named = named || card;
        }
        EXPECT_TRUE(told && named);
    }

    AchievementToasts::present(*main, List::of("never_home", "many_roofs"));
    ToastHub::shared->submit({.text = "Too little metal", .priority = ToastHub::TIER_FEEDBACK});
    bool told = false;
    for (double time = 0; time < 8 && !told; time += 0.1) {
        ToastHub::clock_override = 9000 + time;
        robot->seconds(0.1);
        told = !NeonToast::visible_cards(*main).empty();
    }
    EXPECT_TRUE(told) << "between two names";
}

TEST_F(Shell, KeysAndTheWayBack) {
    start(List::of("--no-start"));
    robot->key('6');
    EXPECT_EQ(main->current_screen(), "hub");
    robot->key('7');
    EXPECT_EQ(main->current_screen(), "galaxy");
    robot->key(Keys::Escape);
    EXPECT_EQ(main->current_screen(), "hub");

    main->show_screen("body");
    EXPECT_TRUE(main->go_back());
    EXPECT_EQ(main->current_screen(), "system") << "a body belongs to its system";

    NeonDialog::confirm(*main, {.title = "Wait"});
    robot->frames(30);
    robot->key('2');
    EXPECT_EQ(main->current_screen(), "system") << "a window is open";
    robot->find<NeonDialog>()->close("ok");
    robot->frames(30);

    ChapterReader::open(*main, StoryLogic::chapter_def("c01"));
    robot->frames(30);
    robot->key('2');
    EXPECT_EQ(main->current_screen(), "system") << "a chapter is being read";
}

TEST_F(Shell, BackToTheStartAndInAgain) {
    start(List::of("--no-start"));
    Sim::add_resource("metal", 77);
    double metal = Sim::get_resource("metal");
    ASSERT_TRUE(robot->press("To the lobby"));
    robot->frames(30);
    EXPECT_FALSE(robot->find<Hud>());
    auto* enter = with_text<NeonButton>("Continue");
    ASSERT_TRUE(enter);
    robot->press(*enter);
    robot->seconds(1);
    EXPECT_TRUE(robot->find<Hud>());
    EXPECT_GE(Sim::get_resource("metal"), metal);

    main->open_lobby();
    robot->seconds(1);
    robot->key(Keys::Escape);
    robot->seconds(1);
    EXPECT_FALSE(robot->find<Lobby>());
}

TEST_F(Shell, WhatIsDoneInTheLobbyIsKept) {
    start();
    robot->seconds(20);                                // the autosave comes every 15
    EXPECT_FALSE(Sim::has_save()) << "nobody has entered this game";
    robot->press("Play");
    robot->seconds(1);
    main->open_lobby();
    Sim::add_resource("metal", 77);
    const double metal = Sim::get_resource("metal");
    while (!user::flushed("save.json")) {}             // a game isn't saved while its last copy is on the way to the disk
    robot->seconds(20);
    Sim::new_game(1);
    ASSERT_TRUE(Sim::load());
    EXPECT_GE(Sim::get_resource("metal"), metal);
}

TEST_F(Shell, AGameThatCannotBeSavedSaysSoUntilItCan) {
    start(List::of("--no-start"));
    EXPECT_FALSE(robot->find("SaveNotice"));
    const std::string folder = user::root();
    user::set_root("/dev/null");
    robot->seconds(20);                                // the autosave comes every 15
    EXPECT_TRUE(robot->find("SaveNotice"));
    user::set_root(folder);
    robot->seconds(20);
    EXPECT_FALSE(robot->find("SaveNotice"));
}

TEST_F(Shell, AGameThatCannotBeReadIsToldOfWherePhonesShowIt) {
    user::write("save.json", "broken");
    for (const char* aside : {"save.corrupt.json", "save.corrupt.2.json", "save.corrupt.3.json"})
        user::write(aside, R"({"version":2,"state":{"seed":99}})");
    EXPECT_FALSE(Sim::load());
    start();
    for (Vec2 phone : {Vec2{390, 664}, Vec2{844, 390}}) {
        stage->resize(phone);
        robot->seconds(1);
        for (const char* name : {"Try reading it again", "Play"}) {
            const Node* node = robot->find(name);
            ASSERT_TRUE(node) << name;
            EXPECT_EQ(node->rect_on_screen(), node->window_rect()) << name << " " << phone.x;
        }
    }
}

TEST_F(Shell, AnUnreadableGameIsLeftAloneUntilThePlayerBegins) {
    user::write("save.json", "broken");
    ASSERT_FALSE(Sim::load());
    start();
    robot->seconds(20);
    EXPECT_EQ(user::read("save.json"), "broken");
    ASSERT_TRUE(robot->find("Try reading it again"));
    user::write("save.json", R"({"version":2,"state":{"seed":99}})");
    robot->press("Try reading it again");
    robot->seconds(1);
    EXPECT_EQ(Sim::seed(), 99);
    EXPECT_FALSE(robot->find("Try reading it again"));
}

TEST_F(Shell, SoundIsTurnedOffAndStaysOff) {
    start(List::of("--no-start"));
    ASSERT_TRUE(robot->press("Settings and help"));
    robot->seconds(1);
    ASSERT_TRUE(robot->press("Sound"));
    robot->key('6');
    EXPECT_EQ(main->current_screen(), "system") << "a window is open";
    robot->key(Keys::Escape);
    robot->seconds(1);
    EXPECT_FALSE(robot->find<SettingsPanel>());

    EXPECT_FALSE(AudioHub::is_enabled());
    EXPECT_EQ(preferences::get("audio", "enabled", true), Value(false));
    AudioHub::set_enabled(true);
}

TEST_F(Shell, EveryScreenOpensInEveryLanguage) {
    start(List::of("--no-start"));
    for (Text language : Loc::locales()) {
        Loc::set_locale(language);
        stage->tell_all(Notice::Translated);
        for (Text name : Screens::stations()) {
            main->show_screen(name);
            robot->frames(2);
            ASSERT_TRUE(main->screen(name)) << name.c_str();
        }
    }
}

TEST_F(Shell, WhatIsOpenSpeaksTheLanguageThatIsChosenMeanwhile) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"galaxies", [&] {
             main->show_screen("galaxy");
             robot->seconds(1);
             robot->press("Universe");
         }},
        {"stars beyond the map", [&] {
             main->show_screen("system");
             robot->seconds(1);
             robot->find<SystemMap>()->zoom_step(0.3f);
         }},
        {"ring", [&] { RadialMenu::open(*main, {{"a", "chat", tr("ui.screen.colony")}}, {600, 400}, {}); }},
        {"visitor who stands aside", [&] {
             NpcEventLogic::force_pending("closed_sector", true);
             main->add<NpcEventDialog>();
             robot->seconds(1);
             for (Label* label : stage->all<Label>())
                 if (text::ends(label->text(), "›")) robot->press(*label);
             Loc::set_locale("en");
             main->show_screen("system");
         }},
    };
    for (const auto& [name, open] : cases) {
        Loc::set_locale("ru");
        robot->seconds(1);
        open();
        robot->seconds(1);
        Loc::set_locale("en");
        robot->seconds(1);
        for (const Text& text : texts_in_sight(*stage)) EXPECT_FALSE(text::has(text::lower(text), "о")) << name << ": " << text.view();
    }
    EXPECT_TRUE(robot->find<NpcEventDialog>());
}

TEST_F(Shell, APlayedMinuteSurvivesASuddenEnd) {
    start(List::of("--no-start"));
    Sim::add_resource("metal", 77);
    double metal = Sim::get_resource("metal");
    robot->seconds(20);                                // the autosave comes every 15
    ASSERT_TRUE(Sim::has_save());

    stage.reset();                                     // no goodbye
    Sim::new_game(1);
    ASSERT_TRUE(Sim::load());
    EXPECT_GE(Sim::get_resource("metal"), metal);
}

TEST_F(Shell, AMissionHasNoButtonWhereItLeads) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start", "--hub=dash"));
    MissionLogic::ensure().set("active", "own_deck");
    MissionLogic::ensure().set("step", 2);             // a step on the ladder of power
    robot->seconds(1);
    auto* strip = robot->find<TipBlock>();
    auto* go = strip->find<NeonButton>();
    ASSERT_TRUE(go->visible());
    robot->press(*go);
    robot->seconds(1);
    EXPECT_EQ(robot->find<HubScreen>()->current_section(), "power");
    EXPECT_FALSE(go->visible());
}

TEST_F(Shell, AWindowOfTheMapMakesWayForWhereItsLinksLead) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    StarWorks::open(*main, GalaxyLogic::current_index());
    robot->seconds(1);
    ASSERT_TRUE(robot->find<MapWindow>());
    Navigator::go({"research"});
    robot->seconds(1);
    EXPECT_FALSE(robot->find<MapWindow>());
}

TEST_F(Shell, TheMapOfAnotherStarIsLeftForTheOwnOne) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    const Text other = SystemGen::ensure(3).name();
    const std::function<void()> ways[] = {[&] { robot->press("system"); }, [&] { robot->key('1'); }, [] { Navigator::go({"system"}); },
                                          [] { Navigator::go({"system", "works"}); }};
    for (const auto& lead_home : ways) {
        Navigator::go({"system", "body", "3"});
        robot->seconds(1);
        ASSERT_TRUE(with_text<Label>(other.c_str()));
        lead_home();
        robot->seconds(1);
        EXPECT_FALSE(with_text<Label>(other.c_str()));
    }
}

TEST_F(Shell, EveryCardOfAResourceLeadsSomewhere) {
    start(List::of("--no-start"));
    std::set<Text> tried;
    for (Text resource : Sim::ALL_RESOURCES)
        for (const auto& rows : {ResSources::sources(resource), ResSources::uses(resource)})
            for (const ResSources::Row& row : rows)
                EXPECT_TRUE(row.to.type.empty() || !tried.insert(row.to.type).second || ReqLink::go(row.to.type, row.to.id))
                    << row.to.type.c_str();
}

TEST_F(Shell, BackFromAWorldOfAnotherStarLeadsToItsMap) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    Navigator::go({"system", "body", "3:1"});
    robot->seconds(1);
    SystemLogic::select_body({3, 1});
    Navigator::go({"body"});
    robot->seconds(1);
    main->go_back();
    robot->seconds(1);
    EXPECT_EQ(robot->find<SystemScreen>()->system(), 3);
}

TEST_F(Shell, TheCardOfAResourceLeadsToWhatIsThenSeen) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    for (const bool question : {false, true})
        for (const bool storage : {true, false}) {
            if (question) NeonDialog::confirm(*main, {.title = "Build?", .cost = {{"metal", 5}}});
            else Navigator::go({"fleet", "ship", "collector"});
            robot->seconds(1);
            ReqLink::open_resource(*main, "metal");
            robot->seconds(1);
            robot->press(*with_text<NeonButton>(storage ? "Storage" : "Go"));
            robot->seconds(1);
            const Node* wanted = storage ? robot->find<StoragePanel>() : main->screen("colony");
            EXPECT_TRUE(wanted && wanted->contains(*stage->node_at(stage->size() / 2))) << question << storage;
            if (!storage) continue;

            robot->key(Keys::Escape);
            robot->seconds(1);
            EXPECT_TRUE(stage->focus_kept()) << "who only looked at his stores is back where he was";
            robot->key(Keys::Escape);
            robot->seconds(1);
        }
}

TEST_F(Shell, AnEventIsAnsweredBeforeAnythingElse) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start", "--event=call_for_vessa"));
    robot->seconds(1);
    ASSERT_TRUE(robot->find<EventDialog>());
    EXPECT_TRUE(main->modal_open());
    robot->key(Keys::Escape);
    robot->key('6');
    EXPECT_EQ(main->current_screen(), "system");
    ToastHub::clock_override = 100;
    Sim::log_event("log.fac.raid_lost", {{"faction", "skarn"}});
    ToastHub::clock_override = 110;
    robot->seconds(1);
    EXPECT_FALSE(robot->find<NeonToast>()) << "nothing lies over a question";

    const Vec2 answer = robot->find<ChoiceButton>()->window_rect().center();
    robot->press(answer);
    robot->frames(5);
    robot->press(answer);                              // a double click, on "Onward" by now
    robot->seconds(1);
    EXPECT_FALSE(robot->find<ChoiceButton>()) << "what came of it";
    robot->press({2, 2});
    EXPECT_TRUE(main->modal_open());
    robot->key(Keys::Escape);
    robot->seconds(1);
    EXPECT_FALSE(main->modal_open());
    EXPECT_TRUE(robot->find<NeonToast>());
}

TEST_F(Shell, AVisitorsAnswerOpensAsSoonAsItCanBePaid) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start", "--npc-event=jar_of_daylight"));
    Sim::add_resource("energy", -Sim::get_resource("energy"));
    robot->seconds(1);
    auto second = [&] { return stage->all<ChoiceButton>().at(1); };
    EXPECT_FALSE(second()->enabled());
    Sim::add_resource("energy", 1400);
    robot->seconds(1);
    EXPECT_TRUE(second()->enabled());
}

// Its second answer takes a tech: the window waits while the player looks at it.
struct Lookup : Shell {
    void SetUp() override {
        Shell::SetUp();
        TipLogic::set_tour_done(true);
        start(List::of("--no-start", "--event=forty_tonnes"));
        robot->seconds(1);
        for (Label* label : stage->all<Label>())
            if (text::ends(label->text(), "›")) robot->press(*label);
        robot->seconds(1);
    }
};

TEST_F(Lookup, OfWhatAnAnswerLacksLeadsThereAndBack) {
    EXPECT_EQ(main->current_screen(), "research");
    EXPECT_FALSE(main->modal_open());

    ResearchLogic::grant(ResearchLogic::legacy_next("resources"));
    main->show_screen("system");
    while (!main->modal_open()) robot->frames(1);
    robot->frames(2);
    robot->press(*robot->find<ChoiceButton>());
    robot->seconds(1);
    ASSERT_TRUE(robot->find<ChoiceButton>()) << "it came by itself";
    for (ChoiceButton* answer : stage->all<ChoiceButton>()) EXPECT_TRUE(answer->enabled());
}

TEST_F(Lookup, EndsWithTheGame) {
    Sim::new_game(8);
    main->show_screen("system");
    robot->seconds(2);
    EXPECT_FALSE(main->modal_open()) << "the event was one of the game before";
}

TEST_F(Shell, AnEventComesBackUntilItIsAnswered) {
    TipLogic::set_tour_done(true);
    EventLogic::enqueue("drifting_artifact");
    for (int i = 0; i < 2; ++i) {
        start(List::of("--no-start"));
        robot->seconds(2);
        ASSERT_TRUE(robot->find<EventDialog>()) << "start " << i;
        ASSERT_TRUE(Sim::save());
        stage.reset();                                 // with the dialog open
        Sim::new_game(1);
        ASSERT_TRUE(Sim::load());
    }
    start(List::of("--no-start"));
    robot->seconds(2);
    ASSERT_TRUE(robot->press(*robot->find<ChoiceButton>()));
    Sim::save();
    stage.reset();                                     // before the player has read what came of it
    ASSERT_TRUE(Sim::load());
    EXPECT_FALSE(EventLogic::pending().has("drifting_artifact"));
}

TEST_F(Shell, TheLanguagesStayOpenWhenThePhonesKeyboardGoes) {
    start(List::of("--no-start"));
    stage->resize({390, 844});
    stage->root().add<SettingsPanel>();
    robot->seconds(1);
    ASSERT_TRUE(robot->press("GiftInput"));
    stage->resize({390, 464});
    robot->seconds(0.5);
    ASSERT_TRUE(robot->press("Language"));
    robot->frames(2);
    stage->resize({390, 844});
    robot->seconds(0.5);
    EXPECT_TRUE(robot->find<Menu>());
}

TEST_F(Shell, ARingOfChoicesGivesWayToTheBarAboveIt) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start", "--screen=fleet"));
    RadialMenu::open(*main->screen("fleet"), {{"a", "chat", "A"}}, {400, 300}, {});
    robot->seconds(1);
    ASSERT_TRUE(robot->press("Settings and help"));
    robot->seconds(1);
    EXPECT_TRUE(robot->find<SettingsPanel>());
    EXPECT_FALSE(robot->find<RadialMenu>());
}

TEST_F(Shell, AWindowCanBeReadWhenThePhoneIsFoldedOverAHalfWrittenCode) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    stage->resize({820, 1180});
    robot->seconds(0.5);
    main->add<SettingsPanel>();
    robot->seconds(0.5);
    robot->find<TextField>("GiftInput")->grab_focus();
    robot->type("KE");
    stage->resize({390, 844});
    robot->seconds(0.5);
    robot->type("TT");
    EXPECT_EQ(robot->find<TextField>("GiftInput")->text(), "KETT");
    for (const Text& finding : too_small_for_phones(*stage)) ADD_FAILURE() << finding.c_str();
}

TEST_F(Shell, HelpWindowsLeadToEachOther) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    ASSERT_TRUE(robot->press("Settings and help"));
    robot->seconds(1);
    robot->find<NeonButton>("OpenCodex")->press();     // below the sight of a low window
    robot->seconds(1);
    EXPECT_FALSE(robot->find<SettingsPanel>());
    ASSERT_TRUE(robot->find<CodexSheet>());
    robot->press(*robot->find<CodexSheet>()->find<Button>("Back"));
    robot->seconds(1);
    EXPECT_TRUE(robot->find<SettingsPanel>());
    EXPECT_FALSE(robot->find<CodexSheet>());
    robot->key(Keys::Escape);
    robot->seconds(1);
    EXPECT_FALSE(main->modal_open());
}

// Input methods of a desktop leave it to the press to settle the word.
TEST_F(Shell, TheCodexOpensWithOnePressWhatAHalfWrittenWordFound) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    auto& codex = main->add<CodexSheet>();
    robot->seconds(1);
    const Codex::Entry found = Codex::search("", "res").at(0);
    codex.find<TextField>("Search")->grab_focus();
    Event growing;
    growing.kind = Event::Composing;
    growing.text = found.title;
    stage->send(growing);
    robot->frames(5);
    ASSERT_TRUE(robot->press(found.title));
    robot->frames(5);
    EXPECT_TRUE(with_text<Label>(Codex::article(found).text.c_str()));
}

TEST_F(Shell, WhoComesBackReadsTheNewsBeforeVisitorsSpeak) {
    TipLogic::set_tour_done(true);
    TipLogic::mark_types_seen();
    EventLogic::enqueue("drifting_artifact");
    start(List::of("--no-start"));
    main->open_lobby();
    robot->seconds(1);
    Clock::skip(3600);
    Sim::add_resource("metal", 77);
    NpcEventLogic::force_pending("kept_berth", true);
    robot->seconds(6);                                 // visitors are looked for every 5
    robot->press(*robot->find<NeonButton>("Play"));
    robot->seconds(2);
    ASSERT_TRUE(robot->find("ReturnSheet"));
    EXPECT_FALSE(robot->find<TaleWindow>());
    robot->press(*robot->find("ReturnSheet")->find<HubKit::Pressable>());
    robot->seconds(10);
    EXPECT_FALSE(robot->find<TaleWindow>()) << "he reads on where the news has led him";
    robot->seconds(15);
    EXPECT_TRUE(robot->find<TaleWindow>());
}

TEST_F(Shell, WhoComesBackReadsTheNewsBeforeReportsAndEventsOpen) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    main->open_lobby();
    robot->seconds(1);
    Clock::skip(3600);
    Sim::add_resource("metal", 77);
    Sim::state().set("cyber", Record{{"armed_at", 0}, {"lore_seen", true}, {"pending_reports", List::of(Record{{"kind", "space"}})}});
    EventLogic::enqueue("drifting_artifact");
    ToastHub::clock_override = 100;
    Sim::log_event("log.fac.raid_lost", {{"faction", "skarn"}});
    ToastHub::clock_override = 110;
    robot->press(*robot->find<NeonButton>("Play"));
    robot->seconds(2);
    ASSERT_TRUE(robot->find("ReturnSheet"));
    EXPECT_FALSE(robot->find<BattleReport>() || robot->find<EventDialog>());
    EXPECT_FALSE(robot->find<NeonToast>()) << "it tells the same";
    robot->press("Understood");
    robot->seconds(2);
    EXPECT_TRUE(robot->find<BattleReport>() || robot->find<EventDialog>());
}

TEST_F(Shell, WhoComesBackToAVisitorReadsTheNewsAfterTheAnswer) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start", "--npc-event=mailbag"));
    Sim::add_resource("plasma", 23 - Sim::get_resource("plasma"));
    robot->seconds(1);
    Clock::skip(3600);
    ToastHub::clock_override = 100;
    Sim::log_event("log.fac.raid_lost", {{"faction", "skarn"}});
    ToastHub::clock_override = 110;
    robot->frames(1, 3600);
    robot->press(*stage->all<ChoiceButton>().at(2));
    robot->seconds(1);
    EXPECT_EQ(Sim::get_resource("plasma"), 0);
    robot->press("Onward");
    robot->seconds(2);
    ASSERT_TRUE(robot->find("ReturnSheet"));
    EXPECT_FALSE(with_text<Label>("Ran out: Plasma")) << "he has just spent it";
    EXPECT_FALSE(robot->find<NeonToast>()) << "it tells the same";
}

TEST_F(Shell, WhoLeftTheGameOpenReadsWhatCameInWhileTheMachineSlept) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    robot->frames(200, 1);
    Clock::skip(3600);
    stage->tell_all(Notice::Resumed);
    robot->seconds(2);
    EXPECT_TRUE(robot->find("ReturnSheet"));
}

// It comes by itself after the first scan of a system, and only once.
TEST_F(Shell, TheGuideToPlanetsIsTurned) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    robot->seconds(2);
    EXPECT_FALSE(robot->find<PlanetGuide>());
    SystemGen::ensure(0).set("scanned", true);
    robot->seconds(2);
    auto* guide = robot->find<PlanetGuide>();
    ASSERT_TRUE(guide);

    auto shows = [&](const char* name) { return with_text<Label>(name) != nullptr; };
    EXPECT_TRUE(shows("Green worlds"));
    robot->key(Keys::Left);
    robot->seconds(0.5);
    EXPECT_TRUE(shows("Everything else"));
    const Rect picture = guide->find<TextureRect>()->window_rect();
    const Vec2 middle = picture.position() + picture.size() / 2;
    robot->drag(middle, middle - Vec2{60, 0});
    robot->seconds(0.5);
    EXPECT_TRUE(shows("Green worlds")) << "round and round";
    robot->key(Keys::Escape);
    robot->seconds(3);
    EXPECT_FALSE(robot->find<PlanetGuide>());
}

// It may come just when somebody presses what lay there.
TEST_F(Shell, NobodyAnswersWhatOpensByItselfUnread) {
    struct {
        const char* name;
        List switches;
        std::function<void()> happens;
        std::function<Node*()> window;
    } cases[] = {
        {"visitor", List::of("--npc-event=kept_berth"), {}, [&] { return robot->find<NpcEventDialog>(); }},
        {"first contact", List::of("--first-contact=biomorph"), {}, [&] { return robot->find<FirstContactDialog>(); }},
        {"chance event", List::of("--event=drifting_artifact"), {}, [&] { return robot->find<EventDialog>(); }},
        {"tour", {}, [] { TipLogic::set_tour_done(false); }, [&] { return robot->find<TourOverlay>(); }},
        {"guide to planets", {}, [] {
             Sim::state().erase("tips");
             TipLogic::set_tour_done(true);
             SystemGen::ensure(0).set("scanned", true);
         }, [&] { return robot->find<PlanetGuide>(); }},
        {"news on return", {}, [] {
             Sim::add_resource("metal", 77);
             Clock::skip(3600);
         }, [&] { return robot->find("ReturnSheet"); }},
        {"story of the machines", {}, [&] {
             Sim::state().set("cyber", Record{{"armed_at", 0}, {"wave_n", 3}, {"wave", Record{{"n", 3}, {"contacts", List()}}}});
             CyberLegend::gate(*main);
         }, [&] { return robot->find<LegendWindow>(); }},
    };
    for (auto& [name, switches, happens, window] : cases) {
        robot.reset();
        stage.reset();
        Sim::new_game(214);
        TipLogic::set_tour_done(true);
        TipLogic::mark_types_seen();
        switches.append("--no-start");
        start(switches);
        if (happens) {
            robot->seconds(1);
            happens();
        }
        for (int i = 0; i < 200 && !window(); ++i) robot->frames(1);
        ASSERT_TRUE(window()) << name;

        auto words = [&] {
            Text all;
            if (Node* shown = window())
                for (Label* label : stage->all<Label>())
                    if (shown->contains(*label)) all = all + label->text() + "\n";
            return all;
        };
        const Text unread = words();
        for (Button* button : stage->all<Button>()) {
            if (!window() || !window()->contains(*button) || !button->visible_in_tree()) continue;
            robot->press(button->window_rect().center());
            break;
        }
        for (int key : {Keys::Enter, Keys::Right, Keys::Escape}) robot->key(key);
        robot->press({20, 20});
        robot->seconds(0.45);
        EXPECT_EQ(words(), unread) << name;
        EXPECT_FALSE(unread.empty()) << name;
    }
}

TEST_F(Shell, VisitorsComeOneAfterTheOther) {
    TipLogic::set_tour_done(true);
    TipLogic::mark_types_seen();
    start(List::of("--no-start", "--npc-event=kept_berth", "--first-contact=biomorph"));
    robot->seconds(2);
    ASSERT_TRUE(robot->find<NpcEventDialog>());
    EXPECT_FALSE(robot->find<FirstContactDialog>());
    robot->press(*robot->find<ChoiceButton>());
    robot->seconds(1);
    EXPECT_FALSE(NpcEventLogic::has_pending());
    robot->press(*robot->find<NeonButton>("Onward"));
    robot->seconds(1);
    EXPECT_FALSE(robot->find<NpcEventDialog>());
    EXPECT_TRUE(robot->find<FirstContactDialog>());
}

TEST_F(Shell, VisitorsInterruptNoSentence) {
    TipLogic::set_tour_done(true);
    start(List::of("--no-start"));
    main->show_screen("chat");
    robot->seconds(1);
    auto* letter = robot->find<TextField>();
    ASSERT_TRUE(robot->press(*letter));
    NpcEventLogic::force_pending("kept_berth", true);
    Text said;
    for (int word = 0; word < 12; ++word) {
        robot->type("so ");
        robot->seconds(0.8);
        said = said + "so ";
    }
    EXPECT_EQ(letter->text(), said);
    robot->seconds(12);
    EXPECT_TRUE(robot->find<NpcEventDialog>()) << "he has stopped to think";
}

TEST_F(Shell, ANoticeSpeaksTheLanguageThatWasChosenInTheLobby) {
    ToastHub::clock_override = 100;
    start();
    Sim::log_event("log.story_chapter", {{"title_tr", "story.c01.title"}});
    Loc::set_locale("de");
    ToastHub::clock_override = 110;
    robot->press(*robot->find<NeonButton>("Play"));
    robot->seconds(1);
    ASSERT_TRUE(robot->find<NeonToast>());
    EXPECT_EQ(robot->find<NeonToast>()->data().text, Sim::log_text(Sim::log().last()));
}

TEST_F(Shell, ANoticeThatWaitedTellsTheMinutesThatAreLeft) {
    ToastHub::clock_override = 100;
    start();
    for (int64_t minutes : {20, 10})
        Sim::log_event("log.pirate.alarm", {{"system", 0}, {"min", minutes}, {"at", Clock::base_seconds() + 60 * double(minutes)}});
    Clock::skip(900);
    robot->seconds(1);
    robot->press(*robot->find<NeonButton>("Play"));
    robot->seconds(1);
    ToastHub::clock_override = 110;
    robot->seconds(1);
    ASSERT_TRUE(robot->find<NeonToast>());
    const Text told = robot->find<NeonToast>()->data().text;
    EXPECT_TRUE(text::has(told, " 5 min")) << told.c_str();
    EXPECT_FALSE(text::has(told, "\n")) << "the other raid is over";
}

TEST_F(Shell, WhatTheLogTellsBecomesANotice) {
    ToastHub::clock_override = 100;
    start(List::of("--no-start"));
    Sim::log_event("log.fac.raid_lost", {{"faction", "skarn"}});
    auto alert = LogToasts::toast_for({{"key", "log.fac.raid_lost"}, {"params", Record()}});
    ASSERT_TRUE(alert);
    EXPECT_TRUE(alert->important);
    EXPECT_EQ(alert->priority, ToastHub::TIER_ALERT);
    EXPECT_FALSE(LogToasts::toast_for({{"key", "log.nobody_asked"}}));
    ToastHub::clock_override = 110;
    robot->seconds(1);
    EXPECT_TRUE(robot->find<NeonToast>());
}
