// What must hold for a tip to apply.
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/tutorial/TipLogic.h"

namespace TipLogic {

namespace {

const List SCREENS = List::of("system", "colony", "ship", "research", "galaxy", "chat", "body", "fleet", "hub");

double amount(const Condition& asked) { return asked.real("min", 1); }

bool building(const Condition& asked) {
    const Text id = asked.id(), category = asked.category();
    int64_t found = 0;
    for (Text module : MissionLogic::buildings()) {
        const bool named = id.empty() ? module != ColonyLogic::CC_ID : module == id;
        found += named && (category.empty() || ColonyLogic::building(module).category == category);
    }
    return found >= asked.least();
}

bool settlement(const Condition&) {
    for (Place at : ColonyLogic::keys())
        if (ColonyLogic::colony(at).has_settlement()) return true;
    return false;
}

bool colony_role(const Condition& asked) { return MissionLogic::check_condition({{"type", "colony_exists"}, {"role", asked.role()}}); }

bool arc_level(const Condition& asked) {
    for (auto [key, arc] : Sim::section("arcs"))
        if (arc.record().whole("level") >= asked.least()) return true;
    return false;
}

bool energy_deficit(const Condition&) {
    for (const ColonyLogic::Stats& stats : ColonyLogic::all_stats())
        if (stats.energy_gen < stats.energy_use) return true;
    return false;
}

bool fleet_role(const Condition& asked) {
    return MissionLogic::check_condition({{"type", "fleet_role"}, {"roles", List::of(asked.role())}, {"min", asked.least()}});
}

bool sector_colony(const Condition&) {
    for (Place at : ColonyLogic::keys())
        if (ColonyLogic::sector_rule(at)) return true;
    return false;
}

bool infested(const Condition& asked) {
    for (const char* list : {"visited", "known"})
        for (const Value& system : Sim::section("galaxy").list(list))
            if (FactionLogic::infest(system.whole()) >= amount(asked)) return true;
    return false;
}

bool star_event(const Condition&) {
    return !Sim::section("star_events").record("logged").empty() || !StarInfluence::active_event(GalaxyLogic::current_index()).empty();
}


struct Check {
    const char* name;
    bool (*holds)(const Condition& asked);
};

constexpr Check STATE_CHECKS[] = {
    {"system_scanned", [](const Condition&) { return SystemLogic::is_scanned(GalaxyLogic::current_index()); }},
    {"colonies", [](const Condition& asked) { return int64_t(ColonyLogic::keys().size()) >= asked.least(); }},
    {"building", building},
    {"settlement", settlement},
    {"colony_role", colony_role},
    {"arc_level", arc_level},
    {"fleet_ships", [](const Condition& asked) { return FleetLogic::total_of(FleetLogic::OWNED) >= asked.least(); }},
    {"energy_deficit", energy_deficit},
    {"resource", [](const Condition& asked) { return Sim::get_resource(asked.text("res")) >= amount(asked); }},
    {"research_any", [](const Condition&) { return !ResearchLogic::running_ids().empty() || StoryLogic::research_total() > 0; }},
    {"pop", [](const Condition& asked) { return MissionLogic::check_condition({{"type", "colony_pop"}, {"min", asked.least()}}); }},
    {"velocity", [](const Condition& asked) { return Sim::section("ship").real("velocity_c") >= amount(asked); }},
    {"visited", [](const Condition& asked) { return StoryLogic::visited_count() >= asked.least(); }},
    {"capture_active", [](const Condition&) { return !Sim::section("captures").empty(); }},
    {"sector_colony", sector_colony},
    {"research_level", [](const Condition& asked) { return Sim::research_level(asked.text("dir")) >= asked.least(); }},
    {"fleet_role", fleet_role},
    {"raid_seen", [](const Condition&) { return !FactionLogic::raid_log(1).empty(); }},
    {"infested", infested},
    {"mega_known", [](const Condition&) { return !MegaLogic::known_objects().empty(); }},
    {"star_event", star_event},
    {"playtime", [](const Condition& asked) { return Clock::base_seconds() >= amount(asked); }},
    {"story_chapter", [](const Condition& asked) { return StoryLogic::chapter() >= asked.least(); }},
    {"npc_seen", [](const Condition&) { return !Sim::section("npc").record("ev").record("seen").empty(); }},
    {"landmark_known", [](const Condition& asked) { return GalaxyLogic::knows(MissionLogic::system_of(asked.landmark())); }},
};

const Check* check_of(const Condition& trigger) {
    for (const Check& check : STATE_CHECKS)
        if (trigger.text("check") == check.name) return &check;
    return nullptr;
}


// Where conditions of missions are met.
const std::pair<const char*, List> PLACES[] = {
    {"system", List::of("system_scanned")},
    {"colony", List::of("colony_exists", "building", "colony_pop", "settlement_or_habitat", "colony_stock", "sector_spread", "survey_deep",
                        "defense_ready", "raid_settled")},
    {"fleet", List::of("fleet_role", "fleet_healthy", "asteroid_harvest", "expedition")},
    {"hub", List::of("doctrine_chosen", "power_rank", "weekly_claimed", "story")},
    {"galaxy", List::of("visited", "natives_policy", "landmark_visited", "mega_discovered")},
};

Text screen_of(const Condition& asked) {
    if (asked.type() == "flag") return asked.name() == "planet_selected" || asked.name() == "vessa_orbit" ? "system" : "";
    for (const auto& [screen, types] : PLACES)
        if (types.has(asked.type())) return screen;
    for (Condition part : asked.parts())
        if (const Text screen = screen_of(part); !screen.empty()) return screen;
    return {};
}

}


bool is_known_trigger(const Condition& trigger) {
    const Text type = trigger.type();
    if (type == "screen_first") return SCREENS.has(trigger.text("screen"));
    if (type == "state") return check_of(trigger);
    return type == "flag" && !trigger.name().empty();
}

bool check_trigger(const Condition& trigger, const Text& screen) {
    if (!Sim::started()) return false;

    const Text type = trigger.type();
    if (type == "screen_first") return !screen.empty() && trigger.text("screen") == screen;
    if (type == "flag") return MissionLogic::has_flag(trigger.name());
    const Check* check = type == "state" ? check_of(trigger) : nullptr;
    return check && check->holds(trigger);
}

Text mission_screen(const MissionLogic::Step& step) { return screen_of(step.condition); }

}
