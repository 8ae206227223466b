// What comes up above a screen: questions that always answer, notices that do not flood, a story that turns its pages.
#include "base/text.h"
#include "kit/audio/AudioHub.h"
#include "kit/widgets/HoldButton.h"
#include "kit/widgets/HoverTip.h"
#include "kit/widgets/LegendWindow.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "kit/widgets/RadialMenu.h"
#include "platform/input/Robot.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Choice.h"
#include "platform/widgets/TextField.h"

#include <gtest/gtest.h>

namespace {

struct Windows : testing::Test {
    Windows() {
        stage.resize({1280, 720});
        UiKit::debug_reduce_motion(0);
    }
    ~Windows() override { UiKit::debug_reduce_motion(-1); }

    Stage stage;
    Robot robot{stage};
    Node& screen = stage.root().add<Node>().cover();
};

// Much to read, and an order that closes it.
class Letter : public Fluent<Letter, Sheet> {
public:
    Letter() : Fluent("Letter") {}
    Signal<> sent;

protected:
    void fill() override {
        for (int i = 0; i < 40; ++i) content->add<Label>(fmt("Line %d", i));
        foot->add<Button>("Send").pressed.connect(this, [this] {
            sent();
            close();
        });
    }
};

// One line to fill in.
class Form : public Fluent<Form, Sheet> {
public:
    Form() : Fluent("Form") {}

protected:
    void fill() override {
        content->add<Label>("What shall we call you?");
        content->add<TextField>().min_height(48).name("Name");
        foot->add<Button>("Send").min_height(50).pressed.connect(this, [this] { close(); });
    }
};

// What lies below.
class Desk : public Fluent<Desk> {
public:
    int keys = 0;

protected:
    bool input_last(const Event& event) override { return keys += event.pressed(Keys::Left); }
};

}


TEST_F(Windows, AWindowKeepsItsHeadAndFootInSightAndWhatItClosesItDoesOnce) {
    auto& desk = screen.add<Desk>();
    for (Vec2 size : {Vec2{1280, 720}, {390, 844}, {844, 340}}) {
        stage.resize({size.y, size.x});
        auto& letter = screen.add<Letter>();
        int sent = 0, closed = 0;
        letter.sent.connect([&] { ++sent; });
        letter.closed.connect([&] { ++closed; });
        robot.seconds(0.4);
        stage.resize(size);                            // turned while it is open
        robot.seconds(0.4);
        for (const char* part : {"Close", "Send"}) {
            const Node* node = robot.find(part);
            ASSERT_TRUE(node) << part;
            EXPECT_EQ(node->rect_on_screen(), node->window_rect()) << part << " at " << size.x;
        }
        robot.key(Keys::Left);
        const Vec2 order = robot.find("Send")->window_rect().center();
        robot.press(order);
        robot.press(order);                            // a double click
        robot.seconds(0.4);
        EXPECT_EQ(sent, 1);
        EXPECT_EQ(closed, 1);
        EXPECT_FALSE(robot.find<Letter>());
    }
    EXPECT_EQ(desk.keys, 0) << "arrows pressed in a window";
    robot.key(Keys::Left);
    EXPECT_EQ(desk.keys, 1);
}


TEST_F(Windows, WhoeverWritesSeesTheFieldAboveAPhonesKeyboard) {
    stage.resize({844, 390});
    auto& form = screen.add<Form>();
    robot.seconds(0.4);
    robot.press("Name");
    robot.type("Mara");
    for (Vec2 size : {Vec2{844, 170}, {640, 120}, {390, 420}}) {
        stage.resize(size);
        robot.seconds(0.4);
        const auto* field = robot.find<TextField>("Name");
        ASSERT_TRUE(field);
        EXPECT_EQ(field->rect_on_screen(), field->window_rect()) << "at " << size.x;
        EXPECT_EQ(field->text(), "Mara");
        EXPECT_TRUE(stage.typing());
    }
    robot.press(*robot.find<Label>());
    stage.resize({390, 844});
    robot.seconds(0.4);
    EXPECT_EQ(robot.find<TextField>("Name")->text(), "Mara") << "the keyboard has gone";
    EXPECT_TRUE(robot.press("Send")) << "there is room for it again";
    EXPECT_FALSE(form.is_open());
}

