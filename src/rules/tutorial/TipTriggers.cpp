// What must hold for a tip to apply, and where a step of a mission is done.
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/missions/MissionLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/tutorial/TipLogic.h"

#include "base/text.h"

#include <algorithm>

namespace TipLogic {

namespace {

const List SCREENS = List::of("system", "colony", "ship", "research", "galaxy", "chat", "body", "fleet", "hub");

Record section(Key name) { return Sim::state().record(name); }

int64_t least(const Record& asked) { return asked.whole("min", 1); }

// Many tips ask what missions ask as well.
bool as_mission(const char* type, const Record& more) {
    Record condition = more.shallow_copy();
    condition.set("type", type);
    return MissionLogic::check_condition(condition);
}


bool system_scanned(const Record&) { return section("systems").record(text::number(double(GalaxyLogic::here()))).flag("scanned"); }

bool colonies(const Record& asked) { return int64_t(section("colonies").size()) >= least(asked); }

bool building(const Record& asked) {
    Text id = asked.text("id"), category = asked.text("category");
    int64_t found = 0;
    for (Text module : MissionLogic::buildings()) {
        bool named = id.empty() ? !(module == ColonyLogic::CC_ID) : module == id;
        found += named && (category.empty() || ColonyLogic::building(module).category == category);
    }
    return found >= least(asked);
}

bool settlement(const Record&) {
    for (Text key : ColonyLogic::keys())
        if (ColonyLogic::colony(key).has_settlement()) return true;
    return false;
}

bool colony_role(const Record& asked) {
    for (auto [key, colony] : section("colonies"))
        if (colony.record().text("role") == asked.text("role")) return true;
    return false;
}

bool arc_level(const Record& asked) {
    for (auto [key, arc] : section("arcs"))
        if (arc.record().whole("level") >= least(asked)) return true;
    return false;
}

bool fleet_ships(const Record& asked) {
    int64_t ships = 0;
    for (auto [id, count] : section("fleet").record("ships")) ships += count.whole();
    return ships >= least(asked);
}

bool energy_deficit(const Record&) {
    for (const ColonyLogic::Stats& stats : ColonyLogic::all_stats())
        if (stats.energy_gen < stats.energy_use) return true;
    return false;
}

bool resource(const Record& asked) { return Sim::get_resource(asked.text("res")) >= asked.real("min", 1); }

bool research_any(const Record&) {
    if (!section("research").list("queue").empty()) return true;
    for (auto [direction, level] : section("research").record("levels"))
        if (level.real() > 0) return true;
    return false;
}

bool pop(const Record& asked) { return as_mission("colony_pop", {{"min", least(asked)}}); }

bool velocity(const Record& asked) { return section("ship").real("velocity_c") >= asked.real("min", 1); }

bool visited(const Record& asked) { return as_mission("visited", {{"min", least(asked)}}); }

bool capture_active(const Record&) { return !section("captures").empty(); }

bool sector_colony(const Record&) {
    for (Text key : ColonyLogic::keys())
        if (ColonyLogic::sector_rule(key)) return true;
    return false;
}

bool research_level(const Record& asked) { return Sim::research_level(asked.text("dir")) >= least(asked); }

bool fleet_role(const Record& asked) {
    return as_mission("fleet_role", {{"roles", List::of(asked.text("role"))}, {"min", least(asked)}});
}

bool raid_seen(const Record&) { return !section("factions").list("raids").empty(); }

bool infested(const Record& asked) {
    for (const char* list : {"visited", "known"})
        for (const Value& system : section("galaxy").list(list))
            if (FactionLogic::infest(system.whole()) >= asked.real("min", 1)) return true;
    return false;
}

bool mega_known(const Record&) { return !MegaLogic::known_objects().empty(); }

bool star_event(const Record&) {
    Record events = section("star_events");
    return !events.list("logged").empty() || !events.record("logged").empty() || !StarInfluence::active_event(GalaxyLogic::here()).empty();
}

bool playtime(const Record& asked) { return Clock::base_seconds() >= asked.real("min", 1); }

bool story_chapter(const Record& asked) { return as_mission("story", {{"min_chapter", least(asked)}}); }

bool npc_seen(const Record&) {
    Record encounters = section("npc").record("ev");
    return !encounters.list("seen").empty() || !encounters.record("seen").empty();
}

bool landmark_known(const Record& asked) {
    for (Record system : GalaxyGen::ensure()) {
        if (!(system.text("landmark") == asked.text("name"))) continue;
        Value index = system.get("index");
        return section("galaxy").list("known").has(index) || section("galaxy").list("visited").has(index);
    }
    return false;
}


struct Check {
    const char* name;
    bool (*holds)(const Record& asked);
};

constexpr Check STATE_CHECKS[] = {
    {"system_scanned", system_scanned},
    {"colonies", colonies},
    {"building", building},
    {"settlement", settlement},
    {"colony_role", colony_role},
    {"arc_level", arc_level},
    {"fleet_ships", fleet_ships},
    {"energy_deficit", energy_deficit},
    {"resource", resource},
    {"research_any", research_any},
    {"pop", pop},
    {"velocity", velocity},
    {"visited", visited},
    {"capture_active", capture_active},
    {"sector_colony", sector_colony},
    {"research_level", research_level},
    {"fleet_role", fleet_role},
    {"raid_seen", raid_seen},
    {"infested", infested},
    {"mega_known", mega_known},
    {"star_event", star_event},
    {"playtime", playtime},
    {"story_chapter", story_chapter},
    {"npc_seen", npc_seen},
    {"landmark_known", landmark_known},
};

const Check* check_of(const Record& trigger) {
    for (const Check& check : STATE_CHECKS)
        if (trigger.text("check") == check.name) return &check;
    return nullptr;
}


struct Place {
    const char* condition;
    const char* screen;
};

constexpr Place PLACES[] = {
    {"system_scanned", "system"},   {"colony_exists", "colony"},  {"building", "colony"},
    {"colony_pop", "colony"},       {"settlement_or_habitat", "colony"}, {"colony_stock", "colony"},
    {"sector_spread", "colony"},    {"survey_deep", "colony"},    {"defense_ready", "colony"},
    {"raid_settled", "colony"},     {"fleet_role", "fleet"},      {"fleet_healthy", "fleet"},
    {"asteroid_harvest", "fleet"},  {"expedition", "fleet"},      {"doctrine_chosen", "hub"},
    {"power_rank", "hub"},          {"weekly_claimed", "hub"},    {"story", "hub"},
    {"visited", "galaxy"},          {"natives_policy", "galaxy"}, {"landmark_visited", "galaxy"},
    {"mega_discovered", "galaxy"},
};

}


bool is_known_trigger(const Record& trigger) {
    Text type = trigger.text("type");
    if (type == "screen_first") return SCREENS.has(trigger.text("screen"));
    if (type == "state") return check_of(trigger);
    return type == "flag" && !trigger.text("name").empty();
}

bool check_trigger(const Record& trigger, const Text& screen) {
    if (!Sim::started()) return false;

    Text type = trigger.text("type");
    if (type == "screen_first") return !screen.empty() && trigger.text("screen") == screen;
    if (type == "flag") return MissionLogic::has_flag(trigger.text("name"));
    const Check* check = type == "state" ? check_of(trigger) : nullptr;
    return check && check->holds(trigger);
}

Text mission_screen(const Record& condition) {
    Text type = condition.text("type"), flag = condition.text("name");
    if (type == "flag") return flag == "planet_selected" || flag == "vessa_orbit" ? "system" : "";
    for (const Place& place : PLACES)
        if (type == place.condition) return place.screen;
    for (Record part : condition.list("conditions"))
        if (Text screen = mission_screen(part); !screen.empty()) return screen;
    return {};
}

}
