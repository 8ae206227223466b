#include "screens/fleet/Shipyard.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/hub/HubCards.h"
#include "kit/widgets/Pieces.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetAdvice.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "screens/fleet/ExpeditionList.h"
#include "screens/fleet/ShipCard.h"
#include "screens/fleet/ShipOrders.h"
#include "screens/fleet/ShipTexts.h"
#include "screens/fleet/ShipView.h"
#include "screens/fleet/YardQueue.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

struct Trade { const char *tab, *icon; };
constexpr Trade TRADES[] = {{"recon", "scan"}, {"mining", "drill"}, {"harvest", "asteroid"}, {"transport", "orbit"}, {"heavy", "shield"},
                            {"agile", "sword"}, {"lance", "booster"}, {"expedition", "expedition"}, {"devourer", "blackhole"}};

constexpr float CARD = 320, ADVISED_WIDE = 168, ADVISED_HIGH = 105, ORDERS = 300, TILES = 700, AMOUNT = 56;
constexpr int64_t AMOUNTS[] = {1, 5, 10};

// Ships of these trades, and trips that are under way.
int64_t owned_in(const Text& tab) {
    if (tab == "expedition") return int64_t(ExpeditionLogic::active().size());
    int64_t ships = 0;
    for (Record ship : FleetLogic::ships_of_tab(tab)) ships += FleetLogic::count(ship.text("id"));
    return ships;
}

// Where something is being built, else the first.
Text first_tab() {
    for (const Trade& trade : TRADES)
        for (Record ship : FleetLogic::shipyard_ships(trade.tab))
            if (FleetLogic::pending_count(ship.text("id")) > 0) return trade.tab;
    return TRADES[0].tab;
}

}


Shipyard::Shipyard() : Fluent(10) { expand_x(); }

void Shipyard::build() {
    tab_ = first_tab();
    furnish();
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Sim::resources_changed, [this](const Record&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { follow_work(); });
}

void Shipyard::translated() {
    if (!cards_) return;
    free_children();
    tabs_.clear();
    advised_ = {};
    furnish();
}

void Shipyard::furnish() {
    advice_ = &add<Column>();
    queue_ = &add<YardQueue>();
    queue_->ship_picked.connect(this, [this](const Text& ship) { ship_picked(ship); });
    auto& head = add<Row>(10);
    UiKit::style_header(head.add<Label>(tr("fleet.yard.title")).shorten(), Role::H2, CYAN).expand_x().center_y();
    add_amounts(head);
    add_tabs();
    add_miners();
    cards_ = &add<Grid>(1, 10.0f).cell_width(UiKit::touchable(CARD));
    expeditions_ = &add<ExpeditionList>();
    fill_cards();
    refresh();
}

void Shipyard::add_amounts(Node& head) {
    auto& amounts = head.add<HubKit::Seg>().name("Amounts").min_width(UiKit::touchable(AMOUNT * float(std::size(AMOUNTS)))).expand_x(0).center_y();
    std::vector<HubKit::Seg::Item> choices;
    for (int64_t n : AMOUNTS) choices.push_back({fmt("%d", n), fmt("×%d", n), {}, {}, false});
    amounts.items(std::move(choices)).current(fmt("%d", wanted_));
    amounts.picked.connect(this, [this, &amounts](const Text& id) {
        amounts.current(id);
        text::read_whole(id, wanted_);
        refresh();
    });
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

// Two rows of them where one would be too narrow.
void Shipyard::resized() {
    constexpr int ALL = int(std::size(TRADES));
    if (tiles_) tiles_->columns(width() < UiKit::touchable(TILES) ? (ALL + 1) / 2 : ALL);
}

void Shipyard::show_tabs() {
    for (const Tab& tab : tabs_) tab.tile->active(tab.id == tab_).badge(owned_in(tab.id));
    const bool expeditions = tab_ == "expedition";
    expeditions_->visible(expeditions);
    find<HubKit::Seg>("Amounts")->visible(!expeditions);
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
    miners_->visible(tab_ == "mining" && FleetLogic::has_role("miner"));
    const bool here = FleetLogic::miners_at() >= 0 && FleetLogic::miners_at() == VessaFleetLogic::current_system();
    miners_text_->text(tr(here ? "fleet2.miners.here" : "fleet2.miners.away"));
    assign_->text(tr("fleet2.miners.assign")).visible(!here);
}

void Shipyard::show_tab(const Text& wanted) {
    const Text tab = FleetLogic::tab_of(wanted);
    if (!cards_ || tab == tab_ || std::none_of(tabs_.begin(), tabs_.end(), [&](const Tab& known) { return known.id == tab; })) return;
    tab_ = tab;
    fill_cards();
    refresh();
}

void Shipyard::fill_cards() {
    cards_->free_children();
    for (Record entry : FleetLogic::shipyard_ships(tab_)) {
        const Text ship = entry.text("id");
        cards_->add<ShipCard>(ship).pressed.connect(this, [this, ship] { ship_picked(ship); });
    }
}

ShipCard* Shipyard::card_of(const Text& ship) const { return cards_ ? cards_->find<ShipCard>(ship) : nullptr; }

void Shipyard::refresh() {
    if (!Sim::started()) return;
    show_tabs();
    show_miners();
    advise();
    queue_->refresh();
    for (ShipCard* card : cards_->children<ShipCard>()) card->refresh(wanted_);
}

void Shipyard::follow_work() {
    queue_->follow_work();
    for (ShipCard* card : cards_->children<ShipCard>()) card->follow_work();
}


// --- what to build next

void Shipyard::advise() {
    const FleetAdvice::Advice advice = FleetAdvice::next_ship();
    const bool first = advice.why == FleetAdvice::Why::FirstOfRole;
    advice_->visible(!advice.ship.empty());
    if (advice.ship.empty()) return;

    const Text role = tr("role." + FleetLogic::ship(advice.ship).text("role"));
    const Text reason = fill(tr(first ? "fleet.next.first" : "fleet.next.thin"), {{"role", role}});
    if (Text now = advice.ship + reason; now != std::exchange(advised_, now)) fill_advice(advice.ship, reason);
    advice_->find<ShipOrders>()->refresh();
    auto* build = advice_->find<NeonButton>("Build " + advice.ship);
    if (build->enabled() && visible_in_tree()) UiKit::set_cta(build);
}

void Shipyard::fill_advice(const Text& ship, const Text& reason) {
    advice_->free_children();
    auto& halves = advice_->add<HubKit::GlassBox>(12.0f, 0.6f).add<Row>(16);
    halves.upright_below(UiKit::touchable(2 * ORDERS));
    auto& open = halves.add<HubKit::Pressable>().accessible(ShipTexts::name(ship)).expand_x();
    open.pressed.connect(this, [this, ship] { ship_picked(ship); });
    auto& row = open.add<Row>(14);
    row.add<ShipView>(ship).min_size(UiKit::touchable(ADVISED_WIDE), UiKit::touchable(ADVISED_HIGH)).center_y();
    auto& words = row.add<Column>(4).expand_x().center_y();
    line(words, "★ " + capitals(tr("b156.rec.caption")), Role::Caption, LILAC_SMALL);
    line(words, ShipTexts::name(ship), Role::H2);
    line(words, reason, Role::Body, CYAN);
    line(words, ShipTexts::mission(ship), Role::Caption, HubKit::TEXT_SOFT);
    halves.add<ShipOrders>(ship, ShipOrders::OnlyBuilding).min_width(UiKit::touchable(ORDERS)).center_y();
}
