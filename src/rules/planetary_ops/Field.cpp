#include "rules/planetary_ops/Field.h"

#include "base/numbers.h"
#include "rules/planetary_ops/FieldOrders.h"

namespace {

constexpr const char* RAIDS[] = {"assault", "supply", "jammer"};   // in turn

}

Text Field::raid_kind() const { return RAIDS[raids_launched % 3]; }

Vec2 Field::origin_of(const Text& kind) const {
    if (kind == "supply") return {0.69f, 0.09f};
    return kind == "jammer" ? Vec2{0.94f, 0.77f} : GATE;
}

Vec2 Field::target_of(const Text& kind) const {
    if (kind == "supply" && mining) return carrier;
    return kind == "jammer" && has("relay") ? RELAY : BASE;
}

bool Field::stands(const Text& structure) const {
    return structure == "turret" ? turret_done : structure == "relay" ? relay_done : structure == "workshop" && workshop_done;
}

float Field::construction_fraction() const {
    const FieldOrders::Structure* site = FieldOrders::structure(job);
    return site ? clamp(job_progress / site->seconds, 0.0f, 1.0f) : 0;
}

int Field::construction_stage() const {
    if (job.empty() || construction_site_prep < 1 || drone_state != "building") return 0;
    return std::min(20, 1 + int(construction_fraction() * 20));
}

std::vector<Vec2> Field::construction_drones() const {
    if (drone_state == "docked") return {};

    const float phase = float(smoothstep(0, 1, double(drone_trip))), lift = std::sin(float(PI) * phase);
    std::vector<Vec2> drones;
    for (float side : {-1.0f, 1.0f}) {
        const Vec2 port = BASE + Vec2{0.014f * side, 0.004f}, pad = drone_site + Vec2{0.025f * side, -0.015f};
        drones.push_back(port.lerp(pad, phase) + Vec2{0.014f * side, -0.015f} * lift);
    }
    return drones;
}
