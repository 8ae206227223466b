// The body screen on a full screen: a giant with rings and twelve moons, each frame anew. Our own share of a frame, and
// what changing the body costs.
#include "platform/graphics/Graphics.h"
#include "platform/graphics/Offscreen.h"
#include "platform/tree/Stage.h"
#include "rules/body/BodyPresets.h"
#include "rules/core/Data.h"
#include "screens/body/BodyView.h"
#include "tests/bench/bench.h"

namespace {

BodyPreset giant() {
    BodyPreset preset = BodyPresets::preset_for(Data::get_entry("b_cold_jovian"));
    Bodies moons;
    for (int64_t i = 0; i < 12; ++i)
        moons.append(
            Record{{"kind", "moon"}, {"moon_a", 3.0 + double(i)}, {"phase", double(i)}, {"moon_type", "rock"}});
    BodyPresets::attach_moons(preset, moons);
    return preset;
}

// The shaders must be known before the driver is silenced, or there would be no values to hand over.
double frame(bool another_body) {
    if (!graphics::start_offscreen()) return 0;
    Stage stage;
    stage.resize({640, 360});
    Compositor compositor(false);
    auto& view = stage.root().add<BodyView>();
    view.cover();
    const BodyPreset preset = giant();
    view.show_body(preset, {});
    view.free_room({0, 0, 640, 360});
    stage.frame(1.0 / 60, &compositor);
    graphics::mute(true);
    const double spent = bench::milliseconds([&] {
        if (another_body) view.show_body(preset, {});
        stage.frame(1.0 / 60, &compositor);
    });
    graphics::mute(false);
    return spent;
}

const bench::Measure frame_ms("body_frame_ms", "ms", [] { return frame(false); });
const bench::Measure change_ms("body_change_ms", "ms", [] { return frame(true); });

}
