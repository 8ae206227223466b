#include "rules/daily/DailyMeasures.h"

#include "base/text.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

namespace DailyMeasures {

namespace {

template <class Test> int64_t count_if(const Record& records, Test test) {
    int64_t count = 0;
    for (auto [id, entry] : records) count += test(entry.record());
    return count;
}

int64_t running(const Text& kind) { return int64_t(Clock::tasks_of_kind(kind).size()); }

// --- colonies and the deck

template <class Visit> void each_building(Visit visit) {
    for (Place at : ColonyLogic::keys())
        for (const ColonyLogic::Standing& building : ColonyLogic::colony(at).buildings) visit(building);
}

// All buildings that stand or rise, but no command centre.
template <class Visit> void each_module(Visit visit) {
    each_building([&](const ColonyLogic::Standing& building) {
        if (building.module != ColonyLogic::CC_ID) visit(building.module);
    });
}

double new_of_category(const Record& param, const Day&) { return double(build_count(param.text("cat"))); }

double new_types(const Record&, const Day&) { return double(built_types().size()); }

double upgrades(const Record&, const Day&) {
    int64_t levels = 0;
    each_building([&](const ColonyLogic::Standing& building) { levels += building.level - 1 + (!building.rising && building.task > 0); });
    return double(levels);
}

double colonies(const Record&, const Day&) { return double(ColonyLogic::colonies().size() + Sim::section("captures").size()); }

double deck_upgrades(const Record&, const Day&) {
    int64_t levels = 0;
    for (const Built& module : VessaLogic::modules_on_deck()) levels += module.level - 1;
    for (const BuildWork& order : VessaLogic::orders()) levels += order.raises;
    return double(levels);
}

double districts(const Record&, const Day&) {
    int64_t levels = running("district");
    for (auto [id, level] : Sim::section("ship").record("districts")) levels += level.whole();
    return double(levels);
}

double stations(const Record&, const Day&) {
    int64_t levels = 0;
    for (auto [system, entries] : StationLogic::section().record("st"))
        for (auto [id, entry] : entries.record()) levels += entry.record().whole("level") + (entry.record().whole("task") > 0);
    return double(levels);
}

// --- knowledge and power

double techs(const Record& param, const Day&) {
    Text branch = param.text("branch");
    int64_t count = 0;
    for (const ResearchLogic::Tech& tech : ResearchLogic::nodes_of(branch)) count += ResearchLogic::level_of(tech.id);
    for (Text id : ResearchLogic::running_ids()) count += ResearchLogic::node(id).branch == branch;
    return double(count);
}

double biocode(const Record&, const Day&) { return double(BiocodeLogic::level() + !BiocodeLogic::running_task().empty()); }

double chapters(const Record&, const Day&) { return double(Sim::section("story").list("claimed").size()); }

double power(const Record&, const Day&) { return PowerLogic::total(); }

double rank(const Record&, const Day&) { return double(PowerLogic::rank_index()); }

// --- near and far

double new_world(const Record& param, const Day&) { return scanned_ids().contains(param.text("id")); }

double charts(const Record&, const Day&) { return double(scanned_systems()); }

double systems_seen(const Record&, const Day&) {
    Record galaxy = Sim::section("galaxy");
    List visited = galaxy.list("visited");
    bool on_the_way = GalaxyLogic::is_traveling() && !visited.has(galaxy.record("travel").whole("to"));
    return double(visited.size()) + on_the_way;
}

double expedition(const Record& param, const Day& day) { return day.flags().flag("exp:" + param.text("kind")); }

double scout(const Record&, const Day& day) { return day.flags().flag("scout"); }

double asteroids(const Record&, const Day&) {
    size_t count = 0;
    for (auto [system, field] : AsteroidLogic::section())
        count += field.record().list("harvested").size() + field.record().record("pending").size();
    return double(count);
}

// Only the latest comets of a system are remembered, so their number can stand still while new ones are taken.
double comets(const Record&, const Day& day) {
    Record before = day.snap().record("comets");
    int64_t count = 0;
    for (auto [system, entry] : Sim::section("comets"))
        for (const Value& number : entry.record().list("taken")) count += !before.list(system).has(number);
    return double(count);
}

double life_surveys(const Record&, const Day&) {
    int64_t levels = running(SurveyLogic::BIO_KIND);
    for (auto [body, entry] : SurveyLogic::section()) levels += entry.record().whole("bio_level");
    return double(levels);
}

double deep_surveys(const Record&, const Day&) {
    return double(running(SurveyLogic::DEEP_KIND) +
                  count_if(SurveyLogic::section(), [](const Record& entry) { return entry.flag("deep"); }));
}

double moons(const Record&, const Day&) {
    return double(count_if(MoonLogic::section(),
                           [](const MoonLogic::Moon& moon) { return moon.surveyed() || moon.in_survey(); }));
}

double elsewhere(const Record& param, const Day&) {
    int64_t body = VessaOrbit::body_in(GalaxyLogic::current_index());
    return VessaOrbit::is_moving() || (body >= 0 && body != param.whole("from", -1));
}

// --- ships

double ships(const Record& param, const Day&) {
    return double(FleetLogic::count(param.text("id")) + FleetLogic::pending_count(param.text("id")));
}

double harvesters(const Record&, const Day&) {
    return double(AsteroidLogic::harvesters()) + double(AsteroidLogic::harvester_build_tasks().size());
}

double repairs(const Record&, const Day&) { return double(FleetLogic::repairing() - FleetLogic::total_of(FleetLogic::DAMAGED)); }

// --- others

double replies(const Record&, const Day&) { return double(NpcEventLogic::st().record("choices").size()); }

double contacts(const Record&, const Day&) { return double(FirstContactLogic::st().record("choice").size()); }

double ruins(const Record&, const Day&) { return double(StoryLogic::natives_count(STUDIED)); }

double terms(const Record&, const Day&) {
    const std::vector<NativesLogic::Relation> all = NativesLogic::relations();
    return double(std::count_if(all.begin(), all.end(), NativesLogic::has_terms));
}

// All but hunts end without a trace: those of before must not hide the day's own.
List traceless_operations() {
    List tasks;
    for (const char* kind : {FactionLogic::KIND_CLEANSE, FactionLogic::KIND_QUEST, FactionLogic::KIND_STRIKE})
        for (const Clock::Task task : Clock::tasks_of_kind(kind)) tasks.append(task.id());
    return tasks;
}

// Raids that come to an end by themselves don't count.
double operations(const Record&, const Day& day) {
    int64_t count = running(FactionLogic::KIND_HUNT);
    for (auto [system, cleared] : FactionLogic::st().record("cleared")) count += int64_t(cleared.record().size());
    for (const Value& task : traceless_operations()) count += !day.snap().list("operations").has(task);
    return double(count);
}

// Deals of before run out during the day, and must not hide its own.
double trades(const Record&, const Day& day) {
    auto count = [](const Record& trades) { return double(trades.list(text::number(Clock::day())).size()); };
    return count(FactionLogic::st().record("trades")) - count(day.snap().record("trades"));
}

double at_peace(const Record&, const Day& day) { return double(truces(day.snap().record("truce"))); }

double guards(const Record&, const Day&) { return FactionLogic::mercs_left() > 0; }


constexpr std::pair<const char*, double (*)(const Record& param, const Day& day)> MEASURES[] = {
    {"build_cat", new_of_category}, {"build_new", new_types},        {"upgrade_bld", upgrades},     {"found_colony", colonies},
    {"research_branch", techs},     {"vessa_module", deck_upgrades}, {"vessa_district", districts}, {"biocode", biocode},
    {"station_build", stations},    {"story_claim", chapters},       {"power_gain", power},         {"rank_up", rank},
    {"scan_new_type", new_world},   {"scan_system", charts}, {"jump_new", systems_seen},   {"expedition_kind", expedition},
    {"asteroid_harvest", asteroids}, {"comet_harvest", comets},      {"bio_survey", life_surveys},  {"deep_survey", deep_surveys},
    {"ruin_study", ruins},          {"moon_survey", moons},          {"scout_send", scout},         {"vessa_orbit", elsewhere},
    {"ship_new", ships},            {"ship_tier", ships},            {"harvester_build", harvesters}, {"npc_reply", replies},
    {"first_contact", contacts},    {"diplomacy", terms},            {"hostile_op", operations},    {"faction_trade", trades},
    {"truce", at_peace},              {"hire_mercs", guards},          {"repair", repairs},
};

}


double measure(const Text& kind, const Record& param, const Day& day) {
    for (const auto& [known, now] : MEASURES)
        if (kind == known) return now(param, day);
    return 0;
}

Record snapshot() {
    List scouts;
    for (const ScoutLogic::Flight& flight : ScoutLogic::flights()) scouts.append(flight.task);
    Record comets;
    for (auto [system, entry] : Sim::section("comets")) comets.set(system, entry.record().list("taken").copy());
    const Record deals = FactionLogic::st();
    return {{"scout_tasks", scouts}, {"comets", comets}, {"trades", deals.record("trades").copy()},
            {"truce", deals.record("truce").copy()}, {"operations", traceless_operations()}};
}


int64_t build_count(const Text& category) {
    int64_t count = 0;
    each_module([&](const Text& module) { count += category.empty() || ColonyLogic::building(module).category == category; });
    return count;
}

std::set<Text> built_types() {
    std::set<Text> types;
    each_module([&](const Text& module) { types.insert(module); });
    return types;
}

std::set<Text> scanned_ids() {
    std::set<Text> ids;
    for (auto [id, when] : Sim::section("body").record("scanned")) ids.insert(id);
    for (auto [index, system] : Sim::section("systems"))
        for (Record body : system.record().list("bodies"))
            if (body.flag("scanned")) ids.insert(body.text("id"));
    return ids;
}

int64_t scanned_systems() {
    return count_if(Sim::section("systems"), [](const Record& system) { return system.flag("scanned") || system.whole("scan_task") > 0; });
}

int64_t truces(const Record& before) {
    const Record ends = FactionLogic::st().record("truce");
    int64_t count = 0;
    for (const FactionLogic::Faction& faction : FactionLogic::factions())
        count += FactionLogic::is_truce(faction.id) && ends.real(faction.id) > before.real(faction.id);
    return count;
}

}
