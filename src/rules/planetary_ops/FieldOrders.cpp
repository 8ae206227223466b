#include "rules/planetary_ops/FieldOrders.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/planetary_ops/FieldCombat.h"
#include "rules/planetary_ops/FieldEconomy.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/planetary_ops/Worlds.h"

#include <algorithm>

namespace FieldOrders {

namespace {

constexpr float NOTE_TIME = 3.3f, USUAL_TAP = 0.055f, WIDEST_TAP = 0.2f;
constexpr float NEAR_SITE = 0.13f, NEAR_WORKSHOP = 0.09f;
constexpr Vec2 SITE_EDGE = {-0.048f, 0.035f};          // where the engineer stands
constexpr Vec2 BEFORE_BASE = {0.16f, -0.07f}, BEFORE_GATE = {-0.11f, 0.06f}, BEFORE_RELAY = {-0.035f, 0.04f};
constexpr float MEET_RAIDER = 0.32f, MEET_RAID = 0.28f;   // how far along its way

template <class Row, size_t count> const Row* find(const std::array<Row, count>& rows, const Text& id) {
    const auto row = std::find_if(rows.begin(), rows.end(), [&](const Row& row) { return id == row.id; });
    return row == rows.end() ? nullptr : &*row;
}

bool leads_reserve(const Field& f) { return f.selection == "reserve" && f.reserve_ready; }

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
    if (f.selection == "harvester" && f.mining) f.mining = false;
    else if (f.selection == "guard") f.guard_target = f.guard;
    else if (leads_reserve(f)) f.reserve_target = f.reserve;
    else return false;
    note(f, "halted");
    return true;
}

bool reserve_deuterium(Field& f) {
    if (f.won || f.reserved_d2 >= int(Worlds::VESSA_RESERVE_LIMIT)) return false;
    f.reserve_d2_mode = !f.reserve_d2_mode;
    note(f, f.reserve_d2_mode ? "reserve_on" : "reserve_none");
    return true;
}

bool build(Field& f, const Text& id) {
    if (build_state(f, id) != "ready") return false;
    f.balance -= price(id);
    f.job = id;
    f.job_progress = 0;
    f.drone_site = structure(id)->site;
    f.engineer_target = f.drone_site + SITE_EDGE;
    f.drone_state = "outbound";
    f.drone_trip = f.construction_site_prep = 0;
    f.feedback("drone-launch");
    return true;
}

bool train(Field& f, const Text& role) {
    if (train_state(f, role) != "ready") return false;
    f.balance -= price(role);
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
    auto time_left = [&](const Field::Hostile& raider) { return raider.pos.distance(f.target_of(raider.kind)) / FieldCombat::raid_speed(raider.kind); };
    const Field::Hostile& next = *std::min_element(f.hostiles.begin(), f.hostiles.end(), [&](const Field::Hostile& a, const Field::Hostile& b) { return time_left(a) < time_left(b); });
    move_escort(f, next.pos.lerp(f.target_of(next.kind), MEET_RAIDER));
    return true;
}

bool secure(Field& f) {
    move_escort(f, f.mission == "siege" ? Field::GATE + BEFORE_GATE : Field::RELAY + BEFORE_RELAY);
    return true;
}

// Hires the specialist, then chooses it, then has it do what only it can.
bool special(Field& f) {
    if (!f.specialist_hired) {
        if (f.balance < specialist_price(f)) return false;
        f.balance -= specialist_price(f);
        f.specialist_hired = true;
        f.selection = "specialist";
    } else if (f.selection != "specialist") {
        f.selection = "specialist";
    } else {
        if (!can_use_special(f)) return false;
        f.specialist_task = "approach";
        f.specialist_target = FieldEconomy::ability_point(f);
    }
    return true;
}

// First against the convoy, then against what it supplies.
bool act_on_supply(Field& f) {
    if (!f.supply) return false;
    move_escort(f, f.supply->collector_alive && f.supply->intercepts < 1 ? SupplyLane::PAD : SupplyLane::NODE);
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
    if (kind == "train") return train(f, "standard");
    if (text::starts(kind, "train_")) return train(f, text::cut(kind, 6));
    return build(f, kind);
}


Text unit_at(const Field& f, Vec2 at, float radius) {
    struct Unit { const char* id; Vec2 at; bool here; };
    const Unit units[] = {{"harvester", f.carrier, true}, {"engineer", f.engineer, true}, {"guard", f.guard, true},
                          {"specialist", f.specialist, f.specialist_hired}, {"reserve", f.reserve, f.reserve_ready}};
    Text found;
    for (const Unit& unit : units) {
        const float distance = unit.at.distance(at);
        if (unit.here && distance < radius) found = unit.id, radius = distance;
    }
    if (!found.empty() || !f.supply) return found;

    const SupplyLane& lane = *f.supply;
    const bool known = lane.seen_now || lane.last_seen.x >= 0;
    return known && (lane.seen_now ? lane.pos : lane.last_seen).distance(at) < radius ? "rival" : "";
}

Catalogue send_engineer(Field& f, Vec2 to) {
    if (to.distance(Field::RELAY) <= NEAR_SITE) return {"build", "relay"};
    if (to.distance(Field::TURRET) <= NEAR_SITE) return {"build", "turret"};
    if (to.distance(Field::WORKSHOP) <= NEAR_WORKSHOP) return f.workshop_done ? Catalogue{"vehicles", ""} : Catalogue{"build", "workshop"};
    if (!f.job.empty()) return {};
    f.engineer_target = to;
    f.feedback("order");
    return {};
}

}


