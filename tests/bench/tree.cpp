// The scene tree: frames in which nothing, one thing or everything moves, and what waiting costs.
#include "platform/graphics/Graphics.h"
#include "platform/graphics/Offscreen.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Label.h"
#include "platform/window/Window.h"
#include "tests/bench/bench.h"

#include <ctime>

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

// In the background a page that rests gets five frames a second.
bench::Measure background("window_background_cpu", "%", [] {
    constexpr double SECONDS = 3;
    Page page;
    Window window(page.stage, {"", {1280, 720}, Display::Offscreen});
    window.frame_cap(5, 5);
    for (int i = 0; i < 5; ++i) window.frame();
    window.picture();                                  // waits for the renderer
    const std::clock_t before = std::clock();
    page.stage.after(&page.stage, SECONDS, [&] { window.close(); });
    window.run();
    return 100 * double(std::clock() - before) / CLOCKS_PER_SEC / SECONDS;
});


// A thousand texts of some lines in cards, as in a journal.
struct Texts {
    Texts() {
        scroll = &stage.root().add<Scroll>().cover();
        auto& column = scroll->add<Column>(8);
        for (int i = 0; i < 1000; ++i) {
            auto& label = column.add<Margin>(12).add<Label>(text(i)).wrap();
            if (i == 500) middle = &label;
        }
        stage.frame(0.001);
    }
    static Text text(int64_t i) {
        return "Day " + std::to_string(i) + ". The crew of the survey ship reports a field of ice below the northern "
               "ridge, thick enough for two melters, and asks for drills before the storm season begins.";
    }

    void roll(Compositor& compositor) {
        scroll->value_y(float(500 + stage.frames() % 2 * 3));
        stage.frame(0.001, &compositor);
    }

    Stage stage;
    Scroll* scroll = nullptr;
    Label* middle = nullptr;
};

bench::Measure new_texts("layout_labels_ms", "ms", [] { return bench::milliseconds([] { Texts texts; }); });

bench::Measure new_width("layout_width_ms", "ms", [] {
    Texts texts;
    return bench::milliseconds([&] {
        const float width = float(500 + texts.stage.frames() % 300);
        texts.stage.resize({width, 700}, {width, 700});
        texts.stage.frame(0.001);
    });
});

bench::Measure one_text("layout_one_label_ms", "ms", [] {
    Texts texts;
    return bench::milliseconds([&] {
        texts.middle->text(Texts::text(texts.stage.frames()));
        texts.stage.frame(0.001);
    });
});

bench::Measure rolling_texts("layout_labels_rolling_ms", "ms", [] {
    graphics::mute(true);
    Texts texts;
    Compositor compositor(false);
    const double spent = bench::milliseconds([&] { texts.roll(compositor); });
    graphics::mute(false);
    return spent;
});

bench::Measure allocations_of_texts("layout_labels_rolling_allocations", "calls", [] {
    graphics::mute(true);
    Texts texts;
    Compositor compositor(false);
    for (int i = 0; i < 4; ++i) texts.roll(compositor);
    const int64_t before = bench::allocations();
    texts.roll(compositor);
    graphics::mute(false);
    return double(bench::allocations() - before);
});

bench::Measure painted_texts("layout_labels_software_frame_ms", "ms", [] {
    if (!graphics::start_offscreen()) return 0.0;
    Texts texts;
    Compositor compositor(false);
    return bench::milliseconds([&] {
        texts.roll(compositor);
        compositor.image();
    });
});

}
