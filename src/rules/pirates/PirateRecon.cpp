// What scouts find out about raids on their way and about lairs.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/pirates/PirateLogic.h"

namespace PirateLogic {

namespace {

constexpr double RAID_COUNTER = 0.15, MOST_COUNTER = 0.85;   // how well they keep scouts away

Record nothing_there() { return {{"ok", false}}; }


Record truth_of_lair(const Text& id) {
    const Siege lair = lair_info(id);
    if (lair.empty() || lair.cleared) return nothing_there();
    const Side side = stage_side(id, lair.stage);
    return {{"ok", true},
            {"kind", side.kind},
            {"me", "attacker"},
            {"side", side.stacks},
            {"power", BattleLogic::strength(side.stacks, side.kind, true)},
            {"loot", lair.reward},
            {"counter", clamp(0.1 * double(lair.level), 0.0, MOST_COUNTER)},
            {"dist", 1.0},
            {"name", FactionLogic::name_of(lair.faction)},
            {"name_tr", FactionLogic::name_key(lair.faction)},
            {"system", lair.system}};
}


Record truth_of_raid(const Text& key) {
    Record raid = raid_rec(key);
    const ThreatLogic::RaidPlan plan = raid.text("status") == "inbound" ? raid_plan(raid) : ThreatLogic::RaidPlan();
    if (plan.empty()) return nothing_there();
    const Record side = plan.fleet.stacks;
    return {{"ok", true},
            {"kind", "siege"},
            {"me", "defender"},
            {"side", side},
            {"power", BattleLogic::strength(side, "siege", false)},
            {"loot", Record()},
            {"counter", RAID_COUNTER},
            {"dist", 1.0},
            {"name", FactionLogic::name_of(raid.text("fid"))},
            {"name_tr", FactionLogic::name_key(raid.text("fid"))},
            {"system", raid.whole("system")}};
}

}


void register_recon(const Text& tid) {
    const auto colon = tid.view().find(':');
    if (colon == std::string_view::npos) return;
    const Text kind = tid.view().substr(0, colon), key = tid.view().substr(colon + 1);
    ReconLogic::register_truth(tid, [kind, key] {
        if (!Sim::started()) return nothing_there();
        return kind == "lair" ? truth_of_lair(key) : truth_of_raid(key);
    });
}

}
