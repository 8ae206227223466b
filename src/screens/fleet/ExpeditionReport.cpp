#include "screens/fleet/ExpeditionReport.h"

#include "base/translate.h"
#include "kit/widgets/Pieces.h"
#include "rules/battle/BattleLogic.h"
#include "rules/economy/Price.h"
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
    const Text& outcome = report_.outcome;
    const Colour colour = outcome == "success" ? LIME : outcome == "damaged" ? ORANGE : RED;
    auto& column = add<Column>(6);
    line(column, fill(tr("fleet2.exp.report"), {{"code", report_.goal.code}}), Role::Caption, CYAN);
    line(column, tr("p3.exp.res." + report_.kind), Role::Title, colour);
    line(column, tr("fleet2.exp.outcome." + outcome), Role::Body, colour);
    if (const Text loot = Price::text(report_.loot); !loot.empty()) line(column, fill(tr("fleet2.exp.loot"), {{"v", loot}}));
    add_ships(column);
    add_events(column);
}

void ExpeditionReport::add_ships(Node& column) {
    auto tell = [&](const char* key, const Text& ships, const Colour& colour) {
        line(column, fill(tr(key), {{"v", ships}}), Role::Body, colour);
    };
    if (!report_.lost.empty()) tell("fleet2.exp.lost", ExpeditionCard::group_text(report_.lost), RED);
    if (!report_.damaged.empty()) tell("fleet2.exp.damaged", ExpeditionCard::group_text(report_.damaged), ORANGE);
    if (!report_.ship.empty()) tell(report_.ship_kept ? "p3.exp.ship_kept" : "p3.exp.ship_debris", ShipTexts::name(report_.ship), CYAN);
}

void ExpeditionReport::add_events(Node& column) {
    if (report_.kind == "pirates") {
        line(column, tr(report_.won ? "p3.exp.pirates_win" : "p3.exp.pirates_lose"), Role::Body, MUTED);
        if (report_.escort) line(column, tr("battle5.escort"), Role::Caption, MUTED);
        if (report_.battle > 0 && report_.battle == BattleLogic::last().number()) add_battle(column);
    }
    if (report_.discovery) line(column, tr("p3.exp.anomaly_found"), Role::Body, CYAN);
}

void ExpeditionReport::add_battle(Node& column) {
    auto& toggle = button(column, {}, "sword", NeonButton::Ghost, MUTED).name("Battle").align_x(Align::Begin);
    auto& report = column.add<BattleReport>(BattleLogic::last());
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
