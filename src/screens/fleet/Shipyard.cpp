#include "screens/fleet/Shipyard.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Remembered.h"
#include "kit/Visible.h"
#include "kit/hub/HubCards.h"
#include "kit/widgets/Pieces.h"
#include "platform/layout/Scroll.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "screens/fleet/ExpeditionList.h"
#include "screens/fleet/ShipCard.h"
#include "screens/fleet/YardQueue.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

struct Trade { const char *tab, *icon; };
constexpr Trade TRADES[] = {{"recon", "scan"}, {"mining", "drill"}, {"harvest", "asteroid"}, {"transport", "orbit"}, {"heavy", "shield"},
                            {"agile", "sword"}, {"lance", "booster"}, {"expedition", "expedition"}, {"devourer", "blackhole"}};

constexpr float CARD = 320, TILES = 700, CHOSEN = 0.6f;

// Ships of these trades, and trips that are under way.
int64_t owned_in(const Text& tab) {
    if (tab == "expedition") return int64_t(ExpeditionLogic::active().size());
    int64_t ships = 0;
    for (const FleetLogic::Ship& ship : FleetLogic::ships_of_tab(tab)) ships += FleetLogic::count(ship.id);
    return ships;
}

Text ship_in_work(const Text& tab) {
    for (const FleetLogic::Ship& ship : FleetLogic::shipyard_ships(tab))
        if (FleetLogic::pending_count(ship.id) > 0) return ship.id;
    return {};
}

// Where something is being built, else the first.
Text first_tab() {
    for (const Trade& trade : TRADES)
        if (!ship_in_work(trade.tab).empty()) return trade.tab;
    return TRADES[0].tab;
}

// What is being built, else the best that research allows.
Text first_choice(const Text& tab) {
    Text best = ship_in_work(tab);
    if (best.empty())
        for (const FleetLogic::Ship& ship : FleetLogic::shipyard_ships(tab))
            if (FleetLogic::check_build(ship.id) != "tech") best = ship.id;
    return best;
}

}


Shipyard::Shipyard() : Fluent(10) { expand_x(); }

void Shipyard::build() {
    tab_ = UiKit::remembered("yard").text("tab", first_tab());
    furnish();
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Sim::resources_changed, [this](const Record&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { follow_work(); });
}

void Shipyard::translated() {
    if (!cards_) return;
    free_children();
    tabs_.clear();
    furnish();
}

void Shipyard::furnish() {
    UiKit::style_header(add<Label>(tr("fleet.yard.title")).shorten(), Role::H2, CYAN);
    queue_ = &add<YardQueue>();
    queue_->ship_picked.connect(this, [this](const Text& ship) { ship_picked(ship); });
    add_tabs();
    add_miners();
    cards_ = &add<Grid>(1, 10.0f).cell_width(UiKit::touchable(CARD));
    expeditions_ = &add<ExpeditionList>();
    fill_cards();
    if (visible_in_tree()) refresh();
}

void Shipyard::add_tabs() {
    tiles_ = &add<Grid>(int(std::size(TRADES)), 6.0f);
    for (const Trade& trade : TRADES) {
        const Text id = trade.tab;
        auto& tile = tiles_->add<HubKit::Tile>(trade.icon, tr("fleet2.tab." + id)).name("Tab " + id).expand_x();
        tile.pressed.connect(this, [this, id] { show_tab(id); });
        tabs_.push_back({id, &tile});
    }
}

// Two rows of them where one would be too narrow; three where names are long, too.
void Shipyard::resized() {
    constexpr int ALL = int(std::size(TRADES));
    if (!tiles_) return;

    const int columns = width() < UiKit::touchable(TILES) ? (ALL + 1) / 2 : ALL;
    float widest = 0;
    for (const Tab& tab : tabs_) widest = std::max(widest, UiKit::FONT_DISPLAY.width(tr("fleet2.tab." + tab.id), HubKit::u(11)));
    const bool fits = widest + HubKit::u(14) <= width() / float(columns);
    tiles_->columns(fits || !UiKit::is_handheld() ? columns : ALL / 3);
}

void Shipyard::show_tabs() {
    for (const Tab& tab : tabs_) tab.tile->active(tab.id == tab_).badge(owned_in(tab.id));
    expeditions_->visible(tab_ == "expedition");
}

// Miners dig in one system only, until they are called elsewhere.
void Shipyard::add_miners() {
    miners_ = &add<Row>(10);
    miners_text_ = &line(*miners_, {}, Role::Body, HubKit::TEXT_SOFT);
    miners_text_->expand_x().center_y();
    assign_ = &button(*miners_, {}, "drill").name("Assign");
    assign_->pressed.connect(this, [] { FleetLogic::assign_miners(); });
}

void Shipyard::show_miners() {
    const bool here = FleetLogic::miners_at() >= 0 && FleetLogic::miners_at() == GalaxyLogic::current_index();
    miners_->visible(tab_ == "mining");
    miners_text_->text(tr(here ? "fleet2.miners.here" : "fleet2.miners.away"));
    assign_->text(tr("fleet2.miners.assign")).enabled(!here && FleetLogic::has_role(FleetLogic::Role::Miner));
}

void Shipyard::show_tab(const Text& wanted) {
    const Text tab = FleetLogic::tab_of(wanted);
    if (!cards_ || tab == tab_ || std::none_of(tabs_.begin(), tabs_.end(), [&](const Tab& known) { return known.id == tab; })) return;
    tab_ = tab;
    UiKit::remembered("yard").set("tab", tab);
    fill_cards();
    refresh();
}

void Shipyard::choose(const Text& ship) {
    chosen_ = ship;
    show_tab(ship);
    refresh();
}

void Shipyard::fill_cards() {
    cards_->free_children();
    if (FleetLogic::tab_of(chosen_) != tab_) chosen_ = first_choice(tab_);
    for (const FleetLogic::Ship& offered : FleetLogic::shipyard_ships(tab_)) {
        const Text ship = offered.id;
        auto& card = cards_->add<ShipCard>(ship);
        card.pressed.connect(this, [this, ship] { ship_picked(ship); });
        card.order().pressed.connect(this, [this, ship, &card] {
            hold_in_place(card.order());
            choose(ship);
        });
    }
}

// The queue comes into sight above: the page moves along, and another press orders another ship.
void Shipyard::hold_in_place(Node& order) {
    auto* page = above<Scroll>();
    if (!page) return;
    order.later([&order, page, y = order.rect_in(*page).y] { page->value_y(page->value().y + order.rect_in(*page).y - y); });
}

ShipCard* Shipyard::card_of(const Text& ship) const { return cards_ ? cards_->find<ShipCard>(ship) : nullptr; }

void Shipyard::refresh() {
    if (!Sim::started()) return;
    show_tabs();
    show_miners();
    queue_->refresh();
    for (ShipCard* card : cards_->children<ShipCard>()) card->refresh();
    show_choice();
}

// One order shines: that of the chosen ship, else the first that can be given.
void Shipyard::show_choice() {
    ShipCard* next = nullptr;
    for (ShipCard* card : cards_->children<ShipCard>()) {
        const bool chosen = card->ship() == chosen_;
        card->level(chosen ? CHOSEN : 0);
        if ((chosen || !next) && FleetLogic::check_build(card->ship()).empty()) next = card;
    }
    if (next && visible_in_tree()) UiKit::set_cta(&next->order());
}

void Shipyard::follow_work() {
    queue_->follow_work();
    for (ShipCard* card : cards_->children<ShipCard>()) card->follow_work();
}
