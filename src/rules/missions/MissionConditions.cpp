// What the steps of missions ask for.
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/story/StoryLogic.h"

#include "base/text.h"

#include <algorithm>
#include <functional>
#include <set>

namespace MissionLogic {

namespace {

const List SETTLED_POLICIES = List::of("collaboration", "protectorate", "alliance", "assimilated", "annexed", "emptied", "destroyed");

// Colonies from the oldest on; the first may be left out.
bool any_colony(bool but_the_first, const std::function<bool(Place)>& test) {
    const Places colonies = ColonyLogic::keys();
    return std::any_of(colonies.begin() + (but_the_first && !colonies.empty()), colonies.end(), test);
}

void add_buildings(Place colony, List to) {
    for (const ColonyLogic::Standing& building : ColonyLogic::colony(colony).buildings)
        if (!building.rising) to.append(building.module);
}


bool acknowledged(const Condition&) { return has_flag(step_flag("ack")); }

bool flag(const Condition& asked) { return has_flag(asked.name()); }

bool system_scanned(const Condition&) { return SystemGen::ensure(GalaxyLogic::current_index()).scanned(); }

bool colony_exists(const Condition& asked) {
    const Text role = asked.role(), first_role = ColonyLogic::get_colony(ColonyLogic::keys().at(0)).role();
    bool other_role = asked.flag("different_role");
    return any_colony(asked.but_the_first() || other_role, [&](Place at) {
        const Text own = ColonyLogic::get_colony(at).role();
        return (role.empty() || own == role) && !(other_role && own == first_role);
    });
}

bool counts(const Text& module, const Condition& asked) {
    if (List ids = asked.list("ids"); !ids.empty()) return ids.has(module);
    Text id = asked.id(), category = asked.category();
    return (!id.empty() && module == id) || (!category.empty() && ColonyLogic::building(module).category == category);
}

bool building(const Condition& asked) {
    int64_t found = 0;
    for (Text module : buildings(asked.but_the_first())) found += counts(module, asked);
    return found >= asked.whole("count", 1);
}

bool colony_pop(const Condition& asked) {
    return any_colony(false, [&](Place at) { return ColonyLogic::get_colony(at).whole("pop") >= asked.least(); });
}

bool homes(const Condition&) { return building({{"ids", List::of("colony_settlement", "habitat_module")}}); }

// Colonies once had a depot of their own.
bool colony_stock(const Condition&) { return has_flag("colony_collected"); }

bool all(const Condition& asked) {
    for (Condition condition : asked.parts())
        if (!check_condition(condition)) return false;
    return true;
}

bool any(const Condition& asked) {
    for (Condition condition : asked.parts())
        if (check_condition(condition)) return true;
    return false;
}

bool doctrine_chosen(const Condition&) { return Sim::section("power").real("changed_at", -1) >= 0; }

bool survey_deep(const Condition& asked) {
    int64_t deep = 0;
    for (auto [body, survey] : Sim::section("surveys")) deep += survey.record().flag("deep");
    return deep >= asked.least();
}

bool sector_spread(const Condition& asked) {
    return any_colony(false, [&](Place at) {
        if (!ColonyLogic::sector_rule(at)) return false;

        List modules;
        std::set<Text> sectors;
        add_buildings(at, modules);
        for (Text module : modules) sectors.insert(ColonyLogic::sector_for_building(module));
        return int64_t(sectors.size()) >= asked.least(3);
    });
}

bool power_rank(const Condition& asked) { return PowerLogic::rank_index() >= asked.least(); }

bool defense_ready(const Condition& asked) {
    double best = 0;
    for (const ColonyLogic::Stats& stats : ColonyLogic::all_stats()) best = std::max(best, stats.defense);
    return best >= asked.real("min", 20);
}

bool raid_settled(const Condition&) {
    for (Record raid : Sim::section("factions").list("raids"))
        if (raid.flag("won")) return true;
    return !Sim::section("factions").record("truce").empty();
}

bool fleet_role(const Condition& asked) {
    List roles = asked.roles();
    int64_t ships = 0;
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if (roles.empty() || roles.has(word_of(ship.role))) ships += FleetLogic::count(ship.id);
    return ships >= asked.least();
}

bool fleet_healthy(const Condition& asked) {
    return fleet_role({{"min", asked.least(3)}}) && FleetLogic::total_of(FleetLogic::DISABLED) == 0 && FleetLogic::upkeep_per_min() > 0;
}

bool asteroid_harvest(const Condition&) {
    for (auto [system, field] : Sim::section("asteroids"))
        if (!field.record().record("pending").empty() || !field.record().list("harvested").empty()) return true;
    return false;
}

bool expedition(const Condition& asked) {
    const Record trips = Sim::section("expeditions");
    return std::max(int64_t(trips.list("sent").size()), trips.whole("done") + int64_t(trips.record("active").size())) >= asked.least();
}

bool visited(const Condition& asked) { return StoryLogic::visited_count() >= asked.least(2); }

bool natives_policy(const Condition& asked) { return StoryLogic::natives_count(SETTLED_POLICIES) >= asked.least(); }

bool landmark_visited(const Condition& asked) { return GalaxyLogic::been_to(system_of(asked.landmark())); }

bool mega_discovered(const Condition&) {
    const std::vector<MegaLogic::Structure>& all = MegaLogic::objects();
    return !Sim::section("mega").list("revealed").empty() ||
           std::any_of(all.begin(), all.end(), [](const MegaLogic::Structure& one) { return GalaxyLogic::been_to(one.system); });
}

bool npc_choice(const Condition& asked) { return int64_t(Sim::section("npc").record("ev").record("choices").size()) >= asked.least(); }

// The list is emptied each week; a goal once claimed counts for good.
bool weekly_claimed(const Condition&) {
    if (!Sim::section("weekly").list("claimed").empty()) set_flag("weekly_claimed_once");
    return has_flag("weekly_claimed_once");
}

bool story(const Condition& asked) {
    const bool chosen = !Sim::section("story").record("choices").empty();
    return StoryLogic::chapter() >= asked.whole("min_chapter") && (chosen || !asked.flag("choice"));
}


struct Kind {
    const char* type;
    bool (*holds)(const Condition& asked);
};

constexpr Kind KINDS[] = {
    {"ack", acknowledged},
    {"system_scanned", system_scanned},
    {"flag", flag},
    {"colony_exists", colony_exists},
    {"building", building},
    {"colony_pop", colony_pop},
    {"settlement_or_habitat", homes},
    {"colony_stock", colony_stock},
    {"all", all},
    {"any", any},
    {"doctrine_chosen", doctrine_chosen},
    {"survey_deep", survey_deep},
    {"sector_spread", sector_spread},
    {"power_rank", power_rank},
    {"defense_ready", defense_ready},
    {"raid_settled", raid_settled},
    {"fleet_role", fleet_role},
    {"fleet_healthy", fleet_healthy},
    {"asteroid_harvest", asteroid_harvest},
    {"expedition", expedition},
    {"visited", visited},
    {"natives_policy", natives_policy},
    {"landmark_visited", landmark_visited},
    {"mega_discovered", mega_discovered},
    {"npc_choice", npc_choice},
    {"weekly_claimed", weekly_claimed},
    {"story", story},
};

}


int64_t system_of(const Text& landmark) {
    const SystemEntries systems = GalaxyGen::ensure();
    for (int64_t i = 0; i < int64_t(systems.size()); ++i)
        if (systems.at(i).landmark() == landmark) return i;
    return -1;
}

List buildings(bool but_the_first_colony) {
    List modules;
    Places keys = ColonyLogic::keys();
    for (int64_t i = but_the_first_colony; i < int64_t(keys.size()); ++i) add_buildings(keys.at(i), modules);
    return modules;
}

bool check_condition(const Condition& condition) {
    const Text type = condition.type();
    for (const Kind& known : KINDS)
        if (type == known.type) return known.holds(condition);
    return false;
}

}
