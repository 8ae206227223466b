// Steps that are done pay their reward and give way to the next.
#include "rules/core/Rewards.h"
#include "rules/core/Sim.h"
#include "rules/missions/MissionLogic.h"
#include "rules/shop/ShopLogic.h"

#include "base/text.h"
#include "base/translate.h"

namespace MissionLogic {

namespace {

constexpr int MOST_AT_ONCE = 20;           // steps that a game far ahead of its missions finishes in one go

void go_on_after(const Mission& finished) {
    Record section = ensure();
    List done = section.list("done");
    if (!done.has(finished.id)) done.append(finished.id);

    const bool goes_on = !done.has(finished.next) && !mission(finished.next).empty();
    section.set("active", goes_on ? finished.next : Text());
    section.set("step", 0);
}

void finish_step() {
    Record section = ensure();
    const Mission current = active_mission();
    const Step step = active_step();
    int64_t number = section.whole("step") + 1;
    bool complete = number == int64_t(current.steps.size());
    Rewards::pay(step.reward);
    Sim::log_event("log.mission_step", {{"mission", current.id},
                                        {"step", number},
                                        {"title", tr(step.title_key)},
                                        {"mission_complete", complete}});
    section.set("step", number);
    if (complete) go_on_after(current);
    step_changed(section.text("active"), section.whole("step"));
    Sim::state_changed("missions");
}

}


// Rewards announce themselves at once, and whoever listens may ask again: the step is paid only once.
bool evaluate() {
    static bool running = false;
    if (running || ensure().empty()) return false;

    running = true;
    int finished = 0;
    while (finished < MOST_AT_ONCE && check_condition(active_step().condition)) {
        finish_step();
        ++finished;
    }
    running = false;
    return finished > 0;
}

Text reward_text(const Record& reward) {
    List parts;
    auto add = [&](const char* names, const Text& id, const Value& amount) {
        parts.append(fmt("+%d %s", amount.whole(), tr(names + id)));
    };
    for (auto [id, amount] : reward.record("resources")) add("res.", id, amount);
    if (reward.has("science")) add("res.", "science", reward.get("science"));
    for (auto [id, amount] : reward.record("materials")) add("mat.", id, amount);
    for (auto [id, count] : reward.record("items")) parts.append(fmt("%s ×%d", ShopLogic::item_name(id), count.whole()));
    return text::join(parts, ", ");
}

}
