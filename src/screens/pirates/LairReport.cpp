#include "screens/pirates/LairReport.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "platform/widgets/Label.h"
#include "rules/factions/FactionLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/fleet/BattleSummary.h"
#include "screens/space/SpaceTexts.h"

using namespace palette;

namespace {

Text gained(const Record& goods) {
    const Text list = space_texts::cost(goods);
    return list.empty() ? Text() : fill(tr("battle5.rewards"), {{"v", list}});
}

void add_line(Node& column, const Text& text, UiKit::Role role, const Colour& colour) {
    if (!text.empty()) UiKit::style_label(column.add<Label>(text).wrap(), role, colour);
}

}

void LairReport::build() { fill(); }

void LairReport::translated() {
    free_children();
    fill();
}

void LairReport::fill() {
    const Record outcome = report_.record("outcome");
    const Text faction = FactionLogic::name_of(report_.text("faction"));
    add_line(*this, fmt(tr("pirates.lair.name"), faction), UiKit::Role::Body, MUTED);
    if (report_.text("phase") == "cancelled") {
        return add_line(*this, tr("pirates.lair.err." + outcome.text("error", "no_fleet")), UiKit::Role::Body, ORANGE);
    }
    const bool won = outcome.flag("won"), draw = outcome.flag("draw");
    add<BattleSummary>(report_.record("battle"), won ? BattleSummary::Won : draw ? BattleSummary::Draw : BattleSummary::Lost);
    add_line(*this, gained(outcome.record("paid")), UiKit::Role::Body, LIME);
}
