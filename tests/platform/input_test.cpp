// What players do, and who hears it.
#include "platform/input/InputRouter.h"
#include "platform/input/Robot.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Layer.h"
#include "platform/widgets/Button.h"

#include <gtest/gtest.h>

namespace {

std::string heard;

// "~" was made from a finger, "!" was cancelled.
const char* word(const Event& event) {
    switch (event.kind) {
        case Event::Wheel: return "wheel";
        case Event::Press: return event.doubled ? "double" : "down";
        case Event::Release: return "up";
        case Event::Move: return "move";
        case Event::TouchPress: return "touch";
        case Event::TouchMove: return "slide";
        case Event::TouchRelease: return "lift";
        case Event::KeyPress: return "key";
        case Event::Magnify: return "magnify";
        default: return "";
    }
}

class Ear : public Fluent<Ear> {
public:
    explicit Ear(const Text& name) { this->name(name); }
    Ear& takes() { takes_ = true; return *this; }
    Ear& first() { first_ = true; return *this; }
    Ear& last() { last_ = true; return *this; }
    Ear& hovers() { hovers_ = true; return *this; }

protected:
    bool input(const Event& event) override {
        hear(event, "");
        return takes_;
    }
    bool input_first(const Event& event) override { return first_ && hear(event, "first "); }
    bool input_last(const Event& event) override { return last_ && hear(event, "last "); }
    void notified(Notice notice) override {
        if (notice == Notice::DragScrollBegan) heard += std::string(name().view()) + ":void ";
        if (!hovers_) return;
        if (notice == Notice::PointerIn) heard += std::string(name().view()) + ":in ";
        if (notice == Notice::PointerOut) heard += std::string(name().view()) + ":out ";
    }
    void draw(Canvas&) override {}

private:
    bool hear(const Event& event, const char* stage) {
        if (event.kind == Event::Move && !event.held) return false;
        const char* what = word(event);
        if (!*what) return true;
        heard += stage + std::string(name().view()) + ":" + (event.emulated ? "~" : "") + what;
        heard += event.cancelled ? "! " : " ";
        return true;
    }
    bool takes_ = false, first_ = false, last_ = false, hovers_ = false;
};

// A board with a card on it; on the card stand a title that passes the pointer on and a mark that ignores it. At the
// right a list of rows that are higher than it, and in its first row a strip that scrolls sideways.
struct Table {
    Table() {
        stage.resize({800, 600}, {800, 600});
        board = &stage.root().add<Ear>("board").cover();
        card = &board->add<Ear>("card").rect({100, 100, 200, 100});
        title = &card->add<Ear>("title").rect({10, 10, 50, 20}).pointer(Pointer::Pass);
        mark = &card->add<Ear>("mark").rect({100, 10, 50, 20}).pointer(Pointer::Ignore);
        list = &board->add<Scroll>().rect({400, 100, 200, 200});
        auto& rows = list->add<Column>();
        strip = &rows.add<Scroll>(Scrolling::WithoutBar, Scrolling::Off);
        strip->add<Ear>("wide").min_size(500, 60);
        for (int i = 0; i < 6; ++i) rows.add<Ear>("row").min_height(60);
        robot.frames();
        heard.clear();
    }

