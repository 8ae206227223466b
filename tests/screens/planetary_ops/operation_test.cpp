// A landing from the dossier to the report, by nothing but what a player can press.
#include "base/preferences.h"
#include "base/text.h"
#include "platform/textures/TexturePart.h"
#include "platform/window/Device.h"
#include "platform/window/Window.h"
#include "rules/core/Loc.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/Sortie.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/system/SystemLogic.h"
#include "screens/planetary_ops/DossierPage.h"
#include "screens/planetary_ops/FieldBrush.h"
#include "screens/planetary_ops/FieldNews.h"
#include "screens/planetary_ops/OperationOverlay.h"
#include "screens/planetary_ops/ReportPage.h"
#include "tests/pages/text_walk.h"
#include "tests/watching.h"

#include <algorithm>
#include <set>

namespace {

using namespace Landing;

struct Operation : Watching {
    int64_t world = -1;

    Operation() : Watching({1280, 720}) {}
    void SetUp() override {
        Loc::set_locale("en");
        SystemLogic::debug_mark_scanned(0);
        world = Worlds::available_planet(0);
        ASSERT_TRUE(OperationOverlay::open(stage.root(), {0, world}));
        robot.seconds(0.5);
    }

    const Field& field() { return robot.find<Expedition>()->field(); }
    FieldMap& map() { return *robot.find<FieldMap>(); }
    Vec2 on_map(Vec2 point) { return map().window_rect().position() + point * map().size(); }
    void pass(double seconds) { robot.frames(int(seconds * 10), 0.1); }
    void deploy() {
        ASSERT_TRUE(robot.press("Deploy expedition"));
        robot.frames(3);
        ASSERT_TRUE(robot.find<Expedition>());
    }
    void tap(Vec2 point) {
        robot.touch(0, on_map(point));
        robot.lift(0);
        robot.frames(1);
    }
};

}

TEST_F(Operation, IsPlayedFromTheDossierToTheReport) {
    EXPECT_FALSE(OperationOverlay::open(stage.root(), {0, world})) << "one at a time";
    ASSERT_TRUE(robot.press("Cargo: more alloy to start with"));
    robot.frames(2);
    deploy();
    EXPECT_EQ(field().loadout, Kit::Cargo);

    ASSERT_TRUE(robot.press("Harvest D₂"));
    for (int glance = 0; glance < 2400 && robot.find<Expedition>(); ++glance, pass(0.5)) {
        if (FieldOrders::build_state(field(), Building::Relay) == FieldOrders::State::Ready) {
            robot.key('2');
            ASSERT_TRUE(robot.press("Construction"));
            robot.frames(2);
            const float before = field().elapsed;
            pass(1);
            EXPECT_EQ(field().elapsed, before) << "time waits for the catalogue";
            EXPECT_TRUE(robot.find("Workshop, 18 alloy")) << "tiles can be read aloud";
            ASSERT_TRUE(robot.press("Build · Relay"));
            robot.frames(2);
            EXPECT_EQ(field().job, Building::Relay);
        }
        robot.key('3');
        const bool raid = field().raid_announced || !field().hostiles.empty();
        robot.press(raid ? "Intercept" : "Defend HQ");
    }
    auto* report = robot.find<ReportPage>();
    ASSERT_TRUE(report);
    EXPECT_TRUE(Worlds::describe({0, world}).won);
    EXPECT_TRUE(Sortie::read(Worlds::describe({0, world}).at).empty());

    robot.press("Open dossier");
    EXPECT_TRUE(robot.find<ReportPage>()) << "a press that was meant for the fight";
    pass(0.7);
    ASSERT_TRUE(robot.press("Open dossier"));
    robot.frames(2);
    ASSERT_TRUE(robot.press("Return to planet"));
    robot.frames(2);
    EXPECT_EQ(stage.group_size(OperationOverlay::GROUP), 0);
}

TEST_F(Operation, ItsDossierIsNoWiderThanAPhone) {
    Loc::set_locale("fr");
    stage.resize({360, 640});
    robot.seconds(0.5);
    EXPECT_LE(robot.find("Vers la planète")->window_rect().right(), stage.size().x);
    stage.resize({390, 844});
    robot.seconds(0.5);
    std::set<bool> below;
    for (const Button* button : stage.all<Button>())
        if (text::starts(button->text(), "renseignements")) below.insert(button->width() > 0.8f * stage.size().x);
    EXPECT_EQ(below.size(), 1u) << "all stand beside their line, or all below it";
    Loc::set_locale("en");
}

