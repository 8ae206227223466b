#include "rules/fleet/FleetAdvice.h"

#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/vessa/VessaFleetLogic.h"

namespace FleetAdvice {

namespace {

// A fleet sees and earns first, then it learns to defend itself.
constexpr const char *WORKERS[] = {"scout", "collector", "transport", "recon", "miner"}, *WARSHIPS[] = {"heavy", "lance", "agile"};

// Ships on order count too: advice follows what the player has decided.
int64_t ships_of_role(const Text& role) {
    int64_t n = 0;
    for (Record ship : FleetLogic::ships_of(role)) n += FleetLogic::count(ship.text("id")) + FleetLogic::pending_count(ship.text("id"));
    return n;
}

bool is_useful_here(const Text& role) { return role != "collector" || FleetLogic::has_known_belt(VessaFleetLogic::current_system()); }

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
    Text ready, first_wish;
    for (Record ship : FleetLogic::ships_of(role)) {
        const Text id = ship.text("id"), code = FleetLogic::check_build(id);
        if (code.empty()) ready = id;
        else if (first_wish.empty() && (code == "resources" || code == "materials")) first_wish = id;
    }
    return ready.empty() ? first_wish : ready;
}

Advice next_ship() {
    if (!Sim::started()) return {};

    for (const char* role : WORKERS)
        if (ships_of_role(role) == 0 && is_useful_here(role))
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
