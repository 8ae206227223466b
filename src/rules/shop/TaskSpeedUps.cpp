#include "rules/shop/TaskSpeedUps.h"

#include "base/clock.h"
#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"
#include "rules/vessa/VessaOrbit.h"

using ShopLogic::Use;

namespace TaskSpeedUps {

namespace {

constexpr double SLACK = 0.5;                          // seconds

constexpr double DAY_CAP = 21600, CUT_SHARE = 0.3, FINISH_MAX = 14400;     // unless the catalogue says otherwise

double rule(const char* name, double otherwise) { return ShopLogic::catalogue()().record("speed").real(name, otherwise); }

bool is_too_long(double seconds) { return seconds > rule("finish_max_seconds", FINISH_MAX); }      // for a thing that finishes a task

// Each day begins with a fresh allowance; what was cut from a task is remembered for as long as it runs.
Record speed_state() { return ShopLogic::shop().record("speed"); }

bool is_of_today(const Record& state) { return state.whole("day") == utc_day(wall::now()); }

Text id_of(const Clock::Task& task) { return fmt("%d", task.id()); }

Text group_of(const Clock::Task& task) { return ShopLogic::group_of(task.kind()); }

// Why a thing that shortens by a fixed time is of no use for this task now.
Text refusal(const Text& item, const Clock::Task& task) {
    if (ShopLogic::owned(item) <= 0) return "none";
    if (speed_left(group_of(task)) <= 0) return "day_cap";
    return cut_room(task) > SLACK ? "" : "task_cap";
}

struct Goods {
    Text item;
    int64_t seconds, stock;
};

Plan plan_for(const Clock::Task& task, Mode mode, const Text& key) {
    const double left = Clock::task_remaining(task);
    return {.task = task.id(), .mode = mode, .key = key, .before = left, .after = left, .ends_at = task.ends_at()};
}

Plan plan_with(const Clock::Task& task, const Goods& goods, Mode mode) {
    Plan plan = plan_for(task, mode, (mode == Mode::Single ? "single:" : "batch:") + goods.item);
    plan.item = goods.item;
    plan.owned = goods.stock;
    plan.reason = refusal(goods.item, task);
    if (!plan.reason.empty()) return plan;

    const double unit = double(goods.seconds), room = cut_room(task);
    plan.count = 1;
    if (mode == Mode::Batch) {
        const int64_t needed = to_whole(std::ceil(plan.before / unit)), fitting = to_whole(std::ceil((room - SLACK) / unit));
        plan.count = std::min({goods.stock, needed, fitting});
    }
    plan.cut = std::min({plan.before, room, double(plan.count) * unit});
    plan.after = std::max(0.0, plan.before - plan.cut);
    if (plan.count > 0) plan.spend.set(goods.item, plan.count);
    return plan;
}


// Finds the fewest things that finish a task; among equals those that waste the least.
class Finish {
public:
    Finish(const Clock::Task& task, const Text& finisher)
        : left_(Clock::task_remaining(task)), room_(cut_room(task)), day_(speed_left(group_of(task))), finisher_(finisher) {}

    void take(const Goods& goods) {
        const std::vector<Way> before = ways_;
        for (const Way& way : before)
            for (int64_t n = 1; n <= goods.stock; ++n) {
                const double begun = double(way.seconds + (n - 1) * goods.seconds);
                if (begun >= left_ || room_ - begun <= SLACK) break;
                Way next = {way.seconds + n * goods.seconds, way.count + n, way.spend.shallow_copy()};
                next.spend.set(goods.item, n);
                if (double(next.seconds) < left_) keep(next);
                else if (left_ <= room_) offer(next, double(next.seconds));
            }
    }

    void settle(Plan& plan) {
        for (const Way& way : ways_) {
            if (finisher_.empty() || is_too_long(left_ - double(way.seconds)) || day_ - double(way.seconds) <= 0) continue;
            Way next = {way.seconds, way.count + 1, way.spend.shallow_copy()};
            next.spend.set(finisher_, 1);
            offer(next, left_);
        }
        if (best_.count == 0) {
            const bool finishers_only = !finisher_.empty() && plan.owned == ShopLogic::owned(finisher_);
            plan.reason = finishers_only && is_too_long(left_) ? "too_long" : "insufficient_stock";
            return;
        }
        plan.count = best_.count;
        plan.spend = best_.spend;
        plan.cut = left_;
        plan.after = 0;
    }

private:
    struct Way {
        int64_t seconds = 0, count = 0;
        Record spend;
    };

    void keep(const Way& way) {
        for (Way& known : ways_) {
            if (known.seconds != way.seconds) continue;
            if (way.count < known.count) known = way;
            return;
        }
        ways_.push_back(way);
    }

    void offer(const Way& way, double nominal) {
        const bool better = best_.count == 0 || way.count < best_.count || (way.count == best_.count && nominal < nominal_);
        if (!better) return;
        best_ = way;
        nominal_ = nominal;
    }

