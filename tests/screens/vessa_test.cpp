// The mothership's screen as a player uses it, without a display.
#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/RadialMenu.h"
#include "platform/widgets/Choice.h"
#include "platform/widgets/Range.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Loc.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "screens/system/wheel/ObjectActions.h"
#include "screens/vessa/DeckPanel.h"
#include "screens/vessa/DistrictList.h"
#include "screens/vessa/ShipScreen.h"
#include "screens/vessa/SisterCard.h"
#include "screens/vessa/SisterYard.h"
#include "screens/vessa/WorkList.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/text_walk.h"
#include "tests/watching.h"

namespace {

class Aboard : public Watching {
protected:
    Aboard() : Watching({1600, 3000}) {
        for (const char* id : {"metal", "energy"}) Sim::add_resource(id, 5000);
        screen = &stage.root().add<ShipScreen>().cover();
        robot.seconds(0.5);
        menu = screen->find<BuildMenu>();
        confirm = screen->find<BuildConfirm>();
    }

    bool press(const Text& name) {
        auto* button = robot.find<NeonButton>(name);
        if (!button || !button->visible_in_tree() || !button->enabled()) return false;
        button->press();
        robot.seconds(0.5);
        return true;
    }

    void choose_free_place() {
        DeckGrid* grid = screen->find<DeckGrid>();
        grid->select(FREE_PLACE);
        grid->cell_pressed(FREE_PLACE);
        robot.seconds(0.5);
    }

    static constexpr Cell FREE_PLACE{2, 0};  // on the bridge
    ShipScreen* screen = nullptr;
    BuildMenu* menu = nullptr;
    BuildConfirm* confirm = nullptr;
};

// Hears where links lead.
struct Ways : Navigator {
    struct Target : Node, LinkTarget {
        bool open_card(const Text& kind, const Text& id) override { return asked = {"", kind, id}, true; }
        Destination asked;
    };

    explicit Ways(Node& root) : target(root.add<Target>()) {}

    void show_screen(const Text& name, bool) override { screen_shown = name; }
    Node* screen(const Text&) override { return &target; }
    Destination led_to() const { return {screen_shown, target.asked.card, target.asked.id}; }

    Target& target;
    Text screen_shown;
};

Record placed() { return VessaLogic::deck().record("mods"); }

}


TEST_F(Aboard, NamesOfZonesMakeWayForTheClockOfWork) {
    screen->hide();
    stage.root().add<DeckGrid>().rect({0, 0, 960, 600});
    robot.seconds(1);
    auto drawn_anew = [&] {
        stage.busiest();
        robot.frames(2);
        const auto drawn = stage.busiest();
        return std::any_of(drawn.begin(), drawn.end(), [](const auto& one) { return text::has(one.first, "Drawing"); });
    };
    EXPECT_FALSE(drawn_anew());
    ASSERT_FALSE(VessaLogic::start_build({1, 4}, "berths").empty());
    EXPECT_TRUE(drawn_anew());
}

TEST_F(Aboard, AModuleIsBuiltAndTakenDown) {
    const size_t before = placed().size();
    choose_free_place();
    ASSERT_TRUE(press("BuildModule"));
    menu->picked("helm_loft");
    robot.seconds(0.5);
    ASSERT_TRUE(press("ok"));
    EXPECT_FALSE(menu->is_open());
    ASSERT_EQ(VessaLogic::deck().record("pending").size(), 1);
    EXPECT_EQ(screen->find<Label>("About")->text(), tr("ui.ship.building"));
    EXPECT_FALSE(press("BuildModule")) << "the place is no longer free";

    wall::pretend(1.9e9 + 3600);
    Clock::step(1);
    robot.seconds(1);
    ASSERT_EQ(placed().size(), before + 1);
    ASSERT_TRUE(press("DemolishModule")) << "the place of the new module stays chosen";
    ASSERT_TRUE(press("ok"));
    EXPECT_EQ(placed().size(), before);
}

TEST_F(Aboard, NothingHidesHowLongWorkOnTheDeckTakes) {
    late_game::build();
    screen->hide();
    stage.root().add<DeckGrid>().rect({0, 0, 560, 336});
    for (const Built& module : VessaLogic::modules_on_deck()) {
        if (VessaLogic::start_upgrade(module.at).empty()) continue;
        robot.seconds(0.5);
        const std::vector<Text> seen = texts_in_sight(stage);
        EXPECT_TRUE(std::any_of(seen.begin(), seen.end(), [](const Text& text) { return text::has(text, ":"); })) << module.module.c_str();
        while (!VessaLogic::orders().empty()) {
            wall::advance(600);
            Clock::advance_to_now();
        }
    }
}

