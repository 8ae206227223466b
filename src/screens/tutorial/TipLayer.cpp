#include "screens/tutorial/TipLayer.h"

#include "kit/Navigator.h"
#include "kit/Unread.h"
#include "platform/tree/Stage.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "screens/tutorial/PlanetGuide.h"
#include "screens/tutorial/SettingsPanel.h"
#include "screens/tutorial/TourOverlay.h"

namespace {

constexpr double POLL = 0.5;
constexpr int CALM = 2;                                // polls in a row without anything else going on

// Pictures show the screen that was asked for, which a tour would leave.
bool poses_for_pictures() { return !DebugArgs::value("--shot=").empty() || !DebugArgs::value("--hub-shots=").empty(); }

}

TipLayer::TipLayer(Node& shell) : Fluent(NUMBER), shell_(&shell) { name("TipLayer"); }

void TipLayer::build() {
    block_ = &shell_->find("Margins/Layout")->adopt(make<TipBlock>(), 1);
    block_->go_requested.connect(this, [](const Destination& to) { Navigator::go(to); });
    every(POLL, [this] { poll(); });
}

void TipLayer::leaving() {
    if (block_) block_->free();
}

// Behind the start screen the shell is hidden.
bool TipLayer::before_the_game() const { return !block_ || !block_->parent()->visible_in_tree(); }

void TipLayer::step(double) {
    if (before_the_game() || tour_) TipLogic::reveal_hold = true;
    if (!block_) return;

    block_->suppress(tour_ || gives_way_);
    block_->set_screen(Navigator::current()->current_screen());
}

// The hold as it stood until now decides whether a new tip may come up; only then it follows what is going on.
void TipLayer::poll() {
    if (block_) block_->refresh();
    TipLogic::reveal_hold = blocked() || tour_;
    calm_polls_ = TipLogic::reveal_hold ? 0 : calm_polls_ + 1;
    if (calm_polls_ < CALM || poses_for_pictures()) return;
    if (!TipLogic::tour_due() && !TipLogic::types_due()) return;

    if (TipLogic::tour_due()) start_tour();
    else PlanetGuide::open(*this);
    add<Unread>();
}

bool TipLayer::blocked() const { return !Sim::started() || before_the_game() || Navigator::current()->modal_open(); }

void TipLayer::start_tour() {
    if (tour_) return;

    tour_ = &add<TourOverlay>(*shell_);
    tour_->finished.connect(this, [this] { calm_polls_ = 0; });
}

void TipLayer::open_settings() {
    if (!Navigator::current()->modal_open()) add<SettingsPanel>();
}
