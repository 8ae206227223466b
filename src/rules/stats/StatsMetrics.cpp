// What each metric is, and its memory of a few seconds.
#include "base/catalogue.h"
#include "base/clock.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/journal/JournalLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/stats/StatsLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>
#include <unordered_map>

namespace StatsLogic {

namespace {

constexpr int64_t KEPT_MS = 5000;

struct Known { int64_t at; double value; };
std::unordered_map<Text, Known, NameHash> memory;
const OnReset hook(invalidate);

double growth(Key period, const Text& id) {
    advance_if_needed();
    return std::max(fresh_metric(id) - section().record("base").record(period).real(id), 0.0);
}

struct Metric {
    const char* id;
    double (*value)();
};

int64_t vessa_levels() {
    int64_t sum = 0;
    for (const VessaFleetLogic::Vessa& vessa : VessaFleetLogic::vessas()) sum += vessa.level;
    return sum;
}

double defense_total() {
    const List counted = List::of("fleet_defense", "colony_defense", "vessa_defense");
    double sum = 0;
    for (const PowerLogic::Factor& factor : PowerLogic::factors())
        if (counted.has(factor.id)) sum += factor.value;
    return sum;
}

int64_t colonies_pop() {
    double sum = 0;
    for (auto [key, colony] : ColonyLogic::colonies()) sum += colony.record().real("pop");
    return int64_t(sum);
}

int64_t pirate_victories() { return pirates("repelled") + pirates("cleared") + pirates("ambush_won"); }

double stock_total() { return positive(Sim::state().record("resources")); }

const Metric METRICS[] = {
    {"power_total", [] { return PowerLogic::total(); }},
    {"power_tech", [] { return PowerLogic::tech(); }},
    {"power_economy", [] { return PowerLogic::economy(); }},
    {"power_military", [] { return PowerLogic::military(); }},
    {"power_vessa", [] { return double(vessa_levels()); }},
    {"techs_done", [] { return double(ResearchLogic::done_count()); }},
    {"biocode_level", [] { return double(BiocodeLogic::level()); }},
    {"income_rate", [] { return colony_income() + vessa_income(); }},
    {"stock_total", stock_total},
    {"battles_total", [] { return FleetLogic::section().real("battle_seq"); }},
    {"colonies_count", [] { return double(ColonyLogic::colonies().size()); }},
    {"colonies_pop", [] { return double(colonies_pop()); }},
    {"fleet_power", [] { return FleetLogic::power(); }},
    {"ships_count", [] { return double(ships_total()); }},
    {"expeditions_done", [] { return ExpeditionLogic::section().real("done"); }},
    {"discoveries", [] { return double(ExpeditionLogic::discoveries().size()); }},
    {"defense_total", defense_total},
    {"raids_repelled", [] { return double(pirates("repelled")); }},
    {"pirate_lairs_cleared", [] { return double(pirates("cleared")); }},
    {"pirate_victories", [] { return double(pirate_victories()); }},
    {"mega_held", [] { return double(MegaLogic::held_count()); }},
    {"systems_visited", [] { return double(GalaxyLogic::visited().size()); }},
    {"journal_found", [] { return double(JournalLogic::summary().found); }},
    {"ach_done", [] { return double(AchievementLogic::summary().done); }},
    {"ach_points", [] { return double(AchievementLogic::summary().points); }},
    {"week_power", [] { return growth("w", "power_total"); }},
    {"week_expeditions", [] { return growth("w", "expeditions_done"); }},
    {"week_techs", [] { return growth("w", "techs_done"); }},
    {"season_power", [] { return growth("s", "power_total"); }},
    {"season_expeditions", [] { return growth("s", "expeditions_done"); }},
};

}


List metric_ids() {
    List ids;
    for (const Metric& metric : METRICS) ids.append(metric.id);
    return ids;
}

double metric(const Text& id) {
    if (!active()) return 0;

    int64_t now = wall::milliseconds();
    auto known = memory.find(id);
    if (known != memory.end() && now - known->second.at < KEPT_MS) return known->second.value;

    double value = fresh_metric(id);
    memory[id] = {now, value};
    return value;
}

double fresh_metric(const Text& id) {
    if (!active()) return 0;

    for (const Metric& metric : METRICS)
        if (id == metric.id) return metric.value();
    return 0;
}

void invalidate() { memory.clear(); }


double colony_income() {
    double sum = 0;
    for (const ColonyLogic::Stats& colony : ColonyLogic::all_stats()) sum += positive(colony.yield, "science") + positive(colony.mat_yield);
    return sum;
}

// What the deck uses up is taken off.
double vessa_income() {
    double sum = 0;
    for (auto [id, amount] : VessaLogic::stats().yield)
        if (id != "science") sum += amount.real();
    return sum;
}

int64_t ships_total() { return FleetLogic::total_of(FleetLogic::OWNED); }

int64_t pirates(const Text& key) { return PirateLogic::stats().whole(key); }

}
