// The colony screen as a player uses it, without a display: the first landing, following what is suggested, raising and
// taking down.
#include "kit/Cascades.h"
#include "kit/PhoneSizes.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/DragList.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Loc.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/colony/ColonyScreen.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/build/BuildPanel.h"
#include "screens/colony/cards/ColonyPicker.h"
#include "screens/colony/founding/LandingSplash.h"
#include "screens/colony/plan/WorkLine.h"
#include "screens/economy/StoragePanel.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/text_walk.h"
#include "tests/watching.h"

namespace {

class ColonyView : public Watching {
protected:
    ColonyView() {
        Loc::set_locale("en");
        SystemLogic::debug_mark_scanned(0);
        VessaOrbit::place({0, 0});
        stage.root().add<ColonyScreen>().cover();
        robot.frames(3);
    }

    void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
        ColonyLogic::advance_all();
        robot.seconds(0.3);
    }
    void land() {
        ASSERT_TRUE(robot.press("found 0"));
        robot.seconds(5);                              // the picture of the landing goes by itself
        ASSERT_EQ(ColonyLogic::keys().size(), 1u);
        at = ColonyLogic::keys().at(0);
    }
    void tap(Cell cell) {
        PlanView* grid = robot.find<PlanView>();
        robot.press(grid->window_rect().position() + grid->cell_center(cell));
        robot.seconds(0.5);
    }
    bool confirm() {
        robot.seconds(0.5);
        const bool pressed = robot.press("ok");
        robot.seconds(0.5);
        return pressed;
    }

    // Does what the card suggests; what can't be paid yet is put off.
    void follow() {
        if (!robot.press("do")) return;
        robot.seconds(0.5);
        robot.press("here");
        confirm();
        if (robot.find("ok")) {
            robot.key(Keys::Escape);
            robot.seconds(0.5);
        }
        if (robot.find("cancel placing")) robot.press("cancel placing");
        robot.seconds(0.3);
    }

    void grow_to_a_street() {
        for (int turn = 0; turn < 60 && ColonyLogic::cc_level(at) < 2; ++turn) {
            follow();
            pass(300);
        }
    }

    std::vector<Cell> cells_of(const Text& building) const {
        std::vector<Cell> all;
        for (const ColonyLogic::Standing& standing : ColonyLogic::colony(at).buildings)
            for (Cell cell : standing.cells())
                if (standing.module == building) all.push_back(cell);
        return all;
    }
    bool reads(const Text& words) {
        for (Label* label : stage.all<Label>())
            if (label->visible_in_tree() && text::find(label->text(), words) >= 0) return true;
        return false;
    }

    static bool shows(const Node& card, const Text& price) {
        CostChips* cost = card.find<CostChips>();
        const std::vector<Chip*> chips = cost->children<Chip>();
        return std::any_of(chips.begin(), chips.end(), [&](Chip* chip) { return chip->content().value == price; });
    }

    Place at;
};

}


// The list may have been left at its end, and the ship have gone to its last world.
TEST_F(ColonyView, WhoeverComesToSettleSeesWhere) {
    stage.resize({1280, 540});
    ColonyScreen& screen = *robot.find<ColonyScreen>();
    auto come_back = [&] {
        screen.hide();
        UiKit::set_cta(nullptr);                       // another screen had something to point out
        robot.frames(3);
        screen.show();
        robot.frames(3);
    };
    auto sees = [&](const char* settle) {
        const Node* button = robot.find(settle);
        return button && button->rect_on_screen().size() == button->window_rect().size() && UiKit::is_cta(*button);
    };
    for (DragList* list : stage.all<DragList>()) list->value(list->furthest());
    come_back();
    EXPECT_TRUE(sees("found 0"));

    VessaOrbit::start_move({0, 8});
    come_back();
    pass(1200);
    robot.seconds(5);
    EXPECT_TRUE(sees("found 8")) << "she came while the list was open";

    stage.resize({360, 640});
    robot.seconds(1);
    come_back();
    ASSERT_TRUE(robot.press("found 8"));
    robot.frames(5);
    for (const DragList* list : stage.all<DragList>()) EXPECT_EQ(list->value().y, 0) << "the new home is seen from its beginning";
}

