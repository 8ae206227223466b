#include "rules/planetary_ops/FieldCombat.h"

#include "base/numbers.h"
#include "rules/planetary_ops/FieldOrders.h"

#include <algorithm>

namespace FieldCombat {

namespace {

using namespace Landing;

constexpr float WARNING = 3, SURVEYED_WARNING = 6, WARNING_BY_RANK = 0.4f;          // seconds before a raid
constexpr float FIRST_INTERVAL = 11, SHORTEST_INTERVAL = 5.8f, HASTE = 0.04f;       // between raids; less for each second of the sortie
constexpr float ARRIVED = 0.035f, NEAR_RELAY = 0.19f, NEAR_STRONGHOLD = 0.19f, TURRET_REACH = 0.34f;
constexpr float HIT = 22, ARMOURED_HIT = 16.5f, REPAIR_RATE = 0.65f;
constexpr float JAM_TIME = 5;                                                       // seconds that a raid costs the relay
constexpr float REACH_OF_BEACON = 0.12f, DAMAGE = 6, TRACE = 0.16f, LONG_TRACE = 0.25f;
constexpr float BLAST = 0.085f, VEIL = 0.2f, VEILED_SPEED = 0.55f, FOUNDRY = 0.22f, FOUNDRY_RATE = 0.8f, BREACHING = 18;
constexpr float IN_SIGHT = 0.2f, RELIEVED = 0.22f, PRESSURE_TIME = 2;               // of a supply mission

float reload(const Field& f, float base) { return (base - Field::RELOAD_BY_RANK * f.rank(Branch::Command)) * f.army_bonuses.cycle; }

void trace(Field& f, Vec2 from, Vec2 to, float life, bool heavy = false) {
    f.streaks.push_back({from, to, life, heavy, ++f.last_shot});
}

void age_traces(Field& f, float dt) {
    for (Field::Shot& shot : f.streaks) shot.life -= dt;
    std::erase_if(f.streaks, [](const Field::Shot& shot) { return shot.life <= 0; });
}

void hit_headquarters(Field& f) {
    if (f.shielded()) return;
    f.base_hp = std::max(f.base_hp - (f.loadout == Kit::Armour ? ARMOURED_HIT : HIT) / f.army_bonuses.hull, 0.0f);
}

// What has been lost is not mended any more.
void mend_headquarters(Field& f, float amount) {
    if (f.base_hp > 0) f.base_hp = std::min(f.base_hp + amount, 100.0f);
}

bool can_storm(const Field& f, Vec2 from) {
    return f.mission == Mission::Siege && f.station_hp > 0 && from.distance(Field::GATE) <= NEAR_STRONGHOLD;
}

void storm(Field& f, float damage) { f.station_hp = std::max(f.station_hp - damage, 0.0f); }

void count_kill(Field& f) {
    ++f.intercepted;
    f.feedback("destruction");
}


void announce_raid(Field& f) {
    const float warning = (f.loadout == Kit::Survey ? SURVEYED_WARNING : WARNING) + WARNING_BY_RANK * f.rank(Branch::Recon);
    if (f.raid_announced || f.wave_timer > warning) return;
    f.raid_announced = true;
    f.feedback("warning");
    if (f.raids_launched == 0) f.voice({"hostiles_inbound", 75, "surface_warning"});
}

void begin_raid(Field& f) {
    if (f.wave_timer > 0) return;
    const Raider kind = f.raid_kind();
    f.hostiles.push_back({f.origin_of(kind), Field::HOSTILE_HP, kind});
    ++f.raids_launched;
    f.raid_announced = false;
    f.wave_timer = std::max(SHORTEST_INTERVAL, FIRST_INTERVAL - HASTE * f.elapsed);
}

void breach(Field& f, Raider kind) {
    f.feedback("hit");
    if (kind == Raider::Supply && f.mining) {
        if (f.laden) ++f.supply_losses;
        f.shipment = 0;
        f.laden = false;
        f.unloading = f.drilling = 0;
        f.haul_delay = Field::REPAIR_TIME;
    } else if (kind == Raider::Jammer && f.has(Building::Relay)) {
        if (f.shielded()) return;
        ++f.relay_disruptions;
        f.relay_delay = JAM_TIME;
    } else {
        hit_headquarters(f);
    }
}

void move_raider(const Field& f, Field::Hostile& raider, Vec2 target, float dt) {
    const bool veiled = f.reserve_ready && f.reserve_role == Vehicle::Veil && f.reserve.distance(raider.pos) <= VEIL;
    raider.pos = raider.pos.toward(target, dt * raid_speed(raider.kind) * (veiled ? VEILED_SPEED : 1));
}

// Of the escort and of the workshop's vehicle.
float fire_reach(const Field& f) { return Field::REACH + Field::REACH_BY_RANK * f.rank(Branch::Recon) + (f.beacon ? REACH_OF_BEACON : 0); }

void fire(Field& f, Vec2 from, Vec2 to) {
    f.feedback("shot");
    trace(f, from, to, TRACE);
    f.cooldown = reload(f, Field::RELOAD);
}

// Escort and turret share their fire: the one who is near enough shoots. False when nobody is.
bool shoot(Field& f, Field::Hostile& raider) {
    const bool guard = f.guard.distance(raider.pos) < fire_reach(f);
    if (!guard && !(f.turret_done && Field::TURRET.distance(raider.pos) < TURRET_REACH)) return false;
    fire(f, guard ? f.guard : Field::TURRET, raider.pos);
    raider.hp -= DAMAGE;
    return true;
}

// The newest raider moves first and is shot at first. The escort turns to a hostile station when nobody else is near.
void advance_raiders(Field& f, float dt) {
    bool ready = f.cooldown <= 0;
    for (size_t i = f.hostiles.size(); i-- > 0;) {
        Field::Hostile& raider = f.hostiles[i];
        const Vec2 target = f.target_of(raider.kind);
        move_raider(f, raider, target, dt);
        const bool arrived = raider.pos.distance(target) < ARRIVED;
        if (arrived) breach(f, raider.kind);
        else if (ready && shoot(f, raider)) ready = false;

        if (!arrived && raider.hp > 0) continue;
        if (!arrived) count_kill(f);
        f.hostiles.erase(f.hostiles.begin() + ptrdiff_t(i));
    }
    if (!ready || !can_storm(f, f.guard)) return;
    fire(f, f.guard, Field::GATE);
    storm(f, DAMAGE);
}


// The nearest within reach; of equal ones the later.
Field::Hostile* reserve_target(Field& f) {
    Field::Hostile* nearest = nullptr;
    float best = fire_reach(f);
    for (Field::Hostile& raider : f.hostiles) {
        const float distance = f.reserve.distance(raider.pos);
        if (distance <= best) best = distance, nearest = &raider;
    }
    return nearest;
}

void blast(Field& f, Field::Hostile& target, const FieldOrders::Design& vehicle) {
    const Vec2 at = target.pos;
    for (Field::Hostile& raider : f.hostiles) {
        if (&raider == &target) raider.hp -= float(vehicle.damage);
        else if (raider.pos.distance(at) <= BLAST) raider.hp -= float(vehicle.splash);
    }
    const size_t killed = std::erase_if(f.hostiles, [](const Field::Hostile& raider) { return raider.hp <= 0; });
    for (size_t i = 0; i < killed; ++i) count_kill(f);
}

void fire_reserve(Field& f, float dt) {
    count_down(f.reserve_cooldown, dt);
    if (f.reserve_cooldown > 0) return;

    const FieldOrders::Design& vehicle = FieldOrders::design_of(f.reserve_role);
    const bool near = can_storm(f, f.reserve), breaching = near && f.reserve_role == Vehicle::Quorum;
    const bool heavy = f.reserve_role == Vehicle::Support;
    Field::Hostile* target = breaching ? nullptr : reserve_target(f);
    if (!target && !near) return;

    const Vec2 aim = target ? target->pos : Field::GATE;
    if (target) blast(f, *target, vehicle);
    else storm(f, breaching ? BREACHING : float(vehicle.damage));
    f.feedback(heavy ? "support-shot" : "shot");
    trace(f, f.reserve, aim, heavy ? LONG_TRACE : TRACE, heavy);
    f.reserve_cooldown = reload(f, vehicle.cooldown);
}

void advance_raids(Field& f, float dt) {
    f.wave_timer -= dt;
    announce_raid(f);
    begin_raid(f);
    age_traces(f, dt);
    count_down(f.cooldown, dt);
    advance_raiders(f, dt);
    if (foundry_near(f)) mend_headquarters(f, FOUNDRY_RATE * dt);
    if (f.reserve_ready) fire_reserve(f, dt);
}


bool is_seen(const Field& f, Vec2 point) { return f.guard.distance(point) <= IN_SIGHT || f.fog.sees(point); }

// The rival's collector comes before the light vehicle, and that one before the node.
void shoot_rival(Field& f, SupplyLane& lane) {
    const float reach = fire_reach(f) * f.army_bonuses.sight;
    auto can_hit = [&](Vec2 at) { return f.guard.distance(at) < reach && is_seen(f, at); };
    if (lane.collector_alive && can_hit(lane.pos)) {
        fire(f, f.guard, lane.pos);
        lane.damage_collector(DAMAGE);
    } else if (lane.light_alive && can_hit(lane.light_pos)) {
        fire(f, f.guard, lane.light_pos);
        lane.damage_light(DAMAGE);
    } else if (lane.node_hp > 0 && f.guard.distance(SupplyLane::NODE) <= NEAR_STRONGHOLD) {
        fire(f, f.guard, SupplyLane::NODE);
        lane.damage_node(DAMAGE);
    } else {
        return;
    }
    if (!lane.collector_alive) f.feedback("destruction");
}

void suffer_pressure(Field& f, float dt) {
    if (!under_pressure(f)) return;
    if ((f.supply_pain += dt) < PRESSURE_TIME) return;
    f.supply_pain = 0;
    if (f.shielded()) return;
    hit_headquarters(f);
    f.feedback("hit");
}

// There are no raids, and only the escort fires.
void advance_duel(Field& f, float dt) {
    age_traces(f, dt);
    count_down(f.cooldown, dt);
    if (f.cooldown <= 0) shoot_rival(f, *f.supply);
    suffer_pressure(f, dt);
}

}


float raid_speed(Raider kind) { return kind == Raider::Supply ? 0.1f : 0.047f; }

bool foundry_near(const Field& f) {
    return f.reserve_ready && f.reserve_role == Vehicle::Foundry && f.reserve.distance(Field::BASE) <= FOUNDRY;
}

void advance(Field& f, float dt) {
    count_down(f.relay_delay, dt);
    if (f.supply) advance_duel(f, dt);
    else advance_raids(f, dt);
    if (f.support == Service::Repair) mend_headquarters(f, REPAIR_RATE * dt);
}

void notice_rival(Field& f) {
    SupplyLane& lane = *f.supply;
    lane.seen_now = lane.collector_alive && is_seen(f, lane.pos);
    if (lane.seen_now) lane.last_seen = lane.pos;
    else if (lane.light_alive && is_seen(f, lane.light_pos)) lane.last_seen = lane.light_pos;

    if (!lane.seen_now || lane.cargo <= 0 || lane.convoy_voice == lane.trips + 1) return;
    lane.convoy_voice = lane.trips + 1;
    f.voice({"convoy_spotted", 40, "surface_supply"});
}

// Whoever leaves the relay to the rival, until a first convoy is stopped.
bool under_pressure(const Field& f) {
    return f.supply && f.supply->contests_relay() && f.supply->intercepts < 1 && f.guard.distance(Field::RELAY) > RELIEVED;
}

bool relay_contested(const Field& f) {
    if (f.supply) return f.supply->contests_relay();
    auto near = [](const Field::Hostile& raider) { return raider.pos.distance(Field::RELAY) < NEAR_RELAY; };
    return std::any_of(f.hostiles.begin(), f.hostiles.end(), near);
}

}