TEST_F(Aboard, AListOfWorkTellsItsTimeInNarrowPanes) {
    screen->hide();
    auto& list = stage.root().add<WorkList>().rect({0, 0, 160, 200});
    list.show_tasks(List::of(VessaLogic::start_build({1, 4}, "berths")));
    robot.frames(2);
    EXPECT_TRUE(list.visible());
    for (const Text& finding : unreadable_texts(stage)) ADD_FAILURE() << finding.c_str();
}

TEST_F(Aboard, WhoLeavesOrdersNothing) {
    choose_free_place();
    ASSERT_TRUE(press("BuildModule"));
    menu->picked("helm_loft");
    robot.seconds(0.5);
    robot.key(Keys::Escape);
    robot.seconds(0.5);
    EXPECT_FALSE(confirm->is_open());
    EXPECT_TRUE(menu->is_open()) << "back to the choice first";

    screen->hide();
    robot.seconds(0.5);
    screen->show();
    robot.seconds(0.5);
    EXPECT_FALSE(menu->is_open());
    EXPECT_TRUE(VessaLogic::deck().record("pending").empty());
}

TEST_F(Aboard, ADistrictThatIsBeingRaisedCannotBeRaisedTwice) {
    auto* defence = screen->find<Node>("defense");
    ASSERT_TRUE(defence);
    auto* raise = defence->find<NeonButton>("Raise");
    ASSERT_TRUE(raise->enabled());
    raise->press();
    robot.seconds(1);
    EXPECT_FALSE(Sim::district_task("defense").empty());
    EXPECT_FALSE(raise->visible());
}

// A sister in the hangar, and systems where she could go.
static void add_sister(const List& free) {
    VessaFleetLogic::fleet().record("vessas").set("k2", Record{{"id", "k2"}, {"type", "vessa_granary"}, {"level", 1}, {"state", "hangar"}});
    VessaFleetLogic::fleet().list("order").append("k2");
    for (const Value& system : free) {
        Sim::state().record("galaxy").ensure_list("known").append(system);
        SystemLogic::debug_mark_scanned(system.whole());
    }
    Sim::state_changed("vessa");
}

TEST_F(Aboard, WhereASisterGoesStaysChosen) {
    add_sister(List::of(5, 6));
    screen->open_card("vessa", "k2");
    robot.seconds(0.5);
    const auto system = [&] { return screen->find<SisterCard>("k2")->find<Choice>(); };
    system()->value(6);
    VessaFleetLogic::fleet().record("vessas").record("k1").set("level", 2);           // the cards are made anew
    Sim::state_changed("vessa");
    robot.seconds(0.5);
    EXPECT_EQ(system()->value().whole(), 6);
}

TEST_F(Aboard, ASisterOnStationIsOfferedAnotherWorldOfHerStarFirst) {
    constexpr Place POST = {6, 0};
    add_sister(List::of(5, POST.system));
    for (auto [name, value] : Record{{"state", "orbit"}, {"home_system", POST.system}, {"body", POST.body}})
        VessaFleetLogic::fleet().record("vessas").record("k2").set(name, value);
    screen->open_card("vessa", "k2");
    robot.seconds(0.5);
    const Place goal = screen->find<SisterCard>("k2")->goal();
    EXPECT_EQ(goal.system, POST.system);
    EXPECT_NE(goal.body, POST.body);
    EXPECT_TRUE(SystemGen::body(goal).is_planet()) << "from above a moon nobody can settle";
}

TEST_F(Aboard, ManySistersLeaveTheDeckInReach) {
    Record fleet = VessaFleetLogic::fleet();
    for (int64_t i = 2; i <= 20; ++i) {
        const Text id = fmt("k%d", i);
        fleet.record("vessas").set(id, Record{{"id", id}, {"type", "vessa_granary"}, {"level", 1}, {"state", "orbit"}, {"home_system", i}});
        fleet.list("order").append(id);
    }
    Sim::state_changed("vessa");
    robot.seconds(0.5);
    EXPECT_LT(stage.all<SisterCard>().size(), 6u);
    ASSERT_TRUE(press("AllSisters"));
    EXPECT_EQ(stage.all<SisterCard>().size(), 20u);
}

TEST_F(Aboard, TheHighestLevelLeavesThePageAsWideAsAPhone) {
    stage.resize({360, 640});
    VessaFleetLogic::fleet().record("vessas").record(VessaFleetLogic::MAIN_ID).set("level", 5);
    for (Text language : Loc::locales()) {
        Loc::set_locale(language);
        robot.seconds(0.5);
        EXPECT_LE(screen->find<SisterCard>()->window_rect().right(), screen->window_rect().right()) << language.c_str();
    }
    Loc::set_locale("en");
}

TEST_F(Aboard, ASisterIsSentWhereNoOtherShipIs) {
    constexpr int64_t FREE = 5;
    add_sister(List::of(FREE));

    ASSERT_TRUE(screen->open_card("vessa", "k2"));
    robot.seconds(0.5);
    ASSERT_TRUE(press("Send k2")) << "the first free system is chosen already";
    EXPECT_EQ(VessaFleetLogic::vessa("k2").target.system, FREE);
    EXPECT_FALSE(robot.find<NeonButton>("Send k2"));
    EXPECT_FALSE(screen->open_card("vessa", "k9"));
}

