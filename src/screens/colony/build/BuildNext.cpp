#include "screens/colony/build/BuildNext.h"

#include "base/translate.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/Pieces.h"
#include "rules/colony/ColonyLogic.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/plan/WorkLine.h"

using namespace Pieces;
using UiKit::Role;


void BuildNext::refresh(Place colony) {
    if (!list_ || ColonyLogic::get_colony(colony).empty()) return;
    colony_ = colony;
    if (!shown_.anew(Sim::events(), colony.key())) return;

    list_->free_children();
    fill_stage(*list_);
    fill_crews(*list_);
    auto& menu = button(*list_, tr("build.btn"), "build", NeonButton::Primary, palette::NEON_BLUE);
    menu.name("menu");
    menu.pressed.connect(this, [this] { menu_pressed(); });
}

void BuildNext::fill_stage(Node& column) {
    const int64_t level = ColonyLogic::cc_level(colony_);
    auto stage = [](int64_t n) { return Record{{"n", n}, {"name", tr(ColonyLogic::step_key(n))}}; };
    line(column, fill(tr("col.core.stage"), stage(level)), Role::H2, palette::CYAN).tooltip(tr("col.core.title"));

    const ColonyLogic::CoreNeeds needs = ColonyLogic::core_requirements(colony_);
    if (needs.empty()) {
        line(column, tr("col.core.max"));
        return;
    }
    const int64_t count = std::max<int64_t>(needs.count, 1);
    const double built = double(std::min(needs.have, count)) / double(count), known = !needs.tech.empty() && needs.tech_ok;
    line(column, fill(tr("build.next.until"), stage(needs.level)));
    column.add<NeonProgress>(palette::CYAN).value((built + known) / (needs.tech.empty() ? 1 : 2));

    auto& chips = column.add<Flow>(6);
    auto condition = [&](const Text& text, bool met) {
        chips.add<Chip>(text, met ? palette::CYAN : palette::ORANGE, met ? "check" : "lock");
    };
    const Record counted = {{"lvl", needs.of_level}, {"have", std::min<int64_t>(needs.have, 99)}, {"need", count}};
    condition(fill(tr("build.next.cond_count"), counted), needs.have >= count);
    if (!needs.tech.empty()) condition(fill(tr("col.core.need_tech"), {{"name", ColonyTexts::tech(needs.tech)}}), needs.tech_ok);
}

void BuildNext::fill_crews(Node& column) {
    const std::vector<BuildWork> orders = ColonyLogic::colony(colony_).orders;
    const int64_t total = ColonyLogic::slots_total(colony_), used = int64_t(orders.size());
    line(column, capitals(fill(tr("col.queue.title"), {{"used", used}, {"total", total}})), Role::Caption, palette::MUTED);
    for (const BuildWork& order : orders) column.add<WorkLine>(order.task, ColonyTexts::order(order));
    if (used >= total) return;

    auto& free = column.add<Flow>(12);
    for (int64_t crew = used; crew < total; ++crew)
        UiKit::style_label(free.add<Label>("◇ " + tr("col.queue.free")), Role::Caption, palette::MUTED);
}
