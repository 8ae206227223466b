#include "screens/npc/NpcRoster.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Visible.h"
#include "platform/layout/Scroll.h"
#include "rules/core/Sim.h"
#include "rules/mind/MindCore.h"
#include "rules/mind/MindThought.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/npc/NpcPast.h"
#include "screens/npc/NpcPortrait.h"

#include <algorithm>

using namespace palette;
using namespace HubWidgets;

namespace {

constexpr float CARD = 290, GAP = 8, PORTRAIT = 76, LARGE_PORTRAIT = 132;
constexpr float TWO_HALVES = 620;                      // from this width on the past stands beside the words
constexpr int MOST_COLUMNS = 3;
constexpr size_t ENCOUNTERS = 6;


Text mood_of(const Text& npc) {
    const Text mood = MindCore::has_a(npc) ? MindThought::mood_text(npc) : Text();
    return mood.empty() ? mood : labelled(tr("mind.ui.mood"), mood);
}

Text thought_of(const Text& npc) {
    const Text thought = MindCore::has_a(npc) ? MindThought::thought(npc) : Text();
    return thought.empty() ? thought : labelled(tr("mind.ui.thinks"), quoted(thought));
}

void add_standing(Node& in, const Text& npc) {
    static constexpr const char* TONES[] = {"rose", "gold", "dim", "", ""};
    const int64_t relation = NpcLogic::relation(npc);
    const double ratio = double(relation - NpcLogic::REL_MIN) / double(NpcLogic::REL_MAX - NpcLogic::REL_MIN);
    bar(in, NpcLogic::relation_text(npc), fmt("%+d", relation), ratio, TONES[size_t(NpcLogic::relation_band(relation))])
        .line(0.5f);
}

void add_encounters(Node& in, const Text& npc) {
    const std::vector<NpcPast::Encounter> past = NpcPast::encounters(npc, ENCOUNTERS);
    sec(in, tr("hubb.npc.history"));
    if (past.empty()) lbl(in, tr("hubb.npc.no_history"), Role::Caption, MUTED);
    for (const NpcPast::Encounter& one : past) {
        auto& row = hbox(in, 10);
        tag(row, "ui.calendar", fmt(tr("hubb.npc.day"), one.day)).align_y(Align::Begin);
        auto& words = vbox(row, 1);
        lbl(words, one.title);
        if (!one.answer.empty()) lbl(words, one.answer, Role::Caption, MUTED);
    }
}

// Who somebody is, and what lies between the two.
Node& add_details(Node& in, const NpcLogic::Person& npc) {
    const Text& id = npc.id;
    auto& card = in.add<Card>(16.0f).lit(0.5f).expand_x();
    auto& column = vbox(card, 12);
    auto& head = hbox(column, 16).upright_below();
    head.add<NpcPortrait>().set_npc(npc).min_size(u(LARGE_PORTRAIT), u(LARGE_PORTRAIT)).align_x(Align::Begin).align_y(Align::Begin);
    auto& who = vbox(head, 8);
    title(who, NpcLogic::display_name(npc), Role::H2).wrap();
    auto& tags = flow(who);
    tag(tags, "user", {}, NpcLogic::role_text(npc));
    tag(tags, "leaf", {}, NpcLogic::race_text(npc.race), "lit");
    tag(tags, {}, {}, NpcLogic::temperament_text(npc), "dim");
    if (const Text mood = mood_of(id); !mood.empty()) tag(tags, {}, {}, mood, "dim");
    add_standing(who, id);

    auto& halves = hbox(column, 24).upright_below(u(TWO_HALVES));
    auto& words = vbox(halves, 10);
    lbl(words, NpcLogic::bio_text(npc));
    if (const Text remark = NpcPast::remark(id); !remark.empty()) lbl(words, quoted(remark));
    if (const Text thought = thought_of(id); !thought.empty()) lbl(words, thought, Role::Caption, MUTED);
    add_encounters(vbox(halves, 8), id);
    return card;
}

}


NpcRoster::NpcRoster() : Fluent(u(10)) { expand_x(); }

void NpcRoster::build() {
    if (!meta().flag("hub_embedded")) title(*this, tr("npc.ui.roster.title"));
    race_ = meta().text("race");
    selected_ = meta().text("selected");
    body_ = &add<Column>(u(10));
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text& section) {
        if (section == "npc" || section == "all") later_once("refresh", [this] { refresh(); });
    });
}

void NpcRoster::translated() { refresh(); }

