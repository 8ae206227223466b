#include "screens/hub/HubScreen.h"

#include "base/numbers.h"
#include "base/preferences.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/PhoneSizes.h"
#include "kit/Remembered.h"
#include "kit/widgets/Sheet.h"
#include "platform/tree/Stage.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyLogic.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/story/StoryLogic.h"
#include "screens/cyber/CyberLegend.h"
#include "screens/daily/DailyPanel.h"
#include "screens/events/WeeklyPanel.h"
#include "screens/factions/FactionCards.h"
#include "screens/factions/FactionDeals.h"
#include "screens/factions/ThreatsPanel.h"
#include "screens/hub/Dashboard.h"
#include "screens/journal/JournalPanel.h"
#include "screens/npc/NpcRoster.h"
#include "screens/pirates/PiratePanel.h"
#include "screens/power/PowerPanel.h"
#include "screens/rating/RatingPanel.h"
#include "screens/shop/InventoryPanel.h"
#include "screens/shop/ShopPanel.h"
#include "screens/star/StarInfluencePanel.h"
#include "screens/story/StoryPanel.h"

using HubKit::u;

namespace {

template <class Panel> Owned<Node> fresh() { return make<Panel>(); }

struct Section {
    const char *id, *icon;
    Vec2 art_cell;                                     // in the pictures of the rail and of the rooms
    Owned<Node> (*make_panel)();
};
const std::pair<const char*, std::vector<Section>> GROUPS[] = {
    {"command", {{"dash", "star", {0, 0}, fresh<Dashboard>}, {"power", "bolt", {1, 0}, fresh<PowerPanel>},
                 {"factions", "pirate", {2, 0}, fresh<ThreatsPanel>}, {"star", "sun", {0, 1}, fresh<StarInfluencePanel>}}},
    {"cases", {{"daily", "flag", {1, 1}, fresh<DailyPanel>}, {"weekly", "calendar", {2, 1}, fresh<WeeklyPanel>},
               {"story", "book", {0, 2}, fresh<StoryPanel>}, {"journal", "telescope", {1, 2}, fresh<JournalPanel>}}},
    {"supply", {{"shop", "cart", {2, 2}, fresh<ShopPanel>}, {"inventory", "crate", {0, 3}, fresh<InventoryPanel>}}},
    {"ties", {{"rating", "trophy", {1, 3}, fresh<RatingPanel>}, {"npc", "users", {2, 3}, fresh<NpcRoster>}}},
};

constexpr const char *PREFERENCES = "hub", *LAST = "section";
constexpr size_t LONGEST_HISTORY = 32;
constexpr double SETTLE_SECONDS = 0.3;                 // after the last change of the window's size
constexpr float RAIL_WIDTH = 294, RAIL_SHARE = 0.38f, GAP = 8, PANEL_PADDING = 18;
constexpr float BETWEEN = 3, LOW = 210;
constexpr Vec2 ROOM = {95, 81}, ROOM_OF_ALL = {60, 66};                            // tiles of the strip
constexpr float SHADE = 26, LEAST_SHARE = 30, MOST_SHARE = 46, SHARE = 1.5f;       // of the rail, for each item

// How far a section is, beside its name.
Text counter_of(const Text& section) {
    if (!Sim::started()) return {};
    if (section == "weekly") return fmt("%d/%d", WeeklyEvents::week_index() + 1, WeeklyEvents::EVENT_COUNT);
    if (section == "story") return fmt("%d/%d", StoryLogic::chapter(), StoryLogic::total());
    if (section == "shop") return tr("shop.dm") + " " + fmt_num(ShopLogic::dark_matter());
    return {};
}

}

void HubScreen::build() {
    static const OnReset hook([] { history_.clear(); });
    unit_ = u(1);
    root_ = &add<Box>(false, GAP).cover();
    phone_bar_ = &root_->add<Row>(4).expand_x().hide();
    right_ = &root_->add<Column>(GAP).expand();
    add_navigation();
    add_content();
    lay_out();
    listen();
    retitle();
    show_section(first_section(), false);
    refresh();
}

void HubScreen::add_navigation() {
    rail_scroll_ = &root_->add<HubNavScroll>().clip();
    rail_scroll_->index(1);
    rail_ = &rail_scroll_->add<Box>(true, u(6));
    for (size_t place = 0; place < std::size(GROUPS); ++place) add_group(place);
    UiKit::mark_cascade(*rail_);
    rail_scroll_->when(Notice::Resized).connect(this, [this] {
        fit_rail();
        later_once("reveal", [this] { reveal_chosen(); });
    });
    rail_scroll_->scrolled.connect(this, [this](Vec2) { place_shade(); });
    rail_scroll_->range_changed.connect(this, [this] { later_once("shade", [this] { place_shade(); }); });
    shade_ = &add<Drawing>([](Canvas& canvas, Vec2 size) {
        Vec2 corners[] = {{0, 0}, {size.x, 0}, size, {0, size.y}};
        Colour night = palette::GRAPHITE.with_alpha(0.8f), clear = night.with_alpha(0), colours[] = {clear, clear, night, night};
        canvas.polygon(corners, colours);
    }).pointer(Pointer::Ignore);

    more_ = &HubKit::btn(*phone_bar_);
    more_->pressed.connect(this, [this] { expand(!expanded_); });
}