TEST_F(Aboard, ASisterAsksBeforeSheLeavesALanding) {
    constexpr Place WORLD{0, 0};
    add_sister(List::of(WORLD.system, 5));
    for (auto [name, value] : Record{{"state", "orbit"}, {"home_system", WORLD.system}, {"body", WORLD.body}})
        VessaFleetLogic::fleet().record("vessas").record("k2").set(name, value);
    Sim::add_resource("water", 5000);
    ASSERT_FALSE(CaptureLogic::start_capture(WORLD).empty());
    screen->open_card("vessa", "k2");
    robot.seconds(0.5);

    ASSERT_TRUE(press("Send k2"));
    ASSERT_TRUE(robot.find<NeonDialog>());
    EXPECT_TRUE(CaptureLogic::is_capturing(WORLD));
    robot.find<NeonDialog>()->close("ok");
    EXPECT_EQ(VessaFleetLogic::vessa("k2").state, VessaFleetLogic::State::Moving);
}

TEST_F(Aboard, ASisterWhoNeedsColoniesLeadsToTheWorldBelowHer) {
    Ways ways(stage.root());
    add_sister(List::of(5));
    for (auto [name, value] : Record{{"state", "orbit"}, {"home_system", 5}, {"body", 1}})
        VessaFleetLogic::fleet().record("vessas").record("k2").set(name, value);
    screen->open_card("vessa", "k2");
    robot.seconds(0.5);
    for (Chip* chip : stage.all<Chip>())
        if (chip->content().value == fmt(tr("vessa.ui.need_planets"), 0, 2)) robot.press(*chip);
    robot.frames(5);
    EXPECT_EQ(ways.led_to(), (Destination{"system", "body", "5:1"}));
}

TEST_F(Aboard, TheYardThatASisterNeedsIsFoundAmongTheWorksRoundTheStar) {
    Ways ways(stage.root());
    Sim::state().record("research").list("done").append("eng_heavyyards");
    ASSERT_TRUE(press("BuildSister"));
    for (Label* label : stage.all<Label>())
        if (text::starts(label->text(), tr("vessa.construct.err.shipyard"))) robot.press(*label);
    robot.frames(5);
    EXPECT_EQ(ways.led_to(), (Destination{"system", "works"}));
}

TEST_F(Aboard, DeckInTheWheelOfTheVessaLeadsToHerDeck) {
    Ways ways(stage.root());
    ObjectActions::vessa({}, {}).front().action();
    robot.seconds(0.5);
    EXPECT_EQ(ways.led_to(), (Destination{"ship", "part", "deck"}));
}

TEST_F(Aboard, LinksLeadToThePanelThatIsMeant) {
    stage.resize({1280, 800});
    const Text parts[] = {"deck", "districts"};
    const Node* panels[] = {screen->find<DeckPanel>(), screen->find<DistrictList>()};
    for (size_t i = 0; i < std::size(parts); ++i) {
        ASSERT_TRUE(screen->open_card("part", parts[i]));
        robot.seconds(1);
        EXPECT_LT(panels[i]->window_rect().y, 400) << parts[i].c_str();
        EXPECT_GE(panels[i]->window_rect().y, 0) << parts[i].c_str();
    }
}

TEST_F(Aboard, TheYardClosesByKey) {
    ASSERT_TRUE(press("BuildSister"));
    ASSERT_TRUE(screen->find<SisterYard>());
    robot.key(Keys::Escape);
    robot.seconds(0.5);
    EXPECT_FALSE(screen->find<SisterYard>());
}

TEST_F(Aboard, SpeedIsChosenOnTheWay) {
    EXPECT_FALSE(robot.find<Slider>("Speed"));
    Sim::add_resource("plasma", 5000);
    GalaxyLogic::debug_nav = 2;
    for (int64_t goal = 1; goal < GalaxyGen::COUNT && !GalaxyLogic::is_traveling(); ++goal) GalaxyLogic::start_travel(goal);
    GalaxyLogic::debug_nav = 0;
    robot.seconds(0.5);
    auto* speed = robot.find<Slider>("Speed");
    ASSERT_TRUE(speed);
    EXPECT_NEAR(speed->value(), 0.5, 0.01);
    speed->value(0.9f);
    EXPECT_NEAR(Sim::state().record("ship").real("velocity_c"), 0.9, 0.01);
}

TEST_F(Aboard, TheHullLeadsOn) {
    ASSERT_TRUE(robot.press("Hull"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.find<RadialMenu>());
    robot.key(Keys::Escape);
    robot.seconds(0.5);
    EXPECT_FALSE(robot.find<RadialMenu>());
}
