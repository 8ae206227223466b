// What stations there are, where they may stand, what they cost, and building them.
#include "rules/space/StationLogic.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/rows.h"
#include "base/steady.h"
#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/places.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/system/SurveyBenefit.h"

namespace StationLogic {

namespace {

Catalogue document("data/space_structures.json");

constexpr const char* COLLECTOR = "sp_solar_collector";   // built and run by StarLogic
constexpr double ROUND_FROM = 25;
constexpr double LEAST_HASTE = 0.7;

// Higher levels need some rare metal for each unit of plain metal.
struct Surcharge {
    int64_t level;
    const char* resource;
    double share;
};
constexpr Surcharge SURCHARGES[] = {
    {3, "titanium", 0.02}, {4, "titanium", 0.02},  {4, "composite", 0.005},
    {5, "tungsten", 0.02}, {5, "composite", 0.01},
};


Record body_of(int64_t system, int64_t body) { return SystemGen::body({system, body}); }


// The stations of a system, without making a place for them.
Record seen(int64_t system) { return section().record("st").record(text::number(system)); }


void finish(const Orders::Done& done) {
    Record entry = done.order;
    const Text id = entry.text("id");
    const int64_t level = std::max(entry.whole("target"), entry.whole("level") + 1);
    entry.set("target", 0);
    entry.set("level", std::max(entry.whole("level"), level));
    if (entry.whole("level") == level && !entry.has("tick_at")) entry.set("tick_at", Clock::base_seconds());

    Sim::log_event("log.space_built", {{"name", tr(def(id).text("name_key", id))}, {"level", level},
                                       {"system", SystemGen::ensure(system_index(done.at[0])).text("name")}});
    Sim::state_changed("space");
}

const Orders crews({KIND}, "space.st.*.*.task", finish);

int64_t cc_at(int64_t system, int64_t body) {
    const Text key = Place{system, body}.key();
    return ColonyLogic::get_colony(key).empty() ? 0 : ColonyLogic::cc_level(key);
}

bool body_ok(int64_t system, const Text& id, int64_t body) {
    Record at = body_of(system, body);
    if (at.empty() || at.flag("devoured")) return false;

    const Text target = def(id).text("target");
    if (target == "belt_or_giant") return is_belt(system, body) || is_giant(system, body);
    return target == "colony" && cc_at(system, body) > 0;
}

}


Catalogue& catalogue() { return document; }


Record config() { return document.get(); }


double meta(const Text& name, double fallback) { return config().record("meta").real(name, fallback); }


List stations() { return config().record("space").list("stations"); }


Record def(const Text& id) {
    Record ring = HalfRingLogic::cfg();
    return ring.text("id", "-") == id ? ring : row_with(id, stations());
}


List own_ids() {
    List ids;
    for (Record station : stations())
        if (!station.has("handler")) ids.append(station.text("id"));
    return ids;
}


int64_t max_level(const Text& id) { return def(id).whole("max_level", 1); }


double eff(int64_t level) { return 1 + meta("eff_step", 0.75) * double(std::max<int64_t>(level, 1) - 1); }


Record section() {
    Record section = Sim::started() ? Sim::state().ensure_record("space") : Record();
    if (section.whole("v") != 1) section.set("v", 1);
    section.ensure_record("st");
    section.ensure_record("ring");
    return section;
}


Record entries(int64_t system) { return section().record("st").ensure_record(text::number(system)); }


Text uid(const Text& id, int64_t body) { return fmt("%s:%d", id, body); }


Record entry(int64_t system, const Text& id, int64_t body) { return seen(system).record(uid(id, body)); }


int64_t level(int64_t system, const Text& id, int64_t body) {
    if (id == COLLECTOR) return StarLogic::level(system);
    if (id == HalfRingLogic::ID) return HalfRingLogic::level(system);
    if (body >= 0) return entry(system, id, body).whole("level");

    int64_t best = 0;
    for (Record station : all_of(system, id)) best = std::max(best, station.whole("level"));
    return best;
}


List built(int64_t system, const Text& id) {
    List found;
    for (Record station : all_of(system, id))
        if (station.whole("level") >= 1) found.append(station);
    return found;
}


List all_of(int64_t system, const Text& id) {
    List found;
    for (auto [key, station] : seen(system))
        if (station.record().text("id") == id) found.append(station);
    return found;
}


// --- places

bool vessa_here(int64_t system) { return Sim::started() && GalaxyLogic::here() == system; }


List colonies_in(int64_t system) {
    List found;
    for (Text key : ColonyLogic::keys())
        if (Place::of(key).system == system) found.append(key);
    return found;
}


int64_t best_cc(int64_t system) {
    int64_t best = 0;
    for (Text key : colonies_in(system)) best = std::max(best, ColonyLogic::cc_level(key));
    return best;
}


bool is_giant(int64_t system, int64_t body) {
    Record at = body_of(system, body);
    const Text kind = at.text("kind", "planet");
    if (at.empty() || kind == "belt" || kind == "moon") return false;

    const Text planet_class = SystemGen::moon_planet_class(at);
    return planet_class == "gas_giant" || planet_class == "hot_jupiter";
}


bool is_belt(int64_t system, int64_t body) { return body_of(system, body).text("kind") == "belt"; }


List targets(int64_t system, const Text& id) {
    List found;
    const int64_t bodies = int64_t(SystemGen::ensure(system).list("bodies").size());
    for (int64_t body = 0; body < bodies; ++body)
        if (body_ok(system, id, body)) found.append(body);
    return found;
}


// --- costs and times

double round5(double amount) { return amount < ROUND_FROM ? nearest(amount) : nearest(amount / 5) * 5; }


Record scaled_cost(const Record& base, int64_t lvl) {
    if (lvl <= 1) return base.copy();

    Record cost;
    const double growth = steady::pow(meta("cost_growth", 1.8), double(lvl - 1));
    for (auto [id, amount] : base)
        if (amount.real() > 0) cost.set(id, round5(amount.real() * growth));

    const double metal = cost.real("metal");
    for (auto& [level, resource, share] : SURCHARGES)
        if (metal > 0 && level == std::min<int64_t>(lvl, 5))
            cost.add(resource, std::max(std::ceil(metal * share - 0.000001), 1.0));
    return cost;
}


Record discounted(const Record& cost, double discount) {
    if (discount <= 0) return cost;

    Record cheaper;
    for (auto [id, amount] : cost) {
        const double price = amount.real() * (1 - discount);
        cheaper.set(id, price >= ROUND_FROM ? round5(price) : std::ceil(price));
    }
    return cheaper;
}


double scaled_time(double t1, int64_t lvl) {
    if (lvl <= 1) return t1;

    const double seconds = t1 * steady::pow(meta("time_growth", 2.5), double(lvl - 1));
    const double floor = config().record("meta").record("time_floor").real(text::number(lvl));
    return seconds < floor ? floor : std::min(seconds, meta("time_cap", 259200));
}


double space_discount(int64_t system) { return clamp(ColonyLogic::space_discount(system), 0.0, 0.5); }


Record cost_at(const Text& id, int64_t lvl, int64_t system) {
    Record station = def(id);
    Record cost = scaled_cost(station.record("cost"), lvl);
    for (auto [resource, amount] : station.record("extra").record(text::number(lvl))) cost.add(resource, amount);
    return system < 0 ? cost : discounted(cost, space_discount(system));
}


double time_mult(int64_t system) {
    return PowerLogic::mult(PowerLogic::Build) * (1 - space_discount(system)) * StarInfluence::colony_mult(system, "build") *
           std::max(LEAST_HASTE, ShopLogic::speed_factor(SPEED_KIND));
}


double time_at(const Text& id, int64_t lvl, int64_t system, int64_t body) {
    return scaled_time(def(id).real("time"), lvl) * (system < 0 ? 1 : time_mult(system)) *
           SurveyBenefit::factor({system, body}, "gas");
}


// --- building

Text check_build(int64_t system, const Text& id, int64_t body) {
    if (!Sim::started()) return "no_game";
    Record station = def(id);
    if (station.empty()) return "unknown";
    if (id == COLLECTOR) return StarLogic::check_build(system);
    if (id == HalfRingLogic::ID) return HalfRingLogic::check_build(system);

    if (!ResearchLogic::unlocked_building(id)) return "tech";
    if (!vessa_here(system)) return "vessa";
    if (double(best_cc(system)) < meta("min_cc", 3)) return "colony";
    if (!body_ok(system, id, body)) return "body";

    Record there = entry(system, id, body);
    const bool one_more = there.empty() && station.text("limit") == "system";
    if (one_more && int64_t(all_of(system, id).size()) >= station.whole("limit_n", 1)) return "limit";
    if (there.whole("task") > 0) return "building";
    if (there.whole("level") >= max_level(id)) return "max";
    return Sim::can_afford(cost_at(id, there.whole("level") + 1, system)) ? "" : "resources";
}


Record start_build(int64_t system, const Text& id, int64_t body) {
    if (id == COLLECTOR) return StarLogic::start_build(system);
    if (id == HalfRingLogic::ID) return HalfRingLogic::start_build(system);
    if (!check_build(system, id, body).empty()) return {};

    const int64_t next = entry(system, id, body).whole("level") + 1;
    if (!Sim::spend(cost_at(id, next, system))) return {};
    Record station = entries(system).ensure_record(uid(id, body));
    if (station.empty()) {
        station.set("id", id);
        station.set("body", body);
        station.set("level", 0);
    }
    Record task = crews.begin({KIND, time_at(id, next, system, body), {{"system", system}, {"id", id}, {"body", body}, {"level", next}}},
                              Record{{"task", 0}, {"target", next}}, {text::number(system), uid(id, body)});
    Sim::state_changed("space");
    return task;
}


Record active_task(int64_t system, const Text& id, int64_t body) {
    if (id == HalfRingLogic::ID) return HalfRingLogic::active_task(system);
    const int64_t task = id == COLLECTOR ? StarLogic::arc(system).whole("pending_task") : entry(system, id, body).whole("task");
    return task > 0 ? Clock::task(task) : Record();
}

}