// The larger card stands below a whole row, so that the number of columns must be known.
void NpcRoster::resized() {
    const int fit = int((width() + u(GAP)) / (u(CARD) + u(GAP)));
    const int columns = std::clamp(fit, 1, MOST_COLUMNS);
    if (columns == columns_) return;

    columns_ = columns;
    later_once("refresh", [this] { refresh(); });
}


void NpcRoster::filter(const Text& race) {
    race_ = race;
    meta().set("race", race);
    refresh();
    cascade(body_.get());
}

void NpcRoster::select(const Text& npc) {
    selected_ = npc == selected_ ? Text() : npc;
    meta().set("selected", selected_);
    refresh();
    later([this] {
        if (auto* scroll = above<Scroll>(); scroll && details_) scroll->reveal(*details_);
    });
}

std::vector<NpcLogic::Person> NpcRoster::visible_npcs() const {
    std::vector<NpcLogic::Person> visible = race_.empty() ? NpcLogic::all() : NpcLogic::of_race(race_);
    std::erase_if(visible, [](const NpcLogic::Person& npc) { return !NpcLogic::is_met(npc.id); });
    return visible;
}


void NpcRoster::refresh() {
    if (!body_ || columns_ == 0 || !Sim::started()) return;

    waiting_ = NpcEventLogic::pending_event().npc();
    body_->free_children();
    show_count();
    show_races();
    show_people();
}

void NpcRoster::show_count() {
    const int64_t of = race_.empty() ? int64_t(NpcLogic::all().size()) : NpcLogic::PER_RACE;
    lbl(*body_, fmt(tr("npc.ui.roster.met"), NpcLogic::met_count(race_), of), Role::Caption, MUTED);
}

void NpcRoster::show_races() {
    auto& row = flow(*body_);
    auto add_race = [&](const Text& race, const Text& name) {
        btn(row, name).active(race == race_).name("race:" + race).pressed.connect(this, [this, race] { filter(race); });
    };
    add_race({}, tr("npc.ui.roster.all"));
    for (Text race : NpcLogic::races()) add_race(race, fmt("%s %d", NpcLogic::race_text(race), NpcLogic::met_count(race)));
}

void NpcRoster::show_people() {
    const std::vector<NpcLogic::Person> people = visible_npcs();
    if (people.empty()) return empty(*body_, "npc.talk", tr("npc.ui.roster.empty"), tr("hubb.npc.empty_sub"));

    Grid* grid = nullptr;
    const NpcLogic::Person* chosen = nullptr;
    for (size_t i = 0; i < people.size(); ++i) {
        const bool new_row = i % size_t(columns_) == 0;
        if (new_row && chosen) {
            details_ = &add_details(*body_, *std::exchange(chosen, nullptr));
            grid = nullptr;
        }
        if (!grid) grid = &body_->add<Grid>(columns_, u(GAP));
        add_card(*grid, people[i]);
        if (people[i].id == selected_) chosen = &people[i];
    }
    while (grid->child_count() % columns_ != 0) grid->add<Node>().expand_x();    // so that all cards are equally wide
    if (chosen) details_ = &add_details(*body_, *chosen);
}

void NpcRoster::add_card(Node& grid, const NpcLogic::Person& npc) {
    const Text id = npc.id;
    const bool met = NpcLogic::is_met(id), waits = !waiting_.empty() && id == waiting_;
    auto& card = grid.add<Card>().interactive(true).lit(id == selected_ ? 1 : 0).dimmed(!met);
    card.expand_x().name(id);
    card.pressed.connect(this, [this, id] { select(id); });

    auto& row = hbox(card, 12);
    row.add<NpcPortrait>().set_npc(npc).lit(waits).min_size(u(PORTRAIT), u(PORTRAIT)).align_y(Align::Begin);
    auto& words = vbox(row, 4);
    title(words, NpcLogic::display_name(npc), Role::Body, met ? WHITE : MUTED).shorten();
    lbl(words, fmt("%s · %s", NpcLogic::role_text(npc), NpcLogic::race_text(npc.race)), Role::Caption, MUTED, false).shorten();
    if (waits) tag(words, "bolt", {}, tr("hubb.npc.event"), "lit").align_x(Align::Begin);
    if (!met) return (void)lbl(words, tr("npc.ui.roster.unknown"), Role::Caption, MUTED);

    add_standing(words, id);
    if (const Text mood = mood_of(id); !mood.empty()) lbl(words, mood, Role::Caption, MUTED, false).shorten();
    const Text last = NpcPast::last_line(id), said = last.empty() ? NpcPast::remark(id) : last;
    if (!said.empty()) lbl(words, quoted(said), Role::Caption, MUTED).lines_at_most(2).tooltip(said);
}