TEST_F(ColonyView, WhoeverHasSpentAllBeforeTheFirstLandingReadsWhenItCanBePaid) {
    hold("metal", 10);
    robot.seconds(0.5);
    EXPECT_TRUE(reads("comes in within 18:00"));
    const std::pair<double, const char*> needs[] = {{100, "comes in by itself in 18:00"}, {101, "will not come by itself"}};
    for (const auto& [need, told] : needs) {
        ReqLink::open_resource(stage.root(), "metal", need);
        robot.seconds(0.5);
        EXPECT_TRUE(reads(told)) << "no more than the landing takes";
    }
    StoragePanel::open(stage.root());
    robot.seconds(0.5);
    EXPECT_TRUE(reads("+300/h"));
}

TEST_F(ColonyView, ADoubleClickLeavesThePictureOfTheLanding) {
    const Vec2 settle = robot.find("found 0")->window_rect().center();
    robot.press(settle);
    robot.press(settle);
    robot.seconds(1);
    EXPECT_TRUE(robot.find<LandingSplash>());
}

TEST_F(ColonyView, FollowingTheSuggestionsMakesTheCampAStreet) {
    land();
    grow_to_a_street();
    EXPECT_EQ(ColonyLogic::cc_level(at), 2);
}

TEST_F(ColonyView, WhatCannotBePaidCanBeChosenAndSaysWhatIsMissing) {
    land();
    Sim::add_resource("metal", -Sim::get_resource("metal"));
    ASSERT_TRUE(robot.press("do"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("here"));
    robot.seconds(0.5);
    NeonButton* ok = robot.find<NeonButton>("ok");
    ASSERT_TRUE(ok);
    EXPECT_FALSE(ok->enabled());

    Sim::add_resource("metal", 500);
    robot.seconds(0.5);
    ok = robot.find<NeonButton>("ok");
    ASSERT_TRUE(ok);
    EXPECT_TRUE(ok->enabled()) << "it follows the stock";
}

TEST_F(ColonyView, RaisesAndTakesDown) {
    land();
    Sim::add_resource("metal", 1000);
    ColonyLogic::start_build(at, {3, 2}, "mine");
    pass(30);
    tap({3, 2});
    ASSERT_TRUE(robot.press("demolish"));
    ASSERT_TRUE(confirm());
    EXPECT_TRUE(ColonyLogic::building_at(at, {3, 2}).empty());
    EXPECT_FALSE(robot.find("ok")) << "the question is answered";
}

TEST_F(ColonyView, RaisesWhatStandsByFinger) {
    land();
    grow_to_a_street();
    Sim::add_resource("metal", 1000);
    Cell mine = cells_of("mine").at(0);
    PlanView* grid = robot.find<PlanView>();
    robot.touch(1, grid->window_rect().position() + grid->cell_center(mine));
    robot.lift(1);
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("upgrade"));
    ASSERT_TRUE(confirm());
    EXPECT_GT(ColonyLogic::building_at(at, mine).task, 0);
    pass(3600);
    EXPECT_EQ(ColonyLogic::level_at(at, mine), 2);
}