TEST_F(Operation, ItsDossierBreaksNoWordsOnAnUnfoldedPhone) {
    stage.resize({841, 673});
    for (auto [language, words] : {std::pair{"fr", "Réparations"}, {"de", "Forschung des Trupps"}}) {
        Loc::set_locale(language);
        robot.seconds(0.5);
        const std::vector<Text> lines = texts_in_sight(stage);
        EXPECT_TRUE(std::count(lines.begin(), lines.end(), words)) << words;
    }
    Loc::set_locale("en");
}

TEST_F(Operation, BeginsOnceItsGroundCanBeSeen) {
    Window window(stage, {"", {1280, 720}, Display::Offscreen});
    if (window.display() == Display::None) GTEST_SKIP() << "no software renderer";
    device::set_headless(false);
    ASSERT_TRUE(robot.press("Deploy expedition"));
    for (int frame = 0; frame < 300 && !robot.find<Expedition>(); ++frame) window.frame(0.02);
    EXPECT_TRUE(robot.find<Expedition>());
    EXPECT_TRUE(texture_part::is_read(FieldArt::get().terrain.cell(0)));
    device::set_headless(true);
}

TEST_F(Operation, MouseFingerAndKeysGiveTheSameOrders) {
    deploy();
    const Vec2 open = {0.5f, 0.5f};
    robot.key('3');
    EXPECT_EQ(field().selection, Unit::Guard);
    robot.press(on_map(open));
    EXPECT_NE(field().guard_target, open) << "a left click only chooses";
    EXPECT_EQ(field().note, "right_button") << "and says so";
    robot.press(on_map(open), Mouse::Right);
    robot.frames(1);
    EXPECT_LT(field().guard_target.distance(open), 0.01f);

    tap({0.4f, 0.6f});
    EXPECT_LT(field().guard_target.distance({0.4f, 0.6f}), 0.01f) << "a tap on open ground sends whoever is chosen";
    tap(field().engineer);
    EXPECT_EQ(field().selection, Unit::Engineer);
    tap(Field::TURRET);
    EXPECT_TRUE(robot.find<BuildOrders>()) << "a building site opens the catalogue";
    robot.key(Keys::Escape);
    robot.seconds(0.3);
    EXPECT_FALSE(robot.find<BuildOrders>());
    EXPECT_FALSE(field().evacuating) << "Escape closes one thing at a time";
}

TEST_F(Operation, AFingerChoosesTheMachineUnderItThoughAnotherIsNear) {
    deploy();
    stage.resize({360, 800});
    robot.frames(3);
    ASSERT_TRUE(robot.press("Harvest D₂"));            // whose way leads past the escort
    for (int second = 0; second < 30; ++second, pass(1)) {
        tap(map().motion.pose(Unit::Guard)->stand);
        ASSERT_EQ(field().selection, Unit::Guard) << "after " << second << " s";
    }
}

// Machines stand about the site, and a whole frame passes while the finger is down.
TEST_F(Operation, AFingerFindsABuildingSiteOnASlowPhoneOnItsSide) {
    deploy();
    stage.resize({740, 300});
    robot.key('2');
    robot.frames(3);
    robot.touch(0, on_map(Field::WORKSHOP));
    robot.frames(1, 0.6);
    robot.lift(0);
    robot.frames(1);
    EXPECT_TRUE(robot.find<BuildOrders>());
}

TEST_F(Operation, TellsBeforeOneBuildsAWorkshopThatHasNoDesign) {
    ASSERT_TRUE(robot.press("Cargo: more alloy to start with"));
    robot.frames(2);
    deploy();
    robot.key('2');
    ASSERT_TRUE(robot.press("Construction"));
    robot.frames(2);
    ASSERT_TRUE(robot.press("Workshop, 18 alloy"));
    EXPECT_EQ(robot.find("Build · Workshop")->accessible_description(),
              "Research the design under Science → Colonial Army → Low Wheels before your next landing.");
}

TEST_F(Operation, TellsInADuelWhoseGunsStaySilent) {
    Field duel, relay;
    FieldSim::configure(duel, {}, Mission::Supply, {});
    FieldSim::configure(relay, {}, Mission::Relay, {});
    for (auto [field, about] : {std::pair{&duel, Text("Only the escort fires here · Assembly on site · 10 s")},
                                {&relay, Text("Assembly on site · 10 s")}}) {
        auto& orders = stage.root().add<BuildOrders>(*field, false, "turret");
        robot.frames(2);
        ASSERT_TRUE(robot.find("Build · Turret"));
        EXPECT_EQ(robot.find("Build · Turret")->accessible_description(), about);
        orders.free();
        robot.frames(1);
    }
}

