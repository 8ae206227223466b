#include "screens/fleet/ExpeditionCard.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Refusals.h"
#include "kit/widgets/Pieces.h"
#include "platform/widgets/Picture.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Clock.h"
#include "rules/economy/Price.h"
#include "screens/fleet/BattleForecast.h"
#include "screens/fleet/FleetFormation.h"
#include "screens/fleet/ReconBar.h"
#include "screens/fleet/ShipTexts.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr float STRIP = 8, FORMATION = 84, UNIT = 38;
constexpr double WORRYING = 0.2, DANGEROUS = 0.45, NEARLY_WHOLE = 0.05;

Colour colour_of(double risk) { return risk < WORRYING ? CYAN : risk < DANGEROUS ? ORANGE : RED; }

Text percent(double share) {
    const double whole = std::round(share);
    return fmt_percent(text::fixed(share, std::abs(share - whole) <= NEARLY_WHOLE ? 0 : 1), true);
}

void draw_odds(Canvas& canvas, Vec2 size, const Record& weights) {
    double all = 0;
    for (const ExpeditionLogic::Outcome& outcome : ExpeditionLogic::OUTCOMES) all += std::max(weights.real(outcome.id), 0.0);
    float x = 0;
    for (const ExpeditionLogic::Outcome& outcome : ExpeditionLogic::OUTCOMES) {
        const float wide = float(std::max(weights.real(outcome.id), 0.0) / std::max(all, 1.0)) * size.x;
        if (wide > 1) canvas.rect({x, 0, wide - 1, size.y}, Colour::hex(outcome.color));
        x += wide;
    }
}

// None once they are back.
Record ships_on_the_way(const Text& target) {
    for (const ExpeditionLogic::Flight& flight : ExpeditionLogic::active())
        if (flight.goal.id == target) return flight.ships;
    return {};
}

}


ExpeditionCard::ExpeditionCard(int64_t index, const Record& group, bool odds_open)
    : Fluent(12.0f), index_(index), group_(group.copy()), odds_open_(odds_open) {}

Text ExpeditionCard::group_text(const Record& group) {
    List parts;
    for (auto [ship, count] : group) parts.append(fmt("%s ×%d", ShipTexts::name(ship), count.whole()));
    return parts.empty() ? tr("fleet2.exp.group_empty") : listed(parts);
}

Text ExpeditionCard::refusal(const Text& code) {
    const int64_t needed = code == "nav" ? ExpeditionLogic::FAR_NAVIGATION : ExpeditionLogic::max_parallel();
    return refusal_text(code, {"p3.exp.err", "fleet2.exp.err"}, {{"n", needed}});
}

void ExpeditionCard::build() {
    const ExpeditionLogic::Goal target = ExpeditionLogic::target(index_);
    const Text code = ExpeditionLogic::check_send(index_, group_);
    const bool sent = code == "sent";
    if (sent) group_ = ships_on_the_way(target.id);
    const Record weights = ExpeditionLogic::weights(target.distance, group_);
    auto& column = add<Column>(8).expand();
    const Text name = fmt("%s · %s", tr("fleet2.exp.kind." + target.kind), target.code);
    UiKit::style_label(column.add<Label>(name).shorten(), Role::Title);
    add_facts(column, target);
    add_odds(column, target, weights);
    const double pirates = weights.real("pirates");
    if (!sent && !group_.empty() && !ExpeditionLogic::nav_locked(index_) && pirates > 0) add_pirates(column, target, pirates);
    if (!sent || !group_.empty()) add_group(column);
    column.spacer();

    if (!code.empty() && !sent) line(column, refusal(code), Role::Caption, ORANGE);
    const Text label = tr(sent ? "fleet2.exp.sent" : "fleet2.exp.send");
    auto& send = button(column, label, "expedition", code.empty() ? NeonButton::Primary : NeonButton::Ghost, NEON_BLUE);
    send.name("Send").enabled(code.empty());
    send.pressed.connect(this, [this] { ExpeditionLogic::send(index_, ExpeditionLogic::auto_group()); });
}

void ExpeditionCard::add_facts(Node& column, const ExpeditionLogic::Goal& target) {
    const double risk = group_.empty() ? target.base_risk : ExpeditionLogic::risk(index_, group_);
    const Record facts = {{"d", target.distance},
                          {"time", Clock::format_duration(ExpeditionLogic::duration(index_, group_))},
                          {"risk", percent(std::round(risk * 100))}};
    const Text fuel = Price::text(ExpeditionLogic::fuel(index_, group_));
    line(column, joined({fill(tr("fleet2.exp.stats"), facts), fuel}), Role::Body, colour_of(risk));
}

void ExpeditionCard::add_odds(Node& column, const ExpeditionLogic::Goal& target, const Record& weights) {
    auto paint = [weights](Canvas& canvas, Vec2 size) { draw_odds(canvas, size, weights); };
    column.add<Drawing>(paint).min_height(STRIP);
    auto& toggle = HubKit::btn(column, tr(odds_open_ ? "p3.exp.odds_hide" : "p3.exp.odds_show")).name("Odds").align_x(Align::Begin);
    toggle.pressed.connect(this, [this] { odds_toggled(); });
    if (!odds_open_) return;

    auto& rows = column.add<Flow>(14, 4);
    for (const ExpeditionLogic::Outcome& outcome : ExpeditionLogic::OUTCOMES) {
        const double weight = weights.real(outcome.id);
        if (weight <= 0) continue;
        auto& row = rows.add<Row>(6);
        row.add<ColourRect>(Colour::hex(outcome.color)).min_size(8, 8).center_y();
        UiKit::style_label(row.add<Label>(tr(fmt("p3.exp.res.%s", outcome.id)) + " " + percent(weight)), Role::Caption, HubKit::TEXT_SOFT);
    }
    const bool scouted = ReconLogic::knowledge("exp:" + target.id).scouted;
    const double chance = scouted ? pirates_ahead(target).win : 0;
    const Record about = {{"rank", ExpeditionLogic::recon_rank(group_)}, {"pw", int64_t(std::round(100 * chance))}};
    line(column, fill(tr(scouted ? "p3.exp.odds_note" : "recon.odds_note_rough"), about), Role::Caption, MUTED);
}

Battle::Forecast ExpeditionCard::pirates_ahead(const ExpeditionLogic::Goal& target) const {
    return ReconLogic::pirate_forecast_known(target.id, group_, target.distance);
}

void ExpeditionCard::add_pirates(Node& column, const ExpeditionLogic::Goal& target, double share) {
    line(column, fill(tr("battle5.exp_pirates"), {{"p", int64_t(std::round(share))}}), Role::Caption, MUTED);
    column.add<BattleForecast>(pirates_ahead(target), BattleForecast::Short);
    column.add<ReconBar>("exp:" + target.id);
}

void ExpeditionCard::add_group(Node& column) {
    const Text ships = group_text(group_);
    line(column, group_.empty() ? ships : fill(tr("fleet2.exp.group"), {{"v", ships}}), Role::Body);
    if (group_.empty()) return;
    auto paint = [group = group_](Canvas& canvas, Vec2 size) {
        FleetFormation::paint(canvas, group, size / 2, {1, 0}, UiKit::touchable(UNIT));
    };
    column.add<Drawing>(paint).min_height(UiKit::touchable(FORMATION));
}
