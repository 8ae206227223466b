#include "base/random.h"
#include "platform/input/Robot.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Answer.h"
#include "platform/tree/Layer.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/TextField.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace {

std::string heard;

void hear(const Text& who, const char* what) { heard += std::string(who.view()) + " " + what + ", "; }

std::string taken() { return std::exchange(heard, ""); }

// Says what happens to it.
class Teller : public Fluent<Teller> {
public:
    explicit Teller(const Text& name, int depth = 0) : depth_(depth) { this->name(name); }

protected:
    void build() override {
        hear(name(), "builds");
        if (depth_ > 0) add<Teller>(Text(std::string(name().view()) + "1"), depth_ - 1);
    }
    void entered() override { hear(name(), "entered"); }
    void leaving() override { hear(name(), "leaves"); }
    void shown() override { hear(name(), "shown"); }
    void hidden() override { hear(name(), "hidden"); }
    void resized() override { hear(name(), "resized"); }
    void notified(Notice notice) override { if (notice == Notice::Ready) hear(name(), "ready"); }

private:
    int depth_;
};

class TreeTest : public testing::Test {
protected:
    TreeTest() { heard.clear(); }

    Stage stage_;
    Robot robot_{stage_};
    Node& root_ = stage_.root();
};

}


TEST_F(TreeTest, tells_what_happens_in_order) {
    auto& a = root_.add<Teller>("a", 1).cover();
    EXPECT_EQ(taken(), "a builds, a1 builds, a1 entered, a1 ready, a entered, a ready, a shown, a1 shown, ");

    robot_.frames();
    EXPECT_EQ(taken(), "a resized, ");
    robot_.frames();
    EXPECT_EQ(taken(), "");

    Handle<Teller> handle = &a;
    root_.hide();
    EXPECT_EQ(taken(), "a hidden, a1 hidden, ");
    a.free();
    EXPECT_EQ(taken(), "a1 leaves, a leaves, ");
    EXPECT_FALSE(handle);
    EXPECT_EQ(root_.child_count(), 0);
}

TEST_F(TreeTest, screens_built_hidden_know_their_size_when_first_shown) {
    auto& screen = root_.add<Teller>("s").cover().hide();
    robot_.frames();
    taken();
    Vec2 size;
    screen.when(Notice::Shown).connect([&] { size = screen.size(); });
    screen.show();
    EXPECT_EQ(taken(), "s resized, s shown, ");
    EXPECT_EQ(size, stage_.size());
}

TEST_F(TreeTest, moved_alive_it_keeps_its_state) {
    auto& left = root_.add<Node>();
    auto& right = root_.add<Node>();
    auto& child = left.add<Teller>("c");
    Handle<Teller> handle = &child;
    taken();
    child.move_to(right);
    EXPECT_EQ(taken(), "c hidden, c leaves, c entered, c shown, ");
    EXPECT_EQ(handle.get(), right.child(0));

    child.free();
    stage_.frame(0);
    EXPECT_FALSE(handle);
}

TEST_F(TreeTest, finds_relatives) {
    auto& row = root_.add<Row>();
    row.name("Hud");
    auto& inner = row.add<Margin>();
    inner.name("Chips");
    auto& b = inner.add<Teller>("b");
    auto& a = inner.add<Teller>("a").index(0), &c = inner.add<Teller>("c");
    static_cast<void>(c);
    EXPECT_EQ(root_.find("Hud/Chips/b"), &b);
    EXPECT_EQ(root_.find("a"), &a);
    EXPECT_EQ(b.above<Row>(), &row);
    EXPECT_EQ(root_.find<Margin>(), &inner);
    EXPECT_EQ(root_.find("Chips/b"), nullptr);
}

TEST_F(TreeTest, keeps_what_others_attach_as_long_as_it_lives) {
    struct Moves { std::shared_ptr<int> count = std::make_shared<int>(0); };
    auto& node = root_.add<Node>();
    std::weak_ptr<int> count = node.attached<Moves>().count;
    ++*node.attached<Moves>().count;
    EXPECT_EQ(*count.lock(), 1);
    node.free();
    robot_.frames();
    EXPECT_TRUE(count.expired());
}

TEST_F(TreeTest, lists_are_live_and_in_tree_order) {
    auto names = [this] {
        std::string all;
        for (Teller* one : stage_.all<Teller>()) all += one->name().view();
        return all;
    };
    auto& b = root_.add<Teller>("b");
    EXPECT_EQ(names(), "b");
    root_.add<Teller>("a").index(0);
    auto& c = b.add<Teller>("c");
    EXPECT_EQ(names(), "abc");
    EXPECT_EQ(stage_.count<Teller>(), 3);

    c.join_group("toast");
    EXPECT_EQ(stage_.group_size("toast"), 1);
    b.to_top();
    b.free();
    EXPECT_EQ(names(), "a");
    EXPECT_EQ(stage_.group_size("toast"), 0);
}