    Stage stage;
    Robot robot{stage};
    Ear *board, *card, *title, *mark;
    Scroll *list, *strip;
};

struct Script {
    const char* name;
    std::function<void(Table&)> play;
    const char* heard;
};

const Vec2 TITLE{120, 115}, MARK{210, 115}, CARD{110, 180}, BOARD{50, 50}, ROW{450, 250}, STRIP{450, 130};

const Script SCRIPTS[] = {
    {"a press stops at the first who stops", [](Table& t) { t.robot.press(CARD); }, "card:down card:up "},
    {"passing on", [](Table& t) { t.robot.press(TITLE); }, "title:down card:down title:up card:up "},
    {"taking it keeps it from the parent", [](Table& t) {
         t.title->takes();
         t.robot.press(TITLE);
     }, "title:down title:up "},
    {"ignored", [](Table& t) { t.robot.press(MARK); }, "card:down card:up "},
    {"a tip is found and lets the press through", [](Table& t) {
         t.mark->tooltip("?");
         t.robot.press(MARK);
     }, "mark:down card:down mark:up card:up "},
    {"hidden", [](Table& t) {
         t.card->hide();
         t.robot.press(CARD);
     }, "board:down board:up "},
    {"what was never seen stops nothing", [](Table& t) {
         t.board->add<Node>().cover();
         t.board->add<Ear>("clear").cover().opacity(0);
         t.robot.press(CARD);
     }, "card:down card:up "},
    {"higher order first", [](Table& t) {
         t.board->add<Ear>("below").rect({0, 0, 400, 400}).index(0);
         t.board->add<Ear>("above").rect({0, 0, 400, 400}).index(0).order(5);
         t.robot.press(CARD);
     }, "above:down above:up "},
    {"a turned and scaled node is met where it is seen", [](Table& t) {
         t.card->scale(0.5f).turn(1.5707963f);
         t.robot.press({105, 150});
         t.robot.press({200, 110});
     }, "board:down board:up card:down card:up "},

    {"the pressed one hears the end outside", [](Table& t) { t.robot.drag(CARD, BOARD, 1); },
     "card:down card:move card:up "},
    {"two buttons, one owner", [](Table& t) {
         t.robot.down(CARD);
         t.robot.down(BOARD, Mouse::Right);
         t.robot.up(BOARD);
         t.robot.up(BOARD, Mouse::Right);
         t.robot.press(BOARD);
     }, "card:down card:move card:down card:up card:up board:down board:up "},
    {"a double click counts once", [](Table& t) {
         for (int i = 0; i < 3; ++i) t.robot.press(CARD);
     }, "card:down card:up card:double card:up card:down card:up "},
    {"the second press of a double click is not for a window that came or went with the first", [](Table& t) {
         t.robot.press(CARD);
         auto& layer = t.board->add<Layer>(1);
         layer.add<Ear>("window").rect({0, 0, 400, 400});
         t.robot.frames();
         t.robot.press(CARD);
         t.robot.press(CARD);
         layer.free();
         t.robot.press(CARD);
         t.robot.press(CARD);
     }, "card:down card:up window:down window:up card:down card:up "},
    {"nor for anybody there who wants to hear first", [](Table& t) {
         t.robot.press(CARD);
         t.board->add<Layer>(1).add<Ear>("window").first().rect({0, 0, 400, 400});
         t.robot.frames();
         t.robot.press(CARD);
     }, "card:down card:up first window:up "},
    {"freed while pressed: the parent hears a void end", [](Table& t) {
         t.robot.down(CARD);
         t.card->free();
         t.robot.move(BOARD);
         t.robot.up(BOARD);
         t.robot.press(BOARD);
     }, "card:down board:up! board:down board:up "},

    {"the first finger is the mouse as well, which comes first", [](Table& t) {
         t.robot.touch(0, CARD);
         t.robot.touch(0, CARD + Vec2{5, 0});
         t.robot.lift(0);
     }, "card:~down card:touch card:~move card:slide card:~up card:lift "},
    {"a second finger is only a finger, and takes nothing from the first", [](Table& t) {
         t.robot.touch(0, CARD);
         t.robot.touch(1, BOARD);
         t.robot.lift(0);
         t.robot.lift(1);
     }, "card:~down card:touch board:touch card:~up card:lift board:lift "},
    {"the next finger becomes the mouse once the first is lifted", [](Table& t) {
         t.robot.touch(0, CARD);
         t.robot.touch(1, CARD);
         t.robot.lift(0);
         t.robot.touch(0, CARD);
     }, "card:~down card:touch card:touch card:~up card:lift card:~double card:touch "},

    {"a short slip is still a tap", [](Table& t) { t.robot.swipe(ROW, ROW - Vec2{0, 8}, 1); },
     "row:~down row:touch row:~move row:slide row:~up row:lift "},
    {"a drag voids the press", [](Table& t) { t.robot.swipe(ROW, ROW - Vec2{0, 50}, 5); },
     "row:~down row:touch row:~up! row:lift! wide:void row:void row:void row:void row:void row:void row:void "},
    {"a finger that the device takes for a gesture of its own presses nothing and throws nothing", [](Table& t) {
         t.robot.touch(0, CARD);
         t.robot.lift(0, true);
         for (float way = 0; way <= 100; way += 20) t.robot.touch(0, ROW - Vec2{0, way});
         t.robot.lift(0, true);
         t.robot.seconds(1);
         heard = heard.substr(0, heard.find("row")) + std::to_string(int(t.list->value().y));
     }, "card:~down card:touch card:~up! card:lift! 100"},
    {"a finger that belongs to the node drags nothing", [](Table& t) {
         for (Ear* row : t.stage.all<Ear>()) row->own_drag(true);
         t.robot.swipe(ROW, ROW - Vec2{0, 50}, 1);
         heard += std::to_string(int(t.list->value().y));
     }, "row:~down row:touch row:~move row:slide row:~up row:lift 0"},

    {"the wheel climbs through whoever does not want it", [](Table& t) { t.robot.wheel(TITLE, 1); },
     "title:wheel card:wheel board:wheel "},
    {"a list takes it until its end", [](Table& t) {
         t.robot.wheel(ROW, 1);
         t.robot.wheel(ROW, 100);
         t.robot.seconds(0.3);
         t.robot.wheel(ROW, 1);
     }, "row:wheel row:wheel row:wheel board:wheel "},
    {"a second finger scrolls nothing", [](Table& t) {
         t.robot.touch(0, BOARD);
         t.robot.touch(1, ROW);
         t.robot.touch(1, ROW - Vec2{0, 50});
         heard = std::to_string(int(t.list->value().y));
     }, "0"},

    {"the wheel does not reach what lies below a layer", [](Table& t) {
         t.board->add<Layer>(90).add<Ear>("high").rect({400, 100, 200, 200});
         t.robot.frames();
         t.robot.wheel(ROW, 1);
         heard += std::to_string(int(t.list->value().y));
     }, "high:wheel 0"},
    {"an upright wheel moves a strip sideways", [](Table& t) {
         t.robot.wheel(STRIP, 1);
         t.robot.seconds(0.3);
         heard += std::to_string(int(t.strip->value().x)) + " " + std::to_string(int(t.list->value().y));
     }, "wide:wheel 70 0"},

    {"who wants to hear first can keep it", [](Table& t) {
         t.board->add<Ear>("hook").first().rect({0, 0, 1, 1});
         t.robot.press(CARD);
     }, "first hook:down first hook:up "},
    {"a release kept from its owner ends the press", [](Table& t) {
         t.robot.down(CARD);
         t.board->add<Ear>("hook").first().rect({0, 0, 1, 1});
         t.robot.up(CARD);
     }, "card:down first hook:up card:up! "},
    {"layers from the highest", [](Table& t) {
         auto& high = t.card->add<Layer>(90);
         high.add<Ear>("high").rect({0, 0, 160, 400});
         t.board->add<Layer>(60).add<Ear>("low").rect({0, 0, 400, 400});
         t.robot.press(CARD);
         t.robot.press(CARD + Vec2{60, 0});
         high.hide();
         t.robot.press(CARD);
     }, "high:down high:up low:down low:up low:down low:up "},

    {"keys go to the focus, then up, then to whoever listens on top", [](Table& t) {
         t.title->focus(Focus::All).grab_focus();
         t.board->add<Ear>("under").last();
         t.board->add<Ear>("over").last();
         t.robot.key('m');
     }, "title:key card:key board:key last over:key "},
    {"arrows walk a ring and only there", [](Table& t) {
         for (Ear* ear : {t.board, t.card, t.title}) ear->focus(Focus::All);
         t.card->focus_ring(*t.title, *t.title);
         t.card->grab_focus();
         t.robot.key(Keys::Right);
         t.robot.key(Keys::Right);
         heard = std::string(t.stage.focused()->name().view());
     }, "title"},
    {"a press gives the focus to those who take it", [](Table& t) {
         t.card->focus(Focus::Click);
         t.robot.press(TITLE);
         heard = t.stage.focused() == t.card ? "card" : "nobody";
     }, "card"},

    {"hovering passes on, and ends while something else is held", [](Table& t) {
         for (Ear* ear : {t.board, t.card, t.title}) ear->hovers();
         t.robot.move(TITLE);
         t.robot.move(CARD);
         t.robot.down(CARD);
         t.robot.move(BOARD);
         t.robot.move(CARD);
     }, "title:in card:in title:out card:down card:out card:move card:in card:move "},
    {"a mouse outside the window hovers over nothing, but what it holds goes on", [](Table& t) {
         t.card->hovers();
         t.robot.move(CARD);
         t.stage.pointer_left();
         t.robot.move(CARD);
         t.robot.down(CARD);
         t.stage.pointer_left();
         t.robot.up(CARD);
     }, "card:in card:out card:in card:down card:up "},
    {"a drag ends when another window comes to the front", [](Table& t) {
         t.robot.down(CARD);
         t.stage.tell_all(Notice::WindowFocusOut);
         t.robot.move(BOARD);
         t.robot.up(BOARD);
         t.robot.press(BOARD);
     }, "card:down card:up! board:down board:up "},
    {"things that move under a resting pointer are found", [](Table& t) {
         t.card->hovers();
         t.robot.move({350, 150});
         t.card->position({200, 100});
         t.robot.frames();
         t.card->hide();
     }, "card:in card:out "},
};

}


