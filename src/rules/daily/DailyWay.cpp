#include "rules/daily/DailyWay.h"

#include "base/terms.h"
#include "base/text.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/places.h"
#include "rules/daily/DailyMeasures.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/missions/MissionAim.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <set>

namespace {

struct Way {
    const char* kind;
    Destination to;
};
// What a week or a chapter calls by another name than a day does.
const Record SAME_AS = {{"asteroid_loot", "asteroid_harvest"}, {"colonies", "found_colony"},
                        {"natives", "ruin_study"}, {"research", "research_branch"}, {"ruins", "ruin_study"},
                        {"scans", "scan_system"}, {"treaties", "diplomacy"}};

const Way WAYS[] = {
    {"vessa_module", {"ship", "part", "deck"}},
    {"vessa_district", {"ship", "part", "districts"}},
    {"station_build", {"system", "works"}},
    {"biocode", {"research", "section", "biocode"}},
    {"rank_up", {"hub", "section", "power"}},
    {"power_gain", {"hub", "section", "power"}},
    {"comet_harvest", {"fleet", "part", "asteroids"}},
    {"first_contact", {"hub", "section", "npc"}},
    {"npc_reply", {"hub", "section", "npc"}},
    {"faction_trade", {"hub", "deal", "faction_trade"}},
    {"truce", {"hub", "deal", "truce"}},
    {"hire_mercs", {"hub", "deal", "hire_mercs"}},
    {"hostile_op", {"hub", "deal", "hostile_op"}},
    {"pirates_killed", {"hub", "deal", "pirates_killed"}},
    {"swarm_killed", {"hub", "deal", "swarm_killed"}},
    {"story_claim", {"hub", "section", "story"}},
    {"fleet", {"fleet"}},
    {"ships_built", {"fleet"}},
};

Text moon_refusal(Place at) {
    const bool wanted = MoonLogic::is_target(SystemGen::body(at)) && !MoonLogic::is_surveyed(at);
    return wanted ? "" : "no_new";
}

// A world that she knows takes minutes, a new one up to days.
Text orbit_refusal(Place at) {
    const Text refusal = VessaOrbit::check_move(at);
    return refusal.empty() && !VessaOrbit::is_familiar(at) ? Text("busy") : refusal;
}

// Orders of a world's wheel, or of its card.
struct Order {
    const char *kind, *order;
    Text (*check)(Place world);
    bool from_afar = false;                            // the ship need not be there
};
const Order ORDERS[] = {
    {"scout_send", "scout", [](Place at) { return ScoutLogic::check_send(at); }},
    {"vessa_orbit", "orbit", orbit_refusal},
    {"bio_survey", "bio", [](Place at) { return SurveyLogic::check_bio(at); }},
    {"deep_survey", "deep", [](Place at) { return SurveyLogic::check_deep(at); }},
    {"ruin_study", "ruins", [](Place at) { return NativesLogic::check_study(at); }, true},
    {"moon_survey", "moon", moon_refusal},
};

Destination to_new_star() { return MissionAim::of({{"type", "visited"}}); }

// What is not known yet lies here until the system is scanned, then at other stars.
Destination to_unknown() { return SystemLogic::is_scanned(GalaxyLogic::current_index()) ? to_new_star() : Destination{"system"}; }

// To the first world that takes the order now, else to one that will soon, whose wheel says what is missing.
Destination to_world(const Order& order) {
    Destination later;
    List systems = List::of(GalaxyLogic::current_index());
    for (Value known : order.from_afar ? GalaxyLogic::visited() : List()) systems.append(known);
    for (Value system : systems) {
        Place at = {system.whole(), 0};
        if (!SystemLogic::is_scanned(at.system)) continue;
        for (const int64_t bodies = int64_t(SystemGen::ensure(at.system).bodies().size()); at.body < bodies; ++at.body) {
            const Text refusal = order.check(at);
            const Destination there = {"system", order.order, at.key()};
            if (refusal.empty()) return there;
            if (later.empty() && is_one_of(refusal, {"resources", "busy", "no_free"})) later = there;
        }
    }
    return later.empty() ? to_unknown() : later;
}

Destination to_structure() {
    for (const MegaLogic::Structure& whole : MegaLogic::known_objects())
        if (!MegaLogic::is_player(whole.id)) return {"galaxy", "system", text::number(double(whole.system))};
    return to_new_star();
}

// To the site of a building that there is nowhere yet, of a certain kind or any; rather of one that can be ordered at once.
Destination to_site(const Text& category) {
    const std::set<Text> built = DailyMeasures::built_types();
    Destination later = {"colony"};
    for (Place at : ColonyLogic::keys())
        for (const ColonyLogic::Building& building : ColonyLogic::buildings()) {
            if (built.contains(building.id) || (!category.empty() && building.category != category)) continue;
            const Text code = ColonyLogic::building_code(at, building.id);
            const Destination site = {"colony", "site", at.key() + "/" + building.id};
            if (code.empty()) return site;
            if (later.card.empty() && is_one_of(code, {"resources", "slots"})) later = site;
        }
    return later;
}

Destination to_upgrade() {
    for (Place at : ColonyLogic::keys())
        for (const ColonyLogic::Standing& building : ColonyLogic::colony(at).buildings)
            if (ColonyLogic::check_upgrade(at, building.at).empty())
                return {"colony", "cell", at.key() + "/" + building.at.key()};
    return {"colony"};
}

// To a condenser that stands, which can do more, or to where the first one can.
Destination to_plasma() {
    constexpr const char* MAKER = "plasma_condenser";
    for (Place at : ColonyLogic::keys())
        for (const ColonyLogic::Standing& building : ColonyLogic::colony(at).buildings)
            if (building.module == MAKER) return {"colony", "cell", at.key() + "/" + building.at.key()};
    return MissionAim::of({{"type", "building"}, {"id", MAKER}});
}

Destination to_repair() {
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if (FleetLogic::damaged(ship.id) > 0) return {"fleet", "ship", ship.id};
    return {"fleet"};
}

// To the first tech that can be studied now, of any branch or of the one that is asked for.
Destination to_tech(const Text& branch) {
    for (const Text wanted : branch.empty() ? ResearchLogic::branches() : List::of(branch))
        for (const ResearchLogic::Tech& tech : ResearchLogic::nodes_of(wanted))
            if (ResearchLogic::check_start(tech.id).empty()) return {"research", "tech", tech.id};
    return {"research", "section", branch};
}

}

