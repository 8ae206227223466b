#include "screens/npc/EncounterWindow.h"

#include "base/random.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "platform/tree/Stage.h"
#include "screens/events/ChoiceButton.h"

namespace {

constexpr float ASPECT = 1.12f, SMALL_PORTRAIT = 96;

}

void EncounterWindow::add_backdrop(Node& frame) {
    frame.add<NpcBackdrop>().setup(scene_.background, palette::NEON_BLUE, hash_text(scene_.occasion)).dim(scene_.dim);
}

void EncounterWindow::add_portrait(Node& in, float wide) {
    show_face(in.add<NpcPortrait>().min_size(wide, ASPECT * wide).align(Align::Center, Align::Begin));
}

void EncounterWindow::add_kicker(Node& in, const Text& text) {
    UiKit::style_label(in.add<Label>(capitals(text)), UiKit::Role::Caption, palette::CYAN);
}

void EncounterWindow::add_standing(Node& in, int64_t relation, const Text& caption, int64_t even) {
    Text tone = relation > even ? "lit" : relation <= -std::max<int64_t>(even, 1) ? "gold" : "dim";
    HubWidgets::tag(in, "faction", relation == 0 ? Text("0") : signed_text(relation), caption, tone);
}

void EncounterWindow::add_cost(Node& in, const Text& id, int64_t amount, const Text& caption) {
    HubWidgets::tag(in, "res." + id, fmt("−%d", amount), caption, "gold");
}

Flow& EncounterWindow::add_answer(Node& in, const Text& words, const Refusal& refusal, const std::function<void()>& choose,
                                  const Text& hint) {
    auto& slot = in.add<Column>(5);
    auto& button = slot.add<ChoiceButton>(words, refusal.text.empty());
    button.pressed.connect(this, choose);
    auto& changes = slot.add<Flow>(6);
    if (refusal.text.empty()) return changes;
    button.tooltip(hint);
    add_reason(slot, refusal, palette::MUTED);
    return changes;
}

void EncounterWindow::add_way_out(Node& in, const std::function<void()>& leave) {
    HubWidgets::btn(in, tr("npc.lbl.ignore"), {}, false, true).name("Onward").pressed.connect(this, leave);
}

void EncounterWindow::fill() {
    const Vec2 window = stage().size();
    const bool wide = window.x >= 1.15f * window.y && window.x >= 640;
    auto& row = content->add<Row>(18);
    if (wide) {
        auto& who = row.add<Column>(8);
        add_portrait(who, std::min(scene_.portrait, 0.36f * window.y));
        add_identity(who);
    } else {
        add_portrait(row, SMALL_PORTRAIT);
    }
    auto& words = row.add<Column>(12).expand_x();
    add_kicker(words, kicker());
    UiKit::style_label(words.add<Label>(tr(scene_.title)).wrap(), UiKit::Role::H2);
    if (!wide) add_identity(words);
    auto& told = wide ? words.add<Column>(12) : content->add<Column>(12);
    add_content(told);
    come_in_turn(told);
}