TEST_F(Operation, KeepsItsWindowsWhenThePhoneIsTurned) {
    deploy();
    robot.key('2');
    ASSERT_TRUE(robot.press("Construction"));
    stage.resize({390, 844});
    robot.frames(3);
    ASSERT_TRUE(robot.press("Turret, 12 alloy"));
    ASSERT_TRUE(robot.press("Build · Turret"));
    robot.frames(3);
    ASSERT_TRUE(robot.press("Camera"));
    stage.resize({800, 360});
    robot.frames(5);
    EXPECT_TRUE(robot.find<ConstructionCamera>());
    EXPECT_TRUE(robot.press("Pause")) << "it covers the field alone";
}

TEST_F(Operation, HasButtonsForAThumbWhenThePhoneIsFolded) {
    deploy();
    for (Vec2 window : {Vec2{820, 1180}, Vec2{390, 844}}) {
        stage.resize(window);
        robot.frames(5);
        EXPECT_GE(robot.find<Button>("Pause")->height(), UiKit::for_thumb()) << window.x;
    }
}

TEST_F(Operation, IsLeftOnlyOnPurposeAndTakenUpWhereItStood) {
    deploy();
    robot.press("Harvest D₂");
    pass(13);
    robot.key(Keys::Escape);
    robot.frames(2);
    EXPECT_TRUE(field().paused && field().evacuating);
    robot.key('p');
    EXPECT_FALSE(field().paused || field().evacuating) << "going on takes the question back";

    stage.tell_all(Notice::WindowFocusOut);
    const float stood = field().elapsed;
    EXPECT_TRUE(field().paused);
    robot.find<OperationOverlay>()->close();
    robot.frames(2);
    ASSERT_TRUE(OperationOverlay::open(stage.root(), {0, world}));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("Resume operation"));
    robot.frames(2);
    EXPECT_NEAR(field().elapsed, stood, 0.1f);
    EXPECT_TRUE(field().mining);

    ASSERT_TRUE(robot.press("Evacuate"));
    ASSERT_TRUE(robot.press("Confirm"));
    robot.seconds(0.6);
    EXPECT_FALSE(robot.find<ReportPage>()) << "a double click only asks";
    ASSERT_TRUE(robot.press("Confirm"));
    robot.frames(2);
    EXPECT_TRUE(robot.find<ReportPage>());
    EXPECT_FALSE(Worlds::describe({0, world}).won);
}

TEST_F(Operation, FitsSmallPhonesInEveryLanguage) {
    deploy();
    pass(2);                                           // until all stands there
    robot.key(Keys::Escape);                           // “Confirm” is longer than “Evacuate”
    for (Text locale : Loc::locales()) {
        Loc::set_locale(locale);
        for (Vec2 window : {Vec2{640, 360}, Vec2{360, 640}}) {
            stage.resize(window);
            robot.seconds(0.5);
            EXPECT_LE(map().window_rect().right(), stage.size().x) << locale.c_str() << ", " << window.x;
            for (const Text& finding : unreadable_texts(stage))
                ADD_FAILURE() << finding.c_str() << " in " << locale.c_str() << ", " << window.x;
        }
    }
    Loc::set_locale("en");
}

TEST_F(Operation, HasADossierThatCanBeReadOnASmallPhone) {
    Loc::set_locale("de");
    stage.resize({640, 360});
    robot.seconds(0.5);
    for (const Button* button : stage.all<Button>()) EXPECT_GT(button->width(), button->height()) << button->text().c_str();
    Loc::set_locale("en");
}

TEST(FieldNews, NamesWhatIsAskedNow) {
    Loc::set_locale("en");
    Field duel, relay;
    FieldSim::configure(duel, {}, Mission::Supply, {});
    EXPECT_EQ(FieldNews::latest(duel).text, "Escort · To the convoy");
    duel.supply->collector_alive = false;
    EXPECT_EQ(FieldNews::goal(duel).text, "Supply D₂ to the plant and build a relay for 24 alloy.") << "no convoy is left to be stopped";

    FieldOrders::note(relay, "halted");
    EXPECT_EQ(FieldNews::latest(relay).text, "Order stopped.");
    relay.raid_announced = true;
    EXPECT_EQ(FieldNews::latest(relay).text, "Assault group → HQ · 7 s") << "a raid comes before an answer";
}