Destination DailyWay::of(const DailyLogic::Task& task) {
    const Text kind = SAME_AS.text(task.kind, task.kind);
    if (kind == "visited" || kind == "jump_new") return to_new_star();
    if (kind == "diplomacy") return MissionAim::of({{"type", "natives_policy"}});
    if (kind == "plasma") return to_plasma();
    if (kind == "asteroid_harvest") return MissionAim::of({{"type", kind}});
    if (kind == "harvester_build") return MissionAim::of({{"type", "fleet_role"}, {"roles", List::of("harvester")}});
    if (kind == "found_colony") return MissionAim::of({{"type", "colony_exists"}, {"other_than_first", true}});
    if (kind == "scan_system" || kind == "scan_new_type") return to_unknown();
    if (kind == "build_new" || kind == "build_cat") return to_site(task.about);
    if (kind == "upgrade_bld") return to_upgrade();
    if (kind == "mega") return to_structure();
    if (kind == "repair") return to_repair();
    if (kind == "research_branch") return to_tech(task.about);
    if (kind == "expedition_kind") return {"fleet", "expedition", task.about};
    if (kind == "ship_tier" || kind == "ship_new") return {"fleet", "ship", task.about};
    for (const Order& order : ORDERS)
        if (kind == order.kind) return to_world(order);
    for (const Way& way : WAYS)
        if (kind == way.kind) return way.to;
    return {"hub", "section", "daily"};
}
