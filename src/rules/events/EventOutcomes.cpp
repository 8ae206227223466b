// What a choice asks for, and what comes of it.
#include "rules/core/Sim.h"
#include "rules/events/EventLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/research/WormholeLogic.h"

#include "base/text.h"
#include "base/translate.h"

#include <algorithm>

namespace EventLogic {

namespace {

template <class Row> double total_weight(const std::vector<Row>& rows) {
    double total = 0;
    for (const Row& row : rows) total += std::max(row.weight, 0.0);
    return total;
}

// The last row when no weight is above 0.
template <class Row> const Row& drawn(const std::vector<Row>& rows, Random& rng) {
    double left = rng.real() * std::max(total_weight(rows), 0.0001);
    for (const Row& row : rows)
        if ((left -= std::max(row.weight, 0.0)) < 0) return row;
    return rows.back();
}

// Nobody gives more than he has.
void change_resources(const Record& effects, const Record& deltas) {
    Record changes = effects.record("resources").missing() ? Record() : effects.record("resources").copy();
    if (effects.has("science")) changes.add("science", effects.real("science"));
    for (auto [id, value] : changes) {
        double amount = value.real();
        if (amount > 0) Sim::add_resource(id, amount);
        if (amount < 0) amount = -std::min(-amount, Sim::get_resource(id));
        if (amount < 0) Sim::spend({{id, -amount}});
        if (amount != 0) Record(deltas).set(id, amount);
    }
}

void grant(const Record& effects, Record deltas, Random& rng) {
    if (Record rewards = effects.record("rewards"); !rewards.empty())
        for (auto [id, amount] : AncientLogic::grant_rewards(rewards, "event", rng)) deltas.add(id, amount.real());
    if (Text tech = effects.text("tech_grant"); !tech.empty())
        if (double knowledge = AncientLogic::tech_grant(tech, "event"); knowledge > 0)
            deltas.add("ancient_knowledge", knowledge);
    if (Record discount = effects.record("tech_discount"); !discount.empty())
        AncientLogic::set_discount(discount.text("id"), discount.text("kind", "ak"), discount.real("mult", 0.5));
}

// What a result gives of each thing, at least and at most.
struct Bounds { Record least, most; };

Bounds bounds_of(const Record& effects) {
    Bounds bounds;
    auto add = [&](const Text& id, double least, double most) {
        bounds.least.add(id, least);
        bounds.most.add(id, most);
    };
    for (auto [id, amount] : effects.record("resources")) add(id, amount.real(), amount.real());
    if (effects.has("science")) add("science", effects.real("science"), effects.real("science"));
    for (auto [id, reward] : effects.record("rewards")) {
        const Record odds = reward.record();
        const double n = reward.is_number() ? reward.real() : odds.real("n", 1), chance = odds.real("p", 1);
        add(id, chance >= 1 ? n : 0, chance > 0 ? n : 0);
    }
    return bounds;
}

}


Text pick(const std::vector<Event>& events, Random& rng) { return total_weight(events) > 0 ? drawn(events, rng).id : Text(); }

Need missing_requirement(const Choice& choice) {
    const Need& need = choice.need;
    if (!need.direction.empty() && Sim::research_level(need.direction) < need.level)
        return {.direction = need.direction, .level = need.level};
    if (!need.resource.empty() && Sim::get_resource(need.resource) < need.amount) return {.resource = need.resource, .amount = need.amount};
    return {};
}

bool can_choose(const Choice& choice) { return missing_requirement(choice).empty(); }

Text requirement_label(const Need& need) {
    if (!need.resource.empty()) return fmt("%s %d", tr("res." + need.resource), int64_t(need.amount));
    return need.empty() ? Text() : ResearchLogic::level_needed(need.direction, need.level);
}

// A result that says nothing about a thing leaves it as it is.
std::vector<Range> event_ranges(const Choice& choice) {
    std::vector<Bounds> all;
    Record ids;
    for (const Result& result : choice.results) {
        if (result.weight <= 0) continue;
        all.push_back(bounds_of(result.effects));
        for (auto [id, amount] : all.back().least) ids.set(id, true);
    }
    std::vector<Range> found;
    for (auto [id, known] : ids) {
        Range range = {id, all[0].least.real(id), all[0].most.real(id)};
        for (const Bounds& one : all) {
            range.low = std::min(range.low, one.least.real(id));
            range.high = std::max(range.high, one.most.real(id));
        }
        found.push_back(range);
    }
    return found;
}

std::optional<Outcome> resolve(const Text& id, const Text& choice_id, Random& rng) {
    const Event& event = get_event(id);
    const Choice choice = get_choice(event, choice_id);
    if (choice.results.empty() || !can_choose(choice)) return {};

    pass_over(id);
    const Result& result = drawn(choice.results, rng);
    const Record effects = result.effects;
    Outcome outcome;
    outcome.text_key = result.text_key;
    outcome.flag = effects.text("flag");
    change_resources(effects, outcome.deltas);
    grant(effects, outcome.deltas, rng);
    if (effects.flag("wormhole")) outcome.wormhole = WormholeLogic::discover(GalaxyLogic::current_index(), "event");
    if (!outcome.flag.empty()) flags().set(outcome.flag, true);
    if (Text next = effects.text("follow_up"); !get_event(next).empty()) {
        enqueue(next);
        outcome.follow_up = next;
    }
    const Text told = effects.text("log", result.text_key.empty() ? event.text_key : result.text_key);
    if (!told.empty()) Sim::log_event(told);
    mark_seen(id);
    return outcome;
}

}
