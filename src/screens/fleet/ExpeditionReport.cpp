#include "screens/fleet/ExpeditionReport.h"

#include "base/translate.h"
#include "kit/widgets/Pieces.h"
#include "rules/economy/Price.h"
#include "rules/fleet/FleetLogic.h"
#include "screens/fleet/BattleReport.h"
#include "screens/fleet/ExpeditionCard.h"
#include "screens/fleet/ShipTexts.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

bool battle_open = false;                              // the list is rebuilt while one reads

}


void ExpeditionReport::build() {
    const Text outcome = report_.text("outcome", "success");
    const Colour colour = outcome == "success" ? LIME : outcome == "damaged" ? ORANGE : RED;
    auto& column = add<Column>(6);
    line(column, fill(tr("fleet2.exp.report"), {{"code", report_.record("target").text("code")}}), Role::Caption, CYAN);
    line(column, tr("p3.exp.res." + report_.text("kind", "nothing")), Role::Title, colour);
    line(column, tr("fleet2.exp.outcome." + outcome), Role::Body, colour);
    if (const Text loot = Price::text(report_.record("loot")); !loot.empty()) line(column, fill(tr("fleet2.exp.loot"), {{"v", loot}}));
    add_ships(column);
    add_events(column);
}

void ExpeditionReport::add_ships(Node& column) {
    for (auto [what, colour] : {std::pair{"lost", RED}, std::pair{"damaged", ORANGE}})
        if (const Record ships = report_.record(what); !ships.empty())
            line(column, fill(tr(fmt("fleet2.exp.%s", what)), {{"v", ExpeditionCard::group_text(ships)}}), Role::Body, colour);
    const Record extra = report_.record("extra");
    if (const Text found = extra.text("ship"); !found.empty())
        line(column, fill(tr(extra.flag("ship_kept") ? "p3.exp.ship_kept" : "p3.exp.ship_debris"), {{"v", ShipTexts::name(found)}}), Role::Body, CYAN);
}

void ExpeditionReport::add_events(Node& column) {
    const Record extra = report_.record("extra"), last = FleetLogic::section().record("last_battle");
    if (report_.text("kind") == "pirates") {
        line(column, tr(extra.flag("win") ? "p3.exp.pirates_win" : "p3.exp.pirates_lose"), Role::Body, MUTED);
        if (extra.flag("escort")) line(column, tr("battle5.escort"), Role::Caption, MUTED);
        const bool is_last = extra.has("battle_seq") && last.whole("seq") == extra.whole("battle_seq");
        if (is_last) add_battle(column, last);
    }
    if (report_.flag("discovery")) line(column, tr("p3.exp.anomaly_found"), Role::Body, CYAN);
}

void ExpeditionReport::add_battle(Node& column, const Record& battle) {
    auto& toggle = button(column, {}, "sword", NeonButton::Ghost, MUTED).name("Battle").align_x(Align::Begin);
    auto& report = column.add<BattleReport>(battle);
    auto show = [&toggle, &report] {
        toggle.text((battle_open ? "▾ " : "▸ ") + tr("p2.battle.toggle"));
        report.visible(battle_open);
    };
    toggle.pressed.connect(this, [show] {
        battle_open = !battle_open;
        show();
    });
    show();
}
