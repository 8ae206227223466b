// What was done of today's tasks, and the rewards for it.
#include "rules/daily/DailyLogic.h"

#include "base/clock.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/core/Data.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyMeasures.h"

#include <algorithm>

namespace DailyLogic {

namespace {

constexpr int64_t LEAST_POWER_GAIN = 5;
constexpr int64_t NEVER = -100000;

int64_t last_sync = NEVER;                             // in milliseconds since the program began

bool is_drawn() { return Sim::state().record("daily").record("days").has(text::number(day_id())); }

// Flights come and go between two looks at them, so what was seen once is kept.
void observe(const Day& today) {
    Record flags = today.flags();
    double since = today.real("clock0") - 1;
    auto see = [&](const Text& kind, double when) {
        if (when >= since) flags.set("exp:" + kind, true);
    };
    for (const ExpeditionLogic::Flight& flight : ExpeditionLogic::active()) see(flight.goal.kind, flight.started_at);
    if (const auto report = ExpeditionLogic::last_report()) see(report->goal.kind, report->at);

    List before = today.snap().list("scout_tasks");
    for (const ScoutLogic::Flight& flight : ScoutLogic::flights())
        if (!before.has(flight.task)) flags.set("scout", true);
}

// The day of the game turns at an hour of its own, and brings expeditions other targets: one of them is asked for then.
Record asked(const Day& today, const Text& id) {
    const Record drawn = today.about(id);
    const Text kind = drawn.text("kind");
    if (template_(id).kind != "expedition_kind" || today.flags().flag("exp:" + kind)) return drawn;
    for (int64_t i = 0; i < ExpeditionLogic::target_count(); ++i)
        if (ExpeditionLogic::target(i).kind == kind && !ExpeditionLogic::nav_locked(i)) return drawn;
    return {{"kind", ExpeditionLogic::target(0).kind}};
}

// Task -> its measure.
Record measures(const Day& today) {
    const Economy::Look look;
    Record now;
    for (Text id : today.ids()) now.set(id, DailyMeasures::measure(template_(id).kind, asked(today, id), today));
    return now;
}

bool is_done(const Day& today, const Text& id) { return today.best().real(id) >= target_of(id, today.about(id)); }

Value text_argument(const Text& kind, const Record& param) {
    if (kind == "build_cat") return tr("build.cat." + param.text("cat"));
    if (kind == "research_branch") return tr("ui.tech.branch." + param.text("branch"));
    if (kind == "scan_new_type") return Data::display_name(param.text("id"));
    if (kind == "expedition_kind") return tr("fleet2.exp.kind." + param.text("kind"));
    if (kind == "ship_new" || kind == "ship_tier") return tr(fmt("starfleet.ship.%s.name", param.text("id")));
    if (kind == "power_gain") return param.whole("target", LEAST_POWER_GAIN);
    return "";
}

Task task_entry(const Day& today, const Text& id) {
    const Template& task = template_(id);
    const Record param = asked(today, id);
    const double target = target_of(id, param);
    return {id, task.kind, fmt(tr("daily.t." + task.kind), text_argument(task.kind, param)),
            param.text("id", param.text("branch", param.text("kind", param.text("cat")))),
            std::min(today.best().real(id), target), target, is_done(today, id), today.claimed().has(id), task.reward};
}

Block block_entry(const Day& today, const Record& def) {
    Block block = {.id = def.text("id"), .icon = def.text("icon")};
    for (Text id : today.ids()) {
        if (template_(id).block != block.id) continue;
        block.tasks.push_back(task_entry(today, id));
        block.done += block.tasks.back().done;
    }
    return block;
}

void pay(const Reward& reward) {
    reward.claim();
    Sim::state_changed("daily");
}

}


void sync(bool force, int64_t min_ms) {
    if (!Sim::started()) return;

    int64_t now = wall::milliseconds();
    if (!force && now - last_sync < min_ms && is_drawn()) return;
    last_sync = now;
    const Day today = record();
    if (today.empty()) return;

    observe(today);
    Record best = today.best();
    for (auto [id, value] : measures(today)) best.set(id, std::max(best.real(id), value.real() - today.base().real(id)));
}

void outlast(const std::function<void()>& loss) {
    if (!is_drawn()) return loss();

    const Day today = record();
    const Record before = measures(today);
    loss();
    for (auto [id, value] : measures(today)) today.base().add(id, value.real() - before.real(id));
}

Progress progress() {
    Progress all = {.day = day_id()};
    sync(true);
    const Day today = record();
    for (Record def : today.empty() ? List() : catalogue()().list("blocks")) {
        Block block = block_entry(today, def);
        if (block.tasks.empty()) continue;
        for (const Task& task : block.tasks) {
            ++all.total;
            all.claimed += task.claimed;
            all.claimable += task.done && !task.claimed;
        }
        all.blocks.push_back(std::move(block));
    }
    all.bonus_claimed = today.flag("bonus");
    all.bonus_ready = all.total > 0 && all.claimed == all.total && !all.bonus_claimed;
    all.claimable += all.bonus_ready;
    return all;
}

// Power asks for more the further the game has come.
double target_of(const Text& id, const Record& about) {
    const Template& task = template_(id);
    return task.kind == "power_gain" ? double(about.whole("target", LEAST_POWER_GAIN)) : task.target;
}

int64_t claimable_count() { return progress().claimable; }


bool can_claim(const Text& id) {
    const Day today = record();
    if (!today.ids().has(id) || today.claimed().has(id)) return false;
    sync(true);
    return is_done(today, id);
}

bool claim(const Text& id) {
    if (!can_claim(id)) return false;
    record().claimed().append(id);
    pay(template_(id).reward);
    return true;
}

bool claim_bonus() {
    if (!progress().bonus_ready) return false;
    record().set("bonus", true);
    pay(bonus_reward());
    return true;
}

}
