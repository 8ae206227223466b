// A player who has enough of everything and does what he is asked for, with the orders that the screens offer.
#pragma once
#include "base/text.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionAim.h"
#include "rules/missions/MissionLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"

namespace guided {

// Somebody who has enough, so that the missions are what takes the time.
inline void stock_up() {
    for (Text id : Sim::ALL_RESOURCES) Sim::add_resource(id, 4000);
    Sim::add_resource("energy", std::max(StorageLogic::cap("energy") - Sim::get_resource("energy"), 0.0));   // he builds no power stations
    for (const char* id : {"titanium", "tungsten", "neodymium", "iridium", "carbon", "gems", "xenon", "composite", "diamond"})
        Sim::add_resource(id, 200);
}

inline void learn() {
    for (Text branch : ResearchLogic::branches())
        for (const ResearchLogic::Tech& tech : ResearchLogic::nodes_of(branch)) ResearchLogic::start(tech.id);
}

inline bool build_in(Place colony, const Text& id) {
    const auto cell = ColonyLogic::probe_cell(colony, id);
    return !ColonyLogic::start_build(colony, cell, id).empty();
}

// As the colony itself advises: its centre opens more ground.
inline void grow(Place colony) {
    const ColonyLogic::Step step = ColonyLogic::next_step(colony);
    if (step.builds()) build_in(colony, step.building);
    else if (step.kind == step.Build)
        for (const ColonyLogic::Building& building : ColonyLogic::buildings())
            if (build_in(colony, building.id)) return;
    if (step.kind != step.Build) ColonyLogic::start_upgrade(colony, step.at);
}

inline void build(const Text& id, bool but_the_first = false) {
    const Places colonies = ColonyLogic::keys();
    for (int64_t i = but_the_first; i < int64_t(colonies.size()); ++i)
        if (build_in(colonies.at(i), id)) return;
    for (Place colony : colonies) grow(colony);
}

// On any world that she circles, else she flies to one.
inline void settle() {
    const int64_t here = GalaxyLogic::current_index(), bodies = int64_t(SystemGen::ensure(here).list("bodies").size());
    for (int64_t body = 0; body < bodies; ++body)
        if (!ColonyLogic::found({here, body}).empty()) return;
    for (int64_t body = 0; body < bodies; ++body)
        if (ColonyLogic::check_surface_found({here, body}) == "need_orbit" && !VessaOrbit::start_move({here, body}).empty()) return;
}

inline void fly_to(const Text& landmark = {}) {
    const List been = Sim::state().record("galaxy").list("visited");
    for (Record system : GalaxyGen::ensure())
        if (system.text("landmark") == landmark && !landmark.empty() && !GalaxyLogic::start_travel(system.whole("index")).empty()) return;
    for (Record system : GalaxyGen::ensure())
        if (!been.has(system.get("index")) && !GalaxyLogic::start_travel(system.whole("index")).empty()) return;
}

inline void buy_ship(const List& roles) {
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if ((roles.empty() || roles.has(word_of(ship.role))) && !FleetLogic::start_build(ship.id).empty()) return;
}

inline void pursue(const Record& asked) {
    const Text type = asked.text("type");
    const int64_t here = GalaxyLogic::current_index();
    if (type == "all" || type == "any")
        for (Record part : asked.list("conditions"))
            if (!MissionLogic::check_condition(part)) pursue(part);
    if (type == "system_scanned") SystemLogic::start_scan(here);
    if (type == "flag" && VessaOrbit::body_in(here) < 0) VessaOrbit::start_move({here, 0});
    if (type == "colony_exists") settle();
    if (type == "building" && !asked.text("id").empty()) build(asked.text("id"));
    if (type == "building" && !asked.text("category").empty())
        for (const ColonyLogic::Building& building : ColonyLogic::buildings())
            if (building.category == asked.text("category")) build(building.id, true);
    if (type == "settlement_or_habitat") build("colony_settlement"), build("habitat_module");
    if (type == "doctrine_chosen") PowerLogic::set_doctrine(PowerLogic::Doctrine::Military);
    if (type == "fleet_role" || type == "fleet_healthy") buy_ship(asked.list("roles"));
    if (type == "expedition")
        for (int64_t i = 0; i < ExpeditionLogic::target_count(); ++i) ExpeditionLogic::send(i, ExpeditionLogic::auto_group());
    if (type == "visited") fly_to();
    if (type == "landmark_visited") fly_to(asked.text("name"));
    if (const int64_t star = MissionAim::star_of(asked); star >= 0) GalaxyLogic::start_travel(star);
    if (type == "survey_deep")
        for (int64_t body = 0; body < int64_t(SystemGen::ensure(here).list("bodies").size()); ++body) SurveyLogic::start_deep({here, body});
    if (type == "asteroid_harvest" && !AsteroidLogic::has_scope(here)) GalaxyLogic::start_travel(0);
    if (type == "asteroid_harvest")
        for (const AsteroidLogic::Rock& rock : AsteroidLogic::discovered(here)) AsteroidLogic::start_harvest(here, rock.id);
    if (type == "defense_ready" || type == "power_rank")
        for (const ColonyLogic::Building& building : ColonyLogic::buildings())
            if (building.category == "defense") build(building.id);
    if (type == "weekly_claimed") Sim::state().ensure_record("weekly").set("claimed", List::of("any"));
    if (type == "story")
        for (const StoryLogic::Chapter& chapter : StoryLogic::chapters())
            if (StoryLogic::choice_pending(chapter.id)) StoryLogic::choose(chapter.id, chapter.options[0].id);
    if (NpcEventLogic::has_pending() && !NpcEventLogic::choose(0).ok) NpcEventLogic::walk_away();
}

}