List HubScreen::sections() const {
    List ids;
    for (const Group& group : groups_)
        for (const Item& item : group.sections) ids.append(item.id);
    return ids;
}

void HubScreen::add_group(size_t place) {
    const auto& [id, sections] = GROUPS[place];
    Group group;
    group.id = id;
    group.box = &rail_->add<Column>(2).hide();
    group.head = &group.box->add<HubKit::NavGroupHead>();
    group.items = &group.box->add<Box>(true, BETWEEN);
    for (const Section& section : sections) {
        const Text name = section.id;
        auto& button = group.items->add<HubKit::NavItem>(HubKit::NavItem::Look{section.icon, {}, int(place), section.art_cell});
        button.name(name);
        button.pressed.connect(this, [this, name] {
            if (expanded_) expand(false);
            show_section(name);
        });
        group.sections.push_back({name, section.art_cell, section.make_panel, &button});
    }
    groups_.push_back(group);
}

void HubScreen::add_content() {
    top_ = &right_->add<HubKit::GlassBox>(8.0f, 0.12f).expand_x();
    RovidezeGlass::attach(*top_, 0.7f).behind().round_corners(HubKit::u(10));      // the sun stands right behind it
    summary_ = &top_->add<HubSummary>();
    summary_->week_pressed.connect(this, [this] { show_section("weekly"); });
    room_ = &top_->add<HubRoom>().hide();
    room_->go_back.connect(this, [this] { go_back(); });

    // The panel is as high as its content; below it lies the sky.
    scroll_ = &right_->add<Scroll>().expand();
    page_ = &scroll_->add<Column>(GAP);
    auto& frame = page_->add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(PANEL_PADDING).expand_x();
    host_ = &frame.add<Column>(10);
    scroll_->when(Notice::Resized).connect(this, [this] { later_once("fit", [this] { fit_dashboard(); }); });
}

void HubScreen::listen() {
    Sim::state_changed.connect(this, [this](const Text& section) {
        DailyLogic::sync();
        if (section == "galaxy" || section == "all") sync_system();
        if (visible_in_tree()) later_once("refresh", [this] { refresh(); });
    });
    Clock::tick.connect(this, [](double, double) { DailyLogic::sync(false, 15000); });
    every(1, [this] { tick(); });
}

Text HubScreen::first_section() {
    Text wanted = DebugArgs::value("--hub=");
    if (wanted.empty()) wanted = preferences::get(PREFERENCES, LAST).text();
    return item(wanted) ? wanted : "dash";
}

template <class Do> void HubScreen::each_item(Do what) {
    for (Group& group : groups_)
        for (Item& item : group.sections) what(item);
}

HubScreen::Item* HubScreen::item(const Text& id) {
    Item* found = nullptr;
    each_item([&](Item& item) {
        if (item.id == id) found = &item;
    });
    return found;
}

// --- the navigation

void HubScreen::resized() {
    if (!root_) return;
    lay_out();
    shown_ = {};
    refresh();
    settle();
}

// A question goes unheard once the panel that asks it is gone: it is answered first.
void HubScreen::settle() {
    after(SETTLE_SECONDS, [this, unit = u(1)] {
        if (u(1) != unit || unit == unit_) return;
        if (Sheet::uppermost()) settle();
        else make_panels_anew();
    });
}

void HubScreen::lay_out() {
    int wide = UiKit::is_phone() ? 0 : 1;
    if (wide != wide_) {
        wide_ = wide;
        expanded_ = false;
        if (wide) arrange_wide();
        else arrange_phone();
        for (Group& group : groups_) {
            group.items->upright(wide);
            for (Item& item : group.sections) item.button->rail(wide);
        }
    }
    Node& above = height() < UiKit::touchable(LOW) ? *page_ : *right_;                 // no height to keep it in sight
    if (wide && top_->parent() != &above) top_->move_to(above, 0);
    const float rail = UiKit::is_flat_phone() ? std::min(u(RAIL_WIDTH), RAIL_SHARE * width()) : u(RAIL_WIDTH);
    rail_scroll_->min_size(wide ? std::round(rail) : 0, wide ? 0 : std::round(u(ROOM.y)));
    summary_->lay_out();
    expand(expanded_);
}

