// The shop: the daily find, and what Lunde sells for dark matter and for resources.
#pragma once
#include "kit/Shown.h"
#include "kit/hub/HubParts.h"
#include "rules/shop/ShopLogic.h"

class ShopPanel : public Fluent<ShopPanel, Column> {
public:
    ShopPanel() : Fluent(HubKit::u(10)) {}

protected:
    void build() override;
    void shown() override { refresh(); }
    void translated() override { refresh(); }

private:
    void refresh();
    void follow_time();
    void add_wallet();
    void add_find();
    void add_allowances(const ShopLogic::Goods& goods);
    void add_shelves(const ShopLogic::Goods& goods);
    void add_wardrobe();
    void add_goods(Node& grid, const ShopLogic::Item& item);
    void add_prices(Node& in, const Text& id);
    void ask(const Text& id);
    void buy(const Text& id, ShopLogic::Pay pay);

    Text category_ = "boosters";
    Shown shown_;
    Handle<HubKit::Ring> next_find_;
};
