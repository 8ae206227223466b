#include "rules/planetary_ops/FieldSim.h"

#include "base/numbers.h"
#include "rules/planetary_ops/FieldCombat.h"
#include "rules/planetary_ops/FieldEconomy.h"
#include "rules/planetary_ops/WorldKinds.h"

#include <algorithm>

namespace FieldSim {

namespace {

using namespace Landing;

// By mission. A siege ends with the station; a duel over supplies has a second way.
constexpr Goal GOALS[] = {{8}, {0, 3}, {12}, {0, 2, 1}, {}, {8, 1}, {8}};
static_assert(std::size(GOALS) == WORDS<Mission>.size());

constexpr float LONGEST_STEP = 0.1f;
constexpr float ENGINEER_SPEED = 0.118f, GUARD_SPEED = 0.15f;
constexpr int SUPPORTED = 12, CARGO_KIT = 8, STOCKED = 4;   // more alloy at the start

struct Bonus { const char* name; float Field::Bonuses::*at; double least, most; };
constexpr Bonus BONUSES[] = {
    {"sight", &Field::Bonuses::sight, 1, 1.12}, {"drive", &Field::Bonuses::drive, 1, 1.09},
    {"cycle", &Field::Bonuses::cycle, 0.91, 1}, {"hull", &Field::Bonuses::hull, 1, 1.15},
    {"harvest", &Field::Bonuses::harvest, 1, 1.12}, {"assembly", &Field::Bonuses::assembly, 1, 1.12},
};

void count_stores(Field& field) {
    if (field.support == Service::Supply) field.balance += SUPPORTED;
    if (field.loadout == Kit::Cargo) field.balance += CARGO_KIT;
    if (field.dossier.aftermath == Aftermath::Stocked) field.balance += STOCKED;
    if (field.dossier.aftermath == Aftermath::Damaged) field.haul_delay = Field::REPAIR_TIME;
}


void capture_relay(Field& field, float dt) {
    if (!field.relay_done) return;
    const bool quiet = field.relay_delay <= 0 && !FieldCombat::relay_contested(field);
    if (!quiet && !field.shielded()) return;
    field.captured += dt;
    if (!field.supply || field.supply->relay_voice > 0) return;
    field.supply->relay_voice = 1;
    field.voice({"relay_online", 40, "surface_supply"});
}

bool is_held(const Field& field) { return field.relay_done && field.captured >= beacon_time(field.mission); }

// How the duel of the supply lanes is won, if it is.
SupplyPath supply_path(const Field& field) {
    if (!field.supply) return SupplyPath::None;
    if (field.supply->intercepts > 0 && field.supply->node_hp <= 0) return SupplyPath::Blockade;
    return is_held(field) ? SupplyPath::Signal : SupplyPath::None;
}

bool objective_met(const Field& field) {
    if (field.mission == Mission::Siege) return field.station_hp <= 0;
    if (field.supply) return supply_path(field) != SupplyPath::None;
    const Goal& goal = goal_of(field.mission);
    return (goal.seconds == 0 || is_held(field)) && field.unloads >= goal.loads && field.structures >= goal.structures;
}

Report report_of(const Field& field, Outcome outcome) {
    const SupplyLane lane = field.supply.value_or(SupplyLane());
    Report report = {.outcome = outcome, .elapsed = int(nearest_whole(double(field.elapsed))), .delivered = field.delivered,
                     .structures = field.structures, .interceptions = field.intercepted, .supply_losses = field.supply_losses,
                     .relay_disruptions = field.relay_disruptions, .reserved_d2 = field.reserved_d2, .rival_trips = lane.trips,
                     .rival_delivered = lane.delivered, .rival_spent = lane.spent, .rival_release = lane.release_at,
                     .partner = field.choices.partner, .beneficiary = field.choices.beneficiary, .charter = field.choices.charter};
    if (report.won()) report.supply_path = supply_path(field);
    return report;
}

}


void configure(Field& field, const Dossier& dossier, Mission mission, const Choices& choices) {
    field.dossier = dossier;
    field.choices = choices;
    field.biome = dossier.biome;
    field.mission = mission;
    if (mission == Mission::Supply) field.supply.emplace();
    field.support = WorldKinds::service_of(choices.partner);
    field.loadout = choices.loadout;
    count_stores(field);
    field.fog.restore(field, Text());
}

void set_army(Field& field, const Value& units, const Value& bonuses) {
    if (units.kind() == Kind::List) {
        field.army_units.clear();
        for (Text role : units.list())
            if (const Vehicle known = named(role, Vehicle::Standard); role == word_of(known)) field.army_units.push_back(known);
    }
    for (const Bonus& bonus : BONUSES)
        field.army_bonuses.*bonus.at = float(clamp(bonuses.record().real(bonus.name, 1), bonus.least, bonus.most));
}

Record bonuses_of(const Field& field) {
    Record bonuses;
    for (const Bonus& bonus : BONUSES) bonuses.set(bonus.name, std::round(1e6 * double(field.army_bonuses.*bonus.at)) / 1e6);
    return bonuses;
}

int benefit(Branch branch, int rank) {
    constexpr float SHARES[] = {Field::SPEED_BY_RANK / Field::SPEED, Field::REACH_BY_RANK / Field::REACH, Field::RATE_BY_RANK,
                                Field::RELOAD_BY_RANK / Field::RELOAD};
    return int(std::lround(100 * float(rank) * SHARES[size_t(branch)]));
}

// The order counts: the rival's collector moves before it is shot at, and a headquarters that falls in the very moment of
// a victory has fallen. A victory waits for the drones on their way home.
void advance(Field& field, double frame) {
    if (field.paused || field.ended || field.catalogue_open) return;

    const float dt = std::min(float(frame), LONGEST_STEP);
    field.elapsed += dt;
    count_down(field.note_ttl, dt);
    FieldEconomy::advance_harvester(field, dt);
    FieldEconomy::advance_specialist(field, dt);
    field.engineer = field.engineer.toward(field.engineer_target, dt * ENGINEER_SPEED * field.army_bonuses.drive);
    field.guard = field.guard.toward(field.guard_target, dt * GUARD_SPEED * field.army_bonuses.drive);
    FieldEconomy::advance_workshop(field, dt);
    FieldEconomy::advance_construction(field, dt);
    if (field.supply) {
        field.supply->advance(dt);
        FieldCombat::notice_rival(field);
    }
    FieldCombat::advance(field, dt);
    if (field.base_hp <= 0) return end(field, Outcome::Defeat);

    capture_relay(field, dt);
    if (objective_met(field) && field.drone_state != Drones::Return) return end(field, Outcome::Victory);
    field.fog.advance(field, dt);
}

// Whoever hears of the end may throw the field away.
void end(Field& field, Outcome outcome) {
    if (field.ended) return;
    field.ended = true;
    if (outcome == Outcome::Victory) field.sound("03-relay-secured");
    if (outcome == Outcome::Evacuated) field.voice({"evacuation_complete", 75, "surface_report"});
    field.finished(report_of(field, outcome));
}

const Goal& goal_of(Mission mission) { return GOALS[size_t(mission)]; }

}
