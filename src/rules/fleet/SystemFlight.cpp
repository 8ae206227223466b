#include "rules/fleet/SystemFlight.h"

#include "base/numbers.h"
#include "rules/fleet/FleetLogic.h"

namespace SystemFlight {

double seconds(const Record& group, double orbit_au) {
    double slowest = INFINITY;
    for (auto [id, count] : group)
        if (const FleetLogic::Ship& ship = FleetLogic::ship(id); count.whole() > 0 && !ship.empty())
            slowest = std::min(slowest, std::max(ship.speed, 1.0));
    if (std::isinf(slowest)) slowest = 1;

    const double orbit = std::isfinite(orbit_au) ? clamp(orbit_au, 0.0, 100.0) : 1;
    return clamp(nearest(45 + 65 * std::sqrt(orbit) / std::sqrt(slowest)), 45.0, 240.0);
}

}
