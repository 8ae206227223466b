// The plan of a grown colony on a full screen: at rest between two pictures, drawn anew as it is twenty times a second, and
// with every building recorded for the first time.
#include "platform/graphics/Graphics.h"
#include "platform/tree/Stage.h"
#include "rules/core/Sim.h"
#include "screens/colony/ColonyScreen.h"
#include "screens/colony/art/BuildingArt.h"
#include "screens/colony/plan/ColonyGrid.h"
#include "screens/colony/plan/SectorGrid.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

namespace {

Place colony_with(bool sectors) {
    late_game::build();
    for (Place at : ColonyLogic::keys())
        if (ColonyLogic::sector_rule(at) == sectors) return at;
    return {};
}

enum class Pace { Rest, Moving, Fresh };

template <class Plan> double frame(Pace pace) {
    graphics::mute(true);
    Stage stage;
    stage.resize({1920, 1080});
    Compositor compositor(false);
    Plan& plan = stage.root().add<Plan>();
    plan.cover();
    stage.frame(0.01);
    plan.view({colony_with(std::is_same_v<Plan, SectorGrid>), {}, {}, {}, false});
    const double spent = bench::milliseconds([&] {
        if (pace == Pace::Fresh) BuildingArt::forget();
        stage.frame(pace == Pace::Rest ? 0 : 0.05, &compositor);
    });
    graphics::mute(false);
    return spent;
}

// The whole screen after a change of what is in store, which comes with every delivery.
double refresh() {
    graphics::mute(true);
    late_game::build();
    Stage stage;
    stage.resize({1920, 1080});
    Compositor compositor(false);
    stage.root().add<ColonyScreen>().cover();
    stage.frame(0.01, &compositor);
    const double spent = bench::milliseconds([&] {
        Sim::resources_changed(Record());
        stage.frame(0.001, &compositor);
    });
    graphics::mute(false);
    return spent;
}

const bench::Measure refreshing("colony_refresh_ms", "ms", refresh);
const bench::Measure moving("colony_frame_ms", "ms", [] { return frame<ColonyGrid>(Pace::Moving); });
const bench::Measure resting("colony_rest_ms", "ms", [] { return frame<ColonyGrid>(Pace::Rest); });
const bench::Measure fresh("colony_first_frame_ms", "ms", [] { return frame<ColonyGrid>(Pace::Fresh); });
const bench::Measure sectors("colony_sectors_frame_ms", "ms", [] { return frame<SectorGrid>(Pace::Moving); });

}
