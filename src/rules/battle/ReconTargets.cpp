// Targets as they are, and what the player knows of them.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/recon_reports.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/pirates/PirateLogic.h"

#include <algorithm>
#include <map>

namespace ReconLogic {

namespace {

constexpr double LY_PER_DISTANCE = 3, NEAREST = 1, FARTHEST = 6;

std::map<Text, Truth>& registry() {
    static std::map<Text, Truth> known;
    return known;
}

double counter_of(double counter) { return clamp(counter, 0.0, setting("counter", "cap")); }

double distance_to(int64_t system) {
    const List systems = GalaxyGen::ensure();
    auto star = [&](int64_t index) { return systems.at(clamp<int64_t>(index, 0, int64_t(systems.size()) - 1)).record(); };
    return clamp(GalaxyGen::distance_ly(star(GalaxyLogic::current_index()), star(system)) / LY_PER_DISTANCE, NEAREST, FARTHEST);
}

// The pirates on the way to one of today's targets.
Target expedition_truth(const Text& id) {
    for (const ExpeditionLogic::Goal& goal : ExpeditionLogic::targets()) {
        if (goal.id != id) continue;

        Record pirates = ExpeditionLogic::pirate_fleet(goal.distance);
        return {.there = true,
                .me = Battle::DEFENDER,
                .side = pirates,
                .power = BattleLogic::strength(pirates),
                .counter = counter_of(setting("counter", "exp_per_dist") * double(goal.distance)),
                .dist = double(goal.distance),
                .name = goal.code};
    }
    return {};
}

Target base_truth(const Text& faction) {
    const ThreatLogic::Base base = ThreatLogic::base_info(faction);
    if (!base.alive) return {};

    const Record garrison = ThreatLogic::garrison_side(faction, base.level);
    return {.there = true,
            .kind = Battle::Kind::Siege,
            .side = garrison,
            .loot = ThreatLogic::strike_loot(faction, base.level),
            .power = BattleLogic::strength(garrison, Battle::Kind::Siege, Battle::DEFENDER),
            .counter = counter_of(setting("counter", "base_per_level") * double(base.level)),
            .dist = distance_to(base.system),
            .name = FactionLogic::name_of(faction),
            .name_key = FactionLogic::name_key(faction),
            .system = base.system};
}

Target mega_truth(const Text& id) {
    const MegaLogic::Structure& object = MegaLogic::get_object(id);
    if (object.empty() || !MegaLogic::is_known(id) || MegaLogic::owner(id) == MegaLogic::PLAYER) return {};

    return {.there = true,
            .counts_power = true,
            .power = MegaLogic::holder_strength(id),
            .counter = counter_of(setting("counter", "mega") + (object.core ? setting("counter", "mega_core") : 0)),
            .dist = distance_to(object.system),
            .name = MegaLogic::display_name(id),
            .name_key = "mega." + id + ".name"};
}

}


Target truth(const Text& tid) {
    const size_t colon = tid.view().find(':');
    if (colon == std::string_view::npos) return {};

    const Text kind = tid.view().substr(0, colon), key = tid.view().substr(colon + 1);
    const bool of_pirates = kind == "raid" || kind == "lair";
    if (of_pirates && !registry().count(tid)) PirateLogic::register_recon(tid);    // forgotten with every start of the program

    if (auto known = registry().find(tid); known != registry().end()) return known->second();
    if (!Sim::started()) return {};
    if (kind == "exp") return expedition_truth(key);
    if (kind == "base") return base_truth(key);
    return kind == "mega" ? mega_truth(key) : Target();
}

void register_truth(const Text& tid, Truth truth) { registry()[tid] = std::move(truth); }


Report report_fresh(const Text& tid) {
    const Knowledge known = knowledge(tid);
    return known.scouted ? known.report : Report();
}

// The better report stays; between equals the newer one does.
bool store_report(const Text& tid, const Report& report) {
    Record reports = state().record("reports");
    const Report known = reports.record(tid);
    if (known.left() > 0 && known.accuracy() > report.accuracy()) return false;

    reports.set(tid, report);
    return true;
}

Knowledge knowledge(const Text& tid) {
    reconcile();
    const Report report = state().record("reports").record(tid);
    const bool fresh = report.left() > 0;
    return {report, fresh, !fresh && !report.empty()};
}

Text ui_sig() {
    if (state().empty()) return {};

    reconcile();
    List parts = List::of(text::number(state().whole("rev")));
    for (auto [tid, report] : state().record("reports"))
        parts.append(fmt("%s:%d", tid, Report(report).left() > 0 ? 1 : 0));
    return text::join(parts, "|");
}

Result last_result(const Text& tid) {
    Record last = state().record("last");
    return last.text("tid") == tid ? Result{last.whole("lost"), last.whole("alive"), last.real("at")} : Result();
}

}
