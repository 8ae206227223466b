#include "rules/system/PlanetRenewLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/orbital/OrbitalLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"

#include <algorithm>

namespace PlanetRenewLogic {

namespace {

constexpr double NEVER = 1e9;
constexpr double HOUR = 3600;

Record settings() { return ColonyLogic::dep_cfg().record("renew"); }

double now() { return Clock::base_seconds(); }

// Solid, not fit for people, and nobody's machine: such worlds are renewed, and such they become.
bool is_kind_renewed(const Text& id) {
    Data::Entry entry = Data::get_entry(id);
    const Family type = entry.family();
    return id != "b_machine" && (type == Family::Terrestrial || type == Family::Dwarf) &&
           entry.habitability() < ColonyLogic::EARTHLIKE_MIN;
}

Random generator(const char* salt, Place at, int64_t era) {
    return Random(fmt("renew:%s:%d:%d:%d:%d", salt, Sim::seed(), at.system, at.body, era));
}

void add_all(Record refund, const Record& cost) {
    for (auto [resource, amount] : cost) refund.add(resource, amount);
}

Record part_of(const Record& cost, double share) {
    Record part;
    for (auto [resource, amount] : cost) part.set(resource, to_whole(amount.real() * share));
    return part;
}


double cool_seconds() { return settings().real("cool_hours", 12) * HOUR; }

void impact(Body body, Place at) {
    Record renew = renew_of(body);
    renew.set("phase", PHASE_HOT);
    Record refund = evacuate(at.key());
    renew.set("refund", refund);
    Sim::log_event("log.renew.impact",
                   {{"planet", body.name()}, {"hours", nearest_whole(cool_seconds() / HOUR)}});
    if (!refund.empty()) Sim::log_event("log.renew.evacuated", {{"planet", body.name()}});
    Sim::state_changed("systems");
}

// Another world, with fresh looks and fresh deposits.
void rebirth(Body body, Place at) {
    Record renew = renew_of(body);
    int64_t era = renew.whole("era", body.whole("renew_era") + 1);
    Text id = renew.text("to");
    if (!Data::has_entry(id)) id = pick_new_type(at, era - 1);

    Random rng = generator("radius", at, era);
    body.set("id", id);
    body.set("renew_era", era);
    body.set("radius_rel", SystemGen::radius_for(rng, id));
    for (const char* old : {"renew", "texture_id", "tex", "tex_p"}) body.erase(old);
    OrbitalLogic::renew_deposits(at.key());
    Sim::log_event("log.renew.reborn", {{"planet", body.name()}, {"type_tr", "cat." + id}});
    Sim::state_changed("systems");
}

// A colony that has dug through its last layer calls for a comet.
void renew_exhausted() {
    for (auto [key, ignored] : ColonyLogic::colonies()) {
        ColonyLogic::scan_finish_due(key);
        Record colony = ColonyLogic::get_colony(key);
        int64_t layers = ColonyLogic::layers_total(key);
        if (colony.empty() || layers <= 0 || colony.whole("layer", 1) < layers || !ColonyLogic::layer_exhausted(key))
            continue;
        start_impact({colony.whole("system"), colony.whole("body_index")});
    }
}

void advance_renewals() {
    for (auto [key, system] : Sim::state().record("systems")) {
        int64_t number = -1;
        List bodies = system.record().list("bodies");
        if (!text::read_whole(key, number)) continue;
        for (int64_t i = 0; i < int64_t(bodies.size()); ++i) {
            Record body = bodies.at(i);
            if (!body.has("renew")) continue;
            if (is_incoming(body) && now() >= renew_of(body).real("hit_at")) impact(body, {number, i});
            if (is_hot(body) && now() >= renew_of(body).real("cool_at")) rebirth(body, {number, i});
        }
    }
}

double hit_delay(Place at, int64_t era) {
    int64_t least = settings().whole("impact_min", 90), most = std::max(settings().whole("impact_max", 240), least);
    return double(generator("hit", at, era).whole(least, most));
}

}


Record renew_of(const Body& body) { return body.record("renew"); }

bool is_renewing(const Body& body) { return !renew_of(body).empty(); }

bool is_hot(const Body& body) { return renew_of(body).text("phase") == PHASE_HOT; }

bool is_incoming(const Body& body) { return renew_of(body).text("phase") == PHASE_INCOMING; }

Text visual_id(const Body& body) { return is_hot(body) ? Text(HOT_VISUAL_ID) : body.id(); }

double cool_left(const Body& body) {
    return is_hot(body) ? std::max(renew_of(body).real("cool_at") - now(), 0.0) : 0;
}

double incoming_progress(const Body& body) {
    Record renew = renew_of(body);
    if (renew.empty()) return 0;
    if (is_hot(body)) return 1;
    double flight = std::max(renew.real("hit_at") - renew.real("t0"), 0.001);
    return clamp((now() - renew.real("t0")) / flight, 0.0, 1.0);
}

double since_hit(const Body& body) {
    return is_hot(body) ? std::max(now() - renew_of(body).real("hit_at"), 0.0) : NEVER;
}


bool eligible(Place at) {
    Body body = SystemGen::body(at);
    return !body.empty() && !body.devoured() && body.is_planet() &&
           !body.has("texture_id") && is_kind_renewed(body.id()) && !is_renewing(body);
}

List zone_pool(Place at) {
    double au = SystemGen::body(at).orbit_au();
    double light = SystemGen::ensure(at.system).star().light(1);
    std::vector<Text> ids;
    for (const Weight& kind : SystemGen::worlds_at(au / std::sqrt(std::max(light, 0.0001))))
        if (is_kind_renewed(kind.id)) ids.push_back(kind.id);
    std::sort(ids.begin(), ids.end());

    List pool;
    for (const Text& id : ids) pool.append(id);
    return pool;
}

Text pick_new_type(Place at, int64_t era) {
    Body body = SystemGen::body(at);
    Text old = renew_of(body).text("from", body.id());
    List pool = zone_pool(at);
    pool.remove(old);
    if (pool.empty()) return old;

    Random rng = generator("type", at, era);
    return pool.at(rng.whole(0, int64_t(pool.size()) - 1));
}


bool start_impact(Place at) {
    if (!Sim::started() || !eligible(at)) return false;

    Body body = SystemGen::body(at);
    int64_t era = body.whole("renew_era");
    double delay = hit_delay(at, era);
    body.set("renew", Record{{"phase", PHASE_INCOMING},
                             {"t0", now()},
                             {"hit_at", now() + delay},
                             {"cool_at", now() + delay + cool_seconds()},
                             {"era", era + 1},
                             {"from", body.id()},
                             {"to", pick_new_type(at, era)}});
    int64_t minutes = std::max<int64_t>(nearest_whole(delay / 60), 1);
    Sim::log_event("log.renew.comet", {{"planet", body.name()}, {"min", minutes}});
    Sim::state_changed("systems");
    return true;
}

// Buildings give back a part of their price, those under way all of it.
Record evacuate(const Text& key) {
    Record colony = ColonyLogic::get_colony(key), refund;
    if (colony.empty()) return refund;

    ColonyLogic::advance(key);
    double share = clamp(settings().real("refund", 0.5), 0.0, 1.0);
    for (auto [cell, built] : colony.record("cells")) {
        Record building = built;
        if (building.has("part_of") || building.text("module").empty()) continue;
        add_all(refund, part_of(ColonyLogic::cost_at(building.text("module"), building.whole("level", 1)), share));
    }
    for (auto [id, waiting] : colony.record("pending")) {
        Record work = waiting;
        Text module = work.text("module");
        Clock::cancel_task(work.whole("task"));
        add_all(refund, work.flag("upgrade") ? ColonyLogic::cost_at(module, work.whole("level", 1))
                                             : ColonyLogic::build_cost(module));
    }
    for (auto [resource, amount] : refund)
        if (amount.real() > 0) Sim::add_resource(resource, amount.real());
    ColonyLogic::colonies().erase(key);
    Sim::state_changed("colonies");
    return refund;
}

void process() {
    if (!Sim::started() || Sim::state().empty()) return;
    renew_exhausted();
    advance_renewals();
}


void debug_force(Place at, const Text& phase, double fraction) {
    Body body = SystemGen::body(at);
    if (body.missing()) return;

    int64_t era = body.whole("renew_era");
    double delay = hit_delay(at, era), passed = fraction * (phase == PHASE_HOT ? cool_seconds() : delay);
    double hit_at = phase == PHASE_HOT ? now() - passed : now() - passed + delay;
    body.set("renew", Record{{"phase", phase},
                             {"t0", hit_at - delay},
                             {"hit_at", hit_at},
                             {"cool_at", hit_at + cool_seconds()},
                             {"era", era + 1},
                             {"from", body.id()},
                             {"to", pick_new_type(at, era)}});
    Sim::state_changed("systems");
}

}
