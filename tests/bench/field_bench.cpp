#include "rules/planetary_ops/FieldSim.h"
#include "tests/bench/bench.h"

namespace {

// As many raiders as a sortie can have, everybody on the field, and the fog due in each step.
Field largest_fight() {
    Field field;
    FieldSim::configure(field, {}, Landing::Mission::Siege, {});
    field.turret_done = field.relay_done = field.workshop_done = field.reserve_ready = field.specialist_hired = field.mining = true;
    field.reserve_role = Landing::Vehicle::Support;
    field.reserve = field.reserve_target = {0.55f, 0.5f};
    for (int i = 0; i < Field::MOST_HOSTILES; ++i) {
        const float along = float(i) / Field::MOST_HOSTILES;
        field.hostiles.push_back({{0.5f + 0.4f * along, 0.3f + 0.4f * along}, 1e6f, Landing::Raider(i % 3)});
    }
    return field;
}

const bench::Measure step("field_step_ms", "ms", [] {
    Field field = largest_fight();
    const std::vector<Field::Hostile> raiders = field.hostiles;
    return bench::milliseconds([&] {
        field.hostiles = raiders;
        field.wave_timer = field.base_hp = 100;
        field.fog.waited = 1;
        FieldSim::advance(field, 1.0 / 60);
    });
});

}