TEST_F(TreeTest, layers_stand_above_all_and_are_hidden_with_their_parent) {
    auto& screen = root_.add<Teller>("screen").cover();
    auto& high = screen.add<Layer>(90);
    auto& low = screen.add<Layer>(60);
    auto& card = high.add<Panel>().rect({0, 0, 50, 50});
    low.add<Panel>().rect({0, 0, 80, 80});
    robot_.frames();
    EXPECT_EQ(stage_.node_at({10, 10}), &card);
    EXPECT_EQ(high.size(), stage_.size());
    EXPECT_EQ(stage_.node_at({60, 60}), low.child(0));

    screen.hide();
    EXPECT_FALSE(card.visible_in_tree());
    EXPECT_EQ(stage_.node_at({60, 60}), nullptr);
    auto& late = screen.add<Layer>(70);
    Vec2 size;
    late.when(Notice::Shown).connect([&] { size = late.size(); });
    screen.show();
    EXPECT_TRUE(card.visible_in_tree());
    EXPECT_EQ(size, stage_.size());
}


TEST_F(TreeTest, calls_wait_for_their_moment_and_die_with_their_owner) {
    auto& node = root_.add<Node>();
    auto& gone = root_.add<Node>();
    std::string order;
    gone.later([&] { order += "gone "; });
    gone.after(0, [&] { order += "gone "; });
    node.after_frames(2, [&] { order += "wait "; });
    node.later([&] {
        order += "later ";
        node.later_once("again", [&] { order += "more "; });
    });
    for (int i = 0; i < 3; ++i) node.later_once("once", [&] { order += "once "; });
    gone.free();
    stage_.frame(0.1);
    EXPECT_EQ(order, "later once more ");
    stage_.frame(0.1);
    EXPECT_EQ(order, "later once more wait ");
}

TEST_F(TreeTest, put_off_calls_see_final_rectangles) {
    auto& column = root_.add<Column>().cover();
    auto& child = column.add<Node>().expand();
    float height = 0;
    column.later([&] { height = child.height(); });
    robot_.frames();
    EXPECT_EQ(height, stage_.size().y);
}

TEST_F(TreeTest, timers_follow_interval_pause_and_restart) {
    int ticks = 0, once = 0;
    auto& node = root_.add<Node>();
    Timer timer = node.every(0.25, [&] { ++ticks; });
    Timer single = node.after(0.3, [&] { ++once; });
    for (int i = 0; i < 10; ++i) stage_.frame(0.1);
    EXPECT_EQ(ticks, 4);
    EXPECT_EQ(once, 1);
    EXPECT_FALSE(single.running());

    single.restart();
    stage_.pause(true);
    stage_.frame(1);
    EXPECT_EQ(ticks + once, 5);
    node.runs_in_pause(true);
    stage_.frame(1);
    EXPECT_EQ(ticks + once, 7);

    timer.stop();
    stage_.frame(10);
    EXPECT_EQ(ticks, 5);
}

TEST_F(TreeTest, what_a_press_begins_counts_from_the_press) {
    bool rang = false;
    auto& button = root_.add<Button>("Ring").rect({0, 0, 100, 50});
    button.pressed.connect([&] { button.after(0.5, [&] { rang = true; }); });
    robot_.down({50, 25});
    stage_.send({.kind = Event::Release, .mouse = Mouse::Left, .window = {50, 25}});
    stage_.frame(2);                                   // a slow one
    EXPECT_FALSE(rang);
    stage_.frame(0.6);
    EXPECT_TRUE(rang);
}

// The page may be made anew by its own clock, or after news that a service brings.
TEST_F(TreeTest, a_page_made_anew_takes_no_press_away) {
    int fillings = 0, presses = 0;
    auto fill = [&] {
        ++fillings;
        root_.free_children();
        root_.add<Button>("Build").rect({0, 0, 100, 50}).pressed.connect([&] { ++presses; });
    };
    fill();
    const Timer clock = root_.every(1, fill);
    robot_.seconds(0.9);
    robot_.down({50, 25});
    robot_.seconds(0.3);
    robot_.up({50, 25});
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(fillings, 2) << "it only waited for the end of the press";

    stage_.service_step.connect(&stage_, [&](double) { fill(); });
    robot_.press({50, 25});
    EXPECT_EQ(presses, 2);
    robot_.down({50, 25});
    const int before = fillings;
    robot_.seconds(1.2);
    EXPECT_GT(fillings, before) << "whoever holds on doesn't stop the game";
}


TEST_F(TreeTest, tweens_run_side_by_side_and_one_after_the_other) {
    auto& node = root_.add<Node>();
    std::vector<float> values;
    int done = 0;
    Tween tween = node.animate();
    tween.run(2, 4, 0.2, [&](float v) { values.push_back(v); }).delay(0.1);
    tween.opacity(0, 0.1).then().opacity(1, 0.1).done([&] { ++done; });
    EXPECT_EQ(values, std::vector<float>{2});

    for (int i = 0; i < 3; ++i) stage_.frame(0.1);
    EXPECT_EQ(values, (std::vector<float>{2, 2, 3, 4}));
    EXPECT_EQ(node.opacity(), 0);
    EXPECT_EQ(stage_.tweens_running(), 1);
    stage_.frame(0.1);
    EXPECT_EQ(node.opacity(), 1);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(tween.running());
}