const Structure* structure(const Text& id) { return find(STRUCTURES, id); }

const Vehicle* vehicle(const Text& role) { return find(VEHICLES, role); }

const Vehicle& vehicle_of(const Text& role) {
    const Vehicle* known = vehicle(role);
    return known ? *known : *vehicle("standard");
}

Text build_state(const Field& f, const Text& id) {
    if (!structure(id)) return "unavailable";
    if (f.stands(id)) return "built";
    if (f.job == id) return "building";
    if (f.drone_state != "docked" || !f.job.empty()) return "busy";
    return f.balance < price(id) ? "short" : "ready";
}

Text train_state(const Field& f, const Text& role) {
    const bool known = vehicle(role) && std::find(f.army_units.begin(), f.army_units.end(), role) != f.army_units.end();
    if (!f.workshop_done || !known) return "unavailable";
    if (f.reserve_ready) return "built";
    if (f.training) return f.reserve_role == role ? "building" : "busy";
    return f.balance < price(role) ? "short" : "ready";
}

int price(const Text& id) {
    if (const Structure* known = structure(id)) return known->price;
    const Vehicle* known = vehicle(id);
    return known ? known->price : 0;
}

int seconds(const Field& f, const Text& id) {
    const Structure* known = structure(id);
    return int(std::ceil(known ? known->seconds / FieldEconomy::construction_rate(f) : Field::TRAIN_TIME / f.army_bonuses.assembly));
}

int specialist_price(const Field& f) { return f.trophy ? 4 : 8; }

bool can_use_special(const Field& f) {
    return f.specialist_hired && f.specialist_task.empty() && f.ability_cooldown <= 0 && !f.crossing && !f.beacon;
}


bool select(Field& f, const Text& unit) {
    if (f.ended || f.paused) return false;
    if ((unit == "reserve" && !f.reserve_ready) || (unit == "specialist" && !f.specialist_hired)) return false;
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
        const Text unit = unit_at(f, tap.at, radius > 0 && radius <= WIDEST_TAP ? radius : USUAL_TAP);
        if (!unit.empty()) return select(f, unit), Catalogue{};
        if (tap.inspect_only || !tap.touch) return {};
    }

    if (f.selection == "engineer") return send_engineer(f, tap.at);
    if (f.selection == "harvester") {
        order(f, "mine");
    } else if (f.selection == "specialist") {
        if (!f.specialist_task.empty()) return {};
        f.specialist_target = tap.at;
        f.feedback("order");
    } else if (f.selection == "guard" || f.selection == "reserve") {
        move_escort(f, tap.at);
        confirm_route(f);
    }
    return {};
}

bool can_open_catalogue(const Field& f) { return !f.paused && !f.ended && !f.catalogue_open && f.selection == "engineer"; }

Text first_choice(const Field& f, bool vehicles) {
    if (vehicles) {
        if (f.training || f.reserve_ready) return f.reserve_role;
        return f.army_units.empty() ? Text("scout") : f.army_units.front();
    }
    if (structure(f.job)) return f.job;
    return FieldSim::goal_of(f.mission).seconds > 0 && !f.relay_done ? "relay" : "turret";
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
    if (f.evacuating) FieldSim::end(f, "evacuated");
    else request_evacuation(f);
}

void request_evacuation(Field& f) {
    if (f.ended) return;
    f.evacuating = f.paused = true;
}

}