TEST_F(Windows, ADoubleClickOpensAndDoesNoMore) {
    auto& button = screen.add<Button>("Open").rect({20, 20, 80, 40});
    const Vec2 at = {60, 40};
    const std::function<void()> ways[] = {
        [&] { screen.add<Letter>(); },
        [&] { Menu::open(screen, button.rect(), {{.text = "One"}}); },
        [&] { RadialMenu::open(screen, {{"a", "chat", "A"}, {"b", "chat", "B"}}, at, [](const Text&) { ADD_FAILURE() << "chosen"; }); },
    };
    std::function<void()> open;
    button.pressed.connect([&] { open(); });
    for (const auto& way : ways) {
        open = way;
        robot.press(at);
        robot.press(at);
        robot.seconds(1);
        EXPECT_TRUE(stage.focus_kept()) << &way - ways;
        robot.key(Keys::Escape);
        robot.seconds(1);
        EXPECT_FALSE(stage.focus_kept()) << &way - ways;
    }
}

TEST_F(Windows, EveryWayOutOfAQuestionAnswersOnce) {
    struct Way {
        const char* name;
        std::function<void()> leave;
        bool yes;
    };
    const Way ways[] = {
        {"a button", [&] { robot.press("Go"); }, true},
        {"another choice", [&] { robot.press("Later"); }, true},
        {"cancel", [&] { robot.press("No"); }, false},
        {"Escape", [&] { robot.key(Keys::Escape); }, false},
        {"a press outside", [&] { robot.press(Vec2{4, 4}); }, false},
        {"the phone's back key", [&] { robot.key(Keys::Back); }, false},
        {"twice", [&] { robot.press("Go"); robot.press("No"); robot.key(Keys::Escape); }, true},
        {"the host goes away", [&] { screen.free_children(); }, false},
    };
    for (const Way& way : ways) {
        std::vector<bool> answers;
        NeonDialog::Options options;
        options.title = "Leave?";
        options.buttons = {{"cancel", "No", "ghost"}, {"later", "Later", "ghost"}, {"ok", "Go", "primary"}};
        NeonDialog::ask(screen, options, [&](bool yes) { answers.push_back(yes); });
        robot.seconds(0.4);
        way.leave();
        robot.seconds(0.4);
        EXPECT_EQ(answers, std::vector<bool>{way.yes}) << way.name;
        EXPECT_FALSE(robot.find<NeonDialog>()) << way.name;
    }
}

TEST_F(Windows, AnAnswerChosenByKeyStaysChosenWhenTheWindowGetsAnotherSize) {
    bool yes = false;
    NeonDialog::ask(screen, {.title = "Leave?", .ok = "Go"}, [&](bool answer) { yes = answer; });
    robot.seconds(0.4);
    for (int key : {Keys::Tab, Keys::Tab}) robot.key(key);
    stage.resize({1180, 820});
    robot.seconds(0.4);
    robot.key(Keys::Enter);
    EXPECT_TRUE(yes);
}

TEST_F(Windows, WhoPressedAButtonAndReadOnStaysThereWhenTheWindowIsFilledAnew) {
    struct Long : Fluent<Long, Sheet> {
        Long() : Fluent("Long") {}
        void fill() override {
            content->add<Button>("Here").min_height(40);
            for (int i = 0; i < 80; ++i) content->add<Label>(fmt("Line %d", i));
        }
    };
    Scroll& text = *screen.add<Long>().find<Scroll>();
    robot.seconds(0.4);
    robot.press("Here");
    text.value_y(500);
    stage.tell_all(Notice::Translated);
    robot.seconds(0.4);
    EXPECT_EQ(text.value().y, 500);
}

