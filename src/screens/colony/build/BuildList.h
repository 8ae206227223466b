// What can be built, a card for each: by category, with a filter for what can be begun at once. And what stands beside it in
// every menu: the tabs of the categories, and the line below the title.
#pragma once
#include "kit/Shown.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/TapWatch.h"
#include "platform/layout/Containers.h"
#include "screens/colony/build/BuildItems.h"

class CostChips;
class Label;

struct BuildCategory {
    Text id, emoji, label;
};

class BuildCard : public Fluent<BuildCard, Panel> {
public:
    BuildCard(const BuildItem& item, bool explains);   // explains: a button for more about it, and a tap does the same
    const Text& id() const { return item_.id; }
    void refresh(const BuildItem& item);               // prices and what is in store

    Signal<> build_pressed, info_pressed;
    Signal<Destination> link_pressed;

protected:
    void build() override;
    bool input(const Event& event) override;

private:
    BuildItem item_;
    bool explains_;
    TapWatch tap_;
    Handle<CostChips> cost_;
};

class BuildList : public Fluent<BuildList, Column> {
public:
    explicit BuildList(bool docked = true);            // a floating one has groups, and a tap on a card chooses it
    // Only a change of what can be pressed makes the cards anew: the list keeps its place while stocks go up and down.
    void show_items(const std::vector<BuildItem>& items, const BuildCategory& category);
    void come_in();                                    // the first cards rise, one after another

    Signal<Text> build_pressed, info_pressed;
    Signal<Destination> link_pressed;

protected:
    void build() override;

private:
    void fill();
    void fill_head(Node& row);
    void add_card(Node& cards, const BuildItem& item);
    void refresh_prices();
    Text signature() const;

    std::vector<BuildItem> items_;                     // of this category
    BuildCategory category_;
    bool docked_, only_now_ = false;
    Shown shown_;
};

class BuildTabs : public Fluent<BuildTabs, Column> {
public:
    explicit BuildTabs(const std::vector<BuildCategory>& categories);
    void mark(const Text& current, const std::vector<BuildItem>& items);   // dims those with nothing to begin

    Signal<Text> chosen;

protected:
    void build() override;

private:
    std::vector<BuildCategory> categories_;
};

// Can be put away until the menu is opened the next time.
class BuildHint : public Fluent<BuildHint, Panel> {
public:
    BuildHint();
    void tell(const Text& hint, bool opened = false);

protected:
    void build() override;

private:
    bool away_ = false;
    Handle<Label> words_;
};
