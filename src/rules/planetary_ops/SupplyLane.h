// The rival's supply lane in a duel over supplies: a collector carries deuterium, the rival saves up for one light
// vehicle, and that one stands in the way of our relay. It moves from event to event, so that the length of a frame
// changes nothing.
#pragma once
#include "base/geometry.h"
#include "base/terms.h"

struct SupplyLane {
    static constexpr Vec2 DEPOSIT = {0.86f, 0.12f}, PAD = {0.7f, 0.18f}, SHOP = {0.9f, 0.24f}, GATE = {0.82f, 0.3f},
                          NODE = {0.94f, 0.34f}, RELAY = {0.78f, 0.39f};
    static constexpr float NODE_HP = 36, COLLECTOR_HP = 16, UNLOAD_TIME = 1.15f;

    enum class Phase : uint8_t { Outbound, Mining, Inbound, Unload, Halted, Lost, Down };     // of the collector
    enum class Task : uint8_t { Yard, Relay, Escort, Base };                                  // of the light vehicle
    enum class Stance : uint8_t { Patrol, Escort, Maintenance, Down };                        // of the node
    enum class Gate : uint8_t { Closed, Build, Exit, Open };                                  // of the workshop

    int stock = 4, spent = 0, trips = 0, delivered = 0, intercepts = 0;
    Phase phase = Phase::Outbound;
    int cargo = 0;
    Vec2 pos = PAD;
    float mine_left = 0, unload_left = 0, leg_left = -1;   // a leg below 0 has not been measured yet
    float collector_hp = COLLECTOR_HP;
    bool collector_alive = true;
    float halt = 0;                                    // until reserves arrive for a lost collector
    bool escort_pending = false, reserve_used = false, reserve_marker = false;   // the marker: a crate lies beside the pad

    bool reserved = false, released = false;           // the light vehicle has been paid for; it has left the workshop
    float build = 0, release_at = -1;
    Vec2 light_pos = GATE;
    float light_hp = 0;
    bool light_alive = false, press_base = false;
    Task light_job = Task::Yard;

    float node_hp = NODE_HP;
    bool maint_spent = false;
    Stance stance = Stance::Patrol;
    float clock = 0;

    // What the expedition knows of it.
    Vec2 last_seen = {-1, -1};                         // below 0: never
    bool seen_now = false;
    int convoy_voice = 0, relay_voice = 0;

    void advance(float dt);
    void damage_collector(float amount);
    void damage_node(float amount);
    void damage_light(float amount);

    Gate gate_state() const;
    bool contests_relay() const;
    bool convoy_runs() const { return collector_alive && intercepts < 1; }     // and is still to be stopped

    Record snapshot() const;
    void restore(const Record& saved);                 // what is missing or damaged stands as at the start
};

template <> inline constexpr std::array WORDS<SupplyLane::Phase>{"outbound", "mining", "inbound", "unload", "halted", "lost", "down"};
template <> inline constexpr std::array WORDS<SupplyLane::Task>{"yard", "relay", "escort", "base"};
template <> inline constexpr std::array WORDS<SupplyLane::Stance>{"patrol", "escort", "maintenance", "down"};
