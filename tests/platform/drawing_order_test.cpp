// What is recorded when, and in which order it is shown.
#include "platform/input/Robot.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Layer.h"

#include <cstdlib>
#include <gtest/gtest.h>

#if !defined(__SANITIZE_ADDRESS__)
static int64_t allocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void* at) noexcept { std::free(at); }
[[gnu::noinline]] void operator delete(void* at, size_t) noexcept { std::free(at); }
#endif

namespace {

std::string drawn;

class Mark : public Fluent<Mark> {
public:
    explicit Mark(const Text& name) { this->name(name); }
    std::function<void()> meanwhile;

protected:
    void draw(Canvas& canvas) override {
        drawn += name().view();
        canvas.rect(area(), {1, 1, 1, 1});
        if (meanwhile) meanwhile();
    }
};

class Recording_ : public testing::Test {
protected:
    Recording_() { drawn.clear(); }
    std::string frame() {
        stage_.frame(0.1);
        return std::exchange(drawn, "");
    }
    Mark& mark(const char* name, Node& parent) { return parent.add<Mark>(name).rect({0, 0, 50, 50}); }
    Mark& mark(const char* name) { return mark(name, stage_.root()); }

    Stage stage_;
};

}


TEST_F(Recording_, happens_on_request_only) {
    Mark& a = mark("a");
    EXPECT_EQ(frame(), "a");
    a.position({30, 5}).opacity(0.5f).tint({1, 0, 0, 1}).scale(2);
    EXPECT_EQ(frame(), "");
    EXPECT_EQ(stage_.drawn().at(0).tint, Colour(1, 0, 0, 0.5f));
    a.redraw();
    a.redraw();
    EXPECT_EQ(frame(), "a");
    a.size({60, 50});
    EXPECT_EQ(frame(), "a");
}

TEST_F(Recording_, waits_until_it_can_be_seen) {
    Mark &hidden = mark("h").hide(), &clear = mark("c").opacity(0), &far = mark("f").position({3000, 0});
    EXPECT_EQ(frame(), "");
    EXPECT_TRUE(stage_.drawn().empty());
    hidden.show();
    EXPECT_EQ(frame(), "h");
    clear.opacity(1);
    far.position({100, 0});
    EXPECT_EQ(frame(), "cf");
}

TEST_F(Recording_, asked_for_while_drawing_counts_for_those_who_come_later) {
    Mark &a = mark("a"), &b = mark("b"), &c = mark("c");
    frame();
    b.meanwhile = [&] {
        a.redraw();
        c.redraw();
    };
    b.redraw();
    EXPECT_EQ(frame(), "bc");
    EXPECT_EQ(frame(), "a");
    EXPECT_EQ(frame(), "");
}

TEST_F(Recording_, goes_from_back_to_front) {
    Mark& a = mark("a");
    mark("b", a);
    mark("c", a).behind();
    mark("d").order(2);
    mark("e").order(1);
    mark("f", a.add<Layer>(90));
    mark("g", a.add<Layer>(60));
    mark("i");
    EXPECT_EQ(frame(), "cabiedgf");
}

TEST_F(Recording_, clips_meet) {
    auto& card = stage_.root().add<Panel>().rect({10, 10, 100, 100});
    card.clip(true, 8);
    auto& list = card.add<Scroll>();
    mark("a", list).min_size(50, 300);
    frame();
    EXPECT_EQ(stage_.drawn().back().clip, Rect(10, 10, 100, 100));
    EXPECT_EQ(stage_.drawn().back().clip_radius, 8);
    list.position({20, 0});
    card.add<Node>();
    frame();
    EXPECT_EQ(list.rect_on_screen(), Rect(10, 10, 100, 100));
}

TEST_F(Recording_, a_frame_like_the_last_one_does_nothing) {
    auto& column = stage_.root().add<Column>().cover();
    for (int i = 0; i < 50; ++i) mark("a", column.add<Row>());
    column.every(1000, [] {});
    frame();
    frame();
    EXPECT_FALSE(stage_.frame(0.1));
#if !defined(__SANITIZE_ADDRESS__)
    const int64_t before = allocations;
    for (int i = 0; i < 100; ++i) stage_.frame(0.01);
    EXPECT_EQ(allocations, before);
#endif
    EXPECT_EQ(drawn, "");
}
