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
#include "rules/research/ResearchLogic.h"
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

void add_up(Record sum, const Record& amounts, double sign = 1) {
    for (auto [id, amount] : amounts) sum.add(id, sign * amount.real());
}

// Materials lie in the same wallet, so one payment takes both parts or nothing.
Record whole_cost(const Choice& choice) {
    Record all;
    add_up(all, choice.resources());
    add_up(all, choice.materials());
    return all;
}

Text check_cost(const Choice& choice) {
    const Record all = whole_cost(choice);
    for (auto [id, amount] : choice.resources())
        if (Sim::get_resource(id) < all.real(id)) return fmt(tr("npc.ui.need.res"), name_res(id));
    for (auto [id, amount] : choice.materials())
        if (Sim::get_resource(id) < all.real(id)) return fmt(tr("npc.ui.need.mat"), name_mat(id));
    return {};
}

// What is taken goes down to nothing.
void change_stock(const Effects& effects) {
    for (auto [id, amount] : effects.resources) Sim::add_resource(id, std::max(amount.real(), -Sim::get_resource(id)));
    for (auto [id, amount] : effects.materials) MaterialsLogic::add(id, amount.real());
    for (auto [id, count] : effects.items) Sim::state().ensure_record("inventory").add(id, count.whole());
}

void change_standing(const Effects& effects) {
    for (auto [faction, delta] : effects.rep) FactionLogic::add_rep(faction, delta.whole());
    if (effects.marauder != 0) NativesLogic::add_marauder(effects.marauder);
    if (effects.buff.empty()) return;
    Record lasting = Sim::state().ensure_record("effects");
    lasting.set(effects.buff, std::max(lasting.real(effects.buff), Clock::base_seconds()) + effects.buff_seconds);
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

// The encounter is over. The next one comes after a pause.
void close(const Text& event, const Text& answer) {
    Record state = st();
    state.record("choices").set(event, answer);
    push(state.list("log"), Record{{"id", event}, {"choice", answer}, {"at", Clock::base_seconds()}}, LOG_CAP);
    state.set("pending", "");
    set_next_at(Clock::base_seconds() + lot(Lot::Pause).real(ROLL_MIN, ROLL_MAX));
    Sim::state_changed("npc");
}

}


Choice Event::choice(const Text& id) const { return row_with(id, choices()); }

Effects Choice::promised() const {
    const Record effects = record("effects"), buff = effects.record("buff");
    return {effects.record("resources"), effects.record("materials"), effects.record("rep"), effects.record("items"), buff.text("id"),
            buff.real("seconds"), effects.whole("marauder"), effects.whole("relation"), effects.text("follow_up")};
}


Text check_needs(const Event& event, const Record& needs) {
    const Record levels = needs.record("research");
    if (const Text lacks = ResearchLogic::missing_level(levels); !lacks.empty())
        return ResearchLogic::level_needed(lacks, levels.whole(lacks));
    if (colonies_count() < needs.whole("min_colonies")) return fmt(tr("npc.ui.need.col"), needs.whole("min_colonies"));
    if (needs.has("min_relation") && NpcLogic::relation(event.npc()) < needs.whole("min_relation"))
        return fmt(tr("npc.ui.need.rel"), needs.whole("min_relation"));
    const int64_t fame = NativesLogic::marauder(), least_fame = needs.whole("marauder_min");
    if (fame < least_fame) return fmt(tr("npc.ui.need.mar_min"), least_fame);
    if (needs.has("marauder_max") && fame > needs.whole("marauder_max")) return tr("npc.ui.need.mar_max");
    for (auto [faction, least] : needs.record("rep_min"))
        if (faction_rep(faction) < least.whole()) return fmt(tr("npc.ui.need.rep"), name_fac(faction), least.whole());
    return {};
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

Result choose(int64_t index) {
    if (!has_pending()) return {.reason = "no_pending"};
    const Event event = pending_event();
    const Choice choice = event.choices().at(index);
    if (choice.missing()) return {.reason = "bad_index"};
    if (const Text reason = block_reason(event, choice); !reason.empty()) return {.reason = reason};
    if (const Record cost = whole_cost(choice); !cost.empty() && !Sim::spend(cost)) return {.reason = "spend"};

    const Effects effects = choice.promised();
    Effects applied = effects;
    applied.resources = Record();
    applied.materials = Record();
    add_up(applied.resources, choice.resources(), -1);
    add_up(applied.materials, choice.materials(), -1);
    add_up(applied.resources, effects.resources);
    add_up(applied.materials, effects.materials);
    change_stock(effects);
    change_standing(effects);

    const Text npc = event.npc();
    const Reaction reaction = react(event, choice);
    if (effects.relation != 0) {
        applied.relation += reaction.sway;
        NpcLogic::add_relation(npc, applied.relation);
    }
    List follow = st().list("follow");
    if (get_event(effects.follow_up).empty() || follow.has(effects.follow_up)) applied.follow_up = {};
    else follow.append(effects.follow_up);
    if (text::has(event.id(), "glyph")) StoryLogic::note("glyph");

    const bool speaks = BotMind::enabled() && MindCore::has_a(npc);
    const Text line = speaks ? MindThought::reaction_line(npc, reaction.value) : Text();
    close(event.id(), choice.id());
    const Text result = choice.result_key();
    return {true, {}, event.id(), choice.id(), npc, result, with_name(result, event), applied, reaction.value, line};
}

Result walk_away() {
    if (!has_pending()) return {.reason = "no_pending"};
    const Event event = pending_event();
    if (!event.empty() && !all_blocked(event)) return {.reason = "not_blocked"};

    const Text id = pending(), result = "npc.res.leave";
    close(id, LEFT);
    return {.ok = true, .event = id, .choice = LEFT, .npc = event.npc(), .result_key = result, .text = tr(result)};
}


Text title_text(const Event& event) { return tr(event.text("title_key")); }

Text body_text(const Event& event) { return with_name(event.text("text_key"), event); }

static Text signed_(double v) { return fmt(v > 0 ? "+%d" : "−%d", std::fabs(v)); }

Text hint_text(const Choice& choice) {
    const Effects effects = choice.promised();
    List price, gain;
    auto add = [](List to, const Record& amounts, Text (*name)(const Text& id), double sign) {
        for (auto [id, amount] : amounts) to.append(signed_(sign * amount.real()) + " " + name(id));
    };
    add(price, choice.resources(), name_res, -1);
    add(price, choice.materials(), name_mat, -1);
    add(gain, effects.resources, name_res, 1);
    add(gain, effects.materials, name_mat, 1);
    for (auto [id, delta] : effects.rep) gain.append(fmt(tr("npc.ui.hint.rep"), name_fac(id), delta));
    if (effects.marauder != 0) gain.append(fmt(tr("npc.ui.hint.mar"), effects.marauder));
    for (auto [id, count] : effects.items) gain.append(fmt(tr("npc.ui.hint.item"), name_item(id), count));
    if (!effects.buff.empty())
        gain.append(fmt(tr("npc.ui.hint.buff"), name_fx(effects.buff), to_whole(effects.buff_seconds / 60)));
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

}
