#include "screens/daily/DailyWay.h"

#include "rules/battle/ScoutLogic.h"
#include "rules/core/places.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionAim.h"
#include "rules/natives/NativesLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"

namespace {

struct Way {
    const char* kind;
    Destination to;
};
const Way WAYS[] = {
    {"build_cat", {"colony"}},
    {"build_new", {"colony"}},
    {"upgrade_bld", {"colony"}},
    {"vessa_module", {"ship", "part", "deck"}},
    {"vessa_district", {"ship", "part", "districts"}},
    {"station_build", {"system"}},
    {"harvester_build", {"fleet", "part", "asteroids"}},
    {"research_branch", {"research"}},
    {"biocode", {"research"}},
    {"rank_up", {"hub", "section", "power"}},
    {"jump_new", {"galaxy"}},
    {"expedition_kind", {"fleet", "part", "expedition"}},
    {"asteroid_harvest", {"fleet", "part", "asteroids"}},
    {"comet_harvest", {"fleet", "part", "asteroids"}},
    {"moon_survey", {"system"}},
    {"first_contact", {"hub", "section", "npc"}},
    {"npc_reply", {"hub", "section", "npc"}},
    {"diplomacy", {"system"}},
    {"faction_trade", {"hub", "section", "factions"}},
    {"truce", {"hub", "section", "factions"}},
    {"hire_mercs", {"hub", "section", "factions"}},
    {"hostile_op", {"hub", "section", "factions"}},
    {"repair", {"fleet"}},
    {"story_claim", {"hub", "section", "story"}},
};

// Orders of a world's wheel.
struct Order {
    const char *kind, *order;
    Text (*check)(Place world);
};
const Order ORDERS[] = {
    {"scout_send", "scout", [](Place at) { return ScoutLogic::check_send(at); }},
    {"vessa_orbit", "orbit", [](Place at) { return VessaOrbit::check_move(at); }},
    {"bio_survey", "bio", [](Place at) { return SurveyLogic::check_bio(at); }},
    {"deep_survey", "deep", [](Place at) { return SurveyLogic::check_deep(at); }},
    {"ruin_study", "ruins", [](Place at) { return NativesLogic::check_study(at); }},
};

// To the first world around that takes the order now.
Destination to_world(const Order& order) {
    Place at = {GalaxyLogic::current_index(), 0};
    for (const int64_t bodies = int64_t(SystemGen::ensure(at.system).bodies().size()); at.body < bodies; ++at.body)
        if (order.check(at).empty()) return {"system", order.order, at.key()};
    return {"system"};
}

}

Destination DailyWay::of(const DailyLogic::Task& task) {
    const Text& kind = task.kind;
    if (kind == "found_colony") return MissionAim::of({{"type", "colony_exists"}, {"other_than_first", true}});
    if (kind == "scan_system" || kind == "scan_new_type")
        return {SystemLogic::is_scanned(GalaxyLogic::current_index()) ? "galaxy" : "system"};
    if (kind == "ship_tier" || kind == "ship_new") return {"fleet", "ship", task.about};
    for (const Order& order : ORDERS)
        if (kind == order.kind) return to_world(order);
    for (const Way& way : WAYS)
        if (kind == way.kind) return way.to;
    return {"hub", "section", "daily"};
}
