#include "screens/pirates/LairReport.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "platform/widgets/Label.h"
#include "rules/factions/FactionLogic.h"
#include "screens/fleet/BattleReport.h"

using namespace palette;

void LairReport::build() { fill(); }

void LairReport::translated() {
    free_children();
    fill();
}

void LairReport::fill() {
    if (report_.phase() != PirateLogic::Phase::Cancelled) {
        add<BattleReport>(report_.battle());
        return;
    }
    auto add_line = [this](const Text& text, const Colour& colour) {
        UiKit::style_label(add<Label>(text).wrap(), UiKit::Role::Body, colour);
    };
    add_line(fmt(tr("pirates.lair.name"), FactionLogic::name_of(report_.faction())), MUTED);
    add_line(tr("pirates.lair.err." + report_.refusal()), ORANGE);
}
