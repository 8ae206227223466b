// The clans' lairs: where they lie, how strong they are, and what happened around them.
#include "rules/pirates/PirateLogic.h"

#include "base/numbers.h"
#include "base/rows.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/healing.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/Holdings.h"
#include "rules/pirates/pirate_state.h"

#include <algorithm>

namespace PirateLogic {

bool enabled = true;
double force_player_power = -1;

namespace {

Catalogue document("data/pirates.json");

constexpr double NOWHERE = 1e9;   // light years to a system that is not in play
constexpr size_t HISTORY = 12;    // entries

const Record FRESH = frozen({{"v", 1}, {"lairs", Record()}, {"groups", Record()}, {"raids", Record()}, {"log", List()},
                             {"stats", Record{{"repelled", 0}, {"missed", 0}, {"evaded", 0}, {"shielded", 0}, {"cleared", 0},
                                              {"ambush_won", 0}, {"ambush_lost", 0}}}});
const Record FRESH_LAIR =
    frozen({{"cleared", false}, {"respawn_at", 0.0}, {"hoard", Record()}, {"run", Record()}, {"n_clear", 0}});


// The lairs and all distances between the systems in play, for one galaxy.
struct Map {
    int64_t seed = 0, systems = -1, version = 0;
    std::vector<double> distances;
    std::vector<Lair> lairs;
};
Map map;
const OnReset hook([] { map = {}; });


std::vector<double> measure(const List& systems, int64_t count) {
    std::vector<double> distances;
    distances.reserve(size_t(count * count));
    for (int64_t a = 0; a < count; ++a)
        for (int64_t b = 0; b < count; ++b) distances.push_back(GalaxyGen::distance_ly(systems.at(a), systems.at(b)));
    return distances;
}


// Dangerous systems first, then as the seed has it; apart from each other and from home.
std::vector<Lair> place_lairs(const List& systems, int64_t count) {
    std::vector<Text> clans;
    std::vector<Lair> lairs;
    for (const FactionLogic::Faction& faction : FactionLogic::factions())
        if (faction.kind == FactionLogic::Kind::Pirate) clans.push_back(faction.id);
    if (clans.empty() || count < 2) return lairs;

    struct Candidate {
        double score;
        int64_t system;
    };
    std::vector<Candidate> candidates;
    for (int64_t i = 1; i < count; ++i)
        if (distance(0, i) >= num("lairs", "min_home_ly", 5))
            candidates.push_back({systems.at(i).record().real("danger") * 10 + FactionLogic::seeded(i, 913) * 9, i});
    std::stable_sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.score > b.score; });

    const int64_t most = to_whole(num("lairs", "count", 4));
    for (auto& candidate : candidates) {
        if (int64_t(lairs.size()) >= most) break;
        const bool crowded = std::any_of(lairs.begin(), lairs.end(), [&](const Lair& other) {
            return distance(candidate.system, other.system) < num("lairs", "min_sep_ly", 7);
        });
        if (!crowded) lairs.push_back({fmt("L%d", candidate.system), clans[lairs.size() % clans.size()], candidate.system});
    }
    return lairs;
}


const Map& current_map() {
    List systems = Holdings::systems();
    const int64_t count = std::min<int64_t>(int64_t(systems.size()), GalaxyGen::COUNT), seed = Sim::seed();
    document.get();
    if (map.seed == seed && map.systems == count && map.version == document.version()) return map;

    map = {seed, count, document.version(), measure(systems, count), {}};
    map.lairs = place_lairs(systems, count);
    return map;
}


void respawn(const Text& id, LairState lair) {
    lair.set("lv", std::min(lair.level() + 1, to_whole(num("lairs", "max_level", 10))));
    lair.set("cleared", false);
    lair.set("hoard", Record());
    Sim::log_event("log.pirate.respawn", {{"system", lair_def(id).system}, {"level", lair.level()}});
}


int64_t start_level() {
    const int64_t days = std::max<int64_t>(to_whole(num("lairs", "start_level_per_days", 8)), 1);
    return clamp<int64_t>(1 + Clock::day() / days, 1, to_whole(num("lairs", "start_level_max", 4)));
}

}


