// What stations there are, where they may stand, what they cost, and building them.
#include "rules/space/StationLogic.h"

#include "base/digest.h"
#include "base/numbers.h"
#include "base/steady.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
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


Type read_type(const Record& row) {
    const Record effect = row.record("effect");
    const Text id = row.text("id");
    return {.id = id, .name_key = row.text("name_key", id), .target = row.text("target"), .own = !row.has("handler"),
            .max_level = row.whole("max_level", 1), .most = row.text("limit") == "system" ? row.whole("limit_n", 1) : 0,
            .cost = row.record("cost"), .extra = row.record("extra"), .seconds = row.real("time"),
            .ship_discount = effect.real("ship_discount", 0.1), .harvest = effect.real("harvest", 0.2),
            .tritium = effect.real("tritium", 0.02), .xenon = effect.real("xenon", 0.03),
            .harvesters = effect.whole("extra_harvesters", 1), .giant_level = effect.whole("giant_level", 3)};
}


struct Types {
    std::vector<Type> stations;
    Type ring;
};

Digest<Types> types(document, [](const Record& content) {
    const Record space = content.record("space");
    Types known{{}, read_type(space.record("halfring"))};
    for (Record row : space.list("stations")) known.stations.push_back(read_type(row));
    return known;
});


void finish(const Orders::Done& done) {
    Station station = done.order.record();
    complete_level(station);
    if (!station.has("tick_at")) station.set("tick_at", Clock::base_seconds());
    Sim::log_event("log.space_built", {{"name_tr", def(station.id()).name_key}, {"level", station.level()},
                                       {"system", SystemGen::ensure(system_index(done.at[0])).name()}});
    Sim::state_changed("space");
}

const Orders crews({KIND}, "space.st.*.*.task", finish);


bool may_stand(const Type& type, Place at) {
    const Body body = SystemGen::body(at);
    if (body.empty() || body.devoured()) return false;
    if (type.target == "belt_or_giant") return body.is_belt() || is_giant(at);
    return type.target == "colony" && (!ColonyLogic::get_colony(at).empty() || !entry(at, type.id).empty());
}

std::vector<Station> all_of(int64_t system, const Text& id) {
    std::vector<Station> found;
    for (auto [key, station] : section().record("st").record(text::number(system)))
        if (Station(station).id() == id) found.push_back(station);
    return found;
}

}


Catalogue& catalogue() { return document; }


Record config() { return document.get(); }


double meta(const Text& name, double fallback) { return config().record("meta").real(name, fallback); }


int64_t min_cc() { return int64_t(meta("min_cc", 3)); }


const std::vector<Type>& stations() { return types().stations; }


List own_ids() {
    List ids;
    for (const Type& type : stations())
        if (type.own) ids.append(type.id);
    return ids;
}


const Type& def(const Text& id) {
    static const Type none;
    for (const Type& type : stations())
        if (type.id == id) return type;
    return types().ring.id == id ? types().ring : none;
}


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


Station entry(Place at, const Text& id) { return section().record("st").record(text::number(at.system)).record(uid(id, at.body)); }


int64_t level(Place at, const Text& id) {
    if (id == COLLECTOR) return StarLogic::level(at.system);
    if (id == HalfRingLogic::ID) return HalfRingLogic::level(at.system);
    if (at.body >= 0) return entry(at, id).level();

    int64_t best = 0;
    for (const Station& station : all_of(at.system, id)) best = std::max(best, station.level());
    return best;
}


std::vector<Station> built(int64_t system, const Text& id) {
    std::vector<Station> found = all_of(system, id);
    std::erase_if(found, [](const Station& station) { return station.level() < 1; });
    return found;
}


int64_t count(int64_t system) {
    int64_t count = 0;
    for (const Type& type : stations()) count += int64_t(built(system, type.id).size());
    return count;
}


void complete_level(Record built) {
    const int64_t level = std::max(built.whole("target"), built.whole("level") + 1);
    built.set("target", 0);
    built.set("level", level);
}


