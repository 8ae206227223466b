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
Record untouched(const Text& key, const Text& res) {
    const Place at = Place::of(key);
    const double total = is_gas(at) ? cfg().record("gas_reserve").real(res) : ColonyLogic::roll_deposit(at, res);
    return {{"total", total}, {"left", total}};
}


void take(Record deposit, double amount) { deposit.set("left", std::max(deposit.real("left") - amount, 0.0)); }


bool has_colony(const Text& key) { return !ColonyLogic::get_colony(key).empty(); }


// What the station took before the colony was founded is missing from the colony's deposits; told once.
void sync(const Text& key, Station station) {
    if (station.synced() || !has_colony(key)) return;

    Record deposits = ColonyLogic::deposits(key);
    for (auto [id, taken] : station.drawn()) {
        Record deposit = deposits.record(id);
        if (!deposit.missing()) take(deposit, taken.real());
    }
    station.set("synced", true);
}


double produce(const Text& key, Station station, double until) {
    if (station.level() < 1) {
        station.set("tick_at", until);
        return 0;
    }
    const int64_t minutes = settle(station, "tick_at", until, MINUTE, MAX_MINUTES);
    if (minutes == 0) return 0;

    double total = 0;
    const double hours = level_def(station.level()).level_mult * double(minutes) / 60;
    for (auto [id, per_hour] : active_resources(key)) {
        Record reserve = deposit(key, id);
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


double finish_build(const Text& key, Station station) {
    Record build = station.build();
    const double done_at = build.real("done_at");
    const double produced = produce(key, station, done_at);

    station.set("level", std::max(station.level(), build.whole("to")));
    station.set("build", Record());
    station.set("tick_at", done_at);
    Sim::log_event("log.orbital_built", {{"level", station.level()}, {"body", SystemGen::body(Place::of(key)).name()}});
    Sim::state_changed("orbital");
    return produced;
}


// Whoever builds here again finds what is left, not what there once was.
void leave_deposits(const Text& key) {
    const Station station = entry(key);
    if (station.drawn().empty()) return;
    Record left;
    for (const char* field : {"res", "drawn", "synced"}) left.set(field, station.get(field));
    section().ensure_record("worked").set(key, left);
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


Station entry(const Text& key) {
    Station station = stations().record(key);
    if (!station.missing()) heal(station, FRESH);
    return station;
}


int64_t level(const Text& key) { return entry(key).level(); }


bool exists(const Text& key) { return stations().has(key); }


List keys() {
    std::vector<Place> places;
    for (auto [key, station] : stations()) places.push_back(Place::of(key));
    std::sort(places.begin(), places.end(),
              [](Place a, Place b) { return a.system != b.system ? a.system < b.system : a.body < b.body; });

    List keys;
    for (const Place& place : places) keys.append(place.key());
    return keys;
}


List bodies_in(int64_t system) {
    List bodies;
    for (Text key : keys())
        if (const Place at = Place::of(key); at.system == system) bodies.append(at.body);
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


Record deposit(const Text& key, const Text& res) {
    Station station = entry(key);
    if (station.missing()) return {};

    sync(key, station);
    if (has_colony(key))
        if (Record shared = ColonyLogic::deposits(key).record(res); !shared.missing()) return shared;

    if (!station.reserves().has(res)) station.reserves().set(res, untouched(key, res));
    return station.reserves().record(res);
}


Record peek_deposit(const Text& key, const Text& res) {
    Station station = entry(key);
    if (has_colony(key)) {
        Record shared = ColonyLogic::peek_deposit(key, res);
        if (!station.missing() && !station.synced() && !shared.empty())
            take(shared, station.drawn().real(res));
        if (!shared.empty()) return shared;
    }
    const Record own = station.reserves().record(res);
    return own.missing() ? untouched(key, res) : own.copy();
}


double reserve_left(const Text& key, const Text& res) { return peek_deposit(key, res).real("left"); }


double reserve_total(const Text& key, const Text& res) { return peek_deposit(key, res).real("total"); }


Record active_resources(const Text& key) {
    Record active;
    if (!exists(key)) return active;
    for (auto [id, per_hour] : open_resources(Place::of(key)))
        if (reserve_left(key, id) > 0) active.set(id, per_hour);
    return active;
}


bool is_exhausted(const Text& key) { return exists(key) && active_resources(key).empty(); }


void renew_deposits(const Text& key) {
    section().record("worked").erase(key);
    if (!exists(key)) return;
    for (const char* field : {"res", "drawn", "synced"}) entry(key).erase(field);
}


bool is_new_build(const Text& key) { return level(key) == 0 && work_at(key).is_building(); }


bool is_working(const Text& key) { return level(key) >= 1 && !is_exhausted(key); }


// --- income

Record rate_per_hour(const Text& key) {
    Record rates;
    const int64_t lvl = level(key);
    if (lvl < 1) return rates;
    for (auto [id, per_hour] : active_resources(key)) rates.set(id, per_hour.real() * level_def(lvl).level_mult);
    return rates;
}


Record income_per_hour() {
    Record sum;
    for (Text key : keys())
        for (auto [id, per_hour] : rate_per_hour(key)) sum.add(id, per_hour);
    return sum;
}


Text source_of(const Text& res) {
    for (Text key : keys())
        if (rate_per_hour(key).real(res) > 0) return key;
    return {};
}


double hours_left(const Text& key) {
    double longest = 0;
    for (auto [id, per_hour] : rate_per_hour(key)) {
        const double left = reserve_left(key, id);
        longest = std::max(longest, left >= ColonyLogic::Deposit::ENDLESS ? INFINITY : left / per_hour.real());
    }
    return longest;
}


// --- building

Text check_build(Place at) {
    if (!Sim::started()) return "no_game";
    const Body world = SystemGen::body(at);
    if (world.empty() || world.is_belt() || world.devoured()) return "body";
    if (!world.scanned()) return "scan";
    if (body_resources(at).empty()) return "empty";
    if (exists(at.key())) return "exists";
    if (count() >= limit()) return "limit";
    return Sim::can_afford(level_def(1).cost) ? "" : "resources";
}


bool start_build(Place at) {
    if (!check_build(at).empty() || !Sim::spend(level_def(1).cost)) return false;

    const Text key = at.key();
    Station station = FRESH.copy();
    Record worked = section().record("worked");
    for (auto [field, value] : worked.record(key)) station.set(field, value);
    worked.erase(key);
    station.set("build", order(1));
    station.set("tick_at", Clock::base_seconds());
    section().record("st").set(key, station);
    Sim::state_changed("orbital");
    return true;
}


Text check_upgrade(const Text& key) {
    if (!Sim::started()) return "no_game";
    const int64_t next = level(key) + 1;
    if (next < 2) return "none";
    if (work_at(key).is_building()) return "building";
    if (next > max_level()) return "max";
    if (VessaLogic::vessa_level() < level_def(next).min_vessa) return "vessa";
    return Sim::can_afford(level_def(next).cost) ? "" : "resources";
}


bool start_upgrade(const Text& key) {
    const int64_t next = level(key) + 1;
    if (!check_upgrade(key).empty() || !Sim::spend(level_def(next).cost)) return false;

    advance(key);
    entry(key).set("build", order(next));
    Sim::state_changed("orbital");
    return true;
}


bool demolish(const Text& key) {
    if (!exists(key)) return false;

    advance(key);
    for (auto [id, amount] : refund_of(std::max<int64_t>(level(key), 1))) Sim::add_resource(id, amount.real());
    leave_deposits(key);
    stations().erase(key);
    Sim::state_changed("orbital");
    return true;
}


Work work_at(const Text& key) {
    const Record build = entry(key).build();
    if (build.empty()) return {};

    const double start = build.real("start_at"), end = build.real("done_at"), now = Clock::base_seconds();
    return {build.whole("to"), std::max(end - now, 0.0), clamp((now - start) / std::max(end - start, 1.0), 0.0, 1.0)};
}


// --- settlement

double advance(const Text& key) {
    Station station = entry(key);
    if (station.missing() || !Sim::started()) return 0;

    sync(key, station);
    double total = 0;
    const double now = Clock::base_seconds();
    if (const Work work = work_at(key); work.is_building() && work.build_remaining <= 0) total += finish_build(key, station);
    total += produce(key, station, now);
    if (total > 0) Sim::income_came("orbital");
    return total;
}


void advance_all() {
    if (!Sim::started()) return;
    for (Text key : keys()) advance(key);
}


std::vector<Carrier> ship_phases(const Text& key, double t, int64_t harbours) {
    std::vector<Carrier> flying;
    if (!is_working(key)) return flying;

    const double period = std::max(cfg().real("ship_period", 180), 10.0), flight = std::max(cfg().real("ship_flight", 200), 10.0);
    const double offset = double(hash_text(key) % 1000) / 1000 * period;
    const int64_t last = to_whole(std::floor((t - offset) / period));
    const int64_t spin = hash_text(key + "d") % 7;
    for (int64_t k = last - to_whole(std::ceil(flight / period)); k <= last; ++k) {
        const double flown = t - offset - double(k) * period;
        if (flown < 0 || flown >= flight) continue;
        flying.push_back({k, posmod(k + spin, harbours), float(flown / flight), k % 2 == 0 ? 1.0f : -1.0f});
    }
    return flying;
}

}
