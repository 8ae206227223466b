#include "screens/fleet/FleetSummary.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/SysChip.h"
#include "kit/TabSlider.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "screens/colony/BuildPieces.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/fleet/BattleSummary.h"
#include "screens/fleet/ShipTexts.h"
#include "screens/fleet/ShipView.h"

using namespace build_pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr float BERTH_WIDE = 92, BERTH_HIGH = 70, NUMBER = 138;
constexpr size_t SHORT = 18;                           // longer lists stand in the tooltip

int64_t best_rank(const Text& ship) {
    if (!FleetLogic::is_combat(ship)) return 0;
    const FleetLogic::Ranks ranks = FleetLogic::ranks(ship);
    for (size_t rank = ranks.size() - 1; rank > 0; --rank)
        if (ranks[rank] > 0) return int64_t(rank);
    return 0;
}

// What collectors and miners bring from this system.
Text gathered() {
    const int64_t here = VessaFleetLogic::current_system();
    Record sum = FleetLogic::gather_rate(here).copy();
    for (auto [id, amount] : FleetLogic::mine_rate(here)) sum.add(id, amount.real());
    List parts;
    for (auto [id, amount] : sum) parts.append(fmt("%s +%s", StorageLogic::name_of(id), ShipTexts::number(amount.real())));
    if (!parts.empty()) return text::join(parts, " · ");
    return FleetLogic::has_role("collector") || FleetLogic::has_role("miner") ? tr("starfleet.fleet.no_belt") : Text("—");
}

ShipTexts::Facts numbers() {
    using ShipTexts::number;
    return {{"star", number(FleetLogic::power()), tr("starfleet.stat.power")},
            {"sword", number(FleetLogic::attack_space()), tr("fleet2.stat.attack")},
            {"fist", number(FleetLogic::attack_siege()), tr("fleet2.stat.siege")},
            {"shield", number(FleetLogic::defense()), tr("fleet2.stat.defense")},
            {"energy", "−" + number(FleetLogic::upkeep_per_min()), tr("fleet2.stat.upkeep")},
            {"crate", "+" + fmt_num(FleetLogic::transport_capacity()), tr("starfleet.stat.capacity")},
            {"scan", fmt("+%s %%", number(FleetLogic::scan_bonus() * 100)), tr("starfleet.stat.scan")}};
}

Text debris_text(const Record& field, const Text& time) {
    List parts;
    for (const char* kind : {"res", "mat"})
        if (const Text goods = ColonyTexts::cost(field.record(kind)); !goods.empty()) parts.append(goods);
    return fill(tr("p2.debris.here"), {{"res", text::join(parts, " · ")}, {"time", time}});
}

}


FleetSummary::FleetSummary() : Fluent(12) { expand_x(); }

void FleetSummary::build() {
    title_ = &UiKit::style_header(add<Label>(), Role::H2, CYAN);
    auto& command = add<Column>(5);
    auto& row = command.add<Row>(8);
    command_ = &UiKit::style_label(row.add<Label>().shorten(), Role::Caption, MUTED);
    command_->expand_x().center_y().pointer(Pointer::Pass);
    command_value_ = &UiKit::style_label(row.add<Label>(), Role::Mono);
    command_bar_ = &command.add<HubKit::Bar>().lime_on_full(false);
    notes_ = &command.add<Flow>(6);

    hangar_title_ = &heading(*this, {});
    hangar_ = &add<Flow>(6);
    empty_ = &line(*this, {}, Role::Body, MUTED);
    numbers_ = &add<Grid>(2, 6.0f).cell_width(touch_size(NUMBER));
    gathered_ = &add<HubKit::Chip>("drill");
    battle_button_ = &button(*this, {}, "sword", NeonButton::Ghost, MUTED).name("LastBattle");
    battle_button_->pressed.connect(this, [this] {
        battle_open_ = !battle_open_;
        show_battle();
    });
    battle_ = &add<Column>();

    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { show_notes(); });
    refresh();
}

void FleetSummary::translated() {
    numbers_shown_ = notes_shown_ = hangar_shown_ = {};
    if (title_) refresh();
}

void FleetSummary::refresh() {
    title_->text(capitals(tr("starfleet.fleet.title")));
    if (!Sim::started()) return;

    show_command();
    show_notes();
    show_numbers();
    fill_hangar();
    show_battle();
}

void FleetSummary::show_command() {
    const int64_t used = FleetLogic::cp_used(), most = std::max<int64_t>(FleetLogic::cp_max(), 1);
    command_->text(tr("p2.cp.title")).tooltip(tr("p2.cp.hint"));
    command_value_->text(fill(tr("p2.cp.value"), {{"used", used}, {"max", most}})).colour(used > 0 ? WHITE : MUTED);
    command_bar_->accent(used >= most ? ORANGE : NEON_BLUE).ratio(std::min(double(used) / double(most), 1.0));
}

