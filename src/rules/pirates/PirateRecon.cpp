// What scouts find out about raids on their way and about lairs.
#include "base/numbers.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/pirates/pirate_state.h"

namespace PirateLogic {

namespace {

constexpr double RAID_COUNTER = 0.15, MOST_COUNTER = 0.85;   // how well they keep scouts away

ReconLogic::Target truth_of_lair(const Text& id) {
    const Siege lair = lair_info(id);
    if (lair.empty() || lair.cleared) return {};
    const Side side = stage_side(id, lair.stage);
    return {.there = true,
            .kind = side.kind,
            .side = side.stacks,
            .loot = lair.reward,
            .power = BattleLogic::strength(side.stacks, side.kind, Battle::DEFENDER),
            .counter = clamp(0.1 * double(lair.level), 0.0, MOST_COUNTER),
            .name = FactionLogic::name_of(lair.faction),
            .name_key = FactionLogic::name_key(lair.faction),
            .system = lair.system};
}


ReconLogic::Target truth_of_raid(const Text& key) {
    const SavedRaid raid = raid_rec(key);
    const ThreatLogic::RaidPlan plan = raid.inbound() ? raid_plan(raid) : ThreatLogic::RaidPlan();
    if (plan.empty()) return {};
    const Record side = plan.fleet.stacks;
    return {.there = true,
            .kind = Battle::Kind::Siege,
            .me = Battle::DEFENDER,
            .side = side,
            .power = BattleLogic::strength(side, Battle::Kind::Siege),
            .counter = RAID_COUNTER,
            .name = FactionLogic::name_of(raid.faction()),
            .name_key = FactionLogic::name_key(raid.faction()),
            .system = raid.system()};
}

}


void register_recon(const Text& tid) {
    const auto colon = tid.view().find(':');
    if (colon == std::string_view::npos) return;
    const Text kind = tid.view().substr(0, colon), key = tid.view().substr(colon + 1);
    ReconLogic::register_truth(tid, [kind, key] {
        return !Sim::started() ? ReconLogic::Target() : kind == "lair" ? truth_of_lair(key) : truth_of_raid(key);
    });
}

}
