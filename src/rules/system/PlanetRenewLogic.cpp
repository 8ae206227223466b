#include "rules/system/PlanetRenewLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/daily/DailyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/planetary_ops/Sortie.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"

#include <algorithm>

namespace PlanetRenewLogic {

namespace {

constexpr double NEVER = 1e9;

Record settings() { return ColonyLogic::dep_cfg().record("renew"); }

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


double cool_seconds() { return settings().real("cool_hours", 12) * HOUR; }

void impact(Body body, Place at) {
    Renewal renew = renew_of(body);
    renew.set("phase", "hot");
    Record refund = evacuate(at);
    renew.set("refund", refund);
    if (const int64_t hours = Clock::left_until(renew.cool_at(), HOUR))
        Sim::log_event("log.renew.impact", {{"planet", body.name()}, {"hours", hours}});
    if (!refund.empty()) Sim::log_event("log.renew.evacuated", {{"planet", body.name()}});
    Sim::state_changed("systems");
}

// Another world, with fresh looks and fresh deposits.
void rebirth(Body body, Place at) {
    const Renewal renew = renew_of(body);
    const int64_t era = renew.whole("era", PlanetRenewLogic::era(body) + 1);
    Text id = renew.text("to");
    if (!Data::has_entry(id)) id = pick_new_type(at, era - 1);

    Random rng = generator("radius", at, era);
    body.set("id", id);
    body.set("renew_era", era);
    body.set("radius_rel", SystemGen::radius_for(rng, id));
    for (const char* old : {"renew", "texture_id", "tex", "tex_p"}) body.erase(old);
    OrbitalLogic::renew_deposits(at);
    Sortie::forget(at);                                // its ground is gone
    Sim::log_event("log.renew.reborn", {{"planet", body.name()}, {"type_tr", "cat." + id}});
    Sim::state_changed("systems");
}

// A colony that has dug through its last layer calls for a comet.
void renew_exhausted() {
    for (auto [key, colony] : ColonyLogic::colonies()) {
        const Place at = Place::of(key);
        const int64_t layers = ColonyLogic::layers_total(at);
        if (layers > 0 && ColonyLogic::layer_of(at) >= layers && ColonyLogic::layer_exhausted(at)) start_impact(at);
    }
}

void advance_renewals() {
    const double now = Clock::base_seconds();
    for (auto [key, system] : Sim::state().record("systems")) {
        Place at = {system_index(key), -1};
        for (Body body : StarSystem(system).bodies()) {
            ++at.body;
            const Renewal renew = renew_of(body);
            if (renew.empty()) continue;
            if (renew.is_incoming() && now >= renew.hit_at()) impact(body, at);
            if (renew.is_hot() && now >= renew.cool_at()) rebirth(body, at);
        }
    }
}

double hit_delay(Place at, int64_t era) {
    int64_t least = settings().whole("impact_min", 90), most = std::max(settings().whole("impact_max", 240), least);
    return double(generator("hit", at, era).whole(least, most));
}

// Returns how long the comet flies.
double begin(Body body, Place at, const Text& phase, double since) {
    const int64_t era = PlanetRenewLogic::era(body);
    const double delay = hit_delay(at, era);
    body.set("renew", Record{{"phase", phase},
                             {"t0", since},
                             {"hit_at", since + delay},
                             {"cool_at", since + delay + cool_seconds()},
                             {"era", era + 1},
                             {"from", body.id()},
                             {"to", pick_new_type(at, era)}});
    return delay;
}

}


double Renewal::incoming_progress() const {
    if (!is_incoming()) return is_hot() ? 1 : 0;
    const double begun = real("t0"), flight = std::max(hit_at() - begun, 0.001);
    return clamp((Clock::base_seconds() - begun) / flight, 0.0, 1.0);
}

double Renewal::since_hit() const { return is_hot() ? std::max(Clock::base_seconds() - hit_at(), 0.0) : NEVER; }

double Renewal::cool_left() const { return is_hot() ? std::max(cool_at() - Clock::base_seconds(), 0.0) : 0; }

Renewal renew_of(const Body& body) { return body.record("renew"); }

bool is_renewing(const Body& body) { return !renew_of(body).empty(); }

int64_t era(const Body& body) { return body.whole("renew_era"); }

Text visual_id(const Body& body) { return renew_of(body).is_hot() ? Text("b_lava") : body.id(); }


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
    const double hit_at = Clock::base_seconds() + begin(body, at, "incoming", Clock::base_seconds());
    if (const int64_t minutes = Clock::left_until(hit_at, MINUTE))
        Sim::log_event("log.renew.comet", {{"planet", body.name()}, {"min", minutes}, {"at", hit_at}});
    Sim::state_changed("systems");
    return true;
}

// Buildings give back a part of their price, those under way all of it.
Record evacuate(Place at) {
    if (ColonyLogic::get_colony(at).empty()) return {};

    ColonyLogic::advance(at);
    const ColonyLogic::Colony colony = ColonyLogic::colony(at);
    const double share = clamp(settings().real("refund", 0.5), 0.0, 1.0);
    Record refund;
    for (const ColonyLogic::Standing& building : colony.buildings)
        for (auto [resource, amount] : building.rising ? Record() : ColonyLogic::cost_at(building.module, building.level))
            refund.add(resource, to_whole(amount.real() * share));
    for (const BuildWork& work : colony.orders) {
        Clock::cancel_task(work.task);
        for (auto [resource, amount] : work.raises ? ColonyLogic::cost_at(work.module, work.level) : ColonyLogic::build_cost(work.module))
            refund.add(resource, amount);
    }
    DailyLogic::outlast([&] {
        for (auto [resource, amount] : refund)
            if (amount.real() > 0) Sim::add_resource(resource, amount.real());
        ColonyLogic::colonies().erase(at.key());
    });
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

    const double delay = hit_delay(at, era(body)), gone = phase == "hot" ? delay + fraction * cool_seconds() : fraction * delay;
    begin(body, at, phase, Clock::base_seconds() - gone);
    Sim::state_changed("systems");
}

}
