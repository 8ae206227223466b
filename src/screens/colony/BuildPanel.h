// The building menu beside the plan: what can be built by category, one building in detail, and the placing of it.
#pragma once
#include "kit/NeonPanel.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Label.h"
#include "screens/colony/BuildItems.h"

class BuildCard;
class NeonButton;

class BuildPanel : public Fluent<BuildPanel, NeonPanel> {
public:
    enum class Page : unsigned char { Closed, List, Info, Place };

    // Where the chosen building would go.
    struct Placing {
        Text id, hint;
        bool fits = false, can_turn = false;
    };

    BuildPanel();
    void open(const Text& colony, const Text& category = {});
    void close();
    void show_list();
    void show_info(const Text& colony, const Text& building);
    void show_place(const Text& colony, const Placing& placing);
    void refresh(const Text& colony);
    void upright(bool upright);                        // the page scrolls as a whole then

    Page page() const { return page_; }
    bool is_open() const { return page_ != Page::Closed; }

    Signal<Text> build_pressed, info_pressed;
    Signal<Record> link_pressed;
    Signal<> back_pressed, here_pressed, turn_pressed, cancel_pressed;

protected:
    void build_panel() override;

private:
    void turn_to(Page page);
    void fill_page();
    void fill_list();
    void fill_info(Node& column);
    void fill_place(Node& column);
    void add_levels(Node& column);
    void add_conditions(Node& column, const BuildItem& item);
    void choose(const Text& category);
    void mark_tabs();
    Text signature() const;
    const BuildItem* item(const Text& id) const;

    Page page_ = Page::Closed;
    Text colony_, category_ = "extraction", shown_;
    bool only_now_ = false;
    Placing placing_;
    std::vector<BuildItem> items_;
    Handle<Label> title_;
    Handle<Scroll> scroll_;
    Handle<Column> list_, tabs_;
};

// One building on offer.
class BuildCard : public Fluent<BuildCard, Panel> {
public:
    explicit BuildCard(const BuildItem& item);

    Signal<> build_pressed, info_pressed;
    Signal<Record> link_pressed;

protected:
    void build() override;

private:
    BuildItem item_;
};
