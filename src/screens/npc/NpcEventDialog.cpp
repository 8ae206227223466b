#include "screens/npc/NpcEventDialog.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/audio/AudioHub.h"
#include "kit/hub/HubWidgets.h"
#include "rules/npc/NpcPast.h"
#include "screens/events/ChoiceButton.h"

namespace {

using namespace NpcEventLogic;

constexpr float PORTRAIT = 150;

void add_costs(Node& in, const Record& cost, Text (*name)(const Text& id)) {
    for (auto [id, amount] : cost)
        HubWidgets::tag(in, "res." + id, fmt("−%d", amount.whole()), fmt("%s: %s", tr("ui.choice.cost"), name(id)), "gold");
}

}


NpcEventDialog::NpcEventDialog()
    : Fluent(Scene{pending(), pending_event().background()}, Room{820, 0.82f}, PORTRAIT), event_(pending_event()),
      npc_(NpcLogic::get_npc(event_.npc())) {
    name("NpcEventDialog");
}

void NpcEventDialog::show_face(NpcPortrait& portrait) { portrait.show_npc(npc_); }

void NpcEventDialog::add_title(Node& in) {
    add_kicker(in, tr("npc.kind." + event_.kind()));
    UiKit::style_label(in.add<Label>(title_text(event_)).wrap(), UiKit::Role::H2);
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
    if (const Text remark = NpcPast::remark(npc_.id); !remark.empty()) add_text(in, quoted(remark), 15, palette::MUTED, 0.2f);
    add_text(in, body_text(event_), 17).line_spacing(3);
    if (!choices.empty()) add_text(in, tr(closed ? "npc.ui.explain.leave" : "npc.ui.explain.choose"), 13, palette::MUTED);
    for (int64_t i = 0; i < int64_t(choices.size()); ++i) add_choice(in, choices.at(i), i);
    if (closed)
        HubWidgets::btn(in, tr("npc.lbl.ignore"), {}, false, true).name("Onward").pressed.connect(this, [this] { answer(walk_away()); });
}

void NpcEventDialog::add_choice(Node& in, const Choice& choice, int64_t index) {
    auto& slot = in.add<Column>(5);
    Text refusal = block_reason(event_, choice);
    auto& button = slot.add<ChoiceButton>(tr(choice.label_key()), refusal.empty());
    button.pressed.connect(this, [this, index] { answer(choose(index)); });
    if (!refusal.empty()) {
        button.tooltip(hint_text(choice));
        add_text(slot, refusal, 13, palette::MUTED);
        return;
    }
    auto& tags = slot.add<Flow>(6);
    add_costs(tags, choice.resources(), name_res);
    add_costs(tags, choice.materials(), name_mat);
    add_changes(tags, choice.promised());
}

void NpcEventDialog::add_changes(Node& in, const Applied& changes) {
    auto each = [&](const Record& amounts, const char* icon, Text (*name)(const Text& id)) {
        for (auto [id, amount] : amounts)
            if (int64_t whole = nearest_whole(amount.real()); whole != 0) add_change(in, *icon ? icon + id : Text(), whole, name(id));
    };
    each(changes.resources, "res.", name_res);
    each(changes.materials, "res.", name_mat);
    each(changes.rep, "", name_fac);
    if (changes.has_marauder) HubWidgets::tag(in, "state.danger", signed_text(changes.marauder), tr("hubb.npc.marauder"), "gold");
    for (auto [id, count] : changes.items) HubWidgets::tag(in, "shop.gift", fmt("×%d", count.whole()), name_item(id), "lit");
    if (!changes.buff.empty())
        HubWidgets::tag(in, "state.buff", fmt("%d′", to_whole(changes.buff.real("seconds") / 60)), name_fx(changes.buff.text("id")), "lit");
    if (changes.has_relation && changes.relation != 0) add_change(in, "faction", changes.relation, tr("npc.ui.relation"));
    if (!result_.ok && !changes.follow_up.empty()) HubWidgets::tag(in, "ui.history", {}, tr("npc.ui.hint.follow"), "dim");
}

// A refusal shows the choices as they are now.
void NpcEventDialog::answer(const Result& result) {
    if (closing() || result_.ok) return;

    result_ = result;
    if (result.ok && !result.choice.empty()) AudioHub::event("choice_resolved");
    new_stage();
}

void NpcEventDialog::tell_result(Node& in) {
    add_kicker(in, tr("npc.ui.result.title"));
    add_text(in, result_.text, 17).line_spacing(3);
    if (!result_.mind_line.empty()) add_text(in, quoted(result_.mind_line), 14, palette::MUTED, 0.2f);
    add_changes(in.add<Flow>(6), result_.applied);
    HubWidgets::cta(HubWidgets::btn(in, tr("npc.ui.close"), "ui.ok", true, true)).name("Onward").pressed.connect(this, [this] { close(); });
}
