#include "rules/planetary_ops/Sortie.h"

#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/planetary_ops/FieldEconomy.h"
#include "rules/planetary_ops/FieldOrders.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/SavedMember.h"
#include "rules/planetary_ops/Worlds.h"

#include <algorithm>

namespace Sortie {

namespace {

constexpr const char* SECTION = "surface_sorties";
constexpr int64_t VERSION = 1;
constexpr float OLD_SCALE = 2.8f;                      // of a finished building, in checkpoints without drones

using namespace Landing;
using Member = SavedMember<Field, Unit, Vehicle, Building, Drones, Errand, Kit>;

const Member MEMBERS[] = {
    {"unloads", &Field::unloads}, {"station_hp", &Field::station_hp, 0, Field::STATION_HP},
    {"specialist_hired", &Field::specialist_hired}, {"specialist_task", &Field::specialist_task},
    {"ability_cooldown", &Field::ability_cooldown, 0, 18}, {"assistance_timer", &Field::assistance_timer, 0, 14},
    {"crossing", &Field::crossing}, {"beacon", &Field::beacon}, {"rich_loads", &Field::rich_loads, 0, 2},
    {"balance", &Field::balance}, {"delivered", &Field::delivered}, {"structures", &Field::structures}, {"elapsed", &Field::elapsed},
    {"captured", &Field::captured}, {"base_hp", &Field::base_hp, 0, 100}, {"turret_done", &Field::turret_done},
    {"relay_done", &Field::relay_done}, {"selection", &Field::selection}, {"job", &Field::job},
    {"job_progress", &Field::job_progress, 0, 14}, {"mining", &Field::mining}, {"laden", &Field::laden},
    {"drilling", &Field::drilling, 0, 2}, {"wave_timer", &Field::wave_timer, 0, 11}, {"cooldown", &Field::cooldown, 0, 2},
    {"loadout", &Field::loadout}, {"raids_launched", &Field::raids_launched}, {"intercepted", &Field::intercepted},
    {"supply_losses", &Field::supply_losses}, {"relay_disruptions", &Field::relay_disruptions},
    {"haul_delay", &Field::haul_delay, 0, Field::REPAIR_TIME}, {"relay_delay", &Field::relay_delay, 0, 5},
    {"raid_announced", &Field::raid_announced}, {"unloading", &Field::unloading, 0, Field::UNLOAD_TIME},
    {"workshop_done", &Field::workshop_done}, {"training", &Field::training},
    {"training_progress", &Field::training_progress, 0, Field::TRAIN_TIME}, {"reserve_ready", &Field::reserve_ready},
    {"reserve_role", &Field::reserve_role}, {"reserve_cooldown", &Field::reserve_cooldown, 0, 2}, {"shipment", &Field::shipment},
    {"construction_site_prep", &Field::construction_site_prep, 0, 1}, {"drone_state", &Field::drone_state},
    {"drone_trip", &Field::drone_trip, 0, 1}, {"reserve_d2_mode", &Field::reserve_d2_mode},
    {"reserved_d2", &Field::reserved_d2, 0, float(Worlds::VESSA_RESERVE_LIMIT)},
    {"harvest_remainder", &Field::harvest_remainder, 0, 1},
};

const Member POSITIONS[] = {
    {"specialist", &Field::specialist}, {"specialist_target", &Field::specialist_target}, {"carrier", &Field::carrier},
    {"engineer", &Field::engineer},     {"guard", &Field::guard},                         {"guard_target", &Field::guard_target},
    {"engineer_target", &Field::engineer_target}, {"reserve", &Field::reserve},           {"reserve_target", &Field::reserve_target},
    {"drone_site", &Field::drone_site},
};

using HostileMember = SavedMember<Field::Hostile, Raider>;
const HostileMember HOSTILE[] = {
    {"pos", &Field::Hostile::pos}, {"hp", &Field::Hostile::hp, 0, Field::HOSTILE_HP}, {"kind", &Field::Hostile::kind}};

Record options_of(const Field& field) {
    return {{"partner", field.choices.partner}, {"beneficiary", field.choices.beneficiary}, {"charter", field.choices.charter},
            {"loadout", word_of(field.loadout)}, {"objective", word_of(field.mission)}};
}

List hostiles_of(const Field& field) {
    List hostiles;
    for (const Field::Hostile& raider : field.hostiles) {
        Record saved;
        for (const HostileMember& member : HOSTILE) member.save(raider, saved);
        hostiles.append(saved);
    }
    return hostiles;
}
List words_of(const std::vector<Vehicle>& roles) {
    List words;
    for (Vehicle role : roles) words.append(word_of(role));
    return words;
}


// Checkpoints once had neither loads nor drones.
void complete_old(Field& field, const Record& sortie) {
    if (!sortie.has("shipment") && field.laden) field.shipment = FieldEconomy::load_deuterium(field);
    const FieldOrders::Plan* plan = FieldOrders::plan_of(field.job);
    if (sortie.has("drone_state") || !plan) return;

    field.drone_site = field.engineer_target;
    field.drone_state = field.job_progress > 0 ? Drones::Building : Drones::Outbound;
    if (field.job_progress <= 0) return;
    field.drone_trip = field.construction_site_prep = 1;
    field.job_progress = std::min(field.job_progress / OLD_SCALE, 1.0f) * plan->seconds;
}

// Nothing could be built any more with drones that wait for an order that no longer exists, or the other way round.
void settle_drones(Field& field) {
    if (!FieldOrders::plan_of(field.job)) field.job = Building::None;
    const bool works = field.job != Building::None, away = field.drone_state == Drones::Outbound || field.drone_state == Drones::Building;
    if (works && !away) field.drone_state = Drones::Outbound;
    if (!works && away) field.drone_state = Drones::Return;
}

void restore_hostiles(Field& field, const List& saved) {
    field.hostiles.clear();
    for (const Value& entry : saved) {
        if (field.hostiles.size() == size_t(Field::MOST_HOSTILES)) return;
        const Record record = entry.record();
        if (!record.get("hp").is_number()) continue;
        Field::Hostile raider = {Field::GATE};
        for (const HostileMember& member : HOSTILE) member.load(raider, record);
        field.hostiles.push_back(raider);
    }
}

}


Record read(Place at) {
    const Record sortie = Sim::state().record(SECTION).record(at.key());
    return sortie.real("version") == VERSION ? sortie : Record();
}

Trace latest() {
    Trace found;
    double last = 0;
    for (auto [key, value] : Sim::state().record(SECTION)) {
        const Record sortie = read(Place::of(key));
        const double touched = sortie.real("touched_at");
        const bool later = found.key.empty() || touched > last || (touched == last && key.view() < found.key.view());
        if (sortie.empty() || !later || Worlds::describe(Place::of(key)).empty()) continue;        // nobody can land there any more
        found = {key, sortie.text("body_name"), sortie.text("body_id")};
        last = touched;
    }
    return found;
}

Standing standing(Place at) {
    const Record sortie = read(at), options = sortie.record("options");
    if (sortie.empty()) return {};

    Standing now;
    now.underway = true;
    now.choices = {options.text("partner"), options.text("beneficiary", "council"), options.text("charter", "joint"),
                   named(options.text("loadout"), Kit::Standard)};
    if (options.has("objective")) now.mission = named(options.text("objective"), Mission::Relay);
    now.choices.supply_focus = now.mission == Mission::Supply;
    auto count = [&](const char* name) { return int(clamp(sortie.real(name), 0.0, 1e6)); };
    now.held = count("captured");
    now.loads = count("unloads");
    now.structures = count("structures");
    return now;
}

void store(const Field& field) {
    const Dossier& dossier = field.dossier;
    Record sortie = {
        {"version", VERSION},
        {"options", options_of(field)},
        {"hostiles", hostiles_of(field)},
        {"exploration", field.fog.saved()},
        {"touched_at", Clock::base_seconds()},
        {"body_name", dossier.name},
        {"body_id", dossier.body_id},
        {"army_units", words_of(field.army_units)},
        {"army_bonuses", FieldSim::bonuses_of(field)},
    };
    for (const Member& member : MEMBERS) member.save(field, sortie);
    if (field.supply) sortie.set("supply", field.supply->snapshot());
    for (const Member& member : POSITIONS) member.save(field, sortie);
    Sim::state().ensure_record(SECTION).set(dossier.at.key(), sortie);
}

void forget(Place at) { Sim::state().record(SECTION).erase(at.key()); }

void restore(Field& field, const Record& sortie) {
    FieldSim::set_army(field, sortie.get("army_units"), sortie.get("army_bonuses"));
    for (const Member& member : MEMBERS) member.load(field, sortie);
    for (const Member& member : POSITIONS) member.load(field, sortie);
    if (field.supply) field.supply->restore(sortie.record("supply"));
    complete_old(field, sortie);
    settle_drones(field);
    if (!field.here(field.selection)) field.selection = Unit::Harvester;
    if (sortie.get("hostiles").kind() == Kind::List) restore_hostiles(field, sortie.list("hostiles"));
    if (field.supply) field.hostiles.clear(), field.raid_announced = false;     // such duels once had raids, too
    field.fog.restore(field, sortie.text("exploration"));
}

}
