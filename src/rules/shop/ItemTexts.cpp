// What the goods do, in words.
#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/core/Clock.h"
#include "rules/economy/Price.h"
#include "rules/economy/StorageLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"

namespace {

// "24 h", "3 d", as the names of the goods say it. Chinese, Japanese and Korean write number and unit together.
Text period(double seconds) {
    constexpr int64_t MINUTE = 60, HOUR = 3600, DAY = 86400;
    const int64_t whole = to_whole(seconds);
    if (whole > DAY && whole % DAY == 0) return Clock::days_text(whole / DAY);

    const bool joined = List::of("zh", "ja", "ko").has(translations::locale()), hours = whole >= HOUR;
    const Text number = fmt("%d", whole / (hours ? HOUR : MINUTE)), unit = tr(hours ? "shop.unit.h" : "shop.unit.m");
    return joined ? number + unit : paired(number, unit);
}

Text contents(const Record& items) {
    List parts;
    for (auto [id, count] : items) parts.append(paired(ShopLogic::item_name(id), fmt("×%d", count.whole())));
    return listed(parts);
}

}


Text ShopLogic::describe(const Text& id) {
    const Effect effect = effect_of(id);
    const Text says = tr("shop.fx." + word_of(effect.use)), time = period(effect.seconds);
    const Reward gives = gains(id);
    switch (effect.use) {
    case Use::None: return {};
    case Use::Reduce:
    case Use::Finish: return fmt(says, tr("shop.grp." + effect.group), time);
    case Use::Haste: return fmt(says, time, fmt_percent(nearest(100 * (1 - ResearchLogic::MIN_TIME_MULT))));
    case Use::Shield: return fmt(tr("shop.fx." + effect.of), time);
    case Use::Leap: return tr("shop.fx.tp_" + word_of(effect.leap));
    case Use::Plasma: return fmt(says, gives.resources.whole("plasma"));
    case Use::Tap: return fmt(says, text::fixed(effect.amount, 1), time);
    case Use::Resources: return fmt(says, Price::counted(gives.resources));
    case Use::Income:
        if (text::ends(id, EXCHANGED)) return Price::counted(gives.resources);
        return fmt(tr("e.shop.fx.income"), Price::counted(gives.resources), period(effect.hours * 3600));
    case Use::Slot: return tr("e.shop.fx.slot_" + effect.of);
    case Use::Pack: return fmt(says, contents(gives.items), Price::counted(gives.resources));
    case Use::Coat: return says;
    }
    return {};
}