// All rooms at once: nobody swipes through twelve of them for the one he looks for.
void HubScreen::expand(bool expanded) {
    expanded_ = expanded;
    const bool rows = wide_ == 1 || expanded;
    rail_->upright(rows).gap(wide_ == 1 ? std::floor(u(6)) : BETWEEN);
    each_item([&](Item& item) { item.button->tile(expanded ? ROOM_OF_ALL : ROOM).expand_x(); });
    sync_navigation(HubDash::badges());
}

void HubScreen::arrange_wide() {
    root_->upright(false);
    phone_bar_->hide();
    right_->show();
    rail_scroll_->move_to(*root_, 0);
    rail_scroll_->scrolling(Scrolling::Off, Scrolling::WithoutBar).expand_x(0).expand_y();
    top_->move_to(*right_, 0);
    scroll_->move_to(*right_, 1);
}

void HubScreen::arrange_phone() {
    root_->upright(true);
    right_->hide();
    phone_bar_->show();
    rail_scroll_->move_to(*phone_bar_, 0);
    rail_scroll_->scrolling(Scrolling::WithoutBar, Scrolling::Off).expand_y(0).expand_x();
    top_->move_to(*root_, 0);
    scroll_->move_to(*root_, -1);
}

// Items share the height of the rail, one and a half times over: what is chosen needs room for a second line.
void HubScreen::fit_rail() {
    if (wide_ != 1 || rail_scroll_->height() < 10) return;

    const auto items = float(sections().size()), groups = float(groups_.size());
    float room = rail_scroll_->height() - 6 * (groups - 1) - 3 * (items - groups) - 13;
    for (Group& group : groups_) room -= group.head->least_height(0) + 2;
    const float least = std::max(LEAST_SHARE, std::ceil(UiKit::for_thumb() / SHARE));
    float share = std::floor(clamp(room / items, least, MOST_SHARE));
    each_item([&](Item& item) { item.button->base_height(SHARE * share / std::max(u(1), 0.001f)); });
}

// Clear of the shade below.
void HubScreen::reveal_chosen() {
    Item* chosen = item(current_);
    if (!chosen || !rail_scroll_->visible_in_tree()) return;

    rail_scroll_->reveal(*chosen->button);
    const float shaded = chosen->button->window_rect().bottom() - rail_scroll_->window_rect().bottom() + u(SHADE);
    if (wide_ == 1 && shaded > 0) rail_scroll_->value_y(rail_scroll_->value().y + shaded);
}

// What goes on below sinks into the dark; cut off hard it would look like a fault.
void HubScreen::place_shade() {
    float below = rail_scroll_->furthest().y - rail_scroll_->value().y;
    Rect rail = rail_scroll_->rect_in(*this);
    shade_->visible(wide_ == 1 && below > 1).rect({rail.x, rail.bottom() - u(SHADE), rail.w, u(SHADE)});
}

void HubScreen::fit_dashboard() {
    auto* dash = host_->find<Dashboard>();
    if (!dash || !dash->visible() || UiKit::is_phone()) return;
    float frame = scroll_->content().y > 0 ? host_->parent()->height() - host_->height() : 0;
    dash->fill_height(scroll_->height() - frame);
}

void HubScreen::sync_navigation(const Record& badges) {
    bool hidden = false;
    for (Group& group : groups_) {
        int shown = 0;
        for (Item& item : group.sections) {
            bool kept = wide_ == 1 || HubDash::phone_keeps(item.id, badges, current_, expanded_);
            item.button->visible(kept);
            shown += kept;
            hidden = hidden || !kept;
        }
        group.box->visible(shown > 0).expand_x(float(shown));          // few tiles share the width of the strip
        group.head->visible(shown > 0 && wide_ == 1);
    }
    Text label = tr(expanded_ ? "tips.ui.collapse" : "ui.radial.more");
    more_->visible(wide_ == 0 && (hidden || expanded_)).tooltip(label).min_size(u(52), u(44));
    more_->text(expanded_ ? Text("‹") : label).accessible(label);
}

void HubScreen::retitle() {
    each_item([](Item& item) { item.button->texts(tr("ui.hub." + item.id), tr("ui.hq.sub." + item.id)); });
    for (Group& group : groups_) group.head->text(tr("ui.hq.grp." + group.id));
}

// --- what is shown

void HubScreen::show_section(const Text& id, bool remember) {
    if (!item(id)) return;

    const Economy::Look look;
    if (!current_.empty() && current_ != id) {
        offsets_.set(current_, double(scroll_->value().y));
        if (remember) history_.push_back(current_);
        if (history_.size() > LONGEST_HISTORY) history_.erase(history_.begin());
    }
    current_ = id;
    if (remember) {
        preferences::set(PREFERENCES, LAST, id);
        preferences::save();
    }
    show_panel(*item(id), remember);
    each_item([&](Item& item) { item.button->active(item.id == id); });
    later_once("reveal", [this] { reveal_chosen(); });
    sync_system();
    display_room();
    sync_navigation(HubDash::badges());
    after_frames(2, [this, id] {
        if (current_ == id) scroll_->value_y(float(offsets_.real(id)));
    });
}

