#include "screens/colony/cards/DepositCard.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Refusals.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "rules/economy/StorageLogic.h"

#include <cmath>

using namespace Pieces;
using UiKit::Role;

namespace {

using ColonyLogic::Deposit;

// By the hour what comes out, and how long the rest lasts.
Text pace(Place colony, const Deposit& deposit, const ColonyLogic::Stats& stats) {
    const double raw = stats.extract_raw.real(deposit.resource);
    if (!deposit.endless() && deposit.left <= 0) return tr("build.dep.out");
    if (raw <= 0) return tr("build.dep.idle");

    const Text rate = fmt_num(raw * stats.deposit_factor.real(deposit.resource, 1) * 60);
    if (deposit.endless()) return fill(tr("build.dep.rate"), {{"n", rate}});
    const double seconds = 60 * ColonyLogic::deposit_minutes(colony, deposit, raw);
    return fill(tr("build.dep.line"), {{"n", rate}, {"t", Clock::format_duration(seconds)}});
}

}


void DepositCard::refresh(Place colony) {
    const List resources = ColonyLogic::deposit_resources(colony);
    visible(!resources.empty());
    if (!list_ || resources.empty()) return;

    colony_ = colony;
    const ColonyLogic::Stats stats = ColonyLogic::stats(colony);
    Text now = fmt("%s|%s|%d|%d", colony.key(), ColonyLogic::check_scan(colony), ColonyLogic::layer_of(colony),
                   int64_t(ColonyLogic::scan_left_seconds(colony)));
    int64_t low = 0;
    std::vector<Deposit> deposits;
    for (Text id : resources) {
        const Deposit& deposit = deposits.emplace_back(ColonyLogic::deposit(colony, id));
        low += deposit.low();
        now = now + fmt("|%d", int64_t(1000 * deposit.share())) + pace(colony, deposit, stats);
    }
    if (!shown_.anew(now)) return;

    list_->free_children();
    const Text title = low > 0 ? tr("ui.ux3.dep_title") + "  ·  " + fmt(tr("ui.ux3.dep_low"), low) : tr("ui.ux3.dep_title");
    line(*list_, title, Role::Title, low > 0 ? palette::ORANGE : palette::WHITE);
    add_layer(*list_);
    auto& grid = list_->add<Grid>(1, 12.0f).cell_width(UiKit::touchable(140));
    for (const Deposit& deposit : deposits) add_deposit(grid, deposit, stats);
}

void DepositCard::add_deposit(Node& grid, const Deposit& deposit, const ColonyLogic::Stats& stats) {
    const bool endless = deposit.endless(), low = deposit.low();
    const double share = endless ? 1 : deposit.share();
    const Colour colour = low ? palette::ORANGE : endless ? palette::LIME : palette::CYAN;
    const Text name = StorageLogic::name_of(deposit.resource);

    auto& cell = grid.add<Column>(3);
    auto& head = cell.add<Row>(6);
    line(head, (low ? "! " : "") + name, Role::Body, colour).expand_x();
    UiKit::style_label(head.add<Label>(endless ? Text("∞") : fmt_percent(std::round(100 * share))), Role::Mono, colour);
    cell.add<NeonProgress>(colour).value(share);
    line(cell, pace(colony_, deposit, stats), Role::Caption, palette::MUTED);
    const Text amounts = fmt(tr("ui.ux3.dep_tip"), name, fmt_num(deposit.left), fmt_num(deposit.total));
    cell.tooltip(endless ? name : amounts);
}

void DepositCard::add_layer(Node& column) {
    const int64_t layers = ColonyLogic::layers_total(colony_), layer = ColonyLogic::layer_of(colony_);
    if (layers <= 0) return;

    const Text code = ColonyLogic::check_scan(colony_);
    const bool last = layer >= layers, worked_out = last && ColonyLogic::layer_exhausted(colony_);
    Text state = fill(tr("layer.head"),
                      {{"n", layer}, {"of", layers}, {"pct", int64_t(std::round(100 * ColonyLogic::layer_stock(colony_)))}});
    if (ColonyLogic::scan_active(colony_))
        state = state + "  ·  " + fill(tr("layer.scanning"), {{"t", Clock::format_duration(ColonyLogic::scan_left_seconds(colony_))}});
    else if (worked_out) state = state + "  ·  " + tr("layer.last_out");
    else if (code == "not_exhausted") state = state + "  ·  " + tr("layer.err.not_exhausted");
    line(column, state, Role::Body, code.empty() || worked_out ? palette::ORANGE : palette::WHITE);
    if (last || ColonyLogic::scan_active(colony_) || code == "not_exhausted") return;

    auto& scan = button(column, tr("layer.scan_btn"), "telescope");
    scan.enabled(code.empty()).tooltip(code.empty() ? tr("layer.scan_tip") : refusal_text(code, {"layer.err"}));
    scan.pressed.connect(this, [this] { ask_scan(); });
}

// The colony may be another by the time of the answer.
void DepositCard::ask_scan() {
    if (!ColonyLogic::check_scan(colony_).empty()) return;

    const Record facts = {{"n", ColonyLogic::layer_of(colony_) + 1},
                          {"of", ColonyLogic::layers_total(colony_)},
                          {"mult", text::fixed(ColonyLogic::next_layer_mult(), 1)},
                          {"t", Clock::format_duration(ColonyLogic::scan_seconds(colony_))}};
    NeonDialog::Options options;
    options.title = tr("layer.confirm.title");
    options.text = fill(tr("layer.confirm.text"), facts);
    options.icon = "telescope";
    options.ok = tr("layer.scan_btn");
    options.cost = ColonyLogic::scan_cost(colony_);
    NeonDialog::ask(stage().root(), options, [alive = Handle<DepositCard>(this), asked = colony_](bool yes) {
        if (yes && alive && alive->colony_ == asked) ColonyLogic::start_scan(asked);
    });
}
