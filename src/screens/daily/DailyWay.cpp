#include "screens/daily/DailyWay.h"

#include "rules/system/SystemLogic.h"
#include "screens/missions/MissionWay.h"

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
    {"scout_send", {"system"}},
    {"vessa_orbit", {"system"}},
    {"jump_new", {"galaxy"}},
    {"expedition_kind", {"fleet", "part", "expedition"}},
    {"asteroid_harvest", {"fleet", "part", "asteroids"}},
    {"comet_harvest", {"fleet", "part", "asteroids"}},
    {"bio_survey", {"system"}},
    {"deep_survey", {"system"}},
    {"ruin_study", {"system"}},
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

}

Destination DailyWay::of(const DailyLogic::Task& task) {
    const Text& kind = task.kind;
    if (kind == "found_colony") return MissionWay::of({{"type", "colony_exists"}, {"other_than_first", true}});
    if (kind == "scan_system" || kind == "scan_new_type")
        return {SystemLogic::is_scanned(SystemLogic::current_index()) ? "galaxy" : "system"};
    if (kind == "ship_tier" || kind == "ship_new") return {"fleet", "ship", DailyLogic::record().record("param").record(task.id).text("id")};
    for (const Way& way : WAYS)
        if (kind == way.kind) return way.to;
    return {"hub", "section", "daily"};
}
