#include "screens/fleet/BattleTexts.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/shop/ShopLogic.h"
#include "screens/fleet/ShipTexts.h"

#include <algorithm>

namespace BattleTexts {

namespace {

// "raid_heavy_3" are heavy raiders of the third tier, "pirate_boss_3" leads a lair.
Text raider_name(const Text& key) {
    const auto parts = text::split(key, "_");
    int64_t tier = 0;
    if (parts.size() != 3 || !text::read_whole(parts[2], tier)) return {};

    const Text &band = parts[0], &line = parts[1];
    if ((named(line, Battle::OTHER) == Battle::OTHER && line != "boss") || !(band == "raid" || band == "pirate")) return {};
    return fill(tr("battle5.unit." + band), {{"line", tr("battle5.line." + line)}, {"tier", tier}});
}

// "cyber_mother_core" or, among the elite, "cyber_mother_core_elite".
Text machine_name(const Text& key) {
    constexpr std::string_view BAND = "cyber_", ELITE = "_elite";
    if (!text::starts(key, BAND)) return {};
    std::string_view type = key.view().substr(BAND.size());
    if (text::ends(key, ELITE)) type.remove_suffix(ELITE.size());
    return tr_or("cyber.type." + Text(type) + ".name");
}

}

Text ship_name(const Text& key) {
    if (key == "garrison") return tr("battle5.unit.garrison");
    for (const Text& name : {raider_name(key), machine_name(key)})
        if (!name.empty()) return name;
    return ShipTexts::name(key);
}

// Among them may be things from the shop.
Text goods(const Record& amounts, double least) {
    constexpr std::string_view ITEM = "item:";
    List parts;
    for (auto [id, amount] : amounts) {
        if (text::starts(id, ITEM)) parts.append(ShopLogic::item_name(Text(id.view().substr(ITEM.size()))));
        else if (amount.real() >= least) parts.append(paired(tr_or("res." + id, tr("mat." + id)), fmt_num(amount.real())));
    }
    return listed(parts);
}

}
