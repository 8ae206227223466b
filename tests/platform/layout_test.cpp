#include "platform/layout/LongGrid.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Stage.h"
#include "tests/platform/random_tree.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace {

// Up to 48 changes, layouts in between, and the end must be what the wishes alone give.
std::string play(int64_t seed) {
    RandomTree tree(seed);
    const int changes = int(Random(seed).whole(0, 48));
    for (int i = 0; i < changes; ++i) {
        tree.change();
        if (tree.sometimes(0.3)) tree.lay_out();
    }
    tree.lay_out();
    return tree.faults();
}

}

TEST(Layout, depends_on_wishes_alone) {
    const int64_t trees = std::getenv("LONG_TESTS") ? 100000 : 2000;
    for (int64_t seed = 1; seed <= trees; ++seed) ASSERT_EQ(play(seed), "") << "seed " << seed;
}


// Handlers of new sizes may change wishes; the frame still ends with all of it placed.

TEST(Layout, a_grid_that_sets_its_columns_by_its_width_becomes_narrow_again) {
    Stage stage;
    stage.resize({1250, 700}, {1250, 700});
    auto& grid = stage.root().add<Column>().cover().add<Grid>(1, 10);
    for (int i = 0; i < 12; ++i) grid.add<Node>().min_size(100, 20).expand();
    grid.when(Notice::Resized).connect([&] { grid.columns(int(grid.width() / 110)); });
    stage.frame(0);
    EXPECT_EQ(grid.child(0)->width(), 105);
    stage.resize({500, 700}, {500, 700});
    stage.frame(0);
    EXPECT_EQ(grid.width(), 500);
    EXPECT_EQ(grid.child(0)->width(), 118);
}

TEST(Layout, to_and_fro_ends) {
    Stage stage;
    auto& column = stage.root().add<Column>().cover();
    auto& restless = column.add<Node>().expand();
    auto& other = column.add<Node>();
    int told = 0;
    restless.when(Notice::Resized).connect([&] {
        ++told;
        other.min_height(restless.height() > 700 ? 100 : 0);
    });
    stage.frame(0);
    EXPECT_EQ(told, 4);
    stage.frame(0);
    EXPECT_EQ(told, 4);
}

// As on a phone that is turned: bars that find their new height late push others about.
TEST(Layout, who_comes_back_to_a_size_within_a_frame_hears_of_it) {
    Stage stage;
    auto& node = stage.root().add<Node>();
    float known = 0;
    node.when(Notice::Resized).connect([&] { known = node.width(); });
    node.rect({0, 0, 200, 50});
    node.later([&] {
        node.rect({0, 0, 100, 50});
        node.later([&] { node.rect({0, 0, 200, 50}); });
    });
    stage.frame(0);
    EXPECT_EQ(known, 200);
}

TEST(Layout, what_was_read_is_in_sight_after_a_turn) {
    Stage stage;
    stage.resize({400, 800}, {400, 800});
    auto& scroll = stage.root().add<Scroll>().cover();
    auto& page = scroll.add<Column>(10);
    auto& beside = stage.root().add<Scroll>().cover().hide();
    for (int i = 0; i < 100; ++i) page.add<Words>(i, 40, true);
    auto turn = [&](Vec2 window) {
        stage.resize(window, window);
        for (int i = 0; i < 3; ++i) stage.frame(0.1);
    };
    stage.frame(0);
    for (int read : {0, 30, 60, 99}) {
        for (Vec2 window : {Vec2{800, 400}, Vec2{400, 800}}) {
            scroll.reveal_at_top(*page.child(read), 100);
            turn(window);
            EXPECT_TRUE(page.child(read)->rect_in(scroll).overlaps(scroll.area())) << read << " in " << window.x;
        }
    }

    scroll.reveal_at_top(*page.child(20));
    turn({400, 700});
    EXPECT_EQ(page.child(20)->rect_in(scroll).y, 0) << "a keyboard moves nothing";
    turn({400, 800});

    scroll.reveal_at_top(*page.child(50));             // it may have got an area of its own
    const float before = scroll.value().y;
    page.when(Notice::WindowResized).connect([&] { page.move_to(stage.size().x > 400 ? beside.show() : scroll); });
    turn({800, 400});
    EXPECT_TRUE(page.child(50)->rect_in(beside).overlaps(beside.area()));
    beside.value_y(0);
    turn({400, 800});
    EXPECT_NEAR(scroll.value().y, before, 1);
}

TEST(Layout, of_very_many_cells_only_those_near_the_sight_exist) {
    Stage stage;
    stage.resize({620, 500}, {620, 500});
    auto& scroll = stage.root().add<Scroll>(Scrolling::Off, Scrolling::WithoutBar).cover();
    auto& page = scroll.add<Column>(10);
    page.add<Node>().min_height(90);
    auto& grid = page.add<LongGrid>(Vec2{200, 90}, 10.0f);
    int made = 0;
    grid.fill(5000, [&](int) { ++made; return Owned<Node>(new Node); });
    auto frames = [&] { for (int i = 0; i < 3; ++i) stage.frame(0.1); };
    frames();
    EXPECT_EQ(grid.height(), 1667 * 100 - 10);         // three columns
    EXPECT_LT(made, 40);
    ASSERT_TRUE(grid.cell(11));
    EXPECT_EQ(grid.cell(11)->rect(), Rect(420, 300, 200, 90));

    scroll.value_y(1e9f);
    frames();
    ASSERT_TRUE(grid.cell(4999));
    EXPECT_EQ(grid.cell(4999)->rect_on_screen(), Rect(210, 410, 200, 90));
    EXPECT_FALSE(grid.cell(11));
    EXPECT_LT(grid.child_count(), 40);
    EXPECT_EQ(grid.child(-1), grid.cell(4999));

    scroll.value_y(scroll.value().y - 200);            // those before come before the others
    frames();
    EXPECT_EQ(grid.child(-1), grid.cell(4999));

    grid.fill(2, [](int) { return Owned<Node>(new Node); });
    frames();
    EXPECT_EQ(grid.child_count(), 2);
    EXPECT_EQ(scroll.value().y, 0);
}

TEST(Layout, answers_before_any_layout) {
    auto column = make<Column>(8);
    column->add<Words>(1, 4, false);
    auto& wrapped = column->add<Words>(1, 40, true);
    const float high = column->minimum_size().y;
    wrapped.set(1, 80);
    EXPECT_GT(column->least_height(200), column->least_height(400));
    EXPECT_EQ(column->minimum_size().y, high);         // one line, as long as nobody gave it a width
}
