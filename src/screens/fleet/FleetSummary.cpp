#include "screens/fleet/FleetSummary.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Remembered.h"
#include "kit/Visible.h"
#include "kit/widgets/Pieces.h"
#include "platform/layout/Scroll.h"
#include "rules/battle/BattleLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "screens/fleet/BattleReport.h"
#include "screens/fleet/CommandStrip.h"
#include "screens/fleet/ShipTexts.h"
#include "screens/fleet/ShipView.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr float BERTH_WIDE = 84, BERTH_HIGH = 64;
constexpr size_t SHORT = 18;                           // longer lists stand in the tooltip

int64_t best_rank(const Text& ship) {
    if (!FleetLogic::is_combat(ship)) return 0;
    const FleetLogic::Ranks ranks = FleetLogic::ranks(ship);
    for (size_t rank = ranks.size() - 1; rank > 0; --rank)
        if (ranks[rank] > 0) return int64_t(rank);
    return 0;
}

// What a fleet begins with: a scout, as far as one can be built.
Text first_ship() {
    const std::vector<FleetLogic::Ship> ships = FleetLogic::shipyard_ships("recon");
    for (const FleetLogic::Ship& ship : ships)
        if (FleetLogic::pending_count(ship.id) > 0) return ship.id;
    for (const FleetLogic::Ship& ship : ships)
        if (FleetLogic::check_build(ship.id).empty()) return ship.id;
    return ships.empty() ? Text() : ships[0].id;
}

// What collectors and miners bring from this system.
Text gathered() {
    if (const Record income = FleetLogic::income_per_min(); !income.empty()) return ShipTexts::rates(income);
    const bool diggers = FleetLogic::has_role(FleetLogic::Role::Collector) || FleetLogic::has_role(FleetLogic::Role::Miner);
    return diggers ? tr("starfleet.fleet.no_belt") : Text("—");
}

ShipTexts::Facts numbers() {
    using ShipTexts::number;
    const Text upkeep = number(FleetLogic::upkeep_per_min());
    return {{"star", number(FleetLogic::power()), tr("starfleet.stat.power")},
            {"sword", number(FleetLogic::attack_space()), tr("fleet2.stat.attack")},
            {"fist", number(FleetLogic::attack_siege()), tr("fleet2.stat.siege")},
            {"shield", number(FleetLogic::defense()), tr("fleet2.stat.defense")},
            {"energy", upkeep == "0" ? upkeep : "−" + upkeep, tr("fleet2.stat.upkeep")},
            {"crate", "+" + fmt_num(FleetLogic::transport_capacity() * StorageLogic::multiplier()), tr("starfleet.stat.capacity")},
            {"scan", fmt_percent("+" + number(FleetLogic::scan_bonus() * 100), true), tr("starfleet.stat.scan")}};
}

}


FleetSummary::FleetSummary() : Fluent(12) { expand_x(); }

void FleetSummary::build() {
    title_ = &UiKit::style_header(add<Label>(), Role::H2, CYAN);
    command_ = &add<CommandStrip>();
    hangar_title_ = &heading(*this, {});
    hangar_ = &add<Column>();
    empty_ = &line(*this, {}, Role::Body, MUTED);
    first_ = &button(*this, {}, "ship").name("FirstShip");
    first_->pressed.connect(this, [this] { first_ship_picked(first_ship()); });
    dark_ = &line(*this, {}, Role::Body, RED);
    numbers_ = &add<Flow>(6);
    battle_button_ = &button(*this, {}, "sword", NeonButton::Ghost, MUTED).name("LastBattle");
    battle_button_->pressed.connect(this, [this] {
        if (!battle_open_) return open_battle();
        battle_open_ = false;
        show_battle();
    });
    battle_ = &add<Column>();
    battle_open_ = UiKit::remembered("fleet").flag("battle");

    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { command_->refresh(); });
    refresh();
}