TEST(Input, reaches_whom_it_is_meant_for) {
    for (const Script& script : SCRIPTS) {
        Table table;
        script.play(table);
        EXPECT_EQ(heard, script.heard) << script.name;
    }
}

TEST(Input, only_keys_ask_to_see_the_focus) {
    Stage stage;
    Robot robot(stage);
    robot.press({10, 10});
    EXPECT_FALSE(InputRouter::by_keys()) << "a window that opens now gives its button no ring";
    robot.key(Keys::Tab);
    EXPECT_TRUE(InputRouter::by_keys());
    robot.touch(0, {10, 10});
    robot.lift(0);
    EXPECT_FALSE(InputRouter::by_keys());
}

TEST(Input, one_press_counts_once_by_mouse_and_by_each_finger) {
    class Counter : public Fluent<Counter> {
    public:
        int pressed = 0, released = 0;

    protected:
        void draw(Canvas&) override {}
        bool input(const Event& event) override {
            pressed += event.primary();
            released += event.primary_release();
            return false;
        }
    };
    Stage stage;
    Robot robot(stage);
    auto& counter = stage.root().add<Counter>().cover();
    robot.frames();
    robot.press({10, 10});
    robot.touch(0, {10, 10});
    robot.touch(1, {50, 50});
    robot.lift(0);
    robot.lift(1);
    EXPECT_EQ(counter.pressed, 3);
    EXPECT_EQ(counter.released, 3);
}

