#include "screens/pirates/LairReport.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "kit/ValueChip.h"
#include "platform/widgets/Label.h"
#include "rules/factions/FactionLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/space/SpaceTexts.h"

using namespace palette;

namespace {

int64_t sum(const Record& ships) {
    int64_t all = 0;
    for (auto [id, count] : ships) all += count.whole();
    return all;
}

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
    add_line(*this, tr(won ? "p2.battle.win" : draw ? "p2.battle.draw" : "p2.battle.lose"), UiKit::Role::Title, won ? LIME : draw ? ORANGE : RED);
    fill_battle(report_.record("battle"));
    add_line(*this, gained(outcome.record("paid")), UiKit::Role::Body, LIME);
}

void LairReport::fill_battle(const Record& battle) {
    auto& tags = add<Flow>(8);
    auto add_tag = [&](const char* icon, int64_t count, const char* caption, const Colour& colour) {
        ValueChip::Content content;
        content.value = fmt("%d", count);
        content.caption = tr(caption);
        content.icon = icon;
        content.edge = content.value_colour = count > 0 ? colour : MUTED;
        tags.add<ValueChip>().content(content);
    };
    add_tag("cross", sum(battle.record("destroyed").record("attacker")), "battle5.sum.dead", RED);
    add_tag("build", sum(battle.record("damaged").record("attacker")), "battle5.sum.dock", ORANGE);
    add_tag("sword", sum(battle.record("losses").record("defender")), "battle5.sum.kills", LIME);
    add_line(*this, ::fill(tr("p2.battle.rounds"), {{"n", int64_t(battle.list("rounds").size())}}), UiKit::Role::Caption, MUTED);
    add_line(*this, gained(battle.record("rewards")), UiKit::Role::Body, LIME);
}
