#include "screens/npc/FirstContactDialog.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "rules/factions/FactionLogic.h"
#include "screens/events/ChoiceButton.h"

#include <algorithm>

namespace {

constexpr float PORTRAIT = 260;

void add_costs(Node& in, const Record& cost) {
    for (auto [id, amount] : cost) HubWidgets::tag(in, "res." + id, fmt("−%d", amount.whole()), tr("res." + id), "gold");
}

}

FirstContactDialog::FirstContactDialog()
    : Fluent(Scene{"fc:" + FirstContactLogic::pending(), FirstContactLogic::entry(FirstContactLogic::pending()).bg, {0.18f, 0.7f}},
             Room{980, 0.86f}, PORTRAIT),
      entry_(FirstContactLogic::entry(FirstContactLogic::pending())) {
    name("FirstContactDialog");
}

void FirstContactDialog::show_face(NpcPortrait& portrait) {
    portrait.show_pick(FirstContactLogic::portrait_pick(entry_.id)).lit(true);
}

void FirstContactDialog::add_title(Node& in) {
    add_kicker(in, tr(result_.ok ? "npc.ui.result.title" : "fc.kicker"));
    UiKit::style_label(in.add<Label>(entry_.name).wrap(), UiKit::Role::H2);
}

void FirstContactDialog::add_identity(Node& in) {
    int64_t relation = entry_.kind == "f" ? FactionLogic::rep(entry_.key) : FirstContactLogic::mood(entry_.id);
    add_standing(in, relation, tr("npc.ui.relation"));
}

void FirstContactDialog::add_content(Node& in) {
    if (result_.ok) return tell_result(in);

    const std::vector<FirstContactLogic::Option> options = FirstContactLogic::options(entry_.id);
    const bool closed = std::none_of(options.begin(), options.end(),
                                     [](const auto& option) { return FirstContactLogic::block_reason(option).empty(); });
    add_text(in, entry_.line, 17).line_spacing(3);
    add_text(in, tr(closed ? "npc.ui.explain.leave" : "fc.hint"), 13, palette::MUTED);
    for (const FirstContactLogic::Option& option : options) add_option(in, option);
    if (closed) HubWidgets::btn(in, tr("npc.lbl.ignore"), {}, false, true).name("Onward").pressed.connect(this, [this] { put_off(); });
}

void FirstContactDialog::add_option(Node& in, const FirstContactLogic::Option& option) {
    auto& slot = in.add<Column>(5);
    Text refusal = FirstContactLogic::block_reason(option);
    slot.add<ChoiceButton>(tr(option.label_key), refusal.empty()).pressed.connect(this, [this, id = option.id] { choose(id); });
    if (!refusal.empty()) {
        add_text(slot, refusal, 13, palette::MUTED);
        return;
    }
    auto& tags = slot.add<Flow>(6);
    add_costs(tags, option.cost);
    if (option.delta != 0) add_change(tags, "faction", option.delta, entry_.kind == "f" ? entry_.name : tr("npc.ui.relation"));
    if (option.science > 0) add_change(tags, "res.science", option.science, tr("res.science"));
}

void FirstContactDialog::choose(const Text& option) {
    if (closing() || result_.ok) return;

    result_ = FirstContactLogic::choose(option, entry_.id);
    if (result_.reason == "seen" || result_.reason == "invalid") return close();
    new_stage();
}

void FirstContactDialog::put_off() {
    FirstContactLogic::postpone(entry_.id);
    close();
}

void FirstContactDialog::tell_result(Node& in) {
    add_text(in, result_.text, 17).line_spacing(3);
    auto& changes = in.add<Flow>(6);
    add_costs(changes, result_.cost);
    if (int64_t relation = result_.rep + result_.mood; relation != 0) add_change(changes, "faction", relation, tr("npc.ui.relation"));
    if (result_.science > 0) add_change(changes, "res.science", result_.science, tr("res.science"));
    HubWidgets::cta(HubWidgets::btn(in, tr("npc.ui.close"), "ui.ok", true, true)).name("Onward").pressed.connect(this, [this] { close(); });
}