// What deserves attention: too many ships, veterans, the docks, wrecks to collect.
void FleetSummary::show_notes() {
    if (!Sim::started()) return;

    struct Note { Text icon, text, tip; bool warns = false; };
    std::vector<Note> notes;
    if (FleetLogic::cp_used() > FleetLogic::cp_max()) notes.push_back({"warning", tr("fleet6.cp.over"), tr("p2.cp.over"), true});
    if (const Record vets = FleetLogic::vet_summary(); vets.whole("vets") > 0) {
        const Record ranks = {{"ranks", fmt("I×%d  II×%d  III×%d", vets.whole("r1"), vets.whole("r2"), vets.whole("r3"))}};
        notes.push_back({"medal", fill(tr("fleet6.vet.chip"), ranks), fill(tr("p2.vet.line"), vets) + "\n" + fill(tr("fleet6.vet.tip"), ranks)});
    }
    if (const int64_t busy = FleetLogic::repairing(), slots = FleetLogic::repair_slots(); busy > 0 || FleetLogic::total_of("damaged") > 0)
        notes.push_back({"build", fmt("%s %d/%d", tr("fleet6.repair.chip"), busy, slots), fill(tr("p2.repair.slots"), {{"used", busy}, {"total", slots}})});
    const int64_t here = VessaFleetLogic::current_system();
    if (const Record field = DebrisLogic::field(here); !field.empty()) {
        const Text time = Clock::format_duration(DebrisLogic::remaining(here));
        notes.push_back({"comet", tr("fleet6.debris.chip") + " " + time, debris_text(field, time)});
    }

    Text now;
    for (const Note& note : notes) now = now + note.text + note.tip;
    if (now == std::exchange(notes_shown_, now)) return;
    notes_->free_children();
    notes_->visible(!notes.empty());
    for (const Note& note : notes) notes_->add<SysChip>(note.text, note.warns ? ORANGE : CYAN, note.icon).tooltip(note.tip);
}

void FleetSummary::show_numbers() {
    const ShipTexts::Facts facts = numbers();
    const Text found = gathered();
    Text now = found;
    for (const ShipTexts::Fact& fact : facts) now = now + fact.value;
    if (now == std::exchange(numbers_shown_, now)) return;

    numbers_->free_children();
    for (const ShipTexts::Fact& fact : facts) numbers_->add<HubKit::Chip>(fact.icon, fact.value, fact.caption).dim(fact.value == "0" || fact.value == "−0");
    gathered_->value(text::length(found) <= SHORT ? found : Text("—")).caption(tr("starfleet.stat.gather")).tooltip(found);
}

void FleetSummary::fill_hangar() {
    hangar_title_->text(capitals(tr("starfleet.hangar.title")));
    List parts;
    struct Berth { Text ship; int64_t count, rank; };
    std::vector<Berth> berths;
    for (Record entry : FleetLogic::ships())
        if (const Text ship = entry.text("id"); FleetLogic::count(ship) > 0) {
            berths.push_back({ship, FleetLogic::count(ship), best_rank(ship)});
            parts.append(List::of(ship, berths.back().count, berths.back().rank));
        }
    empty_->text(tr("starfleet.hangar.empty")).visible(berths.empty());
    hangar_->visible(!berths.empty());
    if (Text now = canonical(parts); now == std::exchange(hangar_shown_, now)) return;

    hangar_->free_children();
    for (const Berth& berth : berths) {
        auto& open = hangar_->add<HubKit::Pressable>().tooltip(ShipTexts::name(berth.ship)).accessible(ShipTexts::name(berth.ship));
        open.add<ShipView>(berth.ship, berth.count, berth.rank).min_size(touch_size(BERTH_WIDE), touch_size(BERTH_HIGH));
        open.pressed.connect(this, [this, &open, ship = berth.ship] { ship_picked(ship, open.window_rect().center()); });
    }
}

void FleetSummary::show_battle() {
    const Record last = FleetLogic::section().record("last_battle");
    battle_button_->text((battle_open_ ? "▾ " : "▸ ") + tr("p2.battle.toggle")).visible(!last.empty());
    battle_->visible(battle_open_ && !last.empty());
    if (!battle_->visible()) return;
    if (Text now = fmt("%d:%s", last.whole("seq"), last.get("at")); now == std::exchange(battle_shown_, now)) return;

    battle_->free_children();
    battle_->add<BattleSummary>(last, BattleSummary::outcome_of(last));
}
