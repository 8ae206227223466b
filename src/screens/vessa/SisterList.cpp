#include "screens/vessa/SisterList.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Remembered.h"
#include "kit/Visible.h"
#include "kit/widgets/Pieces.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/vessa/SkinLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/vessa/SisterCard.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr size_t FEW = 4;                              // more of them would push the deck out of reach

}


SisterList::SisterList() : Fluent(8), selected_(UiKit::remembered("sisters").text("open")) { expand_x(); }

void SisterList::build() {
    auto& head = add<Row>(8);
    title_ = &UiKit::style_header(head.add<Label>().shorten().expand_x().center_y(), Role::H2, CYAN);
    how_ = &button(head, {}, "info");
    how_->pressed.connect(this, [this] { rules_->visible(!rules_->visible()); });
    rules_ = &line(*this, {}, Role::Caption, MUTED).hide();
    cards_ = &add<Column>(8);
    more_ = &button(*this, {}, "ship").name("AllSisters");
    more_->pressed.connect(this, [this] {
        all_ = !all_;
        refresh();
    });
    yard_button_ = &button(*this, {}, "ship", NeonButton::Primary, NEON_BLUE).name("BuildSister");
    yard_button_->pressed.connect(this, [this] { open_yard(); });
    UiKit::set_cta(yard_button_.get());
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Sim::resources_changed, [this](const Record&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { follow_work(); });
    refresh();
}

void SisterList::translated() {
    shown_ = {};
    if (cards_) refresh();
}

bool SisterList::show_vessa(const Text& id) {
    if (VessaFleetLogic::vessa(id).empty()) return false;
    selected_ = id;
    refresh();
    return true;
}

// Where the player is sending a ship stays chosen when cards are made anew.
void SisterList::refresh() {
    if (!Sim::started()) return;

    if (VessaFleetLogic::vessa(selected_).empty()) selected_ = VessaFleetLogic::MAIN_ID;
    UiKit::remembered("sisters").set("open", selected_);
    const int64_t here = GalaxyLogic::current_index();
    title_->text(fmt("%s · %d", capitals(tr("vessa.ui.title")), VessaFleetLogic::count()));
    rules_->text(sentences(List::of(tr("vessa.ui.hint"), ControlLogic::slots_text(here))));
    how_->tooltip(tr("vessa.v5.rules")).accessible(tr("vessa.v5.rules"));
    yard_button_->text(tr("vessa.ui.build"));

    const std::vector<VessaFleetLogic::Vessa> fleet = VessaFleetLogic::vessas();
    const bool many = fleet.size() > FEW + 1;
    more_->text(tr(all_ ? "tips.ui.collapse" : "tips.ui.expand")).visible(many);
    if (!shown_.anew(Sim::events(), all_, selected_)) {
        for (SisterCard* card : cards_->children<SisterCard>()) card->refresh();
        return;
    }
    auto* open = cards_->find<SisterCard>(selected_);
    const Place goal = open ? open->goal() : Place();
    cards_->free_children();
    for (const VessaFleetLogic::Vessa& vessa : fleet) {
        const Text id = vessa.id;
        if (many && !all_ && id != selected_ && cards_->children<SisterCard>().size() >= FEW) continue;
        auto& card = cards_->add<SisterCard>(id, id == selected_);
        if (id == selected_) card.goal(goal);
        card.pressed.connect(this, [this, id] {
            selected_ = id == selected_ ? Text(VessaFleetLogic::MAIN_ID) : id;
            later_once("refresh", [this] { refresh(); });
        });
    }
}

void SisterList::follow_work() {
    for (SisterCard* card : cards_->children<SisterCard>()) card->follow_work();
}

void SisterList::open_yard() {
    if (!yard_) yard_ = &add<SisterYard>();
}
