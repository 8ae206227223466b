#include "rules/planetary_ops/FieldSim.h"

#include "base/numbers.h"
#include "rules/planetary_ops/FieldCombat.h"
#include "rules/planetary_ops/FieldEconomy.h"

#include <algorithm>

namespace FieldSim {

namespace {

constexpr const char* WORLDS[] = {"mars", "ice", "earthlike", "vantor_planet", "iron", "eyeball", "diamond"};
constexpr const char* TROPHIES[] = {"dust_separator", "cryo_anchor", "council_protocol", "pulse_cell", "ferrite_mapper", "twilight_lens", "spectral_sieve"};

// A siege ends with the station; a duel over supplies has a second way.
constexpr Goal GOALS[] = {{"relay", 8}, {"convoy", 0, 3}, {"hold", 12}, {"relief", 0, 2, 1}, {"siege"}, {"accord", 8, 1}, {"supply", 8}};

constexpr float LONGEST_STEP = 0.1f;
constexpr float ENGINEER_SPEED = 0.118f, GUARD_SPEED = 0.15f;
constexpr int SUPPORTED = 12, CARGO_KIT = 8, STOCKED = 4;   // more alloy at the start

struct Bonus { const char* name; float Field::Bonuses::*at; float least, most; };
constexpr Bonus BONUSES[] = {
    {"sight", &Field::Bonuses::sight, 1, 1.12f}, {"drive", &Field::Bonuses::drive, 1, 1.09f},     {"cycle", &Field::Bonuses::cycle, 0.91f, 1},
    {"hull", &Field::Bonuses::hull, 1, 1.15f},   {"harvest", &Field::Bonuses::harvest, 1, 1.12f}, {"assembly", &Field::Bonuses::assembly, 1, 1.12f},
};

template <size_t count> int index_in(const char* const (&all)[count], const Text& id) {
    for (size_t i = 0; i < count; ++i) if (id == all[i]) return int(i);
    return -1;
}

int biome_of(const Value& value) {
    const int64_t index = value.is_number() ? value.whole() : index_in(WORLDS, value.text());
    return int(clamp(index, int64_t(0), int64_t(std::size(WORLDS)) - 1));
}

void read_ranks(Field& field, const Record& dossier) {
    const Record ranks = dossier.record("tech_levels");
    auto rank = [&](const char* branch, int64_t otherwise = 0) { return int(clamp(ranks.whole(branch, otherwise), int64_t(0), int64_t(3))); };
    field.scout_rank = rank("recon", dossier.whole("recon_level"));
    field.logistics = rank("logistics");
    field.engineering = rank("engineering");
    field.command = rank("command");
}

void count_stores(Field& field, const Text& aftermath) {
    if (field.support == "supply") field.balance += SUPPORTED;
    if (field.loadout == "cargo") field.balance += CARGO_KIT;
    if (aftermath == "stocked") field.balance += STOCKED;
    if (aftermath == "damaged") field.haul_delay = Field::REPAIR_TIME;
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

bool objective_met(const Field& field) {
    if (field.mission == "siege") return field.station_hp <= 0;
    if (field.supply) return !supply_path(field).empty();
    const Goal& goal = goal_of(field.mission);
    return (goal.seconds == 0 || is_held(field)) && field.unloads >= goal.loads && field.structures >= goal.structures;
}

Record result_of(const Field& field, const Text& outcome) {
    Record result = field.context.copy();
    const SupplyLane lane = field.supply.value_or(SupplyLane());
    const Record written = {
        {"outcome", outcome},
        {"victory", outcome == "victory"},
        {"delivered", field.delivered},
        {"reserved_d2", field.reserved_d2},
        {"structures", field.structures},
        {"elapsed", nearest_whole(double(field.elapsed))},
        {"deliveries", field.unloads},
        {"objective", field.mission},
        {"interceptions", field.intercepted},
        {"supply_losses", field.supply_losses},
        {"relay_disruptions", field.relay_disruptions},
        {"loadout", field.loadout},
        {"supply_path", outcome == "victory" ? supply_path(field) : Text()},
        {"rival_trips", lane.trips},
        {"rival_delivered", lane.delivered},
        {"rival_spent", lane.spent},
        {"rival_release", double(lane.release_at)},
    };
    for (auto [name, value] : written) result.set(name, value);
    return result;
}

}


void configure(Field& field, const Record& dossier) {
    field.context = dossier.copy();
    set_army(field, dossier.get("army_units"), dossier.get("army_bonuses"));
    field.biome = biome_of(dossier.get("biome"));
    field.support = dossier.text("support");
    field.mission = dossier.text("objective", "relay");
    field.mission = goal_of(field.mission).mission;
    if (field.mission == "supply") field.supply.emplace();
    read_ranks(field, dossier);
    field.trophy = dossier.list("trophies").has(TROPHIES[field.biome]);
    field.won = dossier.flag("won");
    field.loadout = dossier.text("loadout", "standard");
    count_stores(field, dossier.text("aftermath"));
    field.fog.restore(field, Text());
}

void set_army(Field& field, const Value& units, const Value& bonuses) {
    const List roles = units.kind() == Kind::List ? units.list().copy() : List::of("standard", "scout", "support");
    field.army_units.clear();
    for (Text role : roles) field.army_units.push_back(role);

    Record factors;
    for (const Bonus& bonus : BONUSES) {
        const double factor = clamp(bonuses.record().real(bonus.name, 1), double(bonus.least), double(bonus.most));
        field.army_bonuses.*bonus.at = float(factor);
        factors.set(bonus.name, factor);
    }
    field.context.set("army_units", roles);
    field.context.set("army_bonuses", factors);
}

// The order counts: the rival's collector moves before it is shot at, and a headquarters that falls in the very moment of
// a victory has fallen. A victory waits for the drones on their way home.
void advance(Field& field, double frame) {
    if (field.paused || field.ended || field.catalogue_open) return;

    const float dt = std::min(float(frame), LONGEST_STEP);
    field.elapsed += dt;
    field.note_ttl = std::max(field.note_ttl - dt, 0.0f);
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
    if (field.base_hp <= 0) return end(field, "defeat");

    capture_relay(field, dt);
    if (objective_met(field) && field.drone_state != "return") return end(field, "victory");
    field.fog.advance(field, dt);
}

// Whoever hears of the end may throw the field away.
void end(Field& field, const Text& outcome) {
    if (field.ended) return;
    field.ended = true;
    if (outcome == "victory") field.sound("03-relay-secured");
    if (outcome == "evacuated") field.voice({"evacuation_complete", 75, "surface_report"});
    field.finished(result_of(field, outcome));
}

Text supply_path(const Field& field) {
    if (!field.supply) return {};
    if (field.supply->intercepts > 0 && field.supply->node_hp <= 0) return "blockade";
    return is_held(field) ? "signal" : "";
}

const Goal& goal_of(const Text& mission) {
    for (const Goal& goal : GOALS) if (mission == goal.mission) return goal;
    return GOALS[0];
}

}
