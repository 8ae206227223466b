#include "rules/planetary_ops/Field.h"

#include "base/numbers.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/WorldKinds.h"

using namespace Landing;

Vec2 Field::origin_of(Raider kind) const {
    if (kind == Raider::Supply) return {0.69f, 0.09f};
    return kind == Raider::Jammer ? Vec2{0.94f, 0.77f} : GATE;
}

Vec2 Field::target_of(Raider kind) const {
    if (kind == Raider::Supply && mining) return carrier;
    return kind == Raider::Jammer && has(Building::Relay) ? RELAY : BASE;
}

bool Field::stands(Building building) const {
    switch (building) {
        case Building::None: return false;
        case Building::Turret: return turret_done;
        case Building::Workshop: return workshop_done;
        case Building::Relay: return relay_done;
        case Building::Station: return mission == Mission::Siege;
        default: return true;
    }
}

bool Field::has(Building building) const { return stands(building) || (job != Building::None && job == building); }

bool Field::here(Unit unit) const {
    return unit == Unit::Specialist ? specialist_hired : unit == Unit::Reserve ? reserve_ready : unit != Unit::Rival || supply;
}

bool Field::shielded() const { return biome == WorldKinds::VANTOR_PLANET && assistance_timer > 0; }

float Field::construction_fraction() const {
    const FieldOrders::Plan* plan = FieldOrders::plan_of(job);
    return plan ? clamp(job_progress / plan->seconds, 0.0f, 1.0f) : 0;
}

int Field::construction_stage() const {
    if (job == Building::None || construction_site_prep < 1 || drone_state != Drones::Building) return 0;
    return std::min(20, 1 + int(construction_fraction() * 20));
}

std::vector<Vec2> Field::construction_drones() const {
    if (drone_state == Drones::Docked) return {};

    const float phase = float(smoothstep(0, 1, double(drone_trip))), lift = std::sin(float(PI) * phase);
    std::vector<Vec2> drones;
    for (float side : {-1.0f, 1.0f}) {
        const Vec2 port = BASE + Vec2{0.014f * side, 0.004f}, pad = drone_site + Vec2{0.025f * side, -0.015f};
        drones.push_back(port.lerp(pad, phase) + Vec2{0.014f * side, -0.015f} * lift);
    }
    return drones;
}
