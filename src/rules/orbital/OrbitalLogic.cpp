#include "rules/orbital/OrbitalLogic.h"

#include "base/digest.h"
#include "base/numbers.h"
#include "base/random.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/core/settlement.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/ResearchLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>
#include <limits>

namespace OrbitalLogic {

namespace {

Catalogue document("data/orbital_stations.json");

constexpr int64_t MAX_MINUTES = 10080;   // seven days

const Record FRESH = frozen({{"level", 0}, {"build", Record()}, {"tick_at", 0.0}, {"res", Record()}, {"drawn", Record()},
                             {"mined", Record()}, {"synced", false}});


Record cfg() { return document(); }


Level read_level(const Record& row) {
    return {row.record("cost"), row.real("hours", 1) * HOUR, row.real("mult", 1), row.whole("min_vessa", 1)};
}

// Those that can be reached.
Digest<std::vector<Level>> level_table(document, [](const Record& content) {
    const int64_t highest = content.whole("max_level", 3);
    std::vector<Level> levels;
    for (Record row : content.list("levels"))
        if (int64_t(levels.size()) < highest) levels.push_back(read_level(row));
    return levels;
});


Record stations() { return Sim::state().record("orbital").record("st"); }


int64_t resource_research() { return Sim::started() ? Sim::research_level("resources") : 0; }


int64_t gate_of(const Text& group) { return cfg().record("tech_gate").whole(group); }


Record resources_of(const List& groups, bool with_locked) {
    Record found;
    const Record hourly = yields();
    for (Text group : groups) {
        if (!with_locked && resource_research() < gate_of(group)) continue;
        for (Text id : cfg().record("group_resources").list(group))
            if (hourly.has(id) && !found.has(id)) found.set(id, hourly.real(id));
    }
    return found;
}


// What lies there before anybody has dug.
Record untouched(Place at, const Text& res) {
    const double total = is_gas(at) ? cfg().record("gas_reserve").real(res) : ColonyLogic::roll_deposit(at, res);
    return {{"total", total}, {"left", total}};
}


void take(Record deposit, double amount) { deposit.set("left", std::max(deposit.real("left") - amount, 0.0)); }


bool has_colony(Place at) { return !ColonyLogic::get_colony(at).empty(); }


// What the station took before the colony was founded is missing from the colony's deposits; told once.
void sync(Place at, Station station) {
    if (station.synced() || !has_colony(at)) return;

    Record deposits = ColonyLogic::deposits(at);
    for (auto [id, taken] : station.drawn()) {
        Record deposit = deposits.record(id);
        if (!deposit.missing()) take(deposit, taken.real());
    }
    station.set("synced", true);
}


double produce(Place at, Station station, double until) {
    if (station.level() < 1) {
        station.set("tick_at", until);
        return 0;
    }
    const int64_t minutes = settle(station, "tick_at", until, MINUTE, MAX_MINUTES);
    if (minutes == 0) return 0;

    double total = 0;
    const double hours = level_def(station.level()).level_mult * double(minutes) / 60;
    for (auto [id, per_hour] : active_resources(at)) {
        Record reserve = deposit(at, id);
        const double amount = std::min(per_hour.real() * hours, reserve.real("left"));
        const double kept = amount > 0 ? Sim::add_resource(id, amount, true) : 0;
        if (kept <= 0) continue;

        take(reserve, kept);
        if (station.reserves().record(id).same(reserve)) station.drawn().add(id, kept);
        station.record("mined").add(id, kept);
        total += kept;
    }
    return total;
}


double finish_build(Place at, Station station) {
    Record build = station.build();
    const double done_at = build.real("done_at");
    const double produced = produce(at, station, done_at);

    station.set("level", std::max(station.level(), build.whole("to")));
    station.set("build", Record());
    station.set("tick_at", done_at);
    Sim::log_event("log.orbital_built", {{"level", station.level()}, {"body", SystemGen::body(at).name()}});
    Sim::state_changed("orbital");
    return produced;
}


// Whoever builds here again finds what is left, not what there once was.
void leave_deposits(Place at) {
    const Station station = entry(at);
    if (station.drawn().empty()) return;
    Record left;
    for (const char* field : {"res", "drawn", "synced"}) left.set(field, station.get(field));
    section().ensure_record("worked").set(at.key(), left);
}


Record order(int64_t to) {
    const double now = Clock::base_seconds();
    return {{"to", to}, {"start_at", now}, {"done_at", now + level_def(to).build_seconds}};
}

// With their yield an hour.
Record body_resources(Place at) { return resources_of(body_groups(at), true); }

}


// --- the catalogue

Catalogue& catalogue() { return document; }


const std::vector<Level>& levels() { return level_table(); }


int64_t max_level() { return int64_t(levels().size()); }


const Level& level_def(int64_t level) {
    static const Level none;
    return levels().empty() ? none : levels()[size_t(clamp<int64_t>(level, 1, max_level()) - 1)];
}


Record yields() {
    const double research = std::max(1 + ResearchLogic::effect("orbital_mult"), 0.1);
    Record hourly;
    for (auto [id, amount] : cfg().record("yield_per_hour")) hourly.set(id, amount.real() * research);
    return hourly;
}


Record refund_of(int64_t level) {
    Record refund;
    const double share = cfg().real("refund", 0.25);
    for (int64_t i = 1; i <= level; ++i)
        for (auto [id, amount] : level_def(i).cost) refund.add(id, std::floor(amount.real() * share));
    return refund;
}


// --- stations

Record section() {
    Record section = Sim::started() ? Sim::state().ensure_record("orbital") : Record();
    if (!section.has("v")) section.set("v", 1);
    section.ensure_record("st");
    return section;
}


Station entry(Place at) {
    Station station = stations().record(at.key());
    if (!station.missing()) heal(station, FRESH);
    return station;
}


int64_t level(Place at) { return entry(at).level(); }


bool exists(Place at) { return stations().has(at.key()); }


Places keys() {
    Places places;
    for (auto [key, station] : stations()) places.push_back(Place::of(key));
    std::sort(places.begin(), places.end());
    return places;
}


List bodies_in(int64_t system) {
    List bodies;
    for (Place at : keys())
        if (at.system == system) bodies.append(at.body);
    return bodies;
}


int64_t count() { return int64_t(stations().size()); }


static int64_t limit_at(int64_t vessa, int64_t research) {
    Record rule = cfg().record("limit");
    List by_level = rule.list("by_vessa_level");
    const int64_t base = by_level.at(clamp<int64_t>(vessa, 1, int64_t(by_level.size())) - 1).whole(1);
    const int64_t bonus = research / std::max<int64_t>(rule.whole("per_resources", 2), 1);
    return std::min(base + bonus, rule.whole("max", 10));
}

int64_t limit() { return limit_at(Sim::started() ? VessaLogic::vessa_level() : 1, resource_research()); }

int64_t highest_limit() { return limit_at(std::numeric_limits<int64_t>::max(), int64_t(ResearchLogic::legacy_list("resources").size())); }


// --- what a body offers

bool is_gas(Place at) { return PlanetControl::control_class(at) == WorldClass::Gas; }


List body_groups(Place at) {
    List groups;
    for (Text group : ColonyLogic::body_groups(SystemGen::body(at).id())) groups.append(group);
    if (!PlanetControl::is_super(at)) return groups;

    for (const char* group : {"metal", "water"})
        if (!groups.has(group)) groups.append(group);
    return groups;
}


Record open_resources(Place at) { return resources_of(body_groups(at), false); }


int64_t locked_level(Place at) {
    int64_t highest = 0;
    for (Text group : body_groups(at))
        if (resource_research() < gate_of(group)) highest = std::max(highest, gate_of(group));
    return highest;
}


Record deposit(Place at, const Text& res) {
    Station station = entry(at);
    if (station.missing()) return {};

    sync(at, station);
    if (has_colony(at))
        if (Record shared = ColonyLogic::deposits(at).record(res); !shared.missing()) return shared;

    if (!station.reserves().has(res)) station.reserves().set(res, untouched(at, res));
    return station.reserves().record(res);
}


Record peek_deposit(Place at, const Text& res) {
    Station station = entry(at);
    if (has_colony(at)) {
        Record shared = ColonyLogic::peek_deposit(at, res);
        if (!station.missing() && !station.synced() && !shared.empty())
            take(shared, station.drawn().real(res));
        if (!shared.empty()) return shared;
    }
    const Record own = station.reserves().record(res);
    return own.missing() ? untouched(at, res) : own.copy();
}


double reserve_left(Place at, const Text& res) { return peek_deposit(at, res).real("left"); }


Record active_resources(Place at) {
    Record active;
    if (!exists(at)) return active;
    for (auto [id, per_hour] : open_resources(at))
        if (reserve_left(at, id) > 0) active.set(id, per_hour);
    return active;
}


bool is_exhausted(Place at) { return exists(at) && active_resources(at).empty(); }


void renew_deposits(Place at) {
    section().record("worked").erase(at.key());
    if (!exists(at)) return;
    for (const char* field : {"res", "drawn", "synced"}) entry(at).erase(field);
}


bool is_new_build(Place at) { return level(at) == 0 && work_at(at).is_building(); }


bool is_working(Place at) { return level(at) >= 1 && !is_exhausted(at); }


// --- income

Record rate_per_hour(Place at) {
    Record rates;
    const int64_t lvl = level(at);
    if (lvl < 1) return rates;
    for (auto [id, per_hour] : active_resources(at)) rates.set(id, per_hour.real() * level_def(lvl).level_mult);
    return rates;
}


Record income_per_hour() {
    Record sum;
    for (Place at : keys())
        for (auto [id, per_hour] : rate_per_hour(at)) sum.add(id, per_hour);
    return sum;
}


Place source_of(const Text& res) {
    for (Place at : keys())
        if (rate_per_hour(at).real(res) > 0) return at;
    return {};
}


// --- building

Text check_build(Place at) {
    if (!Sim::started()) return "no_game";
    const Body world = SystemGen::body(at);
    if (world.empty() || world.is_belt() || world.devoured()) return "body";
    if (!world.scanned()) return "scan";
    if (body_resources(at).empty()) return "empty";
    if (exists(at)) return "exists";
    if (count() >= limit()) return "limit";
    return Sim::can_afford(level_def(1).cost) ? "" : "resources";
}


bool start_build(Place at) {
    if (!check_build(at).empty() || !Sim::spend(level_def(1).cost)) return false;

    Station station = FRESH.copy();
    Record worked = section().record("worked");
    for (auto [field, value] : worked.record(at.key())) station.set(field, value);
    worked.erase(at.key());
    station.set("build", order(1));
    station.set("tick_at", Clock::base_seconds());
    section().record("st").set(at.key(), station);
    Sim::state_changed("orbital");
    return true;
}


Text check_upgrade(Place at) {
    if (!Sim::started()) return "no_game";
    const int64_t next = level(at) + 1;
    if (next < 2) return "none";
    if (work_at(at).is_building()) return "building";
    if (next > max_level()) return "max";
    if (VessaLogic::vessa_level() < level_def(next).min_vessa) return "vessa";
    return Sim::can_afford(level_def(next).cost) ? "" : "resources";
}


bool start_upgrade(Place at) {
    const int64_t next = level(at) + 1;
    if (!check_upgrade(at).empty() || !Sim::spend(level_def(next).cost)) return false;

    advance(at);
    entry(at).set("build", order(next));
    Sim::state_changed("orbital");
    return true;
}


bool demolish(Place at) {
    if (!exists(at)) return false;

    advance(at);
    for (auto [id, amount] : refund_of(std::max<int64_t>(level(at), 1))) Sim::add_resource(id, amount.real());
    leave_deposits(at);
    stations().erase(at.key());
    Sim::state_changed("orbital");
    return true;
}


Work work_at(Place at) {
    const Record build = entry(at).build();
    if (build.empty()) return {};

    const double start = build.real("start_at"), end = build.real("done_at"), now = Clock::base_seconds();
    return {build.whole("to"), std::max(end - now, 0.0), clamp((now - start) / std::max(end - start, 1.0), 0.0, 1.0)};
}


// --- settlement

double advance(Place at) {
    Station station = entry(at);
    if (station.missing() || !Sim::started()) return 0;

    sync(at, station);
    double total = 0;
    const double now = Clock::base_seconds();
    if (const Work work = work_at(at); work.is_building() && work.build_remaining <= 0) total += finish_build(at, station);
    total += produce(at, station, now);
    if (total > 0) Sim::income_came("orbital");
    return total;
}


void advance_all() {
    if (!Sim::started()) return;
    for (Place at : keys()) {
        if (SystemGen::body(at).devoured()) demolish(at);
        else advance(at);
    }
}


std::vector<Carrier> ship_phases(Place at, double t, int64_t harbours) {
    std::vector<Carrier> flying;
    if (!is_working(at)) return flying;

    const double period = std::max(cfg().real("ship_period", 180), 10.0), flight = std::max(cfg().real("ship_flight", 200), 10.0);
    const double offset = double(hash_text(at.key()) % 1000) / 1000 * period;
    const int64_t last = to_whole(std::floor((t - offset) / period));
    const int64_t spin = hash_text(at.key() + "d") % 7;
    for (int64_t k = last - to_whole(std::ceil(flight / period)); k <= last; ++k) {
        const double flown = t - offset - double(k) * period;
        if (flown < 0 || flown >= flight) continue;
        flying.push_back({k, posmod(k + spin, harbours), float(flown / flight), k % 2 == 0 ? 1.0f : -1.0f});
    }
    return flying;
}

}
