// The building menu beside the plan: what can be built by category, one building in detail, and the placing of it.
#pragma once
#include "kit/Shown.h"
#include "platform/layout/Scroll.h"
#include "rules/core/places.h"
#include "screens/colony/build/BuildItems.h"
#include "screens/colony/build/BuildPlaceBar.h"

class BuildHint;
class BuildList;
class BuildTabs;

class BuildPanel : public Fluent<BuildPanel, NeonPanel> {
public:
    enum class Page : unsigned char { Closed, List, Info, Place };
    using Placing = BuildPlaceBar::Placing;

    BuildPanel();
    void open(Place colony, const Text& category = {}, const Text& hint = {});
    void close();
    void show_list();
    void show_info(Place colony, const Text& building);
    void show_place(Place colony, const Placing& placing);
    void refresh(Place colony);
    void upright(bool upright);                        // the page scrolls as a whole then, and the bar for placing is below it

    Page page() const { return page_; }
    const Text& category() const { return category_; }
    const Text& building() const { return placing_.id; }
    void choose(const Text& category);
    bool is_open() const { return page_ != Page::Closed; }

    Signal<Text> build_pressed, info_pressed;
    Signal<Destination> link_pressed;
    Signal<> back_pressed, here_pressed, turn_pressed, cancel_pressed;

protected:
    void build_panel() override;

private:
    void turn_to(Page page);
    void go_back();
    void fill_page();
    void fill_details();
    void fill_head(Node& column, const BuildItem& item);
    void fill_place(Node& column);
    void add_levels(Node& column);
    void add_conditions(Node& column, const BuildItem& item);
    void add_section(Node& column, const char* title, const List& lines);
    void add_buttons(Node& column, const BuildItem& item);
    void choose_useful();
    const BuildItem* item(const Text& id) const;

    Page page_ = Page::Closed;
    Place colony_;
    Text category_ = "extraction", place_;             // place: where it will be built, as the hint says
    Shown shown_;
    bool upright_ = false;
    Placing placing_;
    std::vector<BuildItem> items_;
    Handle<BuildHint> hint_;
    Handle<Scroll> scroll_;
    Handle<BuildList> cards_;
    Handle<BuildTabs> tabs_;
    Handle<Column> details_;
};
