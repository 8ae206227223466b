#include "rules/planetary_ops/SupplyLane.h"

#include "rules/planetary_ops/SavedMember.h"

#include <algorithm>

namespace {

constexpr int CARGO = 8, BUILD_COST = 10, REPAIR_COST = 4;
constexpr float MINE_TIME = 2.2f, HALT_TIME = 4, BUILD_TIME = 8, EXIT_TIME = 1.6f;
constexpr float SPEED = 0.085f, LIGHT_SPEED = 0.05f, LIGHT_HP = 12, REPAIR = 8, CONTESTED = 0.16f;
constexpr Vec2 HEADQUARTERS = {0.16f, 0.68f};
constexpr float SOON = 1e-6f;                          // less time than that is none
constexpr int MOST_SLICES = 80;

using Phase = SupplyLane::Phase;
using Task = SupplyLane::Task;
using Stance = SupplyLane::Stance;

// Takes time off a countdown; answers how much it took.
float spend(float& left, float dt) {
    const float used = std::min(dt, std::max(left, 0.0f));
    left -= used;
    return used;
}

void take_stance(SupplyLane& lane, Stance stance, Task job) {
    lane.stance = stance;
    lane.light_job = job;
}

void set_priorities(SupplyLane& lane) {
    if (lane.node_hp <= 0) return take_stance(lane, Stance::Down, Task::Yard);
    if (lane.node_hp < SupplyLane::NODE_HP) {
        if (!lane.maint_spent && lane.stock >= REPAIR_COST) {
            lane.maint_spent = true;
            lane.stock -= REPAIR_COST;
            lane.spent += REPAIR_COST;
            lane.node_hp = std::min(lane.node_hp + REPAIR, SupplyLane::NODE_HP);
        }
        return take_stance(lane, Stance::Maintenance, Task::Yard);
    }
    if (lane.escort_pending) return take_stance(lane, Stance::Escort, lane.released ? Task::Escort : Task::Yard);
    take_stance(lane, Stance::Patrol, !lane.released ? Task::Yard : lane.press_base ? Task::Base : Task::Relay);
}

// On the way to a place; arriving there begins the next phase.
float travel(SupplyLane& lane, Vec2 to, float dt, Phase then) {
    if (lane.leg_left < 0) lane.leg_left = lane.pos.distance(to) / SPEED;
    const float used = spend(lane.leg_left, dt);
    lane.pos = lane.pos.toward(to, used * SPEED);
    if (lane.leg_left > SOON) return used;

    lane.pos = to;
    lane.phase = then;
    lane.leg_left = -1;
    return used;
}

void bank(SupplyLane& lane, int amount) {
    lane.stock += amount;
    lane.delivered += amount;
    ++lane.trips;
}

// What the collector does with a slice of time. It answers how much of it was used, and whether a load is to be credited
// once the light vehicle has had its share of the slice.
struct Slice { float used; bool credit = false; };

Slice run_collector(SupplyLane& lane, float dt) {
    if (lane.phase == Phase::Outbound) {
        const float used = travel(lane, SupplyLane::DEPOSIT, dt, Phase::Mining);
        if (lane.phase == Phase::Mining) lane.mine_left = MINE_TIME, lane.cargo = 0;
        return {used};
    }
    if (lane.phase == Phase::Mining) {
        const float used = spend(lane.mine_left, dt);
        if (lane.mine_left <= SOON) lane.cargo = CARGO, lane.phase = Phase::Inbound, lane.leg_left = -1;
        return {used};
    }
    if (lane.phase == Phase::Inbound) {
        const float used = travel(lane, SupplyLane::PAD, dt, Phase::Unload);
        if (lane.phase == Phase::Unload) lane.unload_left = SupplyLane::UNLOAD_TIME;
        return {used};
    }
    if (lane.phase != Phase::Unload) return {dt};

    const float used = spend(lane.unload_left, dt);
    if (lane.unload_left > SOON) return {used};
    lane.phase = Phase::Outbound;
    return {used, true};
}

// Reserves arrive once, while there is a node to receive them.
Slice wait_for_reserves(SupplyLane& lane, float dt) {
    if (lane.reserve_used || lane.node_hp <= 0) {
        if (lane.phase != Phase::Halted) lane.phase = Phase::Lost;
        return {dt};
    }
    if (lane.phase != Phase::Halted) lane.phase = Phase::Halted, lane.halt = HALT_TIME, lane.cargo = 0;
    const float used = spend(lane.halt, dt);
    return {used, lane.halt <= SOON};
}

void credit(SupplyLane& lane) {
    if (lane.collector_alive) {
        bank(lane, lane.cargo);
        lane.cargo = 0;
        if (lane.released) lane.escort_pending = false;
    } else {
        bank(lane, CARGO);
        lane.reserve_used = lane.reserve_marker = true;
        lane.phase = Phase::Lost;
    }
}

// Answers the time that is left for driving.
float build_light(SupplyLane& lane, float dt) {
    if (lane.node_hp <= 0 || lane.released) return lane.light_alive ? dt : 0;
    if (!lane.reserved && lane.stock >= BUILD_COST) {
        lane.reserved = true;
        lane.stock -= BUILD_COST;
        lane.spent += BUILD_COST;
        lane.build = 0;
    }
    if (!lane.reserved) return 0;

    const float needed = BUILD_TIME - lane.build;
    if (needed > dt) {
        lane.build += dt;
        return 0;
    }
    lane.build = BUILD_TIME;
    lane.released = lane.light_alive = true;
    lane.release_at = lane.clock + needed;
    lane.light_hp = LIGHT_HP;
    lane.light_pos = SupplyLane::GATE;
    return dt - needed;
}

void run_light(SupplyLane& lane, float dt) {
    const float time = build_light(lane, dt);
    if (!lane.light_alive || time <= 0) return;
    const Vec2 goal = lane.light_job == Task::Relay ? SupplyLane::RELAY : lane.light_job == Task::Escort ? lane.pos
                    : lane.light_job == Task::Base ? HEADQUARTERS : SupplyLane::GATE;
    lane.light_pos = lane.light_pos.toward(goal, time * LIGHT_SPEED);
}

float run_slice(SupplyLane& lane, float dt) {
    set_priorities(lane);
    const Slice slice = lane.collector_alive ? run_collector(lane, dt) : wait_for_reserves(lane, dt);
    run_light(lane, slice.used);
    if (slice.credit) credit(lane);
    return slice.used;
}


using Member = SavedMember<SupplyLane, Phase, Task, Stance>;
constexpr float ANY_LEG = 20;                          // longer than any way across the field takes

const Member MEMBERS[] = {
    {"stock", &SupplyLane::stock}, {"spent", &SupplyLane::spent}, {"trips", &SupplyLane::trips},
    {"delivered", &SupplyLane::delivered}, {"phase", &SupplyLane::phase}, {"cargo", &SupplyLane::cargo, 0, CARGO},
    {"pos", &SupplyLane::pos}, {"mine_left", &SupplyLane::mine_left, 0, MINE_TIME},
    {"unload_left", &SupplyLane::unload_left, 0, SupplyLane::UNLOAD_TIME}, {"leg_left", &SupplyLane::leg_left, -1, ANY_LEG},
    {"collector_hp", &SupplyLane::collector_hp, 0, SupplyLane::COLLECTOR_HP}, {"collector_alive", &SupplyLane::collector_alive},
    {"halt", &SupplyLane::halt, 0, HALT_TIME}, {"escort_pending", &SupplyLane::escort_pending}, {"reserved", &SupplyLane::reserved},
    {"build", &SupplyLane::build, 0, BUILD_TIME}, {"released", &SupplyLane::released}, {"release_at", &SupplyLane::release_at, -1},
    {"light_pos", &SupplyLane::light_pos}, {"light_hp", &SupplyLane::light_hp, 0, LIGHT_HP},
    {"light_alive", &SupplyLane::light_alive}, {"node_hp", &SupplyLane::node_hp, 0, SupplyLane::NODE_HP},
    {"stance", &SupplyLane::stance}, {"intercepts", &SupplyLane::intercepts}, {"reserve_used", &SupplyLane::reserve_used},
    {"reserve_marker", &SupplyLane::reserve_marker}, {"clock", &SupplyLane::clock}, {"maint_spent", &SupplyLane::maint_spent},
    {"light_job", &SupplyLane::light_job}, {"last_seen", &SupplyLane::last_seen, -1}, {"convoy_voice", &SupplyLane::convoy_voice},
    {"relay_voice", &SupplyLane::relay_voice}, {"press_base", &SupplyLane::press_base},
};

}