void HubScreen::show_panel(Item& item, bool lively) {
    if (!item.panel) {
        Owned<Node> fresh = item.make_panel();
        fresh->hide().expand_x();
        Record& chosen = UiKit::remembered(item.id);
        for (auto [name, value] : chosen) fresh->meta().set(name, value);
        chosen = fresh->meta();
        chosen.set("hub_embedded", true);
        item.panel = &host_->adopt(std::move(fresh));
    }
    Node& panel = *item.panel;
    bool changed = !panel.visible();
    for (Node* other : host_->children()) other->visible(other == &panel);
    if (!lively || !changed || !visible_in_tree()) return;
    UiKit::reveal(panel, {0, UiKit::SHIFT_S / 2});
    UiKit::cascade(panel, UiKit::SHIFT_S, UiKit::STAGGER, 0.02);
}

void HubScreen::display_room() {
    summary_->visible(current_ == "dash");
    room_->display(current_, item(current_)->art_cell, !history_.empty(), counter_of(current_));
}

void HubScreen::go_back() {
    if (history_.empty()) return;

    Text last = history_.back();
    history_.pop_back();
    show_section(last, false);
    preferences::set(PREFERENCES, LAST, last);
    preferences::save();
}

void HubScreen::shown() {
    sync_system();
    refresh();
}

void HubScreen::tick() {
    if (!visible_in_tree()) return;

    const Economy::Look look;
    refresh();
    if (auto* dash = host_->find<Dashboard>()) dash->tick();
    fit_dashboard();
    CyberLegend::note_wave();
}

// Most seconds nothing of it has changed.
void HubScreen::refresh() {
    if (!summary_ || !Sim::started()) return;

    const Economy::Look look;
    if (room_->visible()) room_->refresh_step();

    Record badges = HubDash::badges();
    double total = PowerLogic::total(), left = WeeklyEvents::time_left();
    if (!shown_.anew(nearest_whole(total), word_of(PowerLogic::doctrine()), to_whole(left / 60), badges, wide_, current_,
                     counter_of(current_))) return;

    if (current_ != "dash") display_room();
    summary_->refresh(badges.whole("weekly"));
    each_item([&](Item& item) {
        Text counter = counter_of(item.id), label = item.button->label();
        item.button->badge(badges.whole(item.id)).tooltip(counter.empty() ? label : label + " · " + counter);
    });
    sync_navigation(badges);
}

void HubScreen::translated() {
    if (!host_) return;
    retitle();
    make_panels_anew();
}

// In another language, or in a window of another scale.
void HubScreen::make_panels_anew() {
    offsets_.set(current_, double(scroll_->value().y * u(1) / unit_));
    unit_ = u(1);
    host_->free_children();
    show_section(current_, false);
    shown_ = {};
    refresh();
}

// --- where panels lead

bool HubScreen::open_card(const Text& kind, const Text& id) {
    if (kind == "deal") {
        const int64_t star = FactionDeals::star_for(id);
        if (star >= 0 && star != GalaxyLogic::current_index() && id != "pirates_killed")
            return Navigator::go({"galaxy", "system", text::number(star)});
        show_part("factions", [this, id]() -> Node* {
            auto* cards = host_->find<FactionCards>();
            Node* offer = cards ? cards->lead_to(id) : nullptr;
            return offer || id != "pirates_killed" ? offer : host_->find<PiratePanel>();       // lairs lie at other stars
        });
        return true;
    }
    if (kind != "section") return false;
    request(id);
    return current_ == id || id == "boosters" || id == "course";
}

void HubScreen::request(const Text& section) {
    if (section == "course") return show_part("power", [this] { return host_->find("Course"); });
    if (section != "boosters") return show_section(section);

    offsets_.set("inventory", 0);
    show_section("inventory");
    host_->find<InventoryPanel>()->show_boosters();
}

// Of a long page.
void HubScreen::show_part(const Text& section, std::function<Node*()> part) {
    show_section(section);
    after_frames(3, [this, part = std::move(part)] {   // it stands by then
        Node* node = part();
        if (!node) return;
        scroll_->reveal_at_top(*node);
        if (Node* order = node->find("Deal")) scroll_->reveal(*order);         // in low windows it lies deeper
    });
}

void HubScreen::sync_system() {
    if (!Sim::started()) return;
    if (auto* threats = host_->find<ThreatsPanel>()) threats->set_system(GalaxyLogic::current_index());
    if (auto* star = host_->find<StarInfluencePanel>()) star->set_system(GalaxyLogic::current_index());
}