TEST(Input, focus_stays_in_a_dialog_and_returns_to_its_opener) {
    Stage stage;
    Robot robot(stage);
    auto& opener = stage.root().add<Node>().focus(Focus::All);
    stage.root().add<Node>().focus(Focus::All);
    opener.grab_focus();

    auto& dialog = stage.root().add<Layer>(90);
    dialog.keep_focus(true);
    auto& yes = dialog.add<Node>().focus(Focus::All), &no = dialog.add<Node>().focus(Focus::All);
    EXPECT_EQ(stage.focused(), nullptr);
    for (Node* next : {&yes, &no, &yes}) {
        robot.key(Keys::Tab);
        EXPECT_EQ(stage.focused(), next);
    }
    robot.key(Keys::Tab, true);
    EXPECT_EQ(stage.focused(), &no);
    dialog.free();
    EXPECT_EQ(stage.focused(), &opener);
}

TEST(Input, tab_goes_on_where_a_button_was_that_is_gone) {
    Stage stage;
    Robot robot(stage);
    stage.root().add<Node>().focus(Focus::All);
    auto& list = stage.root().add<Node>();
    std::vector<Node*> cards;
    auto fill = [&] {
        list.free_children();
        cards.clear();
        for (int i = 0; i < 4; ++i) cards.push_back(&list.add<Node>().add<Node>().focus(Focus::All));
        robot.frames();
    };
    fill();
    for (const bool backwards : {false, true}) {
        cards[2]->grab_focus();
        fill();                                        // pressed, whereupon all are made anew
        EXPECT_EQ(stage.focused(), nullptr);
        robot.key(Keys::Tab, backwards);
        EXPECT_EQ(stage.focused(), cards[backwards ? 1 : 2]);
    }
    cards[3]->grab_focus();
    list.free();
    robot.key(Keys::Tab);
    EXPECT_EQ(stage.focused(), stage.root().child(0)) << "nothing comes after it";
}