// --- places

bool vessa_here(int64_t system) { return Sim::started() && GalaxyLogic::current_index() == system; }


Places colonies_in(int64_t system) {
    Places found;
    for (Place at : ColonyLogic::keys())
        if (at.system == system) found.push_back(at);
    return found;
}


int64_t best_cc(int64_t system) {
    int64_t best = 0;
    for (Place at : colonies_in(system)) best = std::max(best, ColonyLogic::cc_level(at));
    return best;
}


bool is_giant(Place at) { return SurveyBenefit::kind(at) == SurveyBenefit::Kind::Gas; }


std::vector<Place> targets(int64_t system, const Text& id) {
    std::vector<Place> found;
    const int64_t bodies = int64_t(SystemGen::ensure(system).bodies().size());
    for (int64_t body = 0; body < bodies; ++body)
        if (may_stand(def(id), {system, body})) found.push_back({system, body});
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


Record cost_at(const Text& id, int64_t lvl, int64_t system) {
    Record cost = scaled_cost(def(id).cost, lvl);
    for (auto [resource, amount] : def(id).extra.record(text::number(lvl))) cost.add(resource, amount);
    return system < 0 ? cost : discounted(cost, ColonyLogic::space_discount(system));
}


double time_mult(int64_t system) {
    return PowerLogic::mult(PowerLogic::Build) * (1 - ColonyLogic::space_discount(system)) *
           StarInfluence::colony_mult(system, StarInfluence::Build) * std::max(LEAST_HASTE, ShopLogic::speed_factor(SPEED_KIND));
}


double time_at(const Text& id, int64_t lvl, Place at) {
    return scaled_time(def(id).seconds, lvl) * (at.system < 0 ? 1 : time_mult(at.system)) *
           SurveyBenefit::factor(at, SurveyBenefit::Kind::Gas);
}


// --- building

Text check_build(Place at, const Text& id) {
    const Type& type = def(id);
    if (!Sim::started()) return "no_game";
    if (type.empty()) return "unknown";
    if (id == COLLECTOR) return StarLogic::check_build(at.system);
    if (id == HalfRingLogic::ID) return HalfRingLogic::check_build(at.system);

    if (!ResearchLogic::unlocked_building(id)) return "tech";
    if (!vessa_here(at.system)) return "vessa";
    if (best_cc(at.system) < min_cc()) return "colony";
    if (!may_stand(type, at)) return "body";

    const Station there = entry(at, id);
    if (there.empty() && type.most > 0 && int64_t(all_of(at.system, id).size()) >= type.most) return "limit";
    if (there.task() > 0) return "building";
    if (there.level() >= type.max_level) return "max";
    return Sim::can_afford(cost_at(id, there.level() + 1, at.system)) ? "" : "resources";
}


Clock::Task start_build(Place at, const Text& id) {
    if (id == COLLECTOR) return StarLogic::start_build(at.system);
    if (id == HalfRingLogic::ID) return HalfRingLogic::start_build(at.system);
    if (!check_build(at, id).empty()) return {};

    const int64_t next = entry(at, id).level() + 1;
    if (!Sim::spend(cost_at(id, next, at.system))) return {};
    Record station = entries(at.system).ensure_record(uid(id, at.body));
    if (station.empty()) {
        station.set("id", id);
        station.set("body", at.body);
        station.set("level", 0);
    }
    const Record payload = {{"system", at.system}, {"id", id}, {"body", at.body}, {"level", next}};
    Clock::Task task = crews.begin({KIND, time_at(id, next, at), payload}, Record{{"task", 0}, {"target", next}},
                              {text::number(at.system), uid(id, at.body)});
    Sim::state_changed("space");
    return task;
}


Clock::Task active_task(Place at, const Text& id) {
    if (id == COLLECTOR) return StarLogic::active_task(at.system);
    if (id == HalfRingLogic::ID) return HalfRingLogic::active_task(at.system);
    return crews.running({text::number(at.system), uid(id, at.body)});
}

}
