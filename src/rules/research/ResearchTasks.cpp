#include "rules/research/ResearchLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ColonialArmy.h"
#include "rules/shop/ShopLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"
#include "base/terms.h"

#include <algorithm>
#include <array>

namespace ResearchLogic {

std::function<bool(const Text&)> reveal_hook;

namespace {

constexpr const char* KIND = "research";
constexpr const char* SINGULARITY_KIND = "research_singularity";
constexpr const char* SINGULARITY_TECH = "cyb_singularity";

constexpr double MAX_NATIVES_DISCOUNT = 0.3;
constexpr double MIN_EVENT_TIME = 0.1;
constexpr double ROUNDING_SLACK = 0.0001;

// A shortage of these has a refusal of its own.
constexpr std::array MATERIALS{"titanium",  "tungsten",       "iridium",  "superalloy", "neodymium",
                               "composite", "magnetic_alloy", "graphene", "tritium"};

double science_price(const Text& id, double base) {
    double price = nearest(base * repeat_mult(id, &Tech::Repeat::cost_growth));
    double discount = clamp(NativesLogic::research_discount(), 0.0, MAX_NATIVES_DISCOUNT);
    return std::floor(price * (1 - discount) + ROUNDING_SLACK);
}

double knowledge_price(const Text& id, double base) {
    return std::ceil(base * clamp(AncientLogic::discount(id, "ak"), 0.0, 1.0) - ROUNDING_SLACK);
}

// The refusal for the first thing that the wallet lacks: science, then materials, then the rest.
Text shortage(const Record& cost) {
    Text code;
    for (auto [id, amount] : cost) {
        if (Sim::can_afford({{id, amount}})) continue;
        if (id == "science") return "science";

        if (is_one_of(id, MATERIALS)) code = "materials";
        else if (code.empty()) code = "resources";
    }
    return code;
}

bool lacks_blueprint(const Tech& tech) { return !tech.blueprint.empty() && !ColonialArmy::has_blueprint(tech.blueprint); }

void log_done(const Text& id, int64_t level, const Text& direction) {
    Sim::log_event("log.research_done",
                   {{"tech", id}, {"direction", node(id).branch}, {"level", level}, {"legacy", direction}});
    Sim::state_changed("research");
}

bool complete_again(const Text& id) {
    if (!repeatable(id) || at_max_level(id)) return false;

    data().ensure_record("rep").add(id, 1);
    log_done(id, level_of(id), "");
    return true;
}

void finish(const Orders::Done& done) {
    data().list("queue").remove(done.task.id());
    complete(task_tech(done.task));
}

const Orders laboratories({KIND, SINGULARITY_KIND}, "", finish);

}


bool revealed(const Text& id) {
    if (!node(id).secret || is_done(id)) return true;
    return reveal_hook ? reveal_hook(id) : AncientLogic::revealed(id);
}

List missing_requires(const Text& id) {
    List missing;
    for (Text needed : node(id).needs)
        if (!is_done(needed)) missing.append(needed);
    return missing;
}

Record cost_of(const Text& id) {
    const Tech& tech = node(id);
    Record cost = tech.cost.copy();
    if (cost.has("science")) cost.set("science", science_price(id, cost.real("science")));
    if (cost.has("ancient_knowledge"))
        cost.set("ancient_knowledge", knowledge_price(id, cost.real("ancient_knowledge")));
    return FuelLogic::research_price(id, tech.branch, cost);
}

double time_mult() {
    return clamp(ShopLogic::speed_factor(KIND) * VessaLogic::research_time_mult(), MIN_TIME_MULT, 1.0);
}

double duration(const Text& id) {
    double from_events = clamp(AncientLogic::discount(id, "time"), MIN_EVENT_TIME, 1.0);
    return node(id).seconds * repeat_mult(id, &Tech::Repeat::time_growth) * time_mult() * from_events;
}


List running_tasks() {
    List tasks = Clock::tasks_of_kind(KIND).shallow_copy();
    for (Clock::Task task : Clock::tasks_of_kind(SINGULARITY_KIND)) tasks.append(task);
    return tasks;
}

Text task_tech(const Clock::Task& task) {
    if (task.kind() == SINGULARITY_KIND) return SINGULARITY_TECH;

    Record order = task.payload();
    Text tech = order.text("tech");
    if (!node(tech).empty()) return tech;
    return legacy_list(order.text("direction")).at(order.whole("level") - 1).text();   // tasks of older games
}

List running_ids() {
    List ids;
    for (Clock::Task task : running_tasks())
        if (Text tech = task_tech(task); !tech.empty()) ids.append(tech);
    return ids;
}

Clock::Task task_of(const Text& id) {
    for (Clock::Task task : running_tasks())
        if (task_tech(task) == id) return task;
    return {};
}


Text check_open(const Text& id) {
    const Tech& tech = node(id);
    if (lacks_blueprint(tech)) return "blueprint";
    if (!missing_requires(id).empty()) return "requires";
    if (done_count() < tier_gate(tech.tier)) return "tier_gate";
    if (!revealed(id)) return "hidden";
    return day() < tech.min_day ? "day" : "";
}

Text check_start(const Text& id) {
    if (!Sim::started() || data().missing()) return "no_game";

    const Tech& tech = node(id);
    if (tech.empty()) return "unknown";
    if (is_done(id) && (!repeatable(id) || at_max_level(id))) return "done";
    if (!task_of(id).empty()) return "busy";
    if (int64_t(running_tasks().size()) >= slots()) return "slots";
    const Text locked = check_open(id);
    return locked.empty() ? shortage(cost_of(id)) : locked;
}

Clock::Task start(const Text& id) {
    if (!check_start(id).empty() || !Sim::spend(cost_of(id))) return {};

    const Legacy stands_for = legacy_of(id);
    Record order{{"tech", id}, {"direction", stands_for.direction}, {"level", stands_for.level}};
    Clock::Task task = laboratories.begin({KIND, duration(id), order, "ship"});
    bool runs = !Clock::task(task.id()).empty();   // one without length has already ended
    if (runs) data().ensure_list("queue").append(task.id());
    Sim::state_changed("research");
    return task;
}

bool complete(const Text& id) {
    Record section = data();
    if (section.missing() || node(id).empty()) return false;
    if (is_done(id)) return complete_again(id);

    section.list("done").append(id);
    recompute(section);
    if (id == SINGULARITY_TECH) section.erase("singularity_task");
    log_done(id, node(id).tier, legacy_of(id).direction);
    return true;
}

bool grant(const Text& id) {
    if (node(id).empty() || !missing_requires(id).empty() || lacks_blueprint(node(id))) return false;
    return complete(id);
}


bool settle_singularity() {
    Record section = data();
    if (!section.has("singularity_task")) return false;
    if (!Clock::task(section.whole("singularity_task")).empty()) return false;

    section.erase("singularity_task");
    return complete(SINGULARITY_TECH);
}

}