TEST_F(TreeTest, a_stopped_tween_never_says_done_and_a_finished_one_at_once) {
    auto& node = root_.add<Node>();
    int done = 0;
    auto start = [&] { return node.animate().opacity(0, 1).then().motion({5, 0}, 1).done([&] { ++done; }); };
    start().stop();
    stage_.frame(3);
    EXPECT_EQ(done, 0);

    start().finish();
    EXPECT_EQ(done, 1);
    EXPECT_EQ(node.motion().x, 5);

    Tween freed = start();
    node.free();
    stage_.frame(3);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(freed.running());
}

TEST_F(TreeTest, a_question_is_answered_once_even_if_its_dialog_dies) {
    std::string answers;
    auto ask = [&] { return Answer<Text>([&](const Text& answer) { answers += answer.view(); }, "cancel "); };
    {
        Answer<Text> given = ask();
        given.give("yes ");
        given.give("no ");
        Answer<Text> moved = ask(), forgotten = std::move(moved);
    }
    EXPECT_EQ(answers, "yes cancel ");
}


// Whatever a handler does to the tree it stands in, nobody hears of the dead and nothing is lost.
namespace {

class Restless : public Panel {
public:
    Restless(Random& random, int depth) : random_(random), depth_(depth) { ++alive; }
    ~Restless() override { --alive; }

    static inline int alive = 0;

protected:
    void build() override { fill(); }
    void shown() override { upset(); }
    void hidden() override { upset(); }
    void resized() override { upset(); }
    void leaving() override { upset(); }
    void step(double) override { upset(); }
    void draw(Canvas& canvas) override {
        Panel::draw(canvas);
        upset();
    }
    bool input(const Event&) override {
        upset();
        return random_.real() < 0.5;
    }

private:
    void fill() {
        for (int64_t i = depth_ > 0 ? random_.whole(0, 3) : 0; i > 0; --i) {
            auto& child = add<Column>().cover().add<Restless>(random_, depth_ - 1);
            child.min_size(float(random_.whole(0, 80)), 20);
        }
        if (random_.real() < 0.3) add_widgets(random_.real() < 0.3 ? add<Layer>(60).add<Column>() : add<Scroll>().add<Column>());
    }

    void add_widgets(Node& into) {
        into.add<Button>("Go").pressed.connect(this, [this] { upset(); });
        into.add<TextField>().changed.connect(this, [this] { upset(); });
        into.add<Choice>().items({{"One", 1}, {"Two", 2}}).chosen.connect(this, [this] { upset(); });
        into.add<Label>("A text that is broken into lines").wrap();
    }

    void upset() {
        if (random_.real() < 0.7) return;
        switch (random_.whole(0, 9)) {
            case 0: free(); break;
            case 1: if (parent() && parent()->parent()) parent()->free(); break;
            case 2: free_children(); fill(); break;
            case 3: visible(!visible()); break;
            case 4: later([this] { upset(); }); break;
            case 5: animate().opacity(0, 1, 0.05).done([this] { upset(); }); break;
            case 6: if (parent()) to_top(); break;
            case 7: after(0.02, [this] { upset(); }); break;
            case 8: min_height(float(random_.whole(0, 90))); break;
            case 9:
                if (auto* other = stage().first_visible<Restless>(); other && !contains(*other)) move_to(*other);
                break;
        }
    }

    Random& random_;
    int depth_;
};

// Ten thousand things that players do, to views that are never the same for two frames.
void play_restlessly(int64_t seed) {
    Random random(seed);
    Stage stage;
    Robot robot(stage);
    for (int i = 0; i < 10000; ++i) {
        if (stage.count<Restless>() < 3) stage.root().add<Restless>(random, 3).cover();
        const Vec2 point{float(random.whole(0, 400)), float(random.whole(0, 200))};
        switch (random.whole(0, 9)) {
            case 0: robot.press(point); break;
            case 1: robot.move(point); break;
            case 2: robot.swipe(point, point + Vec2{0, 40}, 2); break;
            case 3: robot.key(Keys::Tab); break;
            case 4: robot.type("x"); break;
            case 5: robot.wheel(point, 1); break;
            case 6:
            case 7: robot.touch(int(random.whole(1, 3)), point); break;
            case 8: robot.lift(int(random.whole(1, 3))); break;
            default: robot.frames();
        }
    }
}

}

TEST(Tree, survives_handlers_that_rebuild_and_free_everything) {
    const int64_t games = std::getenv("LONG_TESTS") ? 40 : 1;
    for (int64_t seed = 7; seed < 7 + games; ++seed) {
        play_restlessly(seed);
        ASSERT_EQ(Restless::alive, 0) << "seed " << seed;
    }
}
