// A sortie on the ground: the state of a small battle over a supply line.
//
// Views read it as it stands. It changes through FieldSim, once a frame, and through FieldOrders, when the player says
// so; Deployment begins it, keeps it and settles how it ended. Places are parts of the map, x to the right and y
// downward, speeds are parts of the map a second, and times are seconds of the field, which stands still while the
// player thinks.
#pragma once
#include "base/signal.h"
#include "rules/planetary_ops/ExplorationGrid.h"
#include "rules/planetary_ops/SupplyLane.h"

#include <optional>
#include <vector>

struct Field {
    static constexpr Vec2 BASE = {0.16f, 0.68f}, DEPOSIT = {0.34f, 0.3f}, RELAY = {0.78f, 0.39f}, TURRET = {0.5f, 0.6f}, GATE = {0.94f, 0.3f},
                          REFINERY = {0.225f, 0.755f}, WORKSHOP = {0.36f, 0.76f}, WORKSHOP_GATE = {0.428f, 0.82f},
                          WORKSHOP_RALLY = {0.498f, 0.845f};
    static constexpr float UNLOAD_TIME = 1.15f, TRAIN_TIME = 5, REPAIR_TIME = 3, STATION_HP = 68;
    static constexpr int MOST_HOSTILES = 128;          // that a checkpoint brings back

    using Lane = SupplyLane;

    struct Hostile { Vec2 pos; float hp = 15; Text kind = "assault"; };   // "supply" and "jammer" too
    struct Shot { Vec2 from, to; float life = 0.16f; Text kind; int serial = 0; };   // kind: the role of a vehicle from the workshop
    struct Voice { Text id; int priority; Text group; };
    struct Bonuses { float sight = 1, drive = 1, cycle = 1, hull = 1, harvest = 1, assembly = 1; };   // of the Colonial Army's research

    // What it was set up with.
    Record context;                                    // the dossier with the choices of the deployment; the result is written over a copy
    int biome = 0;                                     // 0 to 6: mars, ice, earthlike, vantor planet, iron, eyeball, diamond
    Text mission = "relay";                            // "convoy", "hold", "relief", "siege", "accord" and "supply" too
    Text support;                                      // of the partner: "route", "repair", "supply" or none
    Text loadout = "standard";                         // "survey", "cargo" and "armour" too
    int scout_rank = 0, logistics = 0, engineering = 0, command = 0;   // 0 to 3
    bool trophy = false, won = false;                  // this kind of world's trophy is held; this very world was won before
    std::vector<Text> army_units;                      // roles that research has opened
    Bonuses army_bonuses;

    // Deuterium and what it buys.
    int balance = 12;                                  // alloy
    int delivered = 0, unloads = 0, shipment = 0, reserved_d2 = 0;
    bool mining = false, laden = false, reserve_d2_mode = false;
    float drilling = 0, unloading = 0;                 // seconds done
    float haul_delay = 0;                              // seconds until the harvester is mended
    float harvest_remainder = 0;
    int rich_loads = 0;

    // The machines, and where they are going.
    Text selection = "harvester";                      // "engineer", "guard", "specialist", "reserve" and "rival" too
    Vec2 carrier = BASE;
    Vec2 engineer = {0.225f, 0.73f}, engineer_target = {0.225f, 0.73f};
    Vec2 guard = {0.275f, 0.645f}, guard_target = {0.275f, 0.645f};
    Vec2 specialist = {0.12f, 0.63f}, specialist_target = {0.12f, 0.63f};
    bool specialist_hired = false;
    Text specialist_task;                              // "approach", "return" or none
    float ability_cooldown = 0, assistance_timer = 0;
    bool crossing = false, beacon = false;
    Vec2 reserve = WORKSHOP, reserve_target = WORKSHOP;
    bool reserve_ready = false;                        // it is on the field, and there is never a second one
    Text reserve_role = "standard";                    // "scout", "support", "veil", "quorum" and "foundry" too
    float reserve_cooldown = 0;
    std::vector<Vec2> reserve_waypoints;
    Vec2 reserve_path_target = {-1, -1};               // what the waypoints were planned for
    int reserve_path_mask = -1;

    // Building.
    Text job;                                          // "turret", "relay", "workshop" or none
    float job_progress = 0;                            // seconds
    Text drone_state = "docked";                       // "outbound", "building" and "return" too
    float drone_trip = 0;                              // 0 at home to 1 at the site
    Vec2 drone_site = BASE;
    float construction_site_prep = 0;                  // 0 to 1
    bool turret_done = false, relay_done = false, workshop_done = false;
    int structures = 0;
    bool training = false;
    float training_progress = 0;                       // seconds

    // Raids.
    float wave_timer = 7;
    int raids_launched = 0;
    bool raid_announced = false;
    std::vector<Hostile> hostiles;
    std::vector<Shot> streaks;
    int last_shot = 0;                                 // two equal shots are two shots
    float cooldown = 0;
    int intercepted = 0, supply_losses = 0, relay_disruptions = 0;
    float relay_delay = 0, base_hp = 100, station_hp = STATION_HP;
    std::optional<Lane> supply;                        // only when the mission is "supply"
    float supply_pain = 0;

    // How it stands.
    float captured = 0, elapsed = 0;
    bool paused = false, ended = false;
    bool evacuating = false;                           // asked to leave, not yet confirmed
    bool catalogue_open = false;                       // the view that shows it says so: time waits, orders from the map are refused
    Text note;                                         // an answer to an order, shown while note_ttl runs: "halted", "reserve_on", "reserve_none" or "right_button"
    float note_ttl = 0;
    float since_checkpoint = 0;
    ExplorationGrid fog;

    // What it wants to be heard.
    Signal<Text> feedback;                             // a cue of the fight: "order", "shot", "hit" and so on
    Signal<Text> sound;                                // a file by its name
    Signal<Voice> voice;
    Signal<Record> finished;                           // once; with the result, for Deployment::finish

    Text raid_kind() const;                            // of the next raid
    Vec2 raid_origin() const { return origin_of(raid_kind()); }
    Vec2 raid_target() const { return target_of(raid_kind()); }
    Vec2 origin_of(const Text& kind) const;
    Vec2 target_of(const Text& kind) const;
    bool stands(const Text& structure) const;
    bool has(const Text& structure) const { return stands(structure) || (!job.empty() && job == structure); }   // or is being built
    bool shielded() const { return biome == 3 && assistance_timer > 0; }
    float construction_fraction() const;
    int construction_stage() const;                    // 1 to 20; 0 while the site is prepared
    std::vector<Vec2> construction_drones() const;     // where the two are; none while they are docked
};
