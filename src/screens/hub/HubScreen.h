// The headquarters: twelve sections in four groups, a rail to choose among them, and above the chosen one either the
// player's standing or the header of its room. Panels stand below it: their meta
// record says "hub_embedded", and they leave out their own title then.
#pragma once
#include "kit/Navigator.h"
#include "kit/Shown.h"
#include "kit/widgets/NeonPanel.h"
#include "screens/hub/HubNavScroll.h"
#include "screens/hub/HubRoom.h"
#include "screens/hub/HubSummary.h"

class HubScreen : public Fluent<HubScreen>, public LinkTarget {
public:
    void show_section(const Text& id, bool remember = true);
    const Text& current_section() const { return current_; }
    List sections() const;                             // as the rail lists them
    bool open_card(const Text& kind, const Text& id) override;      // "section" and its id, or "boosters"; "deal" and a task
    void go_back();

protected:
    void build() override;
    void resized() override;
    void shown() override;
    void translated() override;

private:
    struct Item {
        Text id;
        Vec2 art_cell;
        Owned<Node> (*make_panel)();
        Handle<HubKit::NavItem> button;
        Handle<Node> panel;                            // made when it is shown first
    };
    struct Group {
        Text id;
        Handle<Column> box;
        Handle<HubKit::NavGroupHead> head;
        Handle<Box> items;
        std::vector<Item> sections;
    };

    void add_navigation();
    void add_group(size_t place);
    void add_content();
    void listen();
    Text first_section();
    Item* item(const Text& id);
    template <class Do> void each_item(Do what);

    // The navigation.
    void lay_out();
    void arrange_wide();
    void arrange_phone();
    void expand(bool expanded);
    void fit_rail();
    void reveal_chosen();
    void place_shade();
    void fit_dashboard();
    void sync_navigation(const Record& badges);
    void retitle();

    // What is shown.
    void settle();
    void make_panels_anew();
    void show_panel(Item& item, bool lively);
    void display_room();
    void refresh();
    void tick();

    // Where panels lead.
    void request(const Text& section);
    void show_part(const Text& section, std::function<Node*()> part);
    void sync_system();

    static inline std::vector<Text> history_;          // outlives the screen
    Text current_;
    Shown shown_;
    Record offsets_;                                   // section -> where it was scrolled to
    std::vector<Group> groups_;
    int wide_ = -1;                                    // not laid out yet, phone, wide
    float unit_ = 1;                                   // that the panels were made for
    bool expanded_ = false;                            // the strip of a phone shows everything, in rows

    Handle<Box> root_, rail_;
    Handle<Column> right_, host_;
    Handle<Row> phone_bar_;
    Handle<HubNavScroll> rail_scroll_;
    Handle<Scroll> scroll_;
    Handle<Column> page_;
    Handle<HubKit::GlassBox> top_;
    Handle<HubSummary> summary_;
    Handle<HubRoom> room_;
    Handle<NeonButton> more_;
    Handle<Drawing> shade_;
};
