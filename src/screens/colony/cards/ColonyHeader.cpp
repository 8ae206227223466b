#include "screens/colony/cards/ColonyHeader.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/NeonToast.h"
#include "kit/widgets/Pieces.h"
#include "rules/economy/Price.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/star/StarInfluence.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/cards/MiniStat.h"
#include "screens/fuel/FuelPick.h"

#include <cmath>

using namespace Pieces;
using UiKit::Role;

namespace {

constexpr double FULL = 0.999;

// Rare things come in by the fraction.
Text rate_text(double rate) { return rate < 10 ? ColonyTexts::amount(rate) : fmt_num(rate); }

double share(double part, double whole) { return part / std::max(whole, 1.0); }

}


void ColonyHeader::refresh(Place colony) {
    if (!list_) return;
    if (auto* fuel = list_->find<FuelPick>()) fuel->refresh();

    now_ = ColonyLogic::colony(colony);
    const ColonyLogic::Stats stats = ColonyLogic::stats(colony);
    const bool changed = !(stats == std::exchange(stats_, stats));
    if (!shown_.anew(Sim::events(), colony.key(), ColonyLogic::check_hire(colony), ColonyLogic::is_dry(colony)) && !changed) return;
    list_->free_children();
    fill_kind(*list_);
    fill_stats(*list_);
    fill_yield(*list_);
    if (now_.has_settlement()) fill_hiring(*list_);
}

void ColonyHeader::fill_kind(Node& column) {
    const WorldClass world = ColonyLogic::control_class(now_.place);
    if (ColonyLogic::keys().size() == 1) line(column, now_.name, Role::H2, palette::CYAN);      // with others, their list names it
    auto& row = column.add<Flow>(6);
    const Text role = "colony.role." + now_.role;
    row.add<Chip>(tr(role), palette::CYAN, ColonyTexts::role_emoji(now_.role)).tooltip(tr(role + ".hint"));
    if (world != WorldClass::None)
        row.add<Chip>(tr("control.class." + word_of(world)), palette::NEON_BLUE).tooltip(tr("colonyux.class.hint"));

    static constexpr const char* SIGNS[] = {"", "users", "heart", "robot"};        // by mode
    if (!now_.has_settlement()) row.add<Chip>(tr("col.mode.auto"), palette::MUTED, "build").tooltip(tr("col.mode.hint"));
    else row.add<Chip>(tr("colonyux.mode." + word_of(now_.mode)), palette::CYAN, SIGNS[size_t(now_.mode)])
        .tooltip(tr("colonyux.mode.hint"));
    if (int64_t count = NativesLogic::marauder(); count > 0)
        row.add<Chip>(fill(tr("colonyux.marauder"), {{"n", count}}), palette::RED, "skull").tooltip(tr("colonyux.marauder.hint"));
}

void ColonyHeader::fill_stats(Node& column) {
    const int64_t area = ColonyLogic::area_total(now_.place), used = now_.area_used();
    const double pop = double(stats_.pop), eff = stats_.eff, work = stats_.work;
    const double cap = double(std::max(std::min(stats_.pop_cap, stats_.life_cap), ColonyLogic::START_POP));
    auto& grid = column.add<HubWidgets::AutoGrid>(148.0f, 3);
    auto add = [&](const char* icon, const Text& caption, const Text& value, double ratio, bool warns = false, bool muted = false) {
        grid.add<MiniStat>(MiniStat::Content{caption, value, icon, ratio, warns, muted});
    };
    auto of = [](double part, double whole) { return fmt_num(part) + "/" + fmt_num(whole); };
    add("pin", tr("col.stat.area"), of(double(used), double(area)), share(double(used), double(area)), used >= area);
    add("users", tr("colony.ui.population"), of(pop, cap), share(pop, cap));
    add("robot", tr("colony.ui.workers"), of(double(stats_.workers_have), double(stats_.workers_need)), work, work < FULL);
    add("energy", tr("colony.ui.energy"), "+" + fmt_num(stats_.energy_gen) + "/−" + fmt_num(stats_.energy_use), eff, eff < FULL);
    add("shield", tr("colony.ui.defense"), fmt_num(stats_.defense), -1, false, stats_.defense <= 0);
    add("crate", tr("col.stat.storage"), "+" + fmt_num(stats_.storage * StorageLogic::multiplier()), -1);

    if (eff < FULL) column.add<NeonProgress>(eff < 0.5 ? palette::RED : palette::ORANGE).value(eff);
    List short_of;
    const Text efficiency = tr("colony.ui.efficiency") + " " + fmt_percent(std::round(100 * eff));
    if (eff < FULL) short_of.append(joined({efficiency, tr("colonyui.eff_low")}));
    if (work < FULL) short_of.append(tr("colonyui.work_low"));
    if (pop >= cap && stats_.life_cap < stats_.pop_cap)
        short_of.append(StarInfluence::is_scorched(now_.place)
                            ? fmt(tr("starinf.rule.scorch"), StarInfluence::scorch_au(now_.place.system)) : tr("colonyui.life_low"));
    if (!short_of.empty()) line(column, text::join(short_of, " · "), Role::Body, palette::ORANGE);
    if (ColonyLogic::is_dry(now_.place)) {
        const bool no_springs = ColonyLogic::building_code(now_.place, ColonyLogic::WELL) == "need_resource";
        const Text help = ColonyTexts::building(no_springs ? "water_recycler" : ColonyLogic::WELL);
        line(column, fill(tr("colonyui.dry"), {{"name", help}}), Role::Body, palette::ORANGE);
    }
    if (now_.fuel_units() > 0) column.add<FuelPick>(FuelLogic::colony_consumer(now_.place)).refresh();
}

void ColonyHeader::fill_yield(Node& column) {
    heading(column, tr("colony.ui.production"));
    auto& row = column.add<Flow>(6);
    for (const Record& rates : {stats_.yield, stats_.mat_yield})
        for (auto [id, rate] : rates) {
            const Colour colour = rate.real() > 0 ? palette::CYAN : palette::MUTED;
            row.add<Chip>("+" + rate_text(rate.real()) + tr("colonyui.per_min"), colour, StorageLogic::icon(id))
                .tooltip(StorageLogic::name_of(id));
        }
    if (row.child_count() == 0) row.add<Chip>(tr("colonyui.none"), palette::MUTED);
}

void ColonyHeader::fill_hiring(Node& column) {
    const Text code = ColonyLogic::check_hire(now_.place);
    if (code.empty()) button(column, tr("colony.ui.hire"), "users").pressed.connect(this, [this] { hire(); });
    const Text cost = fill(tr("colonyui.hire_cost"), {{"cost", Price::text(ColonyLogic::hire_cost(now_.place))}});
    line(column, code.empty() ? cost : cost + " — " + ColonyTexts::refusal(code), Role::Caption, palette::MUTED);
}

void ColonyHeader::hire() {
    const Text code = ColonyLogic::check_hire(now_.place);
    if (code.empty() && ColonyLogic::hire(now_.place))
        NeonToast::toast(*this, fill(tr("colonyui.hired"), {{"n", ColonyLogic::HIRE_BATCH}}), palette::CYAN);
    else NeonToast::toast(*this, ColonyTexts::refusal(code.empty() ? Text("resources") : code), palette::RED);
}
