// The research screen of a late game on a full screen: opening a branch, and the tree at rest and while it is dragged.
#include "platform/graphics/Graphics.h"
#include "platform/tree/Stage.h"
#include "screens/research/ResearchScreen.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

namespace {

double on_screen(const std::function<void(ResearchScreen&)>& work) {
    late_game::build();
    graphics::mute(true);
    Stage stage;
    stage.resize({1920, 600});                         // low, so that there is something to drag
    Compositor compositor(false);
    auto& screen = stage.root().add<ResearchScreen>();
    screen.cover();
    for (int i = 0; i < 30; ++i) stage.frame(1.0 / 60, &compositor);
    screen.open_section("spc", {}, false);
    double spent = bench::milliseconds([&] {
        work(screen);
        stage.frame(1.0 / 60, &compositor);
    });
    graphics::mute(false);
    return spent;
}

const bench::Measure opening_ms("research_branch_opening_ms", "ms", [] {
    return on_screen([](ResearchScreen& screen) {
        static bool other = false;
        other = !other;
        screen.open_section(other ? "eng" : "spc", {}, false);
    });
});
const bench::Measure dragging_ms("research_tree_dragging_ms", "ms", [] {
    return on_screen([](ResearchScreen& screen) {
        static float y = 0;
        screen.find<Scroll>("TreeScroll")->value_y(y = y > 90 ? 0 : y + 2);
    });
});
const bench::Measure resting_ms("research_tree_resting_ms", "ms", [] { return on_screen([](ResearchScreen&) {}); });

}
