#include "screens/fleet/BattleSummary.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/ValueChip.h"
#include "platform/widgets/Label.h"
#include "rules/shop/ShopLogic.h"
#include "screens/space/SpaceTexts.h"

using namespace palette;

static int64_t sum(const Record& ships) {
    int64_t all = 0;
    for (auto [id, count] : ships) all += count.whole();
    return all;
}

// Among them may be things from the shop.
static Text gained(const Record& rewards) {
    constexpr std::string_view ITEM = "item:";
    Record goods;
    List all;
    for (auto [id, amount] : rewards) {
        if (text::starts(id, ITEM)) all.append(ShopLogic::item_name(Text(id.view().substr(ITEM.size()))));
        else goods.set(id, amount);
    }
    if (const Text list = space_texts::cost(goods); !list.empty()) all.insert(0, list);
    return text::join(all, " · ");
}

BattleSummary::Outcome BattleSummary::outcome_of(const Record& battle) {
    const Text winner = battle.text("winner", "draw");
    return winner == "draw" ? Draw : winner == battle.text("side", "attacker") ? Won : Lost;
}

void BattleSummary::build() { fill(); }

void BattleSummary::translated() {
    free_children();
    fill();
}

void BattleSummary::fill() {
    constexpr const char* VERDICTS[] = {"p2.battle.win", "p2.battle.draw", "p2.battle.lose"};
    constexpr Colour COLOURS[] = {LIME, ORANGE, RED};
    auto add_line = [&](const Text& text, UiKit::Role role, const Colour& colour) {
        UiKit::style_label(add<Label>(text).wrap(), role, colour);
    };
    add_line(tr(VERDICTS[outcome_]), UiKit::Role::Title, COLOURS[outcome_]);

    const Text own = battle_.text("side", "attacker"), foe = own == "attacker" ? "defender" : "attacker";
    auto& tags = add<Flow>(8);
    auto add_tag = [&](const char* icon, int64_t count, const char* caption, const Colour& colour) {
        const Colour edge = count > 0 ? colour : MUTED;
        tags.add<ValueChip>(ValueChip::Content{.value = fmt("%d", count), .caption = tr(caption), .icon = icon, .edge = edge, .value_colour = edge,
                                               .size = UiKit::readable(13)});
    };
    add_tag("cross", sum(battle_.record("destroyed").record(own)), "battle5.sum.dead", RED);
    add_tag("build", sum(battle_.record("damaged").record(own)), "battle5.sum.dock", ORANGE);
    add_tag("sword", sum(battle_.record("losses").record(foe)), "battle5.sum.kills", LIME);
    add_line(::fill(tr("p2.battle.rounds"), {{"n", int64_t(battle_.list("rounds").size())}}), UiKit::Role::Caption, MUTED);
    if (const Text goods = gained(battle_.record("rewards")); !goods.empty()) add_line(::fill(tr("battle5.rewards"), {{"v", goods}}), UiKit::Role::Body, LIME);
}
