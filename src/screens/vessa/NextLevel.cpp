#include "screens/vessa/NextLevel.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Clock.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/vessa/WorkList.h"

using namespace Pieces;
using namespace palette;

namespace {

Chip& need(Node& in, const Text& text, bool met) { return in.add<Chip>(text, met ? LIME : MUTED, met ? "check" : "lock"); }

}


NextLevel::NextLevel(const Text& vessa) : Fluent(8), vessa_(vessa) { expand_x(); }

void NextLevel::build() {
    wanted_ = &add<Column>(8);
    work_ = &add<WorkList>();
    refresh();
}

void NextLevel::refresh() {
    if (!wanted_) return;

    const Text code = VessaFleetLogic::check_level(vessa_);
    const VessaFleetLogic::LevelNeeds needs = VessaFleetLogic::level_needs(vessa_);
    if (shown_.anew(Sim::events(), code)) fill(code, needs);
    if (auto* price = wanted_->find<CostChips>())
        price->show_cost(VessaFleetLogic::level_cost(vessa_), VessaFleetLogic::level_seconds(vessa_));
    follow_work();
}

void NextLevel::fill(const Text& code, const VessaFleetLogic::LevelNeeds& needs) {
    wanted_->free_children();
    if (code == "busy" || code == "building") return;
    if (code == "max") {
        heading(*wanted_, tr("vessa.ui.max_level"));
        return;
    }
    heading(*wanted_, fmt(tr("vessa.ui.upgrade_to"), VessaFleetLogic::vessa(vessa_).level + 1));
    add_needs(code, needs);
    wanted_->add<CostChips>();
    if (!code.empty()) return;                         // the chips say what is missing

    auto& raise = button(*wanted_, tr("vessa.ui.upgrade"), "crown", NeonButton::Primary, NEON_BLUE).name("Raise " + vessa_);
    raise.pressed.connect(this, [this] { VessaFleetLogic::start_level(vessa_); });
}

// Modules, colonies and techs take longer to get than what she costs.
void NextLevel::add_needs(const Text& code, const VessaFleetLogic::LevelNeeds& needs) {
    auto& chips = wanted_->add<Flow>(6);
    if (needs.planets > 0) {
        auto& chip = need(chips, fmt(tr("vessa.ui.need_planets"), needs.have, needs.planets), needs.have >= needs.planets);
        const Place below = VessaFleetLogic::vessa(vessa_).post;               // people land there also while the Vessa is away
        if (!below.empty()) ReqLink::tap(chip, [below] { Navigator::go({"system", "body", below.key()}); });
    }
    if (needs.modules > 0) {
        auto& chip = need(chips, fmt(tr("vessa.ui.need_modules"), needs.have, needs.modules), needs.have >= needs.modules);
        ReqLink::tap(chip, [] { Navigator::go({"ship", "part", "deck"}); });
    }
    if (needs.tech.empty()) return;
    auto& chip = need(chips, fmt(tr("vessa.ui.need_tech"), ColonyTexts::tech(needs.tech)), code != "tech");
    ReqLink::bind_link(chip, "tech", needs.tech);
}

void NextLevel::follow_work() {
    work_->show_tasks(List::of(Clock::task(VessaFleetLogic::vessa(vessa_).level_task)));
}