void reset_hooks() {
    enabled = true;
    force_player_power = -1;
    map = {};
}


// --- the catalogue

Catalogue& catalogue() { return document; }


Record cfg() { return document.get(); }

static Record part(const Text& section) { return section.empty() ? cfg() : cfg().record(section); }

double num(const Text& section, const Text& key, double otherwise) { return part(section).real(key, otherwise); }

double num_at(const Text& section, const Text& key, int64_t i, double otherwise) { return part(section).list(key).at(i).real(otherwise); }


// --- time and the section

double protection_left() { return std::max(num("", "newbie_hours", 24) * HOUR - Clock::base_seconds(), 0.0); }


bool is_protected() { return protection_left() > 0; }


Record st() { return Sim::started() ? healed(Sim::state(), "pirates", FRESH) : Record(); }


Record stats() { return st().record("stats"); }


std::vector<Event> history() {
    std::vector<Event> events;
    const List log = st().list("log");
    for (Record entry : log) events.insert(events.begin(), {entry.text("kind"), entry.whole("system"), entry.real("t")});
    return events;
}


void count(const Text& outcome) {
    if (Sim::started()) stats().add(outcome, 1);
}


void note(Record entry) {
    if (!Sim::started()) return;
    entry.set("t", Clock::base_seconds());
    push(st().list("log"), entry, HISTORY);
}


// --- places

int64_t systems_in_play() { return std::min<int64_t>(int64_t(Holdings::systems().size()), GalaxyGen::COUNT); }


double distance(int64_t a, int64_t b) {
    if (map.systems < 0) lairs();
    const int64_t count = map.systems;
    return a < 0 || b < 0 || a >= count || b >= count ? NOWHERE : map.distances[size_t(a * count + b)];
}


Text system_name(int64_t i) {
    Text name;
    if (i >= 0) name = Holdings::systems().at(i).record().text("name");
    return name.empty() ? text::number(i) : name;
}


bool known(int64_t system) { return GalaxyLogic::known().has(system); }


// --- lairs

const std::vector<Lair>& lairs() {
    static const std::vector<Lair> none;
    return Sim::started() ? current_map().lairs : none;
}


Lair lair_def(const Text& id) {
    for (const Lair& lair : lairs())
        if (lair.id == id) return lair;
    return {};
}


Lair lair_at(int64_t system) {
    for (const Lair& lair : lairs())
        if (lair.system == system) return lair;
    return {};
}


LairState lair_state(const Text& id) {
    if (lair_def(id).empty()) return {};

    LairState lair = healed(st().record("lairs"), id, FRESH_LAIR);
    if (!lair.get("lv").is_number()) lair.set("lv", start_level());
    return lair;
}


void settle_lairs() {
    for (auto [id, saved] : st().record("lairs")) {
        const LairState lair = lair_state(id);
        const double now = Clock::base_seconds();
        if (lair.cleared() && now >= lair.real("respawn_at")) respawn(id, lair);
        const bool abandoned = now - lair.run().real("last") > num("lairs", "hold_hours", 2) * HOUR && !fleet_flies_to(id);
        if (!lair.run().empty() && abandoned) end_run(id, lair, true);
    }
}


// --- strength

double growth() { return clamp(1 + num("strength", "day_growth", 0.04) * double(Clock::day()), 1.0, num("strength", "day_cap", 2.5)); }


double player_ref() {
    return std::max(force_player_power >= 0 ? force_player_power : FleetLogic::power(), num("strength", "floor_power", 20));
}


double lair_power(int64_t lv) {
    return num("lairs", "base_power", 60) * (1 + num("lairs", "level_step", 0.35) * double(std::max<int64_t>(lv, 1) - 1)) * growth();
}


double stage_power(int64_t lv, int64_t stage) {
    return std::min(lair_power(lv) * num_at("strength", "stage_mult", stage, 1),
                    player_ref() * num_at("strength", "stage_cap", stage, 1));
}


double raid_cap(double p_def) { return std::max(p_def, num("strength", "floor_power", 20)) * num("strength", "raid_cap", 1.4); }

}