TEST_F(ColonyView, TurnsALongBuildingBeforeItStands) {
    land();
    ResearchLogic::grant("eng_habitat");
    Sim::add_resource("metal", 1000);
    Sim::add_resource("water", 200);
    pass(1);
    ASSERT_TRUE(robot.press("menu"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("home"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("build colony_settlement"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("turn"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("here"));
    ASSERT_TRUE(confirm());

    std::vector<Cell> cells = cells_of("colony_settlement");
    ASSERT_EQ(cells.size(), 2u);
    EXPECT_EQ(cells[0].x, cells[1].x) << "it stands upright";
}

TEST_F(ColonyView, WithoutWaterItSaysWhatHelps) {
    land();
    ColonyLogic::get_colony(at).set("dry_min", 60);
    robot.seconds(5);                                  // the screen looks every five seconds
    EXPECT_TRUE(reads("water has run out"));
}

TEST_F(ColonyView, WithoutWaterInTheGroundItNamesWhatCanBeBuilt) {
    at = settle(8, "b_desert", {"power_solar", "mine"}, 1);
    ColonyLogic::get_colony(at).set("dry_min", 60);
    robot.seconds(5);
    EXPECT_TRUE(reads("What helps: " + ColonyTexts::building("water_recycler")));
}

TEST_F(ColonyView, AColonyIsFullWhenNobodyElseWillCome) {
    at = settle(8, "d_dwarf_planet", {"power_solar", "mine", "water_intake", "habitat_module", "habitat_module"}, 1);
    pass(3600);
    robot.seconds(5);
    const int64_t people = ColonyLogic::get_colony(at).pop();
    const std::vector<Text> seen = texts_in_sight(stage);
    EXPECT_TRUE(std::count(seen.begin(), seen.end(), fmt("%d/%d", people, people))) << people;
    EXPECT_TRUE(reads("Short of life support")) << "there are beds";
}

TEST_F(ColonyView, OnAScorchedWorldItAsksForNoLifeSupport) {
    Sim::state().record("systems").record("0").set("star_id", "giant_blue");
    SystemGen::body({0, 8}).set("orbit_au", 0.01);
    at = settle(8, "b_iron", {"power_solar", "mine"}, 1);
    robot.seconds(5);
    EXPECT_FALSE(reads("Short of life support"));
    EXPECT_TRUE(reads("scorched"));
}

// A second press would pay for a second one.
TEST_F(ColonyView, WhatIsBeingDoneIsNotSuggestedAgain) {
    land();
    follow();
    ASSERT_EQ(cells_of("power_solar").size(), 1u);
    follow();
    EXPECT_EQ(cells_of("power_solar").size(), 1u);
    EXPECT_EQ(cells_of("mine").size(), 1u);
}

TEST_F(ColonyView, OnAPhoneABarAtTheFootLeadsThroughThePlacing) {
    land();
    stage.resize({390, 844});
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("do"));
    robot.seconds(0.5);
    auto* bar = robot.find<BuildPlaceBar>();
    ASSERT_TRUE(bar);
    EXPECT_GT(bar->window_rect().y, 600);
    ASSERT_TRUE(robot.press("here"));
    ASSERT_TRUE(confirm());
    EXPECT_EQ(cells_of("power_solar").size(), 1u);
    EXPECT_FALSE(robot.find<BuildPlaceBar>());
}

// A comet may take the only colony at any moment.
TEST_F(ColonyView, WhatWasBeingPlacedGoesWithTheLastColony) {
    land();
    stage.resize({390, 844});
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("do"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("here"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.find("ok"));

    ColonyLogic::colonies().erase(at.key());
    Sim::state_changed("colonies");
    robot.seconds(0.5);
    EXPECT_FALSE(robot.find<BuildPlaceBar>());
    EXPECT_FALSE(robot.find("ok"));
}

TEST_F(ColonyView, TellsWhoElseHasASayInItsYield) {
    land();
    EXPECT_FALSE(reads("natives"));
    NativesLogic::section().set(at.key(), Record{{"status", "annexed"}});
    Sim::state_changed("natives");
    pass(60);
    EXPECT_TRUE(reads("×1.5 natives"));
}

// One depot stands, and the mission wants a second.
TEST_F(ColonyView, WhatTheMissionWantsStandsOnItsPlaceAtOnce) {
    land();
    Sim::add_resource("metal", 500);
    ColonyLogic::start_build(at, {3, 2}, "depot");
    pass(600);
    ASSERT_TRUE(robot.find<ColonyScreen>()->open_card("site", at.key() + "/depot"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("here"));
    ASSERT_TRUE(confirm());
    EXPECT_EQ(cells_of("depot").size(), 2u);
}

// The card of metal names everything that takes it.
TEST_F(ColonyView, ABuildingOfOlderGamesOpensThatOfToday) {
    land();
    EXPECT_TRUE(robot.find<ColonyScreen>()->open_card("building", "transport_hub"));
    robot.seconds(0.5);
    EXPECT_TRUE(robot.find("build depot"));
}

TEST_F(ColonyView, ALinkToABuildingLeadsWhereItCanStillBeRaised) {
    settle(0, "b_earth", {"water_intake:5"}, 5);
    const Place other = settle(1, "b_earth", {"water_intake:4"}, 5);
    auto* screen = robot.find<ColonyScreen>();
    EXPECT_TRUE(screen->open_card("building", ColonyLogic::WELL));
    EXPECT_EQ(screen->here().id, other.key() + "/0,0");
}

// There the plan has quarters, and a finger points at no cell before it touches one.
TEST_F(ColonyView, ABuildingIsPlacedOnAMoon) {
    land();
    Sim::add_resource("metal", 500);
    Place moon;
    for (int64_t body = 0; moon.empty(); ++body)
        if (Place found = ColonyLogic::found({0, body}, true); !found.empty() && ColonyLogic::sector_rule(found)) moon = found;
    ASSERT_TRUE(robot.find<ColonyScreen>()->open_card("site", moon.key() + "/power_solar"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("here"));
    EXPECT_TRUE(confirm());
}

TEST_F(ColonyView, KeysGoFromCellToCellAndBack) {
    land();
    PlanView* plan = robot.find<PlanView>();
    plan->grab_focus();
    robot.key(Keys::Right);                            // from the command centre
    robot.key(Keys::Enter);
    robot.seconds(0.5);
    EXPECT_TRUE(reads("Cell 3,2"));
    robot.key(Keys::Escape);
    robot.seconds(0.5);
    EXPECT_FALSE(reads("Cell 3,2"));
}

// A list moves with the mouse, and the card below presses nothing.
TEST_F(ColonyView, DraggingTheMenuScrollsIt) {
    land();
    stage.resize({1280, 640});
    ASSERT_TRUE(robot.press("menu"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("infrastructure"));
    robot.seconds(0.5);
    Node* card = robot.find("card depot");
    ASSERT_TRUE(card);
    const Vec2 from = card->window_rect().center();
    robot.drag(from, from - Vec2{0, 120});
    robot.seconds(0.3);
    EXPECT_LT(card->window_rect().center().y, from.y - 60);
    EXPECT_TRUE(robot.find("card depot")) << "still the list";
}

TEST_F(ColonyView, PricesOnAnOpenListStayTrue) {
    land();
    Sim::add_resource("metal", 12 - Sim::get_resource("metal"));
    ASSERT_TRUE(robot.press("menu"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("infrastructure"));
    robot.seconds(0.5);
    Handle<Node> card = robot.find("card landing_pad");
    ASSERT_TRUE(card);
    EXPECT_TRUE(shows(*card, "12/40"));

    Sim::add_resource("metal", 4);
    robot.seconds(0.5);
    ASSERT_TRUE(card) << "the card stays";
    EXPECT_TRUE(shows(*card, "16/40"));
}

TEST(ManyColonies, TakeOneRow) {
    late_game::build();
    Stage stage;
    stage.resize({390, 844});
    stage.root().add<ColonyScreen>().cover();
    Robot robot{stage};
    robot.seconds(1);
    ColonyPicker* picker = robot.find<ColonyPicker>();
    ASSERT_TRUE(picker);
    EXPECT_LE(picker->height(), UiKit::touchable(60));

    const Place other = ColonyLogic::keys().at(1);
    EXPECT_TRUE(robot.press(*picker));
    robot.seconds(0.3);
    EXPECT_TRUE(robot.press(ColonyLogic::get_colony(other).text("name").view()));
    robot.seconds(0.3);
    EXPECT_EQ(picker->value().text(), other.key());
}

TEST_F(ColonyView, PricesOfABuildingStayInTheWindowOfASmallPhoneOnItsSide) {
    land();
    Loc::set_locale("es");
    stage.resize({640, 360});
    robot.seconds(0.5);
    ASSERT_TRUE(robot.find<ColonyScreen>()->open_card("building", "colony_settlement"));
    robot.seconds(0.5);
    for (const Text& finding : out_of_reach(stage)) ADD_FAILURE() << finding.c_str();
}

TEST_F(ColonyView, TheTimeUntilTheVessaComesWrapsInNarrowCards) {
    constexpr float NARROW = 200;
    ASSERT_FALSE(VessaOrbit::start_move({0, 3}).empty());
    auto& line = stage.root().add<WorkLine>(VessaOrbit::now().task, "ui.radial.flight").rect({0, 0, NARROW, 100});
    robot.frames(2);
    EXPECT_LE(line.least_width(), NARROW);
}

TEST_F(ColonyView, InAnotherLanguageThePageIsOpenWhereItWas) {
    land();
    stage.resize({390, 844});
    robot.seconds(0.5);
    robot.find<Button>("menu")->press();
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("defense"));
    robot.seconds(0.5);
    robot.find<Scroll>()->value_y(400);
    for (const char* language : {"de", "en"}) {
        Loc::set_locale(language);
        robot.seconds(0.5);
        const auto* menu = robot.find<BuildPanel>();
        ASSERT_TRUE(menu && menu->page() == BuildPanel::Page::List);
        EXPECT_EQ(menu->category(), "defense");
        EXPECT_EQ(robot.find<Scroll>()->value().y, 400);
    }
}
