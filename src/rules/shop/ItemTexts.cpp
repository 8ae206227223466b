// What the goods do, in words.
#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/economy/StorageLogic.h"
#include "rules/shop/ShopLogic.h"

namespace {

// "24 h", "3 d", as the names of the goods say it. Chinese, Japanese and Korean write number and unit together.
Text period(double seconds) {
    constexpr int64_t MINUTE = 60, HOUR = 3600, DAY = 86400;
    const int64_t whole = to_whole(seconds);
    if (whole > DAY && whole % DAY == 0) return Clock::days_text(whole / DAY);

    const bool joined = List::of("zh", "ja", "ko").has(translations::locale()), hours = whole >= HOUR;
    return fmt("%d%s%s", whole / (hours ? HOUR : MINUTE), joined ? "" : " ", tr(hours ? "shop.unit.h" : "shop.unit.m"));
}

Text contents(const Record& items) {
    List parts;
    for (auto [id, count] : items) parts.append(fmt("%s ×%d", ShopLogic::item_name(id), count.whole()));
    return text::join(parts, ", ");
}

}


Text ShopLogic::amounts(const Record& give) {
    List parts;
    for (auto [id, amount] : give) parts.append(fmt_num(amount.real()) + " " + StorageLogic::name_of(id));
    return text::join(parts, ", ");
}

Text ShopLogic::describe(const Text& id) {
    const Record effect = effect_of(id);
    const Text type = effect.text("type"), key = "shop.fx." + type;
    const Text time = period(effect.real("seconds"));
    if (type == "reduce" || type == "finish") return fmt(tr(key), tr("shop.grp." + effect.text("group")), time);
    if (type == "haste") return fmt(tr(key), time);
    if (type == "shield") return fmt(tr(effect.text("effect") == SHIELD_VESSA ? "shop.fx.shield_vessa" : "shop.fx.shield_planet"), time);
    if (type == "teleport") return tr("shop.fx.tp_" + effect.text("mode"));
    if (type == "plasma") return fmt(tr(key), int64_t(effect.real("amount")));
    if (type == "plasma_gen") return fmt(tr(key), text::fixed(effect.real("per_min"), 1), time);
    if (type == "resources") return fmt(tr(key), amounts(effect.record(effect.has("give_materials") ? "give_materials" : "give")));
    if (type == "income") return fmt(tr("e." + key), amounts({{effect.text("res"), income_amount(id)}}), period(effect.real("hours") * 3600));
    if (type == "slot") return tr("e.shop.fx.slot_" + effect.text("slot", "build"));
    if (type == "pack") return fmt(tr(key), contents(effect.record("items")), amounts(effect.record("give")));
    return type == "unlock" ? tr(key) : Text();
}
