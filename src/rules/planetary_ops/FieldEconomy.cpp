#include "rules/planetary_ops/FieldEconomy.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/GroundRoute.h"
#include "rules/planetary_ops/WorldKinds.h"
#include "rules/planetary_ops/Worlds.h"

namespace FieldEconomy {

namespace {

using namespace Landing;

constexpr float GUIDED = 0.035f, SHORT_WAY = 1.35f, SPECIALIST_SPEED = 0.14f, ABILITY_REST = 18;
constexpr int LOAD = 12, RICHER = 2, RICH_LOAD = 5, RICH_LOADS = 2;
constexpr float DRONE_SPEED = 0.23f, SHORTEST_FLIGHT = 0.08f, PREPARATION = 1.6f;

float harvester_speed(const Field& f) {
    float speed = Field::SPEED + Field::SPEED_BY_RANK * f.rank(Branch::Logistics) + (f.support == Service::Route ? GUIDED : 0);
    if (f.crossing || (f.biome == WorldKinds::MARS && f.assistance_timer > 0)) speed *= SHORT_WAY;
    return speed * f.army_bonuses.drive;
}

// A first victory sends some of it to the Vessa; all else buys alloy.
void receive(Field& f, int amount) {
    int reserved = 0;
    if (f.reserve_d2_mode && !f.dossier.won) {
        reserved = clamp(Worlds::VESSA_RESERVE_LIMIT - f.reserved_d2, 0, amount);
        f.reserved_d2 += reserved;
        if (f.reserved_d2 >= Worlds::VESSA_RESERVE_LIMIT) f.reserve_d2_mode = false;
    }
    f.delivered += amount;
    f.balance += amount - reserved;
    ++f.unloads;
}

void unload(Field& f, float dt) {
    f.unloading += dt;
    if (f.unloading < Field::UNLOAD_TIME) return;

    f.unloading = 0;
    receive(f, f.shipment);
    f.shipment = 0;
    f.laden = false;
    f.feedback("cargo-latch");
    if (f.unloads == 1) f.voice({"surface_deuterium_secured", 35, "surface_supply"});
}

void drill(Field& f, float dt) {
    f.drilling += dt;
    if (f.drilling < WorldKinds::of(f.biome).drilling) return;
    f.drilling = 0;
    f.shipment = load_deuterium(f);
    f.laden = true;
}


// What each kind of world's specialist does where it has arrived.
void use_ability(Field& f) {
    const int aid = WorldKinds::of(f.biome).aid;
    switch (f.biome) {
        case WorldKinds::ICE: f.crossing = true; break;
        case WorldKinds::EARTHLIKE: f.balance += aid; break;
        case WorldKinds::EYEBALL: f.beacon = true; break;
        case WorldKinds::DIAMOND: f.rich_loads = RICH_LOADS; break;
        default: f.assistance_timer = float(aid);
    }
}

void deliver_platform(Field& f) {
    receive(f, WorldKinds::of(f.biome).aid);
    f.sound("02-harvester-delivery");
}


void finish_vehicle(Field& f) {
    f.training = false;
    f.reserve_ready = true;
    f.reserve = Field::WORKSHOP_GATE;
    f.reserve_target = Field::WORKSHOP_RALLY;
    f.feedback("drive-online");
    const bool named = f.reserve_role == Vehicle::Scout || f.reserve_role == Vehicle::Support;
    f.voice({"surface_" + (named ? word_of(f.reserve_role) : Text("escort")) + "_ready", 50, "surface_workshop"});
}

void plan_route(Field& f) {
    const int mask = int(f.has(Building::Workshop)) + 2 * int(f.has(Building::Turret)) + 4 * int(f.has(Building::Relay));
    if (f.reserve_target == f.reserve_path_target && mask == f.reserve_path_mask) return;
    f.reserve_path_target = f.reserve_target;
    f.reserve_path_mask = mask;
    f.reserve_waypoints = GroundRoute::plan(f.reserve, f.reserve_target, GroundRoute::footprints(f));
}

void drive_reserve(Field& f, float dt) {
    plan_route(f);
    float budget = dt * FieldOrders::design_of(f.reserve_role).speed * f.army_bonuses.drive;
    while (budget > 0 && !f.reserve_waypoints.empty()) {
        const Vec2 next = f.reserve_waypoints.front();
        const float way = f.reserve.distance(next);
        f.reserve = f.reserve.toward(next, budget);
        budget -= way;
        if (f.reserve == next) f.reserve_waypoints.erase(f.reserve_waypoints.begin());
    }
}


// True while the drones are on their way.
bool fly(Field& f, float dt) {
    const float step = dt * DRONE_SPEED / std::max(SHORTEST_FLIGHT, Field::BASE.distance(f.drone_site));
    if (f.drone_state == Drones::Return) {
        count_down(f.drone_trip, step);
        if (f.drone_trip > 0) return true;
        f.drone_state = Drones::Docked;
        f.feedback("drone-dock");
        return true;
    }
    if (f.drone_state == Drones::Outbound) {
        f.drone_trip = std::min(f.drone_trip + step, 1.0f);
        if (f.drone_trip >= 1) f.drone_state = Drones::Building;
    }
    return false;
}

void finish_structure(Field& f) {
    (f.job == Building::Turret ? f.turret_done : f.job == Building::Relay ? f.relay_done : f.workshop_done) = true;
    ++f.structures;
    f.job = Building::None;
    f.drone_state = Drones::Return;
    f.feedback("construction");
    f.voice({"construction_complete", 50, "surface_build"});
}

}


void advance_harvester(Field& f, float dt) {
    if (f.haul_delay > 0) return count_down(f.haul_delay, dt);
    if (!f.mining) return;

    const Vec2 goal = f.laden ? Field::REFINERY : Field::DEPOSIT;
    f.carrier = f.carrier.toward(goal, dt * harvester_speed(f));
    if (f.carrier.distance(goal) > 0.002f) return;
    if (f.laden) unload(f, dt);
    else drill(f, dt);
}

float construction_rate(const Field& f) { return (1 + Field::RATE_BY_RANK * f.rank(Branch::Engineering)) * f.army_bonuses.assembly; }

float harvest_share(const Field& f) {
    return f.laden ? 1 - f.unloading / Field::UNLOAD_TIME : f.drilling / WorldKinds::of(f.biome).drilling;
}

int load_deuterium(Field& f) {
    int amount = LOAD + (f.biome == WorldKinds::DIAMOND ? RICHER : 0) + (f.dossier.trophy_held ? RICHER : 0);
    if (f.rich_loads > 0) {
        --f.rich_loads;
        amount += RICH_LOAD;
    }
    const float total = float(amount) * f.army_bonuses.harvest + f.harvest_remainder;
    const int load = int(total + 1e-5f);
    f.harvest_remainder = std::max(total - float(load), 0.0f);
    return load;
}

void advance_specialist(Field& f, float dt) {
    if (!f.specialist_hired) return;
    count_down(f.ability_cooldown, dt);
    count_down(f.assistance_timer, dt);
    f.specialist = f.specialist.toward(f.specialist_target, dt * SPECIALIST_SPEED * f.army_bonuses.drive);
    if (f.specialist_task == Errand::None || f.specialist.distance(f.specialist_target) > 0.003f) return;

    if (f.specialist_task == Errand::Return) {
        deliver_platform(f);
    } else if (f.biome == WorldKinds::IRON) {
        f.specialist_task = Errand::Return;
        f.specialist_target = Field::REFINERY;
        return;
    } else {
        use_ability(f);
    }
    f.specialist_task = Errand::None;
    f.ability_cooldown = ABILITY_REST;
}

void advance_workshop(Field& f, float dt) {
    if (f.training) {
        f.training_progress = std::min(f.training_progress + dt * f.army_bonuses.assembly, Field::TRAIN_TIME);
        if (f.training_progress >= Field::TRAIN_TIME) finish_vehicle(f);
    }
    if (f.reserve_ready) drive_reserve(f, dt);
}

// Nothing is built without the engineer on the site.
void advance_construction(Field& f, float dt) {
    if (f.drone_state == Drones::Docked || fly(f, dt)) return;
    if (f.engineer.distance(f.engineer_target) > 0.004f) return;

    const float rate = construction_rate(f);
    if (f.construction_site_prep < 1) {
        f.construction_site_prep = std::min(f.construction_site_prep + dt * rate / PREPARATION, 1.0f);
        return;
    }
    if (f.drone_state != Drones::Building) return;
    f.job_progress += dt * rate;
    if (f.construction_fraction() >= 1) finish_structure(f);
}

}
