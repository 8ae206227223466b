#include "rules/fleet/FleetAdvice.h"

#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"

namespace FleetAdvice {

namespace {

// A fleet sees and earns first, then it learns to defend itself.
constexpr const char *WORKERS[] = {"scout", "collector", "transport", "recon", "miner"}, *WARSHIPS[] = {"heavy", "lance", "agile"};

// What only waits for supplies is worth saving for.
bool is_open(const Text& code) { return code.empty() || code == "resources" || code == "materials"; }

// Ships on order count too: advice follows what the player has decided.
int64_t ships_of_role(const Text& role) {
    int64_t n = 0;
    for (Record ship : FleetLogic::ships_of(role)) n += FleetLogic::count(ship.text("id")) + FleetLogic::pending_count(ship.text("id"));
    return n;
}

double strength_of(const Text& role) {
    double sum = 0;
    for (Record ship : FleetLogic::ships_of(role)) {
        const Text id = ship.text("id");
        sum += double(FleetLogic::count(id) + FleetLogic::pending_count(id)) * ship.record("effect").real("atk");
    }
    return sum;
}

}


Text best_of(const Text& role) {
    Text best;
    for (Record ship : FleetLogic::ships_of(role))
        if (is_open(FleetLogic::check_build(ship.text("id")))) best = ship.text("id");
    return best;
}

Advice next_ship() {
    if (!Sim::started()) return {};

    for (const char* role : WORKERS)
        if (ships_of_role(role) == 0)
            if (const Text ship = best_of(role); !ship.empty()) return {ship, Why::FirstOfRole};

    Advice thinnest;
    double least = 0;
    for (const char* role : WARSHIPS) {
        const Text ship = best_of(role);
        const double strength = strength_of(role);
        if (ship.empty() || (!thinnest.ship.empty() && strength >= least)) continue;
        least = strength;
        thinnest = {ship, strength > 0 ? Why::ThinLine : Why::FirstOfRole};
    }
    return thinnest;
}

}
