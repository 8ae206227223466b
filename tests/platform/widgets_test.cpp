// Widgets as a player uses them, without a display.
#include "base/text.h"
#include "platform/input/Robot.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Choice.h"
#include "platform/widgets/Range.h"
#include "platform/widgets/RichText.h"
#include "platform/widgets/TextField.h"
#include "platform/window/Device.h"

#include <gtest/gtest.h>

namespace {

struct Widgets : testing::Test {
    Stage stage;
    Robot robot{stage};
    Column* page = nullptr;

    void SetUp() override {
        stage.resize({1280, 720});
        page = &stage.root().add<Column>(8).cover();
    }
};

}

TEST_F(Widgets, ButtonFiresWhenLetGoInside) {
    int pressed = 0, heard = 0;
    auto& button = page->add<Button>("Go").min_size(100, 40);
    button.pressed.connect([&] { ++pressed; });
    button.heard.connect([&](const Event& event) { heard += event.press(Mouse::Left); });
    robot.frames(1);

    robot.press(button);
    EXPECT_EQ(pressed, 1);

    robot.down(button.window_rect().center());
    robot.up({900, 600});
    EXPECT_EQ(pressed, 1) << "let go outside";

    button.grab_focus();
    robot.key(Keys::Enter);
    EXPECT_EQ(pressed, 2);

    button.enabled(false);
    robot.press(button);
    EXPECT_EQ(pressed, 2);
    EXPECT_EQ(heard, 3) << "a disabled button still hears, to explain itself";
}

TEST_F(Widgets, ButtonMayFreeItselfWhenPressed) {
    auto& button = page->add<Button>("Close").toggles(true);
    Handle<Button> handle(&button);
    button.toggled.connect([&](bool) { handle->free(); });
    robot.frames(1);
    robot.press(button);
    EXPECT_FALSE(handle);
}

TEST_F(Widgets, FieldTakesTextWithSelectionAndLimit) {
    auto& field = page->add<TextField>().longest(8);
    Text told;
    field.changed.connect([&](const Text& text) { told = text; });
    robot.frames(1);
    EXPECT_FALSE(stage.typing());
    robot.press(field);
    EXPECT_TRUE(stage.typing()) << "the system sends no texts otherwise";

    robot.type("Привет");
    EXPECT_EQ(field.text(), "Привет");
    robot.key(Keys::Backspace);
    robot.key(Keys::Home);
    robot.type("Эй, длинное");
    EXPECT_EQ(text::length(field.text()), 8u);
    EXPECT_EQ(told, field.text());

    field.select_all();
    robot.type("ok");
    EXPECT_EQ(field.text(), "ok");
    EXPECT_EQ(field.caret(), 2);
}

TEST_F(Widgets, FieldGoesByWordsAndLeavesSelectionsAtTheirEdge) {
    auto& field = page->add<TextField>();
    field.text("Io and Europa");
    robot.frames(1);
    robot.press(field);
    auto press = [&](int key, bool control) {
        Event event;
        event.kind = Event::KeyPress;
        event.key = key;
        event.control = control;
        stage.send(event);
        robot.frames(1);
        return field.caret();
    };
    robot.key(Keys::End);
    EXPECT_EQ(press(Keys::Left, true), 7);
    EXPECT_EQ(press(Keys::Left, true), 3);
    EXPECT_EQ(press(Keys::Right, true), 6);
    field.select_all();
    EXPECT_EQ(press(Keys::Left, false), 0);
    press(Keys::Delete, true);
    EXPECT_EQ(field.text(), " and Europa");
    robot.key(Keys::End);
    press(Keys::Backspace, true);
    EXPECT_EQ(field.text(), " and ");
}

TEST_F(Widgets, FieldIsChosenByATapAndNotByASwipe) {
    auto& scroll = page->add<Scroll>().expand();
    auto& column = scroll.add<Column>();
    column.add<Node>().min_height(300);
    auto& field = column.add<TextField>();
    column.add<Node>().min_height(2000);
    robot.frames(1);
    const Vec2 middle = field.window_rect().center();
    for (Vec2 way : {Vec2{0, -100}, Vec2{0, 100}}) {
        robot.swipe(middle, middle + way);             // scrolls, and the other way there is nothing to scroll
        EXPECT_FALSE(stage.typing());
        scroll.value({});
        robot.frames(1);
    }
    robot.touch(0, middle);
    robot.lift(0);
    EXPECT_TRUE(stage.typing());
    robot.swipe(middle, middle + Vec2{0, -100});
    EXPECT_TRUE(stage.typing()) << "he writes already";
}

