#include "rules/core/Reward.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/shop/ShopLogic.h"

Signal<> Reward::claimed;

Reward Reward::of(const Record& row) {
    Reward reward = {row.record("resources").copy(), row.record("items")};
    if (row.has("science")) reward.resources.set("science", row.get("science"));
    for (auto [id, amount] : row.record("materials")) reward.resources.set(id, amount);
    return reward;
}

void Reward::give() const {
    for (auto [id, amount] : resources) Sim::add_resource(id, amount.real());
    for (auto [id, count] : items) ShopLogic::add_item(id, count.whole());
}

void Reward::claim() const {
    give();
    if (!empty()) claimed();
}

Text Reward::reward_text() const {
    List parts;
    for (auto [id, amount] : resources) parts.append(fmt("+%d %s", amount.whole(), StorageLogic::name_of(id)));
    for (auto [id, count] : items) parts.append(paired(ShopLogic::item_name(id), fmt("×%d", count.whole())));
    return listed(parts);
}
