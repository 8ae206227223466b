// A fight on the ground at night, every building lit and twelve raiders on their way, on a full screen: our own share of a
// frame, without the graphics driver.
#include "platform/graphics/Graphics.h"
#include "platform/tree/Stage.h"
#include "rules/planetary_ops/FieldSim.h"
#include "screens/planetary_ops/FieldScreen.h"
#include "tests/bench/bench.h"

namespace {

Field fight() {
    Field f;
    FieldSim::configure(f, {.biome = 3}, Landing::Mission::Hold, {});
    f.turret_done = f.relay_done = f.workshop_done = f.reserve_ready = f.specialist_hired = f.mining = true;
    f.reserve_role = Landing::Vehicle::Support;
    f.reserve = {0.44f, 0.80f};
    for (int i = 0; i < 12; ++i)
        f.hostiles.push_back(
            {{0.55f + 0.03f * float(i), 0.3f + 0.05f * float(i % 7)}, 1e6f, i % 3 ? Landing::Raider::Assault : Landing::Raider::Jammer});
    return f;
}

double frame() {
    graphics::mute(true);
    Stage stage;
    stage.resize({1920, 1080});
    Compositor compositor(false);
    Field field = fight();
    auto& screen = stage.root().add<FieldScreen>(field).cover();
    stage.frame(0.01);
    const double spent = bench::milliseconds([&] {
        if (field.elapsed > 60) field = fight();       // the same minute over and over
        field.base_hp = 100;
        field.captured = 0;
        field.guard_target = {0.5f + 0.3f * std::sin(field.elapsed), 0.5f};
        FieldSim::advance(field, 1.0 / 60);
        screen.map().refresh();
        stage.frame(1.0 / 60, &compositor);
    });
    graphics::mute(false);
    return spent;
}

const bench::Measure frame_ms("field_frame_ms", "ms", frame);

}
