#include "screens/fleet/FleetScreen.h"

#include "kit/NeonPanel.h"
#include "platform/layout/Scroll.h"
#include "rules/core/Data.h"
#include "rules/fleet/FleetLogic.h"
#include "screens/fleet/FleetSummary.h"
#include "screens/fleet/Shipyard.h"
#include "screens/main/Screens.h"

namespace {

constexpr float GAP = 12, PADDING = 16, WIDE = 880, YARD_SHARE = 2.3f, SUMMARY = 300;

}

static Screens::Offer offer("fleet", [] { return Owned<Node>(new FleetScreen); });


void FleetScreen::build() {
    scroll_ = &add<Scroll>().cover();
    page_ = &scroll_->add<Box>(false, GAP);
    auto& summary = page_->add<NeonPanel>(palette::CYAN).white_tick(false).padding(PADDING).min_width(SUMMARY);
    summary.add<FleetSummary>().ship_picked.connect(this, [this](const Text& ship) { show_ship(ship); });
    summary_ = &summary;
    auto& yard = page_->add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(PADDING);
    yard_ = &yard.add<Shipyard>();
    yard_->ship_picked.connect(this, [this](const Text& ship) { show_ship(ship); });
    yard_frame_ = &yard;
    resized();
}

void FleetScreen::resized() {
    if (!page_) return;
    const bool upright = Data::is_phone() || width() < WIDE;
    page_->upright(upright);
    summary_->expand_x().align_y(Align::Begin);
    yard_frame_->expand_x(YARD_SHARE);
    yard_frame_->index(upright ? 0 : 1);               // orders come first where one has to scroll
}

// A dossier belongs to the moment: whoever leaves finds the yard again.
void FleetScreen::hidden() {
    if (dossier_) dossier_->free();
}

void FleetScreen::show_ship(const Text& ship) {
    yard_->show_tab(ship);
    if (dossier_) dossier_->free();
    dossier_ = &add<ShipDossier>(FleetLogic::canonical(ship));
}

bool FleetScreen::open_card(const Text& kind, const Text& id) {
    if (kind != "ship" || !yard_ || FleetLogic::ship(id).empty()) return false;
    show_ship(id);
    return true;
}
