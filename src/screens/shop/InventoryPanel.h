// The bag: what the player owns, what of it is at work, and a card for the thing that he looks at, from which it is used.
#pragma once
#include "kit/HubWidgets.h"
#include "screens/hub/HubPanel.h"

class InventoryPanel : public Fluent<InventoryPanel, Column>, public HubPanel {
public:
    InventoryPanel();
    void show_boosters() override;

    static Text kind_of(const Text& item);             // "boost", "shield", "tp" or "other"
    static int64_t rarity_of(const Text& item);        // 0 to 4, by its price

protected:
    void build() override;
    void translated() override;

private:
    void refresh();
    void show_effects();
    void name_effects();
    void show_filters(bool any);
    void show_items(const List& owned);
    void add_cell(Node& grid, const Text& item, int64_t count);
    void open(const Text& item);

    void show_detail();
    void add_head(Node& card);
    void add_use(Node& card);
    void add_tasks(Node& card);
    void add_worlds(Node& card);
    void add_systems(Node& card);
    void add_target(Node& card, const Text& name, const Record& target);
    void use(const Record& target = {});

    Text filter_ = "all", open_, effects_shown_;
    Handle<Label> said_;
    Handle<Column> effects_, detail_, items_;
    Handle<Flow> filters_;
    std::vector<std::pair<Text, Handle<HubWidgets::Tag>>> running_;
};