    double left_, room_, day_, nominal_ = 0;
    Text finisher_;
    std::vector<Way> ways_ = std::vector<Way>(1);      // to shorter remainders; the first takes nothing
    Way best_;
};

Plan plan_to_finish(const Clock::Task& task, const std::vector<Goods>& goods, const Text& finisher) {
    Plan plan = plan_for(task, Mode::Finish, "finish_all");
    plan.owned = ShopLogic::owned(finisher);
    for (const Goods& one : goods) plan.owned += one.stock;

    const double slack = finisher.empty() ? 0 : SLACK, day = speed_left(group_of(task));
    if (plan.before > speed_most() + slack) plan.reason = "day_long";
    else if (day <= 0 || plan.before > day + slack) plan.reason = "day_cap";
    else if (plan.before > cut_room(task) + slack) plan.reason = "task_cap";
    if (!plan.reason.empty()) return plan;

    Finish finish(task, finisher);
    for (const Goods& one : goods) finish.take(one);
    finish.settle(plan);
    return plan;
}


void remember_cut(const Clock::Task& task, double seconds) {
    Record state = ShopLogic::shop().ensure_record("speed"), cuts = state.ensure_record("cuts");
    if (!is_of_today(state)) state.set("used", Record());
    state.set("day", utc_day(wall::now()));
    state.ensure_record("used").add(group_of(task), seconds);
    cuts.add(id_of(task), seconds);
    for (auto [id, cut] : cuts) {
        int64_t number = 0;
        if (!text::read_whole(id, number) || Clock::task(number).empty()) cuts.erase(id);
    }
}

double now_for(const Clock::Task& task) { return task.frame() == "ship" ? Clock::ship_seconds() : Clock::base_seconds(); }

// A task that is due now ends before this returns.
void set_end(Clock::Task task, double ends_at) {
    task.set("ends_at", ends_at);
    VessaOrbit::set_end(task.id(), ends_at);
    Clock::advance_to_now();
    Sim::state_changed("shop");
}

void cut(const Clock::Task& task, double seconds) {
    const bool ends = seconds >= Clock::task_remaining(task);
    remember_cut(task, seconds);
    set_end(task, ends ? now_for(task) : task.ends_at() - seconds);
}

// So far.
double task_cut(const Clock::Task& task) { return Sim::started() ? speed_state().record("cuts").real(id_of(task)) : 0; }

}


double speed_most() { return rule("day_cap_seconds", DAY_CAP); }

double speed_left(const Text& group) {
    if (!Sim::started()) return 0;
    const Record state = speed_state();
    return std::max(0.0, speed_most() - (is_of_today(state) ? state.record("used").real(group) : 0));
}

double cut_room(const Clock::Task& task) {
    const double cut = task_cut(task), length = task.ends_at() - task.started_at() + cut;
    return std::max(0.0, std::min(length * rule("task_cut_share", CUT_SHARE) - cut, speed_left(group_of(task))));
}

List tasks(const Text& group) {
    List found;
    for (Clock::Task task : Clock::tasks())
        if (group_of(task) == group && Clock::task_remaining(task) > 0) found.append(task);
    found.sort([](const Clock::Task& a, const Clock::Task& b) { return Clock::task_remaining(a) < Clock::task_remaining(b); });
    return found;
}

Text check(const Text& item, const Clock::Task& task) {
    const Text code = refusal(item, task);
    if (!code.empty() || ShopLogic::effect_of(item).use != Use::Finish) return code;

    const double left = Clock::task_remaining(task);
    if (is_too_long(left)) return "too_long";
    if (left > speed_left(group_of(task)) + SLACK) return "day_cap";
    return left > cut_room(task) + SLACK ? "task_cap" : "";
}

void shorten(const Text& item, const Clock::Task& task) {
    const ShopLogic::Effect effect = ShopLogic::effect_of(item);
    const double left = Clock::task_remaining(task);
    cut(task, effect.use == Use::Finish ? left : std::min({left, cut_room(task), effect.seconds}));
}

void finish_now(const Clock::Task& task) { set_end(task, now_for(task)); }

std::vector<Plan> options(int64_t id) {
    const Clock::Task task = Clock::task(id);
    const Text group = group_of(task);
    if (!Sim::started() || task.empty() || group.empty() || Clock::task_remaining(task) <= 0) return {};

    std::vector<Plan> plans;
    std::vector<Goods> goods;
    Text finisher;
    for (const ShopLogic::Item& item : ShopLogic::goods()) {
        if (item.effect.group != group) continue;
        const int64_t stock = ShopLogic::owned(item.id);
        if (item.effect.use == Use::Finish && stock > 0) finisher = item.id;
        if (item.effect.use != Use::Reduce) continue;

        goods.push_back({item.id, to_whole(item.effect.seconds), stock});
        plans.push_back(plan_with(task, goods.back(), Mode::Single));
        if (Plan batch = plan_with(task, goods.back(), Mode::Batch); batch.count > 1) plans.push_back(batch);
    }
    plans.push_back(plan_to_finish(task, goods, finisher));
    return plans;
}

Text apply(const Plan& plan) {
    const Clock::Task task = Clock::task(plan.task);
    if (!Sim::started() || task.empty() || Clock::task_remaining(task) <= 0) return "no_task";

    const std::vector<Plan> now = options(plan.task);
    const auto live = std::find_if(now.begin(), now.end(), [&](const Plan& one) { return one.key == plan.key; });
    if (live == now.end()) return "stale_plan";
    if (!live->reason.empty()) return live->reason;
    const bool same = plan.ends_at == task.ends_at() && plan.count == live->count && plan.spend == live->spend;
    if (!same || !nearly(live->cut, std::min(plan.cut, live->before))) return "stale_plan";
    for (auto [item, count] : live->spend)
        if (ShopLogic::owned(item) < count.whole()) return "none";

    for (auto [item, count] : live->spend) ShopLogic::take_item(item, count.whole());
    cut(task, live->cut);
    return {};
}

}