TEST(Input, tips_show_after_a_rest_and_go_with_their_node) {
    Stage stage;
    Robot robot(stage);
    auto& node = stage.root().add<Node>().rect({0, 0, 50, 50}).tooltip("Mass of the ship");
    std::vector<Text> tips;
    stage.tooltip_changed.connect([&](const Text& tip) { tips.push_back(tip); });
    robot.move({10, 10});
    EXPECT_TRUE(tips.empty());
    robot.seconds(0.6);
    robot.move({100, 100});
    EXPECT_EQ(tips, (std::vector<Text>{"Mass of the ship", ""}));

    robot.touch(0, {10, 10});
    robot.seconds(0.3);
    robot.touch(0, {14, 10});                          // a finger that moves wants something else
    robot.seconds(0.3);
    EXPECT_EQ(tips.size(), 2u);
    robot.seconds(0.3);
    EXPECT_EQ(tips.size(), 3u);
    robot.lift(0);
    EXPECT_EQ(tips.size(), 4u);

    auto& button = node.add<Button>().cover();
    int pressed = 0;
    button.pressed.connect([&] { ++pressed; });
    robot.touch(0, {10, 10});
    robot.seconds(0.6);
    robot.lift(0);
    EXPECT_EQ(pressed, 0) << "the finger asked what it is";
    robot.touch(0, {10, 10});
    robot.frames(1, 0.7);
    robot.lift(0);
    EXPECT_EQ(pressed, 1) << "a tap, however long the frame was";
    robot.move({10, 10});
    robot.seconds(0.6);
    robot.touch(0, {10, 10});
    robot.lift(0);
    EXPECT_EQ(pressed, 2) << "it was the mouse that had asked";
    button.free();
    tips.resize(4);

    robot.move({10, 10});
    robot.seconds(0.6);
    node.free();
    robot.frames();
    EXPECT_EQ(tips.size(), 6u);
    EXPECT_EQ(tips.back(), "");
}


TEST(Scroll, flies_on_when_thrown_and_says_when_it_rests) {
    Table t;
    int ended = 0;
    t.list->drag_ended.connect([&] { ++ended; });
    t.robot.swipe(ROW, ROW - Vec2{0, 100}, 5);
    const float thrown = t.list->value().y;
    EXPECT_GE(thrown, 100);
    EXPECT_EQ(ended, 0);
    t.robot.seconds(3);
    EXPECT_GT(t.list->value().y, thrown);
    EXPECT_EQ(ended, 1);
}

TEST(Scroll, value_set_before_layout_is_kept_and_clamped_after_it) {
    Table t;
    auto rebuild = [&](int rows) {
        t.list->free_children();
        auto& column = t.list->add<Column>();
        for (int i = 0; i < rows; ++i) column.add<Node>().min_height(60);
    };
    t.list->value_y(300);
    rebuild(10);
    t.robot.frames();
    EXPECT_EQ(t.list->value().y, 300);
    t.list->value_y(1e6f);
    rebuild(5);
    t.robot.frames();
    EXPECT_EQ(t.list->value().y, 100);
    rebuild(10);
    t.robot.frames();
    EXPECT_EQ(t.list->value().y, 100);

    Node& last = *t.list->child(0)->child(9);
    t.list->reveal(last);
    EXPECT_EQ(last.rect_on_screen().h, 60);
    EXPECT_EQ(t.list->value().y, 400);
    t.list->reveal_at_top(*t.list->child(0)->child(2), 20);
    EXPECT_EQ(t.list->value().y, 100);
}
