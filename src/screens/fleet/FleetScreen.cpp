#include "screens/fleet/FleetScreen.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/Pieces.h"
#include "kit/widgets/RadialMenu.h"
#include "platform/layout/Scroll.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "screens/fleet/AsteroidPanel.h"
#include "screens/fleet/ExpeditionList.h"
#include "screens/fleet/ExpeditionReport.h"
#include "screens/fleet/FleetSummary.h"
#include "screens/fleet/ShipCard.h"
#include "screens/fleet/Shipyard.h"

namespace {

constexpr float GAP = 12, PADDING = 16, WIDE = 880, YARD_SHARE = 2.3f, SUMMARY = 300, WHEEL = 96, WHEEL_EDGE = 148;
constexpr double SCROLL_SECONDS = 0.3;

}


void FleetScreen::build() {
    scroll_ = &add<Scroll>().cover();
    auto& column = scroll_->add<Column>(GAP);
    to_asteroids_ = &Pieces::button(column, {}, "asteroid").name("ToAsteroids").align_x(Align::Begin);
    to_asteroids_->pressed.connect(this, [this] { glide_to(*asteroids_frame_); });
    page_ = &column.add<Box>(false, GAP);
    auto& summary = page_->add<NeonPanel>(palette::CYAN).white_tick(false).padding(PADDING).min_width(SUMMARY);
    summary.expand_x().align_y(Align::Begin);
    fleet_ = &summary.add<FleetSummary>();
    fleet_->ship_picked.connect(this, [this](const Text& ship, Vec2 at) { open_wheel(ship, at - window_rect().position()); });
    fleet_->first_ship_picked.connect(this, [this](const Text& ship) { show_ship(ship); });
    auto& yard = page_->add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(PADDING).expand_x(YARD_SHARE);
    yard_parts_ = &yard.add<Column>(GAP);
    yard_ = &yard_parts_->add<Shipyard>();
    yard_->ship_picked.connect(this, [this](const Text& ship) { show_ship(ship); });
    auto& asteroids = column.add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(PADDING);
    asteroids_ = &asteroids.add<AsteroidPanel>();
    asteroids_frame_ = &asteroids;
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { show_asteroids(); });
    resized();
    translated();
    take_switches();
}

bool FleetScreen::narrow() const { return UiKit::is_phone() || width() < WIDE; }

// Below the yard they are far away.
void FleetScreen::show_asteroids() {
    to_asteroids_->visible(Sim::started() && narrow());
    if (Sim::started()) asteroids_->set_system(GalaxyLogic::current_index());
    asteroids_frame_->visible(Sim::started());
}

void FleetScreen::glide_to(const Node& part, const Node* whole) {
    float top = part.rect_in(*scroll_).y - GAP;
    if (whole) top = std::max(top, whole->rect_in(*scroll_).bottom() + GAP - scroll_->height());
    scroll_->glide({0, top + scroll_->value().y}, SCROLL_SECONDS);
}

void FleetScreen::take_switches() {
    if (const Text tab = DebugArgs::value("--fleet-role="); !tab.empty()) yard_->show_tab(tab);
    if (const Text ship = DebugArgs::value("--fleet-detail="); !ship.empty()) later([this, ship] { open_card("ship", ship); });
}

void FleetScreen::translated() {
    if (to_asteroids_) to_asteroids_->text(tr("ui.asteroids.title") + " ↓");
}

void FleetScreen::resized() {
    if (!page_) return;
    page_->upright(narrow());
    fleet_->battle_report().move_to(narrow() ? static_cast<Node&>(*fleet_) : *yard_parts_, narrow() ? -1 : 0);   // it is wide
    show_asteroids();
}

// A dossier belongs to the moment: whoever leaves finds the yard again.
void FleetScreen::hidden() {
    if (dossier_) dossier_->free();
}

void FleetScreen::show_ship(const Text& ship) {
    yard_->choose(ship);
    if (dossier_) dossier_->free();
    dossier_ = &add<ShipDossier>(ship);
}

// What can be done at once with ships in the hangar.
void FleetScreen::open_wheel(const Text& ship, Vec2 at) {
    yard_->choose(ship);
    std::vector<RadialMenu::Item> ways = {{"info", "info", tr("fleet5.radial.info"), palette::NEON_BLUE},
                                          {"expedition", "expedition", tr("fleet5.radial.expedition"), palette::NEON_BLUE}};
    if (FleetLogic::damaged(ship) > 0) ways.push_back({"repair", "build", tr("fleet5.radial.repair"), palette::CYAN});
    if (FleetLogic::check_build(ship).empty()) ways.push_back({"build", "rocket", tr("fleet5.radial.build"), palette::NEON_BLUE});

    const float edge = UiKit::touchable(WHEEL_EDGE);
    at = RadialMenu::inside(*this, at, {edge, edge});
    RadialMenu::open(*this, std::move(ways), at, [this, ship](const Text& way) { pick(way, ship); }, WHEEL);
}

void FleetScreen::pick(const Text& way, const Text& ship) {
    if (way == "info") return show_ship(ship);
    if (way == "expedition") return show_expeditions();

    if (way == "repair") FleetLogic::start_repair(ship);
    else FleetLogic::start_build(ship);
    find<RadialMenu>()->closed.connect(this, [this, ship] {        // it gives the focus back, and the page goes with that
        after_frames(2, [this, ship] { if (ShipCard* card = yard_->card_of(ship)) scroll_->reveal(*card); });
    });
}

void FleetScreen::show_tab(const Text& tab) {
    yard_->show_tab(tab);
    after_frames(2, [this] { glide_to(narrow() ? static_cast<const Node&>(*yard_) : *page_); });
}

void FleetScreen::show_report() {
    yard_->show_tab("expedition");
    after_frames(2, [this] {
        if (const auto* report = yard_->find<ExpeditionReport>()) glide_to(*report);
    });
}

void FleetScreen::show_expeditions(const Text& kind) {
    yard_->show_tab("expedition");
    auto& list = *yard_->find<ExpeditionList>();
    list.prefer(kind);
    list.after_frames(2, [this, &list] {               // unless the yard is made anew meanwhile
        glide_to(narrow() ? static_cast<const Node&>(list) : *page_, list.next_order());
    });
}

bool FleetScreen::open_card(const Text& kind, const Text& id) {
    if (kind == "part" && yard_) {
        if (id == "asteroids") after_frames(2, [this] { glide_to(*asteroids_frame_); });   // once all have their places
        else if (id == "expedition") show_expeditions();
        else if (id == "report") show_report();
        else if (id == "battle") fleet_->open_battle();
        else show_tab(id);
        return true;
    }
    if (kind == "expedition" && yard_) {
        show_expeditions(id);
        return true;
    }
    if (kind != "ship" || !yard_ || FleetLogic::ship(id).empty()) return false;
    show_ship(id);
    return true;
}
