#include "screens/colony/cards/ControlCard.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/Pieces.h"
#include "platform/tree/Stage.h"
#include "rules/control/PlanetControl.h"
#include "rules/economy/Price.h"
#include "rules/natives/NativesLogic.h"
#include "rules/power/PowerLogic.h"
#include "screens/power/PowerPanel.h"

#include <cmath>

using namespace Pieces;
using UiKit::Role;

using PlanetControl::Miners;


void ControlCard::refresh(Place colony) {
    if (!list_) return;
    if (colony != colony_) answer_ = {};

    colony_ = colony;
    stats_ = ColonyLogic::stats(colony);
    if (!shown_.anew(Sim::events(), colony.key(), answer_, PlanetControl::check_miner(colony, Miners::Contract),
                     PlanetControl::storms_now(colony), factors())) return;
    list_->free_children();
    fill_card();
}

void ControlCard::fill_card() {
    fill_miner(*list_);
    if (ColonyLogic::control_class(colony_) == WorldClass::Gas) fill_storm(*list_);
    if (Text all = factors(); !all.empty()) line(*list_, labelled(tr("colonyux.mult.title"), all), Role::Body, palette::CYAN);
    const PowerLogic::Doctrine course = PowerLogic::doctrine();
    const Text name = tr("ui.power.doc." + word_of(course));
    line(*list_, labelled(tr("ui.ux3.doctrine"), name) + " — " + PowerPanel::tradeoff_text(course), Role::Caption, palette::MUTED);
}

void ControlCard::fill_miner(Node& column) {
    const Miners miners = PlanetControl::miner_state(colony_);
    if (miners == Miners::Present) {
        line(column, tr("colonyux.miner.line"));
        auto& buttons = column.add<Flow>(8);
        const Text price = Price::text(PlanetControl::miner_price(Miners::Contract));
        auto& sign = button(buttons, joined({tr("control.miner.do_contract"), price}), "check");
        sign.enabled(PlanetControl::check_miner(colony_, Miners::Contract).empty());
        sign.pressed.connect(this, [this] { sign_contract(); });
        auto& evict = button(buttons, tr("colonyux.miner.evict"), "skull", NeonButton::Ghost, palette::RED);
        evict.enabled(PlanetControl::check_miner(colony_, Miners::Evicted).empty());
        evict.pressed.connect(this, [this] { ask_eviction(); });
    }
    if (answer_ == "refused") line(column, tr("colonyux.miner.no_res"), Role::Body, palette::ORANGE);
    else if (miners != Miners::Present && answer_ == word_of(miners))
        line(column, tr("control.miner." + answer_), Role::Body, palette::CYAN);
}

void ControlCard::fill_storm(Node& column) {
    const bool storm = PlanetControl::storms_now(colony_);
    line(column, tr(storm ? "colonyux.storm.now" : "colonyux.storm.calm"), Role::Body, storm ? palette::ORANGE : palette::MUTED);
    line(column, fill(tr("colonyux.storm.hint"), {{"pct", int64_t(std::round(100 * PlanetControl::STORM_CHANCE))}}),
         Role::Caption, palette::MUTED);
}

// All that makes the colony yield more or less than its buildings say.
Text ControlCard::factors() const {
    const double miner = stats_.miner, natives = NativesLogic::yield_factor(colony_);
    const double earth = ColonyLogic::is_earthlike(colony_) ? ColonyLogic::EARTHLIKE_BONUS : 1;
    const struct { const char* name; double value; } all[] = {
        {"miner", miner},
        {"natives", natives},
        {"extract", stats_.extract_mult / std::max(miner * natives, 0.0001)},
        {"earth", earth},
        {"science", stats_.science_mult / earth},
    };
    List parts;
    for (const auto& [name, value] : all)
        if (std::abs(value - 1) > 0.001) parts.append("×" + text::trimmed(value, 2) + " " + tr(fmt("colonyux.mult.%s", name)));
    return text::join(parts, " · ");
}

void ControlCard::remember(const Text& answer) {
    answer_ = answer;
    refresh(colony_);
}

void ControlCard::sign_contract() { remember(PlanetControl::contract(colony_) ? "contract" : "refused"); }

void ControlCard::ask_eviction() {
    NeonDialog::Options options;
    options.title = tr("ui.ux3.evict.title");
    options.text = tr("ui.ux3.evict.text");
    options.icon = "skull";
    options.ok = tr("ui.ux3.evict.ok");
    options.danger = options.hold = true;
    options.cost = PlanetControl::EVICT_COST;
    NeonDialog::ask(stage().root(), options, [alive = Handle<ControlCard>(this), asked = colony_](bool yes) {
        if (yes && alive && alive->colony_ == asked) alive->remember(PlanetControl::evict(alive->colony_) ? "evicted" : "refused");
    });
}
