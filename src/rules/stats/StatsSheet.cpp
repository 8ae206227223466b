// The statistics as views show them.
#include "base/numbers.h"
#include "base/translate.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/journal/JournalLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/stats/StatsLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>

namespace StatsLogic {

namespace {

constexpr double TOP_LEVEL = 5;

double share(double part, double of) { return part / std::max(of, 1.0); }

Text digits(double v) { return text::number(nearest(v)); }

int64_t in_game(int64_t value) { return active() ? value : 0; }


struct Group : FigureGroup {
    Group(const char* key, const char* icon) : FigureGroup{key, icon, {}} {}

    void row(const Text& key, const Text& value, double ratio = -1) { rows.push_back({key, value, ratio}); }
    void number(const Text& key, double raw, double ratio = -1) { row(key, fmt(raw, {}, true), ratio); }
    void metric(const Text& key) { number(key, StatsLogic::metric(key)); }
    void level(const Text& key, double level) { row(key, digits(level), level / TOP_LEVEL); }
    void part(const Text& key, double done, double of) { row(key, digits(done) + " / " + digits(of), share(done, of)); }
    void per_minute(const Text& key, double raw) { row(key, fmt(raw, {}, true) + "/" + tr("stats.unit.min")); }
    void counter(Counter counter) {
        if (int64_t count = StatsLogic::counter(counter); count >= 0) number(word_of(counter), double(count));
    }
};


int64_t main_vessa_level() { return VessaFleetLogic::main().level; }

FigureGroup general() {
    Group group("general", "ui.leaderboard");
    double total = metric("power_total");
    group.row("power", fmt(total));
    for (const char* id : {"power_tech", "power_economy", "power_military"}) group.number(id, metric(id), share(metric(id), total));
    if (active()) group.part("rank_step", double(PowerLogic::rank_index() + 1), double(PowerLogic::RANKS.size()));
    group.level("vessa_level", double(in_game(main_vessa_level())));
    group.row("vessas", digits(double(VessaFleetLogic::count())));
    group.number("population", double(VessaLogic::flagship().population));
    group.number("peak_power", section().record("peak").real("power"));
    return group;
}

FigureGroup economy() {
    Group group("economy", "eco.income");
    group.metric("stock_total");
    group.per_minute("income_rate", metric("income_rate"));
    group.per_minute("income_colonies", active() ? colony_income() : 0);
    group.per_minute("income_vessa", active() ? vessa_income() : 0);
    group.number("storage_cap", active() ? StorageLogic::capacity() : 0);
    if (active()) {
        int64_t kinds = 0;
        for (auto [id, amount] : Sim::state().record("resources")) kinds += amount.real() > 0;
        group.number("res_kinds", double(kinds));
    }
    group.counter(Counter::ResourcesGained);
    group.counter(Counter::BuildingsBuilt);
    return group;
}

double factor(const Text& id) {
    for (const PowerLogic::Factor& factor : PowerLogic::factors())
        if (factor.id == id) return factor.value;
    return 0;
}

static int64_t max_core_level() {
    int64_t highest = 0;
    for (auto [key, colony] : ColonyLogic::colonies()) highest = std::max(highest, ColonyLogic::cc_level(Place::of(key)));
    return highest;
}

FigureGroup colonies() {
    Group group("colonies", "nav.colony");
    group.metric("colonies_count");
    group.metric("colonies_pop");
    group.number("buildings", double(colony_buildings()));
    group.level("core_level", double(max_core_level()));
    group.number("colony_defense", factor("colony_defense"));
    return group;
}

int64_t ships_ready() {
    int64_t ready = 0;
    for (auto [id, ships] : FleetLogic::counts()) ready += FleetLogic::active(id);
    return ready;
}

FigureGroup fleet() {
    Group group("fleet", "flt.battle");
    double total = double(in_game(ships_total()));
    group.row("ships", digits(total));
    if (active()) {
        double ready = double(ships_ready());
        group.row("ships_ready", digits(ready), share(ready, total));
        group.number("ships_damaged", double(FleetLogic::total_of(FleetLogic::DAMAGED)));
        group.number("ships_away", double(FleetLogic::total_of(FleetLogic::AWAY)));
        group.part("command_points", double(FleetLogic::cp_used()), double(std::max<int64_t>(FleetLogic::cp_max(), 1)));
    }
    group.metric("fleet_power");
    group.metric("battles_total");
    for (Counter id : {Counter::BattlesWon, Counter::BattlesLost, Counter::ShipsLost, Counter::ShipsBuilt}) group.counter(id);
    if (active()) {
        for (const char* end : {"repelled", "evaded", "shielded", "missed"}) group.number(Text("raids_") + end, double(pirates(end)));
        for (const char* end : {"ambush_won", "ambush_lost"}) group.number(end, double(pirates(end)));
        group.number("lairs_cleared", double(pirates("cleared")));
    }
    return group;
}

FigureGroup expeditions() {
    Group group("expeditions", "fleet.expedition");
    group.metric("expeditions_done");
    group.metric("discoveries");
    if (active()) group.part("expeditions_active", double(ExpeditionLogic::active().size()), double(ExpeditionLogic::max_parallel()));
    return group;
}

FigureGroup science() {
    Group group("science", "nav.research");
    group.part("techs_done", double(in_game(ResearchLogic::done_count())), double(ResearchLogic::techs().size()));
    group.part("biocode", double(in_game(BiocodeLogic::level())), double(BiocodeLogic::stages().size()));
    if (active()) {
        group.part("research_slots", double(ResearchLogic::running_ids().size()), double(ResearchLogic::slots()));
        group.number("science_stock", Sim::get_resource("science"));
    }
    return group;
}

FigureGroup galaxy() {
    Group group("galaxy", "nav.galaxy");
    const AchievementLogic::Summary feats = AchievementLogic::summary();
    const JournalLogic::Found finds = JournalLogic::summary();
    size_t visited = GalaxyLogic::visited().size();
    group.part("systems_visited", double(visited), double(std::max(visited, GalaxyLogic::known().size())));
    group.part("journal", double(finds.found), double(finds.total));
    group.part("journal_named", double(finds.named_found), double(finds.named_total));
    group.part("mega_held", double(in_game(MegaLogic::held_count())), double(MegaLogic::objects().size()));
    if (feats.total > 0) group.part("achievements", double(feats.done), double(feats.total));
    return group;
}

FigureGroup time() {
    Group group("time", "ui.clock");
    double days = double(in_game(days_played())), gamma = active() ? Clock::gamma() : 1;
    group.row("days", digits(days));
    group.number("ship_days", active() ? Clock::ship_seconds() / DAY : 0);
    group.row("gamma", fmt_fixed(gamma, 2));
    group.metric("week_power");
    group.metric("season_power");
    return group;
}

Figure ring(const char* key, double ratio, const Text& value = {}) {
    ratio = clamp(ratio, 0.0, 1.0);
    return {key, value.empty() ? pct(ratio) : value, ratio};
}

}


std::vector<Tile> short_() {
    return {{"days", "ui.calendar", digits(double(in_game(days_played())))},
            {"power", "ui.leaderboard", fmt(metric("power_total"))},
            {"colonies", "nav.colony", digits(metric("colonies_count"))},
            {"fleet", "nav.shipyard", fmt(metric("ships_count"))},
            {"techs", "nav.research", digits(metric("techs_done"))},
            {"expeditions", "fleet.expedition", digits(metric("expeditions_done"))},
            {"raids", "state.shielded", fmt(metric("pirate_victories"))},
            {"vessa", "nav.ship", digits(double(in_game(main_vessa_level())))}};
}

std::vector<FigureGroup> detailed() {
    advance();
    return {general(), economy(), colonies(), fleet(), expeditions(), science(), galaxy(), time()};
}

std::vector<Figure> rings() {
    const JournalLogic::Found finds = JournalLogic::summary();
    double techs = double(in_game(ResearchLogic::done_count())), command = active() ? double(FleetLogic::cp_max()) : 1;
    int64_t held = in_game(MegaLogic::held_count()), works = int64_t(MegaLogic::objects().size());
    return {ring("science", share(techs, double(ResearchLogic::techs().size()))),
            ring("journal", share(double(finds.found), double(finds.total))),
            ring("fleet", share(double(in_game(FleetLogic::cp_used())), command)),
            ring("mega", share(double(held), double(works)), ::fmt("%d/%d", held, works))};
}

Text rank_name_key() { return "power.rank." + PowerLogic::rank_id(active() ? -1 : 0); }

// A building that covers several cells counts once.
int64_t colony_buildings() {
    int64_t count = 0;
    for (Place at : ColonyLogic::keys())
        for (const ColonyLogic::Standing& building : ColonyLogic::colony(at).buildings) count += !building.rising;
    return count;
}

}