TEST_F(Windows, TheWheelOfAMouseAnswersNothing) {
    int answers = 0;
    NeonDialog::ask(screen, {.title = "Leave?", .ok = "Go"}, [&](bool) { ++answers; });
    robot.seconds(0.4);
    robot.wheel({4, 4}, 1);
    EXPECT_EQ(answers, 0);
    robot.press("Go");

    robot.seconds(0.4);
    RadialMenu& menu = RadialMenu::open(screen, {{"a", "chat", "A"}, {"b", "chat", "B"}}, {640, 360}, [&](const Text&) { ++answers; });
    robot.seconds(0.4);
    robot.wheel(menu.item_pos(1), 1);
    EXPECT_EQ(answers, 1) << "only the press";
}

TEST_F(Windows, QuestionsOfALongPageStandWhereThePlayerLooks) {
    auto& page = screen.add<Scroll>().cover().add<Column>();
    page.add<Node>().min_height(3000);
    NeonDialog::ask(page, {.title = "Leave?", .ok = "Go"}, [](bool) {});
    robot.seconds(0.4);
    EXPECT_TRUE(robot.press("Go"));
}

TEST_F(Windows, QuestionsFitLowWindowsAndKeepTheirAnswersInReach) {
    stage.resize({844, 390});
    for (int count : {2, 9}) {
        NeonDialog::Options options;
        options.title = "Where to?";
        for (int line = 0; line < 12; ++line) options.text = options.text + "A star that somebody has named already.\n";
        for (int i = 1; i < count; ++i) options.buttons.push_back({fmt("%d", i), fmt("Star %d", i)});
        options.buttons.push_back({"ok", "Go", "primary"});
        Text answer;
        NeonDialog::confirm(screen, options).closed.connect([&](const Text& id) { answer = id; });
        robot.seconds(0.4);
        auto* scroll = robot.find<Scroll>();
        ASSERT_TRUE(scroll);
        if (count > 3) scroll->value(scroll->furthest());
        robot.seconds(0.1);
        EXPECT_TRUE(robot.press("Go")) << count;
        EXPECT_EQ(answer, Text("ok")) << count;
        robot.seconds(0.4);
    }
}

TEST_F(Windows, WhatCannotBeUndoneMustBeHeld) {
    int done = 0;
    NeonDialog::Options options;
    options.hold = options.danger = true;
    options.ok = "Scuttle";
    NeonDialog::confirm(screen, options).confirmed.connect([&] { ++done; });
    robot.seconds(0.4);
    auto* button = robot.find<HoldButton>();
    ASSERT_TRUE(button);
    const Vec2 middle = button->window_rect().center();

    robot.move(middle);
    stage.send({.kind = Event::Press, .mouse = Mouse::Left, .window = middle});
    stage.frame(3);
    robot.up(middle);                                  // a tap on a device that was busy
    robot.press(middle);
    robot.seconds(0.4);
    robot.down(middle);
    robot.seconds(0.8);
    robot.up(middle);                                  // let go too early
    robot.seconds(0.5);
    button->grab_focus();
    stage.send({.kind = Event::KeyPress, .key = Keys::Space});
    robot.seconds(0.2);
    robot.key(Keys::Tab);                              // another one hears how the key is let go
    robot.seconds(2);
    EXPECT_EQ(done, 0);

    robot.down(middle);
    robot.seconds(1.1);
    EXPECT_EQ(done, 1) << "without waiting for the finger";
}

TEST_F(Windows, WhatAViewInAWindowAskedIsAnsweredAlsoWhenThePhoneWasFolded) {
    bool done = false;
    auto attack = [&](Node& view) {
        NeonDialog::ask(stage.root(), {.ok = "Attack"}, [&done, alive = Handle<Node>(&view)](bool yes) { done = yes && alive; });
    };
    stage.root().add<PanelSheet>("Pirates", "", [&] {
        auto view = make<Button>("Lair");
        view->pressed.connect(view.get(), [&attack, &view = *view] { attack(view); });
        return view;
    });
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("Lair"));
    robot.seconds(0.5);
    stage.resize({390, 844});
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("Attack"));
    EXPECT_TRUE(done);
}

