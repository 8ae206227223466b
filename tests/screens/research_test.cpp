// The research screen as a player uses it, without a display.
#include "rules/research/ResearchLogic.h"
#include "screens/research/ResearchScreen.h"
#include "tests/watching.h"

namespace {

constexpr const char* FIRST = "eng_habitat";           // needs nothing
constexpr const char* NEXT = "eng_frames";             // needs the first

// The main screen, as far as links know it.
class Links : public Navigator {
public:
    explicit Links(Node& screen) : screen_(screen) {}
    void show_screen(const Text&, bool) override {}
    Node* screen(const Text& name) override { return name == "research" ? &screen_ : nullptr; }

private:
    Node& screen_;
};

class ResearchView : public Watching {
protected:
    ResearchView() : Watching({1920, 1080}) {
        screen = &stage.root().add<ResearchScreen>();
        screen->cover();
        tree = screen->find<TechTreeView>();
        robot.seconds(1);
    }

    void open(const char* tech) {
        screen->open_card("tech", tech);
        robot.seconds(0.5);
    }
    bool can_start() {
        auto* button = robot.find<NeonButton>("Start");
        return button && button->enabled();
    }

    ResearchScreen* screen = nullptr;
    TechTreeView* tree = nullptr;
};

}


TEST_F(ResearchView, StartOneQueueASecondWatchItEnd) {
    Sim::add_resource("science", 500);
    robot.frames(2);
    ASSERT_TRUE(robot.press("eng")) << "the tile of a branch";
    robot.seconds(1);
    ASSERT_TRUE(screen->in_branch());
    EXPECT_EQ(tree->selected(), FIRST);
    ASSERT_TRUE(robot.press("Start"));
    robot.frames(2);
    EXPECT_FALSE(ResearchLogic::task_of(FIRST).empty());
    EXPECT_FALSE(robot.find<NeonButton>("Start")) << "what runs can't be started again";

    Text other;
    for (const ResearchLogic::Tech& node : ResearchLogic::nodes_of("eng"))
        if (ResearchLogic::check_start(node.id).empty()) other = node.id;
    ASSERT_TRUE(robot.press(other));
    robot.frames(2);
    ASSERT_TRUE(robot.press("Start"));
    robot.frames(2);
    EXPECT_EQ(ResearchLogic::running_tasks().size(), 2u);
    EXPECT_EQ(robot.find<ResearchQueue>()->child(0)->child_count(), 2);

    wall::advance(Clock::task_remaining(ResearchLogic::task_of(FIRST)) + 1);
    Clock::advance_to_now();
    robot.frames(3);
    EXPECT_TRUE(ResearchLogic::is_done(FIRST));
    EXPECT_EQ(tree->find<TechTree>()->card(FIRST)->facts().state, TechFacts::State::Done);
}

TEST_F(ResearchView, FreePlacesAreAsHighAsThoseInUse) {
    Sim::add_resource("science", 500);
    ResearchLogic::start(FIRST);
    robot.seconds(2);
    const auto places = stage.all<SlotCard>();
    ASSERT_EQ(places.size(), 2u);
    EXPECT_EQ(places[0]->height(), places[1]->height());
}

TEST_F(ResearchView, ARefusalSaysWhyAndLeadsOn) {
    open(FIRST);
    EXPECT_FALSE(can_start());
    EXPECT_EQ(robot.find<Label>("Missing")->text(), "8") << "of science";

    Links links(*screen);
    open(NEXT);
    ASSERT_EQ(tree->selected(), NEXT);
    EXPECT_FALSE(can_start());
    auto* need = screen->find<TechDetail>()->find<Chip>();
    for (Chip* chip : stage.all<Chip>())
        if (chip->visible_in_tree() && chip->content().icon == "lock") need = chip;
    ASSERT_TRUE(robot.press(*need));
    robot.seconds(0.5);
    EXPECT_EQ(tree->selected(), FIRST) << "the link leads to what is missing";
}

TEST_F(ResearchView, BackAndAgain) {
    open(FIRST);
    robot.key(Keys::Escape);
    robot.seconds(1);
    EXPECT_FALSE(screen->in_branch());
    EXPECT_TRUE(screen->find<ResearchOverview>()->visible_in_tree());

    screen->open_section("no such branch");
    EXPECT_FALSE(screen->in_branch());

    open(FIRST);
    screen->hide();
    robot.frames(2);
    screen->show();
    robot.frames(4);
    EXPECT_FALSE(screen->in_branch()) << "it comes back on the overview";
}

TEST_F(ResearchView, AFingerScrollsTheTreeAndPicksNothing) {
    stage.resize({390, 844});
    open("eng_habitat");
    auto* scroll = robot.find<Scroll>("TreeScroll");
    Vec2 middle = scroll->window_rect().center();
    robot.swipe(middle, middle - Vec2{0, scroll->height() / 3});
    float at_release = scroll->value().y;
    EXPECT_GT(at_release, 0);
    robot.seconds(0.1);
    EXPECT_GT(scroll->value().y, at_release) << "it flies on";
    EXPECT_EQ(tree->selected(), "eng_habitat");
}

TEST_F(ResearchView, AMouseDragsIt) {
    stage.resize({1100, 420});
    open("spc_survey");
    Text selected = tree->selected();
    auto* scroll = robot.find<Scroll>("TreeScroll");
    scroll->value_y(0);
    robot.frames(2);
    Vec2 middle = scroll->window_rect().center();
    robot.drag(middle, middle - Vec2{0, 100});
    robot.frames(2);
    EXPECT_GE(scroll->value().y, 80);
    EXPECT_EQ(tree->selected(), selected);
}

TEST_F(ResearchView, NoHeadingIsCutWhereATechIsShown) {
    stage.resize({1280, 540});
    open(FIRST);
    auto* scroll = robot.find<Scroll>("TreeScroll");
    std::vector<ResearchLogic::Tech> techs = ResearchLogic::techs();
    for (int way = 0; way < 2; ++way, std::reverse(techs.begin(), techs.end()))
        for (const ResearchLogic::Tech& tech : techs) {
            open(tech.id.c_str());
            const float top = scroll->value().y;
            const Rect card = tree->find<TechTree>()->card(tech.id)->rect_in(*tree->find<TechTree>());
            EXPECT_TRUE(card.y >= top - 1 && card.bottom() <= top + scroll->page().y + 1) << tech.id.c_str();
            if (top > scroll->furthest().y - 1) continue;            // there is no room to move on
            for (const TechTree::Heading& heading : tree->find<TechTree>()->headings())
                EXPECT_FALSE(heading.rect.y < top - 1 && heading.rect.bottom() > top + 1) << tech.id.c_str();
        }
}

TEST_F(ResearchView, SecretsKeepTheirNames) {
    for (const ResearchLogic::Tech& node : ResearchLogic::techs()) {
        Text id = node.id;
        if (ResearchLogic::revealed(id)) continue;
        open(id.c_str());
        EXPECT_EQ(tree->find<TechTree>()->card(id)->accessible_name(), "???");
        EXPECT_FALSE(can_start());
        return;
    }
    FAIL() << "nothing is secret";
}

TEST_F(ResearchView, CardsHaveRoomForTheirNamesOnASmallPhoneOnItsSide) {
    stage.resize({667, 375});
    screen->anchors({0, 0, 1, 1}, 140, 0, 0, 0);        // what the bar leaves
    open(FIRST);
    EXPECT_GE(robot.find<TechCard>(FIRST)->width(), UiKit::px(100));
}
