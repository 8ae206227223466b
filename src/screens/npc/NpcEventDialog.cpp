#include "screens/npc/NpcEventDialog.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "kit/audio/AudioHub.h"
#include "kit/hub/HubWidgets.h"
#include "rules/npc/NpcPast.h"
#include "rules/research/ResearchLogic.h"

namespace {

using namespace NpcEventLogic;

constexpr float PORTRAIT = 150;

}


NpcEventDialog::NpcEventDialog(const NpcEventLogic::Event& event)
    : Fluent(Scene{event.id(), event.text("title_key"), event.background(), {}, PORTRAIT}, 820, 0.82f), event_(event),
      npc_(NpcLogic::get_npc(event_.npc())) {
    name("NpcEventDialog");
}

void NpcEventDialog::add_identity(Node& in) {
    int64_t relation = NpcLogic::relation(npc_.id);
    UiKit::style_label(in.add<Label>(NpcLogic::display_name(npc_)).wrap(), UiKit::Role::Title).min_width(PORTRAIT);
    auto& tags = in.add<Flow>(2);
    HubWidgets::tag(tags, "user", {}, NpcLogic::role_text(npc_), "dim");
    HubWidgets::tag(tags, "leaf", {}, NpcLogic::race_text(npc_.race), "lit");
    add_standing(tags, relation, tr(NpcLogic::relation_key(relation)), 2);
}

void NpcEventDialog::add_content(Node& in) {
    if (result_.ok) return tell_result(in);

    const List choices = event_.choices();
    bool closed = all_blocked(event_);
    if (const Text remark = NpcPast::remark(npc_.id, event_.id()); !remark.empty()) add_text(in, quoted(remark), 15, palette::MUTED, 0.2f);
    add_text(in, body_text(event_), 17).line_spacing(3);
    if (!choices.empty()) add_text(in, tr(closed ? "npc.ui.explain.leave" : "npc.ui.explain.choose"), 13, palette::MUTED);
    for (int64_t i = 0; i < int64_t(choices.size()); ++i) add_choice(in, choices.at(i), i);
    if (closed) add_way_out(in, [this] { answer(walk_away(), false); });
}

std::optional<List> NpcEventDialog::missing() const {
    if (result_.ok) return {};
    List reasons;
    for (const Choice choice : event_.choices()) reasons.append(block_reason(event_, choice));
    return reasons;
}

void NpcEventDialog::add_choice(Node& in, const Choice& choice, int64_t index) {
    const Text lacks = ResearchLogic::missing_level(choice.record("requires").record("research"));
    const Refusal why = {block_reason(event_, choice), lacks.empty() ? Destination() : ResearchLogic::way_to_level(lacks)};
    Flow& tags = add_answer(in, tr(choice.label_key()), why, [this, index] { answer(choose(index)); }, hint_text(choice));
    for (const auto& [cost, name] : {std::pair(choice.resources(), &name_res), std::pair(choice.materials(), &name_mat)})
        for (auto [id, amount] : cost) add_cost(tags, id, amount.whole(), labelled(tr("ui.choice.cost"), name(id)));
    add_changes(tags, choice.promised());
}

void NpcEventDialog::add_changes(Node& in, const Effects& changes) {
    for (const auto& [amounts, name] : {std::pair(changes.resources, &name_res), std::pair(changes.materials, &name_mat)})
        for (auto [id, amount] : amounts)
            if (int64_t whole = nearest_whole(amount.real()); whole != 0) add_change(in, "res." + id, whole, name(id));
    for (auto [id, amount] : changes.rep) add_change(in, {}, amount.whole(), name_fac(id));
    if (changes.marauder != 0) HubWidgets::tag(in, "state.danger", signed_text(changes.marauder), tr("hubb.npc.marauder"), "gold");
    for (auto [id, count] : changes.items) HubWidgets::tag(in, "shop.gift", fmt("×%d", count.whole()), name_item(id), "lit");
    if (!changes.buff.empty())
        HubWidgets::tag(in, "state.buff", fmt("%d′", to_whole(changes.buff_seconds / 60)), name_fx(changes.buff), "lit");
    if (changes.relation != 0) add_change(in, "faction", changes.relation, tr("npc.ui.relation"));
    if (!result_.ok && !changes.follow_up.empty()) HubWidgets::tag(in, "ui.history", {}, tr("npc.ui.hint.follow"), "dim");
}

// A refusal shows the choices as they are now.
void NpcEventDialog::answer(const Result& result, bool chosen) {
    if (!is_open() || result_.ok) return;

    result_ = result;
    if (result.ok && chosen) AudioHub::event("choice_resolved");
    new_stage();
}

void NpcEventDialog::tell_result(Node& in) {
    add_kicker(in, tr("npc.ui.result.title"));
    add_text(in, result_.text, 17).line_spacing(3);
    if (!result_.mind_line.empty()) add_text(in, quoted(result_.mind_line), 14, palette::MUTED, 0.2f);
    add_changes(in.add<Flow>(6), result_.applied);
    add_end(in, "npc.ui.close");
}
