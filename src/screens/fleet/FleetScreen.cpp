#include "screens/fleet/FleetScreen.h"

#include "base/numbers.h"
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
#include "rules/vessa/VessaFleetLogic.h"
#include "screens/fleet/AsteroidPanel.h"
#include "screens/fleet/ExpeditionList.h"
#include "screens/fleet/FleetSummary.h"
#include "screens/fleet/Shipyard.h"
#include "screens/main/Screens.h"

namespace {

constexpr float GAP = 12, PADDING = 16, WIDE = 880, YARD_SHARE = 2.3f, SUMMARY = 300, WHEEL = 96, WHEEL_EDGE = 148;
constexpr double SCROLL_SECONDS = 0.3;

}

static Screens::Offer offer("fleet", [] { return Owned<Node>(new FleetScreen); });


void FleetScreen::build() {
    scroll_ = &add<Scroll>().cover();
    auto& column = scroll_->add<Column>(GAP);
    auto& jumps = column.add<Flow>(GAP);
    to_hangar_ = &Pieces::button(jumps, {}, "rocket").name("ToHangar");
    to_hangar_->pressed.connect(this, [this] { glide_to(*summary_); });
    to_asteroids_ = &Pieces::button(jumps, {}, "asteroid").name("ToAsteroids");
    to_asteroids_->pressed.connect(this, [this] { glide_to(*asteroids_frame_); });
    page_ = &column.add<Box>(false, GAP);
    auto& summary = page_->add<NeonPanel>(palette::CYAN).white_tick(false).padding(PADDING).min_width(SUMMARY);
    fleet_ = &summary.add<FleetSummary>();
    fleet_->ship_picked.connect(this, [this](const Text& ship, Vec2 at) { open_wheel(ship, at - window_rect().position()); });
    summary_ = &summary;
    auto& yard = page_->add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(PADDING);
    yard_parts_ = &yard.add<Column>(GAP);
    yard_ = &yard_parts_->add<Shipyard>();
    yard_->ship_picked.connect(this, [this](const Text& ship) { show_ship(ship); });
    yard_frame_ = &yard;
    auto& asteroids = column.add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(PADDING);
    asteroids_ = &asteroids.add<AsteroidPanel>();
    asteroids_frame_ = &asteroids;
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { show_jumps(); });
    resized();
    translated();
    take_switches();
}

// Below the yard all else is far away.
void FleetScreen::show_jumps() {
    const bool upright = yard_frame_->index() == 0;
    to_hangar_->visible(Sim::started() && upright && FleetLogic::total_of("ships") > 0);
    to_asteroids_->visible(Sim::started() && upright);
    if (Sim::started()) asteroids_->set_system(VessaFleetLogic::current_system());
    asteroids_frame_->visible(Sim::started());
}

void FleetScreen::glide_to(const Node& part) {
    scroll_->glide({0, part.rect_in(*scroll_).y + scroll_->value().y - GAP}, SCROLL_SECONDS);
}

void FleetScreen::take_switches() {
    if (const Text tab = DebugArgs::value("--fleet-role="); !tab.empty()) yard_->show_tab(tab);
    if (const Text ship = DebugArgs::value("--fleet-detail="); !ship.empty()) later([this, ship] { open_card("ship", ship); });
}

void FleetScreen::translated() {
    if (!to_hangar_) return;
    to_hangar_->text(tr("starfleet.hangar.title") + " ↓");
    to_asteroids_->text(tr("ui.asteroids.title") + " ↓");
}

void FleetScreen::resized() {
    if (!page_) return;
    const bool upright = UiKit::is_phone() || width() < WIDE;
    page_->upright(upright);
    summary_->expand_x().align_y(Align::Begin);
    yard_frame_->expand_x(YARD_SHARE);
    yard_frame_->index(upright ? 0 : 1);               // orders come first where one has to scroll
    fleet_->battle_report().move_to(upright ? static_cast<Node&>(*fleet_) : *yard_parts_, upright ? -1 : 0);     // it is wide
    show_jumps();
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

// What can be done at once with ships in the hangar.
void FleetScreen::open_wheel(const Text& ship, Vec2 at) {
    std::vector<RadialMenu::Item> ways = {{"info", "info", tr("fleet5.radial.info"), palette::NEON_BLUE},
                                          {"expedition", "expedition", tr("fleet5.radial.expedition"), palette::NEON_BLUE}};
    if (FleetLogic::damaged(ship) > 0) ways.push_back({"repair", "build", tr("fleet5.radial.repair"), palette::CYAN});
    if (FleetLogic::check_build(ship).empty()) ways.push_back({"build", "rocket", tr("fleet5.radial.build"), palette::NEON_BLUE});

    for (auto [place, room] : {std::pair{&at.x, width()}, std::pair{&at.y, height()}})
        *place = room < 2 * WHEEL_EDGE ? room / 2 : clamp(*place, WHEEL_EDGE, room - WHEEL_EDGE);
    RadialMenu::open(*this, std::move(ways), at, [this, ship](const Text& way) { pick(way, ship); }, WHEEL);
}

void FleetScreen::pick(const Text& way, const Text& ship) {
    if (way == "repair") FleetLogic::start_repair(ship);
    else if (way == "build") FleetLogic::start_build(ship);
    else if (way == "info") show_ship(ship);
    if (way != "expedition") return;

    show_expeditions();
}

void FleetScreen::show_expeditions() {
    yard_->show_tab("expedition");
    after_frames(2, [this] { glide_to(*yard_->find<ExpeditionList>()); });
}

bool FleetScreen::open_card(const Text& kind, const Text& id) {
    if (kind == "part" && yard_) {
        if (id == "asteroids") after_frames(2, [this] { glide_to(*asteroids_frame_); });   // once all have their places
        else if (id == "expedition") show_expeditions();
        else if (id == "battle") fleet_->open_battle();
        else yard_->show_tab(id);
        return true;
    }
    if (kind != "ship" || !yard_ || FleetLogic::ship(id).empty()) return false;
    show_ship(id);
    return true;
}