void FleetSummary::resized() {
    if (hangar_) later_once("refresh", [this] { refresh(); });         // ships stand in one row on upright phones only
}

void FleetSummary::translated() {
    numbers_shown_ = hangar_shown_ = {};
    if (title_) refresh();
}

void FleetSummary::refresh() {
    title_->text(capitals(tr("starfleet.fleet.title")));
    if (!Sim::started()) return;

    command_->refresh();
    show_numbers();
    fill_hangar();
    show_battle();
}

void FleetSummary::show_numbers() {
    const int64_t dark = FleetLogic::total_of(FleetLogic::DISABLED);
    dark_->text(fill(tr("log.fleet_disabled"), {{"n", dark}})).visible(dark > 0);

    const ShipTexts::Facts facts = numbers();
    const Text found = gathered();
    if (Text now = found + ShipTexts::told(facts); now == std::exchange(numbers_shown_, now)) return;

    numbers_->free_children();
    for (const ShipTexts::Fact& fact : facts)
        HubKit::chip(*numbers_, fact.icon, fact.value, fact.caption, false, fact.value == "0" || fact.value == "−0");
    HubKit::chip(*numbers_, "drill", text::length(found) <= SHORT ? found : Text("—"), tr("starfleet.stat.gather")).tooltip(found);
}

void FleetSummary::fill_hangar() {
    hangar_title_->text(capitals(tr("starfleet.hangar.title")));
    List parts;
    struct Berth { Text ship; int64_t count, rank; };
    std::vector<Berth> berths;
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if (const int64_t count = FleetLogic::count(ship.id); count > 0) {
            berths.push_back({ship.id, count, best_rank(ship.id)});
            parts.append(List::of(ship.id, count, berths.back().rank));
        }
    empty_->text(tr("starfleet.hangar.empty")).visible(berths.empty());
    first_->visible(berths.empty());
    hangar_->visible(!berths.empty());
    if (berths.empty()) first_->text(ShipTexts::name(first_ship()) + "  ›");
    const bool phone = UiKit::is_phone();
    if (Text now = canonical(parts) + (phone ? "-" : "+"); now == std::exchange(hangar_shown_, now)) return;

    hangar_->free_children();
    Node& row = phone ? static_cast<Node&>(hangar_->add<Scroll>(Scrolling::WithoutBar, Scrolling::Off).add<Row>(6))
                      : hangar_->add<Grid>(1, 6.0f).cell_width(BERTH_WIDE);
    for (const Berth& berth : berths) {
        auto& open = row.add<HubKit::Pressable>().tooltip(ShipTexts::name(berth.ship)).accessible(ShipTexts::name(berth.ship));
        open.add<ShipView>(berth.ship, berth.count, berth.rank).min_size(UiKit::touchable(BERTH_WIDE), UiKit::touchable(BERTH_HIGH));
        open.pressed.connect(this, [this, &open, ship = berth.ship] { ship_picked(ship, open.window_rect().center()); });
    }
}

void FleetSummary::open_battle() {
    battle_open_ = true;
    show_battle();
    after_frames(2, [this] { scroll_to_battle(); });   // once it has its size
}

void FleetSummary::scroll_to_battle() {
    const Node& top = battle_->parent() == this ? static_cast<Node&>(*battle_button_) : *battle_;
    if (auto* scroll = above<Scroll>()) scroll->reveal_at_top(top);
}

void FleetSummary::show_battle() {
    UiKit::remembered("fleet").set("battle", battle_open_);
    const Battle::Report last = BattleLogic::last();
    battle_button_->text((battle_open_ ? "▾ " : "▸ ") + tr("p2.battle.toggle")).visible(!last.empty());
    battle_->visible(battle_open_ && !last.empty());
    if (!battle_->visible()) return;
    if (Text now = fmt("%d:%s", last.number(), last.at()); now == std::exchange(battle_shown_, now)) return;

    battle_->free_children();
    battle_->add<BattleReport>(last);
}
