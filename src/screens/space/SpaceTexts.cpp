#include "screens/space/SpaceTexts.h"

#include "base/terms.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/economy/ResSources.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/moons/MoonLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/vessa/VessaOrbit.h"

namespace SpaceTexts {

namespace {

// To the command centre that is the furthest in this system; nowhere while nobody lives there.
Destination to_centre(int64_t system) {
    for (Place colony : StationLogic::colonies_in(system))
        if (ColonyLogic::cc_level(colony) == StationLogic::best_cc(system)) return to_building(colony, ColonyLogic::CC_ID);
    return {};
}

Refusal unknown_tech(const Text& tech) {
    return {fill(tr("space.err.tech"), {{"tech", ResSources::tech_name(tech)}}), {"research", "tech", tech}};
}

// Each thing by name and with the time it would still take.
Text lost(const char* key, Place at, double left) {
    return "\n\n" + fill(tr(key), {{"name", SystemGen::body(at).name()}, {"t", Clock::format_duration(left)},
                                   {"next", Clock::format_duration(VessaOrbit::next_deploy_seconds())}});
}

}


Destination to_building(Place colony, const Text& id) {
    if (colony.empty()) return {};
    for (const ColonyLogic::Standing& building : ColonyLogic::colony(colony).buildings)
        if (building.module == id) return {"colony", "cell", colony.key() + "/" + building.at.key()};
    return {"colony", "site", colony.key() + "/" + id};
}

Text progress(const char* key, const Clock::Task& task) {
    if (task.empty()) return fill(tr(key), {{"pct", 0}, {"time", "—"}});
    const Text left = Clock::format_duration(Clock::task_remaining(task));
    return fill(tr(key), {{"pct", int64_t(100 * Clock::task_progress(task))}, {"time", left}});
}

Text lost_by_leaving() {
    const int64_t system = GalaxyLogic::current_index();
    Text all;
    if (GalaxyLogic::is_traveling()) return all;       // she has left already
    if (VessaOrbit::is_deploying())
        all = lost("ui.travel.lose_deploy", {system, VessaOrbit::now().target}, VessaOrbit::remaining_seconds());
    if (const Place at = CaptureLogic::landing_site(); at.system == system && !VessaFleetLogic::orbiting(at))
        all = all + lost("ui.travel.lose_landing", at, CaptureLogic::remaining_seconds(at));
    return all;
}

Text lost_by_leaving(const VessaFleetLogic::Vessa& sister) {
    const Place at = CaptureLogic::landing_site();
    const bool needs_her = at.system == sister.home() && VessaFleetLogic::orbiting(at) &&
                           !VessaFleetLogic::reaches(VessaOrbit::body_in(at.system), at);
    return needs_her ? lost("ui.travel.lose_landing", at, CaptureLogic::remaining_seconds(at)) : Text();
}

Refusal station_refusal(const Text& code, const Text& id, int64_t system) {
    const bool ring = id == HalfRingLogic::ID;
    const HalfRingLogic::Plan plan = HalfRingLogic::cfg();
    if (code == "building") return progress("space.err.building", StationLogic::active_task({system}, id));
    if (code == "yard") return fill(tr("space.err.yard"), {{"n", plan.min_yard()}, {"cur", StationLogic::yard_built(system)}});
    if (code == "tech") return unknown_tech(ring ? plan.tech() : ResearchLogic::tech_of_building(id));
    const int64_t centre = ring ? plan.min_cc() : StationLogic::min_cc();
    return {refusal_text(code, {"space.err"}, {{"n", centre}, {"cur", StationLogic::best_cc(system)}}),
            code == "colony" ? to_centre(system) : Destination()};
}

Refusal moon_refusal(const Text& code, const Text& id, Place at) {
    const Text planet = SystemGen::body(MoonLogic::parent_of(at)).name();
    if (code == "tech") return unknown_tech(ResearchLogic::tech_of_building(id));
    const Place colony = MoonLogic::parent_colony(at);
    const bool below = !colony.empty() && is_one_of(code, {"spaceport", "parent_cc", "pad_level"});        // its colony has to do more
    const Text words = code == "spaceport" && !planet.empty() ? "pad_on" : code;
    return {refusal_text(words, {"moon.err"}, {{"n", MoonLogic::building(id).core_needed()}, {"planet", planet}}),
            below ? to_building(colony, code == "parent_cc" ? Text(ColonyLogic::CC_ID) : Text("landing_pad")) : Destination()};
}

Refusal orbital_refusal(const Text& code, int64_t level) {
    const int64_t limit = OrbitalLogic::limit();
    if (code == "limit" && limit >= OrbitalLogic::highest_limit()) return fmt(tr("orb.err.limit_last"), limit);
    if (code == "limit" && VessaFleetLogic::check_level(VessaFleetLogic::main().id) == "max") {
        const Text tech = ResSources::tech_name(ResearchLogic::legacy_next("resources"));
        return {fill(tr("orb.err.limit_research"), {{"n", limit}, {"tech", tech}}), ResearchLogic::way_to_level("resources")};
    }
    const Text text = refusal_text(code, {"orb.err"});
    const Destination vessa = {"ship", "vessa", VessaFleetLogic::MAIN_ID};
    if (code == "limit") return {fmt(text, limit), vessa};
    if (code == "vessa") return {fmt(text, OrbitalLogic::level_def(level).min_vessa), vessa};
    return text;
}

Refusal harvest_refusal(const Text& code) {
    const bool comet = code == "tier";                 // only the larger ones catch it
    const Text ship = comet ? "harvester_2" : "harvester_1";
    const bool out = AsteroidLogic::harvesters_of(2) > 0;
    if (comet && out) return fill(tr("p3.harv.err.out"), {{"ship", ResSources::ship_name(ship)}});
    const bool none = code == "no_harvester" && !FleetLogic::has_role(FleetLogic::Role::Harvester);
    return {refusal_text(none ? "none" : code, {"p3.harv.err"}), none || comet ? Destination{"fleet", "ship", ship} : Destination()};
}

Refusal arc_refusal(const Text& code, int64_t system) {
    if (code == "max") return tr("space.collector.max");
    if (code == "tech") return {ResearchLogic::level_needed("fields", StarLogic::star_tier(system)), ResearchLogic::way_to_level("fields")};
    if (code == "building") return progress("starfleet.err.building", StarLogic::active_task(system));
    return refusal_text(code, {"starfleet.err"});
}

}