TEST_F(Windows, NoticesCountUpWaitAndKeepToTheRight) {
    auto push = [&](const char* text) { return NeonToast::push(screen, {.icon = "", .title = "", .text = text}); };
    for (int i = 0; i < 3; ++i) push("Ore has arrived");
    ASSERT_EQ(NeonToast::visible_cards(screen).size(), 1u);
    EXPECT_EQ(NeonToast::visible_cards(screen)[0]->data().count, 3);

    push("A probe is back");
    push("A comet is near");
    EXPECT_FALSE(push("The bridge is empty"));         // three are seen, the fourth waits
    EXPECT_EQ(NeonToast::queued(screen), 1u);

    stage.resize({1600, 900});
    robot.seconds(0.5);
    const auto cards = NeonToast::visible_cards(screen);
    ASSERT_EQ(cards.size(), 3u);
    for (NeonToast* card : cards) EXPECT_NEAR(card->rect().right(), screen.width() - 12, 1);

    EXPECT_TRUE(robot.press(*cards[0]));
    robot.seconds(0.5);
    EXPECT_EQ(NeonToast::queued(screen), 0u);
    EXPECT_EQ(NeonToast::visible_cards(screen).size(), 3u);
}

TEST_F(Windows, AStoryTurnsByHandAndByVoice) {
    LegendWindow::Story story;
    story.pages = {{"one", {}, {}, {}}, {"two", {}, {}, {}}, {"three", {}, {}, {}}};
    story.first = 9;                                   // there is no such page
    int closed = 0;
    story.closed = [&] { ++closed; };
    auto& window = LegendWindow::open(screen, story);
    robot.frames(2);
    EXPECT_EQ(window.index(), 2);

    struct Turn {
        const char* how;
        std::function<void()> act;
        int page;
    };
    const Turn turns[] = {
        {"Left", [&] { robot.key(Keys::Left); }, 1},   {"Back", [&] { robot.press("Back"); }, 0},
        {"Left on the first", [&] { robot.key(Keys::Left); }, 0}, {"Space", [&] { robot.key(Keys::Space); }, 1},
        {"a press on the picture", [&] { robot.press(Vec2{1000, 300}); }, 2},
    };
    for (const Turn& turn : turns) {
        turn.act();
        robot.frames(2);
        EXPECT_EQ(window.index(), turn.page) << turn.how;
    }
    AudioHub::file_finished("somebody else's voice");
    robot.seconds(2);
    EXPECT_FALSE(window.is_done());

    robot.press("Next");                               // on the last page it closes
    EXPECT_TRUE(window.is_done());
    robot.seconds(0.5);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(robot.find<LegendWindow>());
}

TEST_F(Windows, TipsStayInTheWindowAndGoWithThePointer) {
    auto& tip = stage.root().add<HoverTip>();
    auto& button =
        screen.add<Button>("?").tooltip("How much the drills of this colony bring up in an hour while the storm lasts").enabled(false);
    button.pin({1, 1});
    robot.frames();
    robot.move(button.window_rect().center());
    robot.seconds(0.7);
    ASSERT_EQ(tip.child_count(), 1);
    Rect plate = tip.child(0)->window_rect();
    EXPECT_GT(plate.h, 40) << "more than one line";
    EXPECT_EQ(plate.clipped({Vec2(), stage.size()}), plate);
    EXPECT_FALSE(plate.overlaps({stage.pointer(), {1, 1}}));
    EXPECT_TRUE(button.hovered());

    robot.move({10, 10});
    EXPECT_EQ(tip.child_count(), 0);
}