// Keyboards of phones settle a word only when the next one begins, and players press "Send" before that.
TEST_F(Widgets, FieldKeepsAWordThatIsHalfWrittenWhenItIsLeft) {
    auto& field = page->add<TextField>();
    auto& send = page->add<Button>("Send");
    Text sent;
    send.pressed.connect([&] { sent = field.text(); });
    robot.frames(1);
    robot.press(field);
    robot.type("hello ");
    Event event;
    event.kind = Event::Composing;
    event.text = "there";
    stage.send(event);
    robot.frames(1);
    robot.press(send);
    EXPECT_EQ(sent, "hello there");
}

TEST_F(Widgets, FieldThatGoesTellsNobodyOfItsHalfWrittenWord) {
    for (bool freed : {false, true}) {
        auto& field = page->add<TextField>();
        Text told;
        field.changed.connect([&](const Text& text) { told = text; });
        robot.frames(1);
        robot.press(field);
        Event event;
        event.kind = Event::Composing;
        event.text = "there";
        stage.send(event);
        robot.frames(1);
        if (freed) page->free_children();
        else field.hide();
        robot.frames(1);
        EXPECT_EQ(told, freed ? "" : "there");
    }
}

TEST_F(Widgets, FieldPastesOneLineAndNoWholeDocument) {
    auto& field = page->add<TextField>();
    robot.frames(1);
    robot.press(field);
    device::clipboard("two lines\r\nof a letter" + std::string(5000, '.'));
    Event event;
    event.kind = Event::KeyPress;
    event.key = 'v';
    event.control = true;
    stage.send(event);
    robot.frames(1);
    EXPECT_EQ(text::cut(field.text(), 0, 22), "two lines of a letter.");
    EXPECT_LT(text::length(field.text()), 1000u);
}

TEST_F(Widgets, FieldCutsAndPastesByMenu) {
    auto& field = page->add<TextField>().edit_menu({});
    field.text("Io and Europa");
    robot.frames(1);
    auto choose = [&](const char* caption) {
        auto buttons = stage.all<Button>();
        auto found = std::find_if(buttons.begin(), buttons.end(), [&](Button* button) { return button->text() == caption; });
        ASSERT_NE(found, buttons.end()) << caption;
        robot.press(**found);
        robot.frames(2);
    };

    robot.press(field);
    robot.key(Keys::Home);
    for (int i = 0; i < 3; ++i) robot.key(Keys::Right, true);
    robot.press(field.window_rect().center(), Mouse::Right);
    robot.frames(2);
    choose("Cut");
    EXPECT_EQ(field.text(), "and Europa");
    EXPECT_TRUE(field.has_focus());

    robot.key(Keys::End);
    robot.touch(0, {30, field.window_rect().center().y});
    robot.touch(0, {30, field.window_rect().bottom() + 90});
    robot.seconds(0.6);
    robot.lift(0);
    EXPECT_FALSE(stage.first_visible<Menu>()) << "a finger that has gone elsewhere asks for none";
    robot.touch(0, {30, field.window_rect().center().y});
    robot.frames(2, 0.3);
    robot.lift(0);
    EXPECT_FALSE(stage.first_visible<Menu>()) << "a tap, however long the frames were";
    robot.touch(0, {30, field.window_rect().center().y});
    robot.seconds(0.6);
    robot.lift(0);
    choose("Select all");
    EXPECT_EQ(field.selected(), "and Europa");
    robot.press({30, field.window_rect().center().y}, Mouse::Right);
    robot.frames(2);
    choose("Paste");
    EXPECT_EQ(field.text(), "Io ");
}

TEST_F(Widgets, ButtonWrapsItsCaption) {
    auto& button = page->add<Button>("A caption of several words").wrap();
    EXPECT_LT(button.least_width(), 60);
    EXPECT_GT(button.least_height(120), button.least_height(400) + 10);
}

