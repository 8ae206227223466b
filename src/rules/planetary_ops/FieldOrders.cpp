#include "rules/planetary_ops/FieldOrders.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/planetary_ops/FieldCombat.h"
#include "rules/planetary_ops/FieldEconomy.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/WorldKinds.h"
#include "rules/planetary_ops/Worlds.h"

#include <algorithm>

namespace FieldOrders {

namespace {

constexpr float NOTE_TIME = 3.3f, USUAL_TAP = 0.055f, WIDEST_TAP = 0.2f;
constexpr float NEAR_SITE = 0.13f, NEAR_WORKSHOP = 0.09f;
constexpr Vec2 SITE_EDGE = {-0.048f, 0.035f};          // where the engineer stands
constexpr Vec2 BEFORE_BASE = {0.16f, -0.07f}, BEFORE_GATE = {-0.11f, 0.06f}, BEFORE_RELAY = {-0.035f, 0.04f};
constexpr float MEET_RAIDER = 0.32f, MEET_RAID = 0.28f;   // how far along its way

bool leads_reserve(const Field& f) { return f.selection == Unit::Reserve && f.reserve_ready; }

void move_escort(Field& f, Vec2 to) { (leads_reserve(f) ? f.reserve_target : f.guard_target) = to; }

void confirm_route(Field& f) {
    f.feedback("nav-lock");
    f.voice({"surface_route_confirmed", 20, "surface_order"});
}


bool mine(Field& f) {
    if (f.mining) return false;
    f.mining = true;
    f.voice({"surface_harvester_rolling", 25, "surface_order"});
    return true;
}

bool halt(Field& f) {
    if (f.selection == Unit::Harvester && f.mining) f.mining = false;
    else if (f.selection == Unit::Guard) f.guard_target = f.guard;
    else if (leads_reserve(f)) f.reserve_target = f.reserve;
    else return false;
    note(f, "halted");
    return true;
}

bool reserve_deuterium(Field& f) {
    if (f.dossier.won || f.reserved_d2 >= Worlds::VESSA_RESERVE_LIMIT) return false;
    f.reserve_d2_mode = !f.reserve_d2_mode;
    note(f, f.reserve_d2_mode ? "reserve_on" : "reserve_none");
    return true;
}

bool build(Field& f, Building building) {
    if (build_state(f, building) != State::Ready) return false;
    const Plan& plan = *plan_of(building);
    f.balance -= plan.price;
    f.job = building;
    f.job_progress = 0;
    f.drone_site = plan.site;
    f.engineer_target = f.drone_site + SITE_EDGE;
    f.drone_state = Drones::Outbound;
    f.drone_trip = f.construction_site_prep = 0;
    f.feedback("drone-launch");
    return true;
}

bool train(Field& f, Vehicle role) {
    if (train_state(f, role) != State::Ready) return false;
    f.balance -= design_of(role).price;
    f.reserve_role = role;
    f.training = true;
    f.training_progress = 0;
    return true;
}

bool intercept(Field& f) {
    if (f.hostiles.empty() && !f.raid_announced) return false;
    if (f.hostiles.empty()) {
        move_escort(f, f.raid_origin().lerp(f.raid_target(), MEET_RAID));
        return true;
    }
    auto time_left = [&](const Field::Hostile& raider) {
        return raider.pos.distance(f.target_of(raider.kind)) / FieldCombat::raid_speed(raider.kind);
    };
    auto sooner = [&](const Field::Hostile& a, const Field::Hostile& b) { return time_left(a) < time_left(b); };
    const Field::Hostile& next = *std::min_element(f.hostiles.begin(), f.hostiles.end(), sooner);
    move_escort(f, next.pos.lerp(f.target_of(next.kind), MEET_RAIDER));
    return true;
}

bool secure(Field& f) {
    move_escort(f, f.mission == Mission::Siege ? Field::GATE + BEFORE_GATE : Field::RELAY + BEFORE_RELAY);
    return true;
}

// Hires the specialist, then chooses it, then has it do what only it can.
bool special(Field& f) {
    if (!f.specialist_hired) {
        if (f.balance < specialist_price(f)) return false;
        f.balance -= specialist_price(f);
        f.specialist_hired = true;
        f.selection = Unit::Specialist;
    } else if (f.selection != Unit::Specialist) {
        f.selection = Unit::Specialist;
    } else {
        if (!can_use_special(f)) return false;
        f.specialist_task = Errand::Approach;
        f.specialist_target = WorldKinds::of(f.biome).place;
    }
    return true;
}

// First against the convoy, then against what it supplies.
bool act_on_supply(Field& f) {
    if (!f.supply) return false;
    move_escort(f, f.supply->convoy_runs() ? SupplyLane::PAD : SupplyLane::NODE);
    confirm_route(f);
    return true;
}

bool carry_out(Field& f, const Text& kind) {
    if (kind == "mine") return mine(f);
    if (kind == "halt") return halt(f);
    if (kind == "reserve_d2") return reserve_deuterium(f);
    if (kind == "special") return special(f);
    if (kind == "intercept") return intercept(f);
    if (kind == "secure") return secure(f);
    if (kind == "defend") return move_escort(f, Field::BASE + BEFORE_BASE), true;
    if (kind == "train") return train(f, Vehicle::Standard);
    for (const Design& design : VEHICLES) if (kind == "train_" + word_of(design.role)) return train(f, design.role);
    return build(f, named(kind, Building::None));
}


// Of ours, or the rival's collector where it is or was seen last.
std::optional<Unit> unit_at(const Field& f, Vec2 at, float radius) {
    const std::pair<Unit, Vec2> units[] = {{Unit::Harvester, f.carrier}, {Unit::Engineer, f.engineer}, {Unit::Guard, f.guard},
                                           {Unit::Specialist, f.specialist}, {Unit::Reserve, f.reserve}};
    std::optional<Unit> found;
    for (auto [unit, place] : units) {
        const float distance = place.distance(at);
        if (f.here(unit) && distance < radius) found = unit, radius = distance;
    }
    if (found || !f.supply) return found;

    const SupplyLane& lane = *f.supply;
    const bool known = lane.seen_now || lane.last_seen.x >= 0;
    if (known && (lane.seen_now ? lane.pos : lane.last_seen).distance(at) < radius) found = Unit::Rival;
    return found;
}

Catalogue send_engineer(Field& f, Vec2 to) {
    if (to.distance(Field::RELAY) <= NEAR_SITE) return {Catalogue::Structures, "relay"};
    if (to.distance(Field::TURRET) <= NEAR_SITE) return {Catalogue::Structures, "turret"};
    if (to.distance(Field::WORKSHOP) <= NEAR_WORKSHOP && f.workshop_done) return {Catalogue::Vehicles, ""};
    if (to.distance(Field::WORKSHOP) <= NEAR_WORKSHOP) return {Catalogue::Structures, "workshop"};
    if (f.job != Building::None) return {};
    f.engineer_target = to;
    f.feedback("order");
    return {};
}

bool needs_relay(const Field& f) { return FieldSim::goal_of(f.mission).seconds > 0; }

}


const Plan* plan_of(Building building) {
    for (const Plan& plan : STRUCTURES) if (plan.building == building) return &plan;
    return nullptr;
}

State build_state(const Field& f, Building building) {
    const Plan* plan = plan_of(building);
    if (!plan) return State::Unavailable;
    if (f.stands(building)) return State::Built;
    if (f.job == building) return State::Building;
    if (f.drone_state != Drones::Docked || f.job != Building::None) return State::Busy;
    return f.balance < plan->price ? State::Short : State::Ready;
}

State train_state(const Field& f, Vehicle role) {
    const bool known = std::find(f.army_units.begin(), f.army_units.end(), role) != f.army_units.end();
    if (!f.workshop_done || !known) return State::Unavailable;
    if (f.reserve_ready) return State::Built;
    if (f.training) return f.reserve_role == role ? State::Building : State::Busy;
    return f.balance < design_of(role).price ? State::Short : State::Ready;
}

std::vector<Offer> offers(const Field& f, bool vehicles) {
    std::vector<Offer> all;
    auto add = [&](const Text& id, State state, int price, float seconds) { all.push_back({id, state, price, int(std::ceil(seconds))}); };
    if (vehicles)
        for (const Design& design : VEHICLES)
            add(word_of(design.role), train_state(f, design.role), design.price, Field::TRAIN_TIME / f.army_bonuses.assembly);
    else
        for (const Plan& plan : STRUCTURES)
            add(word_of(plan.building), build_state(f, plan.building), plan.price, plan.seconds / FieldEconomy::construction_rate(f));
    return all;
}

int specialist_price(const Field& f) { return f.dossier.trophy_held ? 4 : 8; }

bool can_use_special(const Field& f) {
    return f.specialist_hired && f.specialist_task == Errand::None && f.ability_cooldown <= 0 && !f.crossing && !f.beacon;
}

bool lacks_work(const Field& f, Unit unit) {
    if (unit == Unit::Harvester) return !f.mining;
    if (unit != Unit::Engineer) return false;
    if (needs_relay(f)) return build_state(f, Building::Relay) == State::Ready;
    return f.structures < FieldSim::goal_of(f.mission).structures && build_state(f, Building::Turret) == State::Ready;
}


bool select(Field& f, Unit unit) {
    if (f.ended || f.paused || !f.here(unit)) return false;
    f.selection = unit;
    return true;
}

bool order(Field& f, const Text& kind) {
    if (f.paused || f.ended) return false;
    if (kind == "supply_act") return act_on_supply(f);
    if (!carry_out(f, kind)) return false;
    f.feedback("order");
    return true;
}

Catalogue map_order(Field& f, const Tap& tap) {
    if (f.catalogue_open || f.paused || f.ended) return {};
    if (!tap.command_only) {
        const float radius = std::max(tap.radius.x, tap.radius.y);
        const std::optional<Unit> unit = unit_at(f, tap.at, radius > 0 && radius <= WIDEST_TAP ? radius : USUAL_TAP);
        if (unit) return select(f, *unit), Catalogue{};
        if (tap.inspect_only || !tap.touch) return {};
    }

    if (f.selection == Unit::Engineer) return send_engineer(f, tap.at);
    if (f.selection == Unit::Harvester) {
        order(f, "mine");
    } else if (f.selection == Unit::Specialist) {
        if (f.specialist_task != Errand::None) return {};
        f.specialist_target = tap.at;
        f.feedback("order");
    } else if (f.selection == Unit::Guard || f.selection == Unit::Reserve) {
        move_escort(f, tap.at);
        confirm_route(f);
    }
    return {};
}

bool can_open_catalogue(const Field& f) { return !f.paused && !f.ended && !f.catalogue_open && f.selection == Unit::Engineer; }

Text first_choice(const Field& f, bool vehicles) {
    if (vehicles) {
        if (f.training || f.reserve_ready) return word_of(f.reserve_role);
        return word_of(f.army_units.empty() ? Vehicle::Scout : f.army_units.front());
    }
    if (f.job != Building::None) return word_of(f.job);
    return needs_relay(f) && !f.relay_done ? "relay" : "turret";
}


void note(Field& f, const char* text) {
    f.note = text;
    f.note_ttl = NOTE_TIME;
}

void toggle_pause(Field& f) {
    if (f.ended) return;
    f.paused = !f.paused;
    f.evacuating = false;
}

void evacuate(Field& f) {
    if (f.evacuating) FieldSim::end(f, Outcome::Evacuated);
    else request_evacuation(f);
}

void request_evacuation(Field& f) {
    if (f.ended) return;
    f.evacuating = f.paused = true;
}

}
