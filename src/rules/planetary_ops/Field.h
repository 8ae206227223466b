// A sortie on the ground: the state of a small battle over a supply line.
//
// Views read it as it stands. It changes through FieldSim, once a frame, and through FieldOrders, when the player says
// so; Deployment begins it, keeps it and settles how it ended. Places are parts of the map, x to the right and y
// downward, speeds are parts of the map a second, and times are seconds of the field, which stands still while the
// player thinks.
#pragma once
#include "base/signal.h"
#include "rules/planetary_ops/ExplorationGrid.h"
#include "rules/planetary_ops/Landing.h"
#include "rules/planetary_ops/SupplyLane.h"

struct Field {
    static constexpr Vec2 BASE = {0.16f, 0.68f}, DEPOSIT = {0.34f, 0.3f}, RELAY = {0.78f, 0.39f}, TURRET = {0.5f, 0.6f},
                          GATE = {0.94f, 0.3f}, REFINERY = {0.225f, 0.755f}, WORKSHOP = {0.36f, 0.76f},
                          WORKSHOP_GATE = {0.428f, 0.82f}, WORKSHOP_RALLY = {0.498f, 0.845f}, ENGINEERS_BAY = {0.225f, 0.73f},
                          SPECIALISTS_BAY = {0.12f, 0.63f};
    static constexpr float UNLOAD_TIME = 1.15f, TRAIN_TIME = 5, REPAIR_TIME = 3, STATION_HP = 68, HOSTILE_HP = 15;
    static constexpr float SPEED = 0.12f, REACH = 0.26f, RELOAD = 0.6f;        // of harvester and escort, and what each rank changes
    static constexpr float SPEED_BY_RANK = 0.012f, REACH_BY_RANK = 0.025f, RELOAD_BY_RANK = 0.06f, RATE_BY_RANK = 0.18f;
    static constexpr int MOST_HOSTILES = 128;          // that a checkpoint brings back

    using Lane = SupplyLane;

    struct Hostile { Vec2 pos; float hp = HOSTILE_HP; Landing::Raider kind = Landing::Raider::Assault; };
    struct Shot { Vec2 from, to; float life = 0.16f; bool heavy = false; int serial = 0; };   // heavy: of a support vehicle
    struct Voice { Text id; int priority; Text group; };
    struct Bonuses { float sight = 1, drive = 1, cycle = 1, hull = 1, harvest = 1, assembly = 1; };   // of the Colonial Army's research

    // What it was set up with.
    Landing::Dossier dossier;
    Landing::Choices choices;
    int biome = 0;                                     // its place in WorldKinds
    Landing::Mission mission = Landing::Mission::Relay;
    Landing::Service support = Landing::Service::None;     // of the partner
    Landing::Kit loadout = Landing::Kit::Standard;
    std::vector<Landing::Vehicle> army_units = Landing::OLD_ARMY;      // that research has opened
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
    Landing::Unit selection = Landing::Unit::Harvester;
    Vec2 carrier = BASE;
    Vec2 engineer = ENGINEERS_BAY, engineer_target = ENGINEERS_BAY;
    Vec2 guard = {0.275f, 0.645f}, guard_target = {0.275f, 0.645f};
    Vec2 specialist = SPECIALISTS_BAY, specialist_target = SPECIALISTS_BAY;
    bool specialist_hired = false;
    Landing::Errand specialist_task = Landing::Errand::None;
    float ability_cooldown = 0, assistance_timer = 0;
    bool crossing = false, beacon = false;
    Vec2 reserve = WORKSHOP, reserve_target = WORKSHOP;
    bool reserve_ready = false;                        // it is on the field, and there is never a second one
    Landing::Vehicle reserve_role = Landing::Vehicle::Standard;
    float reserve_cooldown = 0;
    std::vector<Vec2> reserve_waypoints;
    Vec2 reserve_path_target = {-1, -1};               // what the waypoints were planned for
    int reserve_path_mask = -1;

    // Building.
    Landing::Building job = Landing::Building::None;
    float job_progress = 0;                            // seconds
    Landing::Drones drone_state = Landing::Drones::Docked;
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
    std::optional<Lane> supply;                        // only in the duel over supplies
    float supply_pain = 0;

    // How it stands.
    float captured = 0, elapsed = 0;
    bool paused = false, ended = false;
    bool evacuating = false;                           // asked to leave, not yet confirmed
    bool catalogue_open = false;                       // the view that shows it says so: time waits, orders from the map are refused
    Text note;                                         // an answer to an order, shown while note_ttl runs: the name of a text
    float note_ttl = 0;
    float since_checkpoint = 0;
    ExplorationGrid fog;

    // What it wants to be heard.
    Signal<Text> feedback;                             // a cue of the fight: "order", "shot", "hit" and so on
    Signal<Text> sound;                                // a file by its name
    Signal<Voice> voice;
    Signal<Landing::Report> finished;                  // once; for Deployment::finish

    Landing::Raider raid_kind() const { return Landing::Raider(raids_launched % 3); }    // of the next raid
    Vec2 raid_origin() const { return origin_of(raid_kind()); }
    Vec2 raid_target() const { return target_of(raid_kind()); }
    Vec2 origin_of(Landing::Raider kind) const;
    Vec2 target_of(Landing::Raider kind) const;
    bool stands(Landing::Building building) const;
    bool has(Landing::Building building) const;        // or is being built
    bool here(Landing::Unit unit) const;               // on the field, to be chosen
    float rank(Landing::Branch branch) const { return float(dossier.ranks[size_t(branch)]); }
    bool shielded() const;                             // by the specialist of a dark world
    float construction_fraction() const;
    int construction_stage() const;                    // 1 to 20; 0 while the site is prepared
    std::vector<Vec2> construction_drones() const;     // where the two are; none while they are docked
};

inline void count_down(float& time, float dt) { time = std::max(time - dt, 0.0f); }
