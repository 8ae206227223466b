#include "screens/npc/FirstContactDialog.h"

#include "base/text.h"
#include "base/translate.h"

#include <algorithm>

FirstContactDialog::FirstContactDialog(const FirstContactLogic::Entry& contact)
    : Fluent(Scene{"fc:" + contact.id, contact.name, contact.background, {0.18f, 0.7f}, 260}, 980, 0.86f), contact_(contact) {
    name("FirstContactDialog");
}

Text FirstContactDialog::kicker() const { return tr(result_.ok ? "npc.ui.result.title" : "fc.kicker"); }

// With natives a first meeting changes the mood, and no terms.
Text FirstContactDialog::feeling() const { return tr(contact_.of_faction ? "npc.ui.relation" : "mind.ui.mood"); }

void FirstContactDialog::add_identity(Node& in) { add_standing(in, contact_.relation + result_.relation, feeling()); }

void FirstContactDialog::add_content(Node& in) {
    if (result_.ok) return tell_result(in);

    const std::vector<FirstContactLogic::Option> options = FirstContactLogic::options(contact_.id);
    const bool closed = std::none_of(options.begin(), options.end(),
                                     [](const auto& option) { return FirstContactLogic::block_reason(option).empty(); });
    add_text(in, contact_.line, 17).line_spacing(3);
    add_text(in, tr(closed ? "npc.ui.explain.leave" : "fc.hint"), 13, palette::MUTED);
    for (const FirstContactLogic::Option& option : options) add_option(in, option);
    if (closed) add_way_out(in, [this] {
        FirstContactLogic::postpone(contact_.id);
        close();
    });
}

std::optional<List> FirstContactDialog::missing() const {
    if (result_.ok) return {};
    List reasons;
    for (const FirstContactLogic::Option& option : FirstContactLogic::options(contact_.id))
        reasons.append(FirstContactLogic::block_reason(option));
    return reasons;
}

void FirstContactDialog::add_option(Node& in, const FirstContactLogic::Option& option) {
    Flow& tags = add_answer(in, tr(option.label_key), FirstContactLogic::block_reason(option), [this, id = option.id] { choose(id); });
    for (auto [id, amount] : option.cost) add_cost(tags, id, amount.whole(), tr("res." + id));
    if (option.relation != 0)
        add_change(tags, "faction", option.relation, contact_.of_faction ? contact_.name : feeling());
    if (option.science > 0) add_change(tags, "res.science", option.science, tr("res.science"));
}

void FirstContactDialog::choose(const Text& option) {
    if (!is_open() || result_.ok) return;

    result_ = FirstContactLogic::choose(option, contact_.id);
    if (result_.reason == "seen" || result_.reason == "invalid") return close();
    new_stage();
}

void FirstContactDialog::tell_result(Node& in) {
    add_text(in, result_.text, 17).line_spacing(3);
    auto& changes = in.add<Flow>(6);
    for (auto [id, amount] : result_.cost) add_cost(changes, id, amount.whole(), tr("res." + id));
    if (result_.relation != 0) add_change(changes, "faction", result_.relation, feeling());
    if (result_.science > 0) add_change(changes, "res.science", result_.science, tr("res.science"));
    add_end(in, "npc.ui.close");
}