void SupplyLane::advance(float dt) {
    float left = std::max(dt, 0.0f);
    for (int slice = 0; slice < MOST_SLICES && left > SOON; ++slice) {
        const Phase before = phase;
        const float used = run_slice(*this, left);
        if (used <= SOON && phase == before) return;
        if (used <= SOON) continue;
        left -= used;
        clock += used;
    }
}

void SupplyLane::damage_collector(float amount) {
    if (!collector_alive || amount <= 0) return;

    collector_hp -= amount;
    if (cargo > 0) {
        cargo = 0;
        ++intercepts;
        escort_pending = true;
        if (phase == Phase::Inbound || phase == Phase::Unload) phase = Phase::Outbound, unload_left = 0, leg_left = -1;
    }
    if (collector_hp <= 0) {
        collector_hp = 0;
        collector_alive = false;
        phase = Phase::Down;
    }
    set_priorities(*this);
}

void SupplyLane::damage_node(float amount) {
    if (node_hp <= 0 || amount <= 0) return;
    node_hp = std::max(node_hp - amount, 0.0f);
    set_priorities(*this);
}

void SupplyLane::damage_light(float amount) {
    if (!light_alive || amount <= 0) return;
    light_hp = std::max(light_hp - amount, 0.0f);
    light_alive = light_hp > 0;
}

SupplyLane::Gate SupplyLane::gate_state() const {
    if (!reserved) return Gate::Closed;
    if (!released) return Gate::Build;
    return clock - release_at <= EXIT_TIME ? Gate::Exit : Gate::Open;
}

bool SupplyLane::contests_relay() const { return light_alive && light_job == Task::Relay && light_pos.distance(RELAY) < CONTESTED; }

Record SupplyLane::snapshot() const {
    Record saved;
    for (const Member& member : MEMBERS) member.save(*this, saved);
    return saved;
}

void SupplyLane::restore(const Record& saved) {
    *this = {};
    for (const Member& member : MEMBERS) member.load(*this, saved);
}
