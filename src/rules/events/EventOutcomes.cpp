// What a choice asks for, and what comes of it.
#include "rules/core/Sim.h"
#include "rules/events/EventLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/WormholeLogic.h"

#include "base/text.h"
#include "base/translate.h"

#include <algorithm>

namespace EventLogic {

namespace {

double weight_of(const Record& row) { return std::max(row.real("weight", 1), 0.0); }

double total_weight(const List& rows) {
    double total = 0;
    for (Record row : rows) total += weight_of(row);
    return total;
}

// The last row when no weight is above 0.
Record drawn(const List& rows, Random& rng) {
    double left = rng.real() * std::max(total_weight(rows), 0.0001);
    for (Record row : rows)
        if ((left -= weight_of(row)) < 0) return row;
    return rows.last();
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
        if (double knowledge = AncientLogic::tech_grant(tech, "event").real("ak"); knowledge > 0) deltas.add("ancient_knowledge", knowledge);
    if (Record discount = effects.record("tech_discount"); !discount.empty())
        AncientLogic::set_discount(discount.text("id"), discount.text("kind", "ak"), discount.real("mult", 0.5));
}

}


Text pick(const List& events, Random& rng) { return total_weight(events) > 0 ? drawn(events, rng).text("id") : Text(); }

Record missing_requirement(const Record& choice) {
    Record needed = choice.record("requires");
    Text direction = needed.text("direction"), resource = needed.text("resource");
    int64_t level = needed.whole("level", 1);
    if (!direction.empty() && Sim::research_level(direction) < level)
        return {{"type", "direction"}, {"direction", direction}, {"level", level}};
    double amount = needed.real("amount", 1);
    if (!resource.empty() && Sim::get_resource(resource) < amount)
        return {{"type", "resource"}, {"resource", resource}, {"amount", amount}};
    return {};
}

bool can_choose(const Record& choice) { return missing_requirement(choice).empty(); }

Text requirement_label(const Record& missing) {
    if (missing.text("type") == "direction")
        return fmt(tr("ui.eventsui.dirlevel"), tr("dir." + missing.text("direction")), missing.whole("level"));
    return missing.empty() ? Text() : fmt("%s %d", tr("res." + missing.text("resource")), missing.whole("amount"));
}

std::optional<Outcome> resolve(const Text& id, const Text& choice_id, Random& rng) {
    Record event = get_event(id), choice = get_choice(event, choice_id);
    List outcomes = choice.list("outcomes");
    if (outcomes.empty() || !can_choose(choice)) return {};

    pass_over(id);
    Record row = drawn(outcomes, rng), effects = row.record("effects");
    Outcome outcome;
    outcome.text_key = row.text("text_key");
    outcome.flag = effects.text("flag");
    change_resources(effects, outcome.deltas);
    grant(effects, outcome.deltas, rng);
    if (effects.flag("wormhole")) outcome.wormhole = WormholeLogic::discover(GalaxyLogic::current_index(), "event");
    if (!outcome.flag.empty()) flags().set(outcome.flag, true);
    if (Text next = effects.text("follow_up"); !get_event(next).missing()) {
        enqueue(next);
        outcome.follow_up = next;
    }
    Text told = effects.text("log", row.text("text_key", event.text("text_key")));
    if (!told.empty()) Sim::log_event(told);
    mark_seen(id);
    return outcome;
}

}
