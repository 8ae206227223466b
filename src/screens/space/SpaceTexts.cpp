#include "screens/space/SpaceTexts.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Refusals.h"
#include "rules/core/Clock.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/moons/MoonLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/space/HalfRingLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/vessa/VessaFleetLogic.h"

namespace SpaceTexts {

namespace {

Text tech_name(const Text& building) { return tr(ResearchLogic::node(ResearchLogic::tech_of_building(building)).name_key); }

}


Text progress(const char* key, const Record& task) {
    if (task.empty()) return fill(tr(key), {{"pct", 0}, {"time", "—"}});
    const Text left = Clock::format_duration(Clock::task_remaining(task));
    return fill(tr(key), {{"pct", int64_t(100 * Clock::task_progress(task))}, {"time", left}});
}

Text station_refusal(const Text& code, const Text& id, int64_t system) {
    const bool ring = id == HalfRingLogic::ID;
    const HalfRingLogic::Plan plan = HalfRingLogic::cfg();
    if (code == "building") return progress("space.err.building", StationLogic::active_task({system}, id));
    if (code == "yard") return fill(tr("space.err.yard"), {{"n", plan.min_yard()}, {"cur", StationLogic::yard_built(system)}});
    return refusal_text(code, {"space.err"},
                        {{"tech", ring ? tr("tech." + plan.tech() + ".name") : tech_name(id)},
                         {"n", ring ? plan.min_cc() : StationLogic::min_cc()}, {"cur", StationLogic::best_cc(system)}});
}

Text moon_refusal(const Text& code, const Text& id, Place at) {
    const Text planet = SystemGen::body(MoonLogic::parent_of(at)).name();
    if (code == "tech") return fill(tr("space.err.tech"), {{"tech", tech_name(id)}});
    if (code == "spaceport" && !planet.empty()) return fill(tr("moon.err.pad_on"), {{"planet", planet}});
    return refusal_text(code, {"moon.err"}, {{"n", MoonLogic::building(id).core_needed()}, {"planet", planet}});
}

Text orbital_refusal(const Text& code, int64_t level) {
    const int64_t limit = OrbitalLogic::limit();
    if (code == "limit" && limit >= OrbitalLogic::highest_limit()) return fmt(tr("orb.err.limit_last"), limit);
    if (code == "limit" && VessaFleetLogic::check_level(VessaFleetLogic::main().id) == "max") {
        const Text tech = ResearchLogic::node(ResearchLogic::legacy_next("resources")).name_key;
        return fill(tr("orb.err.limit_research"), {{"n", limit}, {"tech", tr(tech)}});
    }
    const Text text = refusal_text(code, {"orb.err"});
    if (code == "limit") return fmt(text, limit);
    return code == "vessa" ? fmt(text, OrbitalLogic::level_def(level).min_vessa) : text;
}

Text arc_refusal(const Text& code, int64_t system) {
    if (code == "max") return tr("space.collector.max");
    if (code == "tech") return ResearchLogic::level_needed("fields", StarLogic::star_tier(system));
    if (code == "building") return progress("starfleet.err.building", StarLogic::active_task(system));
    return refusal_text(code, {"starfleet.err"});
}

}
