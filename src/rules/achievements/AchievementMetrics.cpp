// The figures that achievements measure, and their memory while a batch is open.
#include "rules/achievements/AchievementLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/daily/DailyMeasures.h"
#include "rules/fleet/DevourerLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/journal/JournalLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/vessa/VessaFleetLogic.h"

#include <algorithm>
#include <set>
#include <unordered_map>

namespace AchievementLogic {

namespace {

const List SETTLED = List::of("alliance", "collaboration", "protectorate", "assimilated", "annexed");
constexpr const char* COLLECTOR = "collector";         // counts the others

struct Memory {
    int open = 0;
    std::unordered_map<Text, double, NameHash> known;
    std::vector<JournalLogic::Category> journal;
};

Memory& memory() {
    static Memory all;
    return all;
}


template <class Of> double sum(const Record& records, Of of) {
    double all = 0;
    for (auto [key, record] : records) all += double(of(record.record()));
    return all;
}


double galaxies_visited() {
    std::set<Text> seen;
    for (const Value& system : Sim::section("galaxy").list("visited")) seen.insert(GalaxyGen::galaxy_of_index(system.whole()));
    seen.erase("");
    return double(seen.size());
}

// Found of all categories, or of one.
double journal_found(std::string_view category = {}) {
    std::vector<JournalLogic::Category> fresh, &categories = memory().open > 0 ? memory().journal : fresh;
    if (categories.empty()) categories = JournalLogic::categories();
    double found = 0;
    for (const JournalLogic::Category& one : categories)
        if (category.empty() || one.id == category) found += double(one.found);
    return found;
}

List buildings() {
    List modules = MissionLogic::buildings();
    while (modules.remove(ColonyLogic::CC_ID)) {}
    return modules;
}

double best_command_centre() {
    int64_t best = 0;
    for (Place at : ColonyLogic::keys()) best = std::max(best, ColonyLogic::cc_level(at));
    return double(best);
}

double best_ship_tier() {
    int64_t best = 0;
    for (auto [id, count] : Sim::section("fleet").record("ships"))
        if (const FleetLogic::Ship& ship = FleetLogic::ship(id); count.whole() > 0 && ship.role != FleetLogic::Role::Vessa)
            best = std::max(best, ship.tier);
    return double(best);
}

double best_vessa_level() {
    int64_t best = 0;
    for (const VessaFleetLogic::Vessa& vessa : VessaFleetLogic::vessas()) best = std::max(best, vessa.level);
    return double(best);
}

double cosmology_techs() {
    double done = 0;
    for (Text id : Sim::section("research").list("done")) done += ResearchLogic::node(id).branch == "cos";
    return done;
}

double faction_operations() {
    return double(Sim::section("factions").record("threat").record("done").size()) +
           sum(Sim::section("factions").record("cleared"), [](const Record& cleared) { return cleared.size(); });
}

double levels(const Record& of) { return sum(of, [](const Record& one) { return one.whole("level"); }); }

double achievements_begun() {
    double begun = 0;
    for (auto [id, tier] : kept().record("got")) begun += tier.whole() > 0 && id != COLLECTOR;
    return begun;
}

double visits(Key figure) { return kept().record("vis").real(figure); }

double ending(const char* name) { return Sim::section("story").text("ending") == name; }


struct Metric {
    const char* id;
    double (*value)();
};

// Of the player, in every game and without one.
const Metric OF_THE_PLAYER[] = {
    {"visit_days", [] { return visits("n"); }},
    {"visit_streak", [] { return visits("best"); }},
    {"ach_done", achievements_begun},
    {"ach_points", [] { return double(summary().points); }},
};

const Metric METRICS[] = {
    {"systems_visited", [] { return double(StoryLogic::visited_count()); }},
    {"systems_known", [] { return double(Sim::section("galaxy").list("known").size()); }},
    {"galaxies_visited", galaxies_visited},
    {"systems_scanned", [] { return double(DailyMeasures::scanned_systems()); }},
    {"bodies_scanned", [] { return double(DailyMeasures::scanned_ids().size()); }},
    {"journal_found", [] { return journal_found(); }},
    {"journal_compact", [] { return journal_found("compact"); }},
    {"journal_black_holes", [] { return journal_found("black_holes"); }},
    {"journal_nebulae", [] { return journal_found("nebulae"); }},
    {"deep_surveys", [] { return sum(Sim::section("surveys"), [](const Record& one) { return one.flag("deep"); }); }},
    {"bio_levels", [] { return sum(Sim::section("surveys"), [](const Record& one) { return one.whole("bio_level"); }); }},
    {"comets_taken", [] { return sum(Sim::section("comets"), [](const Record& one) { return one.list("taken").size(); }); }},
    {"asteroids_harvested", [] { return sum(Sim::section("asteroids"), [](const Record& one) { return one.list("harvested").size(); }); }},
    {"moons_surveyed", [] { return sum(Sim::section("moons"), [](const Record& one) { return one.flag("surveyed"); }); }},
    {"colonies", [] { return double(ColonyLogic::keys().size()); }},
    {"cc_level_max", best_command_centre},
    {"buildings", [] { return double(buildings().size()); }},
    {"building_types", [] {
        std::set<Text> kinds;
        for (Text module : buildings()) kinds.insert(module);
        return double(kinds.size());
    }},
    {"natives_peace", [] { return double(StoryLogic::natives_count(SETTLED)); }},
    {"ruins_studied", [] { return double(StoryLogic::natives_count(DailyMeasures::STUDIED)); }},
    {"districts_sum", [] {
        double all = 0;
        for (auto [district, level] : Sim::section("ship").record("districts")) all += level.real();
        return all;
    }},
    {"res_dark_matter", [] { return Sim::get_resource("dark_matter"); }},
    {"res_diamond", [] { return Sim::get_resource("diamond"); }},
    {"res_plasma", [] { return Sim::get_resource("plasma"); }},
    {"ships_total", [] { return double(FleetLogic::total_of(FleetLogic::OWNED)); }},
    {"fleet_power", [] { return FleetLogic::power(); }},
    {"best_tier", best_ship_tier},
    {"vessas", [] { return double(VessaFleetLogic::count()); }},
    {"vessa_level_max", best_vessa_level},
    {"devourer_tier", [] { return double(DevourerLogic::tier()); }},
    {"expeditions_done", [] { return Sim::section("expeditions").real("done"); }},
    {"exp_discoveries", [] { return double(Sim::section("expeditions").list("discoveries").size()); }},
    {"wormholes", [] { return double(Sim::section("cosmology").list("holes").size()); }},
    {"techs_done", [] { return double(ResearchLogic::done_count()); }},
    {"cos_done", cosmology_techs},
    {"biocode_stages", [] { return double(BiocodeLogic::level()); }},
    {"ak_total", [] { return AncientLogic::ak_total(); }},
    {"tc_total", [] { return AncientLogic::tc_total(); }},
    {"power_rank", [] { return double(PowerLogic::rank_index()); }},
    {"power_military", [] { return PowerLogic::military(); }},
    {"raids_repelled", [] { return Sim::section("pirates").record("stats").real("repelled"); }},
    {"lairs_cleared", [] { return Sim::section("pirates").record("stats").real("cleared"); }},
    {"ambush_won", [] { return Sim::section("pirates").record("stats").real("ambush_won"); }},
    {"faction_ops", faction_operations},
    {"faction_truces", [] { return double(DailyMeasures::truces()); }},
    {"mega_held", [] { return double(MegaLogic::held_count()); }},
    {"mega_core", [] { return double(MegaLogic::core_held()); }},
    {"station_levels", [] { return sum(Sim::section("space").record("st"), levels); }},
    {"star_arcs", [] { return levels(Sim::section("arcs")); }},
    {"orbital_stations", [] { return sum(Sim::section("orbital").record("st"), [](const Record& it) { return it.whole("level") > 0; }); }},
    {"nav_level", [] { return double(ResearchLogic::nav_level()); }},
    {"story_chapters", [] { return double(StoryLogic::chapter()); }},
    {"story_claimed", [] { return double(Sim::section("story").list("claimed").size()); }},
    {"missions_done", [] { return double(Sim::section("missions").list("done").size()); }},
    {"ending_symbiosis", [] { return ending("symbiosis"); }},
    {"ending_empire", [] { return ending("empire"); }},
    {"ending_ascension", [] { return ending("ascension"); }},
    {"days_played", [] { return std::floor(Clock::base_seconds() / DAY); }},
};

double fresh_metric(const Text& name) {
    for (const Metric& one : METRICS)
        if (name == one.id) return one.value();
    return 0;
}

}


Batch::Batch() { ++memory().open; }

Batch::~Batch() {
    if (--memory().open == 0) memory() = {};
}

double metric(const Text& name) {
    for (const Metric& one : OF_THE_PLAYER)
        if (name == one.id) return one.value();
    if (!Sim::started()) return 0;
    if (memory().open == 0) return fresh_metric(name);

    auto known = memory().known.find(name);
    if (known == memory().known.end()) known = memory().known.emplace(name, fresh_metric(name)).first;
    return known->second;
}

List metric_ids() {
    List ids;
    for (const Metric& one : METRICS) ids.append(one.id);
    for (const Metric& one : OF_THE_PLAYER) ids.append(one.id);
    return ids;
}

}
