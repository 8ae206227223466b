#include "rules/core/Rewards.h"

#include "rules/core/Sim.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/shop/ShopLogic.h"

Signal<> Rewards::claimed;

void Rewards::pay(const Record& reward) {
    for (auto [id, amount] : reward.record("resources")) Sim::add_resource(id, amount.real());
    if (reward.has("science")) Sim::add_resource("science", reward.real("science"));
    for (auto [id, count] : reward.record("items")) ShopLogic::add_item(id, count.whole());
    for (auto [id, amount] : reward.record("materials")) MaterialsLogic::add(id, amount.real());
    if (!reward.empty()) claimed();
}
