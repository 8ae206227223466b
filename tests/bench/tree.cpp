// The scene tree: frames in which nothing, one thing or everything moves.
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Stage.h"
#include "tests/bench/bench.h"

namespace {

constexpr int CARDS = 300;                             // with 8 nodes each: a page like the busiest of the game

class Square : public Fluent<Square> {
protected:
    void draw(Canvas& canvas) override { canvas.rect(area(), {1, 1, 1, 1}); }
};

struct Page {
    Page() {
        stage.resize({1920, 1080});
        auto& grid = stage.root().add<Scroll>().cover().add<Grid>(6, 8);
        for (int i = 0; i < CARDS; ++i) {
            auto& card = grid.add<Panel>().expand().add<Column>(4);
            card.add<Square>().min_size(80, 20);
            auto& row = card.add<Row>(4);
            for (int j = 0; j < 4; ++j) row.add<Square>().min_size(16, 16).expand();
            last = &row;
        }
        frames(2);
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) stage.frame(0.001);
    }

    Stage stage;
    Node* last = nullptr;
};

double microseconds(const std::function<void(Page&)>& change) {
    Page page;
    return 1000 * bench::milliseconds([&] {
        change(page);
        page.frames(1);
    });
}

bench::Measure at_rest("tree_rest_us", "us", [] { return microseconds([](Page&) {}); });

bench::Measure one_moves("tree_move_us", "us", [] {
    return microseconds([](Page& page) { page.last->motion({float(page.stage.frames() % 7), 0}); });
});

bench::Measure one_grows("tree_grow_us", "us", [] {
    return microseconds([](Page& page) { page.last->min_height(float(20 + page.stage.frames() % 7)); });
});

bench::Measure all_new("tree_build_us", "us", [] { return 1000 * bench::milliseconds([] { Page page; }); });

}