TEST_F(Widgets, ChoiceOpensAMenuAndTellsAfterThePress) {
    auto& choice = page->add<Choice>().items({{"One", 1}, {"Two", 2}, {"Three", 3}});
    int told = -1;
    choice.chosen.connect([&](int index) { told = index; });
    robot.frames(1);
    EXPECT_EQ(choice.index(), -1);
    EXPECT_TRUE(choice.value(Value(3)));
    EXPECT_EQ(told, -1) << "set by code";

    robot.press(choice);
    robot.frames(2);
    ASSERT_TRUE(robot.find<Menu>());
    Button* two = nullptr;
    for (Button* button : stage.all<Button>())
        if (button->text() == "Two") two = button;
    ASSERT_TRUE(two);
    EXPECT_GT(two->rect_on_screen().h, 20) << "the list shows its rows";
    robot.press(*two);
    robot.frames(2);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(choice.text(), "Two");
    EXPECT_FALSE(robot.find<Menu>());

    choice.grab_focus();
    robot.key(Keys::Enter);
    robot.key(Keys::Down);
    robot.key(Keys::Enter);
    robot.frames(2);
    EXPECT_EQ(told, 2) << "by keys, from the one that was chosen";
    EXPECT_TRUE(choice.has_focus());

    robot.press(choice);
    robot.frames(2);
    robot.key(Keys::Escape);
    robot.frames(2);
    EXPECT_FALSE(robot.find<Menu>());

    robot.press(choice);
    robot.frames(2);
    ASSERT_TRUE(robot.find<Menu>());
    stage.resize({390, 844});
    robot.frames(2);
    EXPECT_FALSE(robot.find<Menu>()) << "its button is elsewhere now";
    EXPECT_EQ(told, 2);
}

TEST_F(Widgets, SliderSnapsAndStaysInItsRange) {
    auto& slider = page->add<Slider>(0.0f, 10.0f, 2.5f);
    slider.min_size(200, 30);
    robot.frames(1);
    Rect at = slider.window_rect();
    robot.drag({at.x + 10, at.center().y}, {at.right() + 300, at.center().y});
    EXPECT_EQ(slider.value(), 10);
    slider.value(6);
    EXPECT_EQ(slider.value(), 5);
}

TEST_F(Widgets, APressOnWhatIsPartlyInSightMeetsWhatLayThere) {
    auto& column = page->add<Scroll>().expand().add<Column>(0);
    column.add<Node>().min_height(100);
    Vec2 met;
    auto& tall = column.add<Button>("Tall").min_height(stage.size().y);
    tall.pressed.connect(&tall, [&] { met = stage.pointer() - tall.window_rect().position(); });
    robot.frames(2);
    const Vec2 point = {tall.window_rect().center().x, stage.size().y - 20}, there = point - tall.window_rect().position();
    robot.press(point);
    EXPECT_EQ(met, there);
}

TEST_F(Widgets, AFingerThatScrollsLeavesASliderAlone) {
    auto& scroll = page->add<Scroll>().expand();
    auto& column = scroll.add<Column>();
    column.add<Node>().min_height(300);
    auto& slider = column.add<Slider>(0.0f, 100.0f);
    slider.min_size(400, 30);
    column.add<Node>().min_height(2000);
    robot.frames(1);

    const Vec2 middle = slider.window_rect().center();
    robot.swipe(middle, middle + Vec2{200, -60});
    const float slid = slider.value();
    EXPECT_GT(slid, 60);
    EXPECT_EQ(scroll.value().y, 0) << "who slides may leave the line";

    robot.swipe(middle, middle + Vec2{12, -200});
    EXPECT_EQ(slider.value(), slid);
    EXPECT_GT(scroll.value().y, 100);
}

TEST(RichText, MarksAreReadAndForeignOnesShown) {
    struct Case { const char* text; const char* plain; } cases[] = {
        {"a [b]bold[/b] word", "a bold word"},
        {"[color=#ff0000]red[/color]", "red"},
        {"[color=nonsense]x", "[color=nonsense]x"},
        {"[i]not ours[/i] [", "[i]not ours[/i] ["},
    };
    for (const Case& c : cases) EXPECT_EQ(RichText(c.text).plain(), c.plain);
    EXPECT_EQ(RichText(RichText::escape("[b]Mallory[/b]")).plain(), "[b]Mallory[/b]");
}
