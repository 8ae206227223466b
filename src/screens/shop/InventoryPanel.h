// The bag: what the player owns, what of it is at work, and one button for each thing.
#pragma once
#include "kit/Shown.h"
#include "kit/hub/HubParts.h"
#include "rules/shop/ShopLogic.h"

class InventoryPanel : public Fluent<InventoryPanel, Column> {
public:
    InventoryPanel() : Fluent(HubKit::u(10)) {}
    void show_boosters();

protected:
    void build() override;
    void shown() override { refresh(); }
    void translated() override { refresh(); }

private:
    void filter(const Text& kind);
    void refresh();
    void show_effects();
    void show_goods();
    void show_nothing();
    void add_goods(Node& grid, const Text& id, int64_t count);

    struct Target {
        Text name;
        ShopLogic::Target where;
        Text refused = {};                             // why not there
    };
    static Text refusal(const Text& id);               // "" when it can be used, on something at least
    static std::vector<Target> targets(const Text& id);
    static std::vector<Target> worlds(const Text& id);
    static std::vector<Target> systems(const Text& id);

    void press(const Text& id);
    void choose(const Text& id, const std::vector<Target>& targets);
    void use_on(const Text& id, const Target& target);
    void use(const Text& id, const ShopLogic::Target& where = {});

    Text filter_ = "all";
    Shown effects_shown_, shown_;
    Handle<Column> effects_, goods_;
};
