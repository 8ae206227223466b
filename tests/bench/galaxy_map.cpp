// The galaxy map of a late game: what a frame costs our own code while the player drags it, and while nothing is touched.
#include "platform/graphics/Graphics.h"
#include "platform/tree/Stage.h"
#include "screens/galaxy/GalaxyScreen.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr double FRAME = 1.0 / 60;

double frame_of_map(bool moving) {
    graphics::mute(true);
    late_game::build();
    Stage stage;
    stage.resize({1920, 1080});
    Compositor compositor(false);
    auto& screen = stage.root().add<GalaxyScreen>();
    screen.cover();
    for (int i = 0; i < 30; ++i) stage.frame(FRAME, &compositor);

    auto& map = *screen.find<GalaxyMap>();
    float by = 1;
    double cost = bench::milliseconds([&] {
        if (moving) map.pan(Vec2{by = -by, 0});
        stage.frame(FRAME, &compositor);
    });
    graphics::mute(false);
    return cost;
}

bench::Measure moving("galaxy_map_moving_ms", "ms", [] { return frame_of_map(true); });
double light_of_galaxy() {
    late_game::build();
    return bench::milliseconds([] { bench::keep(GalaxyLight::of(GalaxyGen::HOME_ID)); });
}

bench::Measure light("galaxy_light_ms", "ms", light_of_galaxy);
bench::Measure resting("galaxy_map_resting_ms", "ms", [] { return frame_of_map(false); });

}
