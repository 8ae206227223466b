// Answers to an encounter: what they need, what they cost, what they change, and the texts that say so.
#include "rules/npc/NpcEventLogic.h"

#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/mind/BotMind.h"
#include "rules/mind/MindAppraisal.h"
#include "rules/mind/MindCore.h"
#include "rules/mind/MindDrives.h"
#include "rules/mind/MindMemory.h"
#include "rules/mind/MindThought.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/NpcLogic.h"
#include "rules/npc/NpcSchedule.h"
#include "rules/story/StoryLogic.h"

#include "base/numbers.h"
#include "base/rows.h"
#include "base/text.h"
#include "base/translate.h"

#include <algorithm>

namespace NpcEventLogic {

namespace {

constexpr size_t LOG_CAP = 60;
constexpr const char* LEFT = "_leave";                 // the answer of who walked away
constexpr double TRUST = 0.5;                          // from here on a memory sways a relation

Text with_name(const Text& key, const Event& event) {
    return fill(tr(key), {{"n", NpcLogic::display_name(NpcLogic::get_npc(event.npc()))}});
}

// Materials lie in the same wallet, so one payment takes both parts or nothing.
Record whole_cost(const Choice& choice) {
    Record all;
    for (const Record& part : {choice.resources(), choice.materials()})
        for (auto [id, amount] : part) all.add(id, amount.real());
    return all;
}

Text check_cost(const Choice& choice) {
    const Record all = whole_cost(choice);
    for (auto [id, amount] : choice.resources())
        if (Sim::get_resource(id) < all.real(id)) return fmt(tr("npc.ui.need.res"), name_res(id));
    for (auto [id, amount] : choice.materials())
        if (MaterialsLogic::amount(id) < all.real(id)) return fmt(tr("npc.ui.need.mat"), name_mat(id));
    return {};
}

Text check_fame(const Record& needs) {
    int64_t fame = NativesLogic::marauder();
    if (needs.has("marauder_min") && fame < needs.whole("marauder_min"))
        return fmt(tr("npc.ui.need.mar_min"), needs.whole("marauder_min"));
    return needs.has("marauder_max") && fame > needs.whole("marauder_max") ? tr("npc.ui.need.mar_max") : Text();
}

Text check_needs(const Event& event, const Record& needs) {
    for (auto [direction, level] : needs.record("research"))
        if (Sim::research_level(direction) < level.whole())
            return fmt(tr("npc.ui.need.research"), tr("dir." + direction), level.whole());
    if (colonies_count() < needs.whole("min_colonies")) return fmt(tr("npc.ui.need.col"), needs.whole("min_colonies"));
    if (needs.has("min_relation") && NpcLogic::relation(event.npc()) < needs.whole("min_relation"))
        return fmt(tr("npc.ui.need.rel"), needs.whole("min_relation"));
    if (Text refusal = check_fame(needs); !refusal.empty()) return refusal;
    for (auto [faction, least] : needs.record("rep_min"))
        if (faction_rep(faction) < least.whole()) return fmt(tr("npc.ui.need.rep"), name_fac(faction), least.whole());
    return {};
}


// Takes what is there, down to nothing.
void change(const Text& id, double amount) { Sim::add_resource(id, std::max(amount, -Sim::get_resource(id))); }

void change_stock(const Applied& effects, Applied& applied) {
    for (auto [id, amount] : effects.resources) {
        change(id, amount.real());
        applied.resources.add(id, amount.real());
    }
    for (auto [id, amount] : effects.materials) {
        MaterialsLogic::add(id, amount.real());
        applied.materials.add(id, amount.real());
    }
    for (auto [id, count] : effects.items) {
        Sim::state().ensure_record("inventory").add(id, count.whole());
        applied.items.add(id, count.whole());
    }
}

void change_standing(const Applied& effects, Applied& applied) {
    for (auto [faction, delta] : effects.rep) {
        FactionLogic::add_rep(faction, delta.whole());
        applied.rep.set(faction, delta.whole());
    }
    if (!effects.has_marauder) return;
    NativesLogic::add_marauder(effects.marauder);
    applied.marauder = effects.marauder;
    applied.has_marauder = true;
}

void lengthen_effect(const Record& buff, Applied& applied) {
    if (buff.empty()) return;
    Record effects = Sim::state().ensure_record("effects");
    double ends = std::max(effects.real(buff.text("id")), Clock::base_seconds());
    effects.set(buff.text("id"), ends + buff.real("seconds"));
    applied.buff = buff;
}

void queue_sequel(const Text& event, Applied& applied) {
    List follow = st().list("follow");
    if (get_event(event).empty() || follow.has(event)) return;
    follow.append(event);
    applied.follow_up = event;
}


struct Reaction { double value = 0; int64_t sway = 0; };

// Who remembers the player well makes more of a kindness, who remembers ill makes less.
int64_t sway_of(const Text& npc) {
    if (!MindCore::has_a(npc) || MindMemory::recall(npc, "player").empty()) return 0;
    double trust = MindMemory::belief(npc, "trust:player");
    return trust >= TRUST ? 1 : trust <= -TRUST ? -1 : 0;
}

Reaction react(const Event& event, const Choice& choice) {
    const Text npc = event.npc(), cause = "event:" + event.id();
    if (NpcLogic::get_npc(npc).empty() || !BotMind::enabled()) return {};

    Reaction reaction{0, sway_of(npc)};
    reaction.value = MindDrives::apply_effects(npc, MindAppraisal::effects_of_choice(choice), cause);
    MindMemory::remember(npc, "event", "player", reaction.value, clamp(0.3 + std::fabs(reaction.value), 0.0, 1.0), event.id());
    MindMemory::shift_belief(npc, "trust:player", reaction.value * 0.25, cause);
    return reaction;
}

void change_relation(const Applied& effects, const Text& npc, int64_t sway, Applied& applied) {
    if (!effects.has_relation) return;
    int64_t delta = effects.relation;
    if (delta != 0) delta += sway;
    NpcLogic::add_relation(npc, delta);
    applied.relation = delta;
    applied.has_relation = true;
}


// The encounter is over. The next one comes after a pause.
void close(const Text& event, const Text& answer) {
    Record state = st();
    List log = state.list("log");
    state.record("choices").set(event, answer);
    log.append(Record{{"id", event}, {"choice", answer}, {"at", Clock::base_seconds()}});
    while (log.size() > LOG_CAP) log.erase(0);
    state.set("pending", "");
    set_next_at(Clock::base_seconds() + lot(Lot::Pause).real(ROLL_MIN, ROLL_MAX));
    Sim::state_changed("npc");
}

Result refused(const Text& reason) {
    Result result;
    result.reason = reason;
    return result;
}

Result answered(const Event& event, const Text& answer, const Text& result_key) {
    Result result;
    result.ok = true;
    result.event = event.id();
    result.choice = answer;
    result.npc = event.npc();
    result.result_key = result_key;
    result.text = with_name(result_key, event);
    return result;
}

}


Choice Event::choice(const Text& id) const { return row_with(id, choices()); }

Applied Choice::promised() const {
    const Record effects = record("effects");
    auto part = [&](Key name) { return effects.has(name) ? effects.record(name) : Record(); };
    return {part("resources"), part("materials"), part("rep"), part("items"), part("buff"), effects.whole("marauder"),
            effects.whole("relation"), effects.has("marauder"), effects.has("relation"), effects.text("follow_up")};
}


Text block_reason(const Event& event, const Choice& choice) {
    Text refusal = check_needs(event, choice.record("requires"));
    return refusal.empty() ? check_cost(choice) : refusal;
}

bool all_blocked(const Event& event) {
    for (Choice choice : event.choices())
        if (block_reason(event, choice).empty()) return false;
    return true;
}

Text choice_block(const Text& event, int64_t choice) {
    const List choices = get_event(event).choices();
    return choice < 0 || choice >= int64_t(choices.size()) ? Text("?") : block_reason(get_event(event), choices.at(choice));
}

Result choose(int64_t index) {
    if (!has_pending()) return refused("no_pending");
    const Event event = pending_event();
    const List choices = event.choices();
    if (index < 0 || index >= int64_t(choices.size())) return refused("bad_index");

    const Choice choice = choices.at(index);
    const Applied effects = choice.promised();
    if (Text reason = block_reason(event, choice); !reason.empty()) return refused(reason);
    if (Record cost = whole_cost(choice); !cost.empty() && !Sim::spend(cost)) return refused("spend");

    Result result = answered(event, choice.id(), choice.result_key());
    for (auto [id, amount] : choice.resources()) result.applied.resources.add(id, -amount.real());
    for (auto [id, amount] : choice.materials()) result.applied.materials.add(id, -amount.real());
    change_stock(effects, result.applied);
    change_standing(effects, result.applied);
    lengthen_effect(effects.buff, result.applied);
    Reaction reaction = react(event, choice);
    change_relation(effects, result.npc, reaction.sway, result.applied);
    queue_sequel(effects.follow_up, result.applied);
    if (text::has(result.event, "glyph")) StoryLogic::note("glyph");

    result.mind_val = reaction.value;
    if (BotMind::enabled() && MindCore::has_a(result.npc))
        result.mind_line = MindThought::reaction_line(result.npc, reaction.value);
    close(result.event, result.choice);
    return result;
}

Result walk_away() {
    if (!has_pending()) return refused("no_pending");
    const Event event = pending_event();
    if (!event.empty() && !all_blocked(event)) return refused("not_blocked");

    Text id = pending();
    Result result = answered(event, LEFT, "npc.res.leave");
    result.event = id;
    close(id, LEFT);
    return result;
}


Text title_text(const Event& event) { return tr(event.text("title_key")); }

Text body_text(const Event& event) { return with_name(event.text("text_key"), event); }

Text hint_text(const Choice& choice) {
    const Applied effects = choice.promised();
    List price, gain;
    for (auto [id, amount] : choice.resources()) price.append(fmt("−%d %s", amount, name_res(id)));
    for (auto [id, amount] : choice.materials()) price.append(fmt("−%d %s", amount, name_mat(id)));
    for (auto [id, amount] : effects.resources) gain.append(fmt("%s %s", signed_(amount.real()), name_res(id)));
    for (auto [id, amount] : effects.materials) gain.append(fmt("%s %s", signed_(amount.real()), name_mat(id)));
    for (auto [id, delta] : effects.rep) gain.append(fmt(tr("npc.ui.hint.rep"), name_fac(id), delta));
    if (effects.has_marauder) gain.append(fmt(tr("npc.ui.hint.mar"), effects.marauder));
    for (auto [id, count] : effects.items) gain.append(fmt(tr("npc.ui.hint.item"), name_item(id), count));
    if (const Record& buff = effects.buff; !buff.empty())
        gain.append(fmt(tr("npc.ui.hint.buff"), name_fx(buff.text("id")), to_whole(buff.real("seconds") / 60)));
    if (!effects.follow_up.empty()) gain.append(tr("npc.ui.hint.follow"));

    List groups;
    if (!price.empty()) groups.append(text::join(price, " · "));
    if (!gain.empty()) groups.append(text::join(gain, " · "));
    return text::join(groups, " → ");
}

Text name_res(const Text& id) { return tr_or("res." + id, text::id_to_words(id)); }

Text name_mat(const Text& id) { return tr_or("mat." + id, text::id_to_words(id)); }

Text name_fac(const Text& id) { return tr_or(fmt("fac.%s.name", id), id); }

Text name_fx(const Text& id) { return tr_or("npc.ui.fx." + id, text::id_to_words(id)); }

Text name_item(const Text& id) { return tr_or("shop.item." + id, text::replace(id, "_", " ")); }

Text signed_(double v) { return fmt(v > 0 ? "+%d" : "−%d", std::fabs(v)); }

}
