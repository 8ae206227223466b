#include "kit/pictures/UiBackground.h"
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyLogic.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/journal/JournalLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "screens/economy/MaterialsTable.h"
#include "screens/economy/StoragePanel.h"
#include "screens/hub/HubScreen.h"
#include "screens/journal/JournalPanel.h"
#include "screens/vessa/DeckPanel.h"
#include "screens/vessa/DistrictList.h"
#include "screens/vessa/ShipScreen.h"
#include "screens/vessa/SisterList.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

HubScreen& screen(Node& root) {
    auto& sky = root.add<UiBackground>();
    sky.apply_sky(SkyLogic::make("star_g", 214, 0, 3));
    sky.set_screen("hub");
    root.add<Node>().cover().backdrop(true);
    return root.add<Margin>(10, 72, 10, 78).cover().add<HubScreen>();     // as the shell leaves room
}

void section(Node& root, const Text& id) {
    late_game::build();
    screen(root).show_section(id);
}

void fresh(Node& root, const Text& id) {
    Sim::new_game(7);
    screen(root).show_section(id);
}

// An entry of a category is open: the first, or one that nobody has found.
void journal(Node& root, const Text& category, JournalLogic::Scope scope = JournalLogic::Scope::Kinds, int open = -1) {
    late_game::build();
    auto& hub = screen(root);
    hub.show_section("journal");
    hub.after_frames(2, [&hub, category, scope, open] {
        auto& panel = *hub.find<JournalPanel>();
        panel.select_category(category);
        panel.select_scope(scope);
        const auto entries = JournalLogic::entries(category, scope);
        if (open >= 0) panel.open_entry(entries[std::min(size_t(open), entries.size() - 1)].id);
    });
}

void storage(Node& root) {
    section(root, "dash");
    StoragePanel::open(root).expand("metal");
}

ShipScreen& ship_screen(Node& root, bool late = true) {
    auto& sky = root.add<UiBackground>();
    sky.apply_sky(SkyLogic::make("star_g", 214, 0, 3));
    sky.set_screen("ship");
    root.add<Node>().cover().backdrop(true);
    if (late) late_game::build();
    else Sim::new_game(7);
    for (Clock::Task task : Clock::tasks()) Clock::cancel_task(task.whole("id"));
    Orders::reconcile();
    return root.add<Margin>(10, 72, 10, 78).cover().add<ShipScreen>();
}

// Scrolled so far that the panel with this content is at the top.
template <class Content> void ship_panel(Node& root, const Text& press = {}, bool late = true) {
    auto& ship = ship_screen(root, late);
    ship.after_frames(3, [&ship, press] {
        auto* scroll = ship.find<Scroll>();
        if (auto* button = ship.find<NeonButton>(press)) button->press();
        ship.after_frames(3, [scroll] { scroll->value_y(scroll->find<Content>()->rect_in(*scroll->find<Column>()).y - 10); });
    });
}

void sisters(Node& root, const Text& press) {
    auto& ship = ship_screen(root);
    ship.after_frames(2, [&ship] { ship.find<SisterList>()->show_vessa("k2"); });
    ship.after_frames(6, [&ship, press] {
        auto* scroll = ship.find<Scroll>();
        scroll->value_y(ship.find<SisterList>()->rect_in(*scroll->find<Column>()).y - 10);
        if (auto* button = ship.find<NeonButton>(press)) button->press();
    });
}

void deck_module(Node& root, const Text& press) {
    auto& ship = ship_screen(root);
    ship.after_frames(3, [&ship, press] {
        auto& deck = *ship.find<DeckGrid>();
        const auto place = press == "BuildModule" ? DeckOrder::new_module("helm_loft", Cell{}).at : Cell{0, 4};
        deck.select(place);
        deck.cell_pressed(place);
        ship.find<Scroll>()->value_y(350);
        if (auto* button = ship.find<NeonButton>(press)) button->press();
    });
}

// Under way to another system, with work on the deck, in the districts and on the Vessa herself.
void busy_ship(Node& root) {
    ship_screen(root, false);
    for (const char* id : {"metal", "energy", "plasma", "water"}) Sim::add_resource(id, 50000);
    for (const char* module : {"helm_loft", "vessa_workshop", "deck_reactor"}) DeckOrder::new_module(module, Cell{}).carry_out();
    VessaLogic::start_upgrade({8, 2});
    Sim::upgrade_district("defense");
    GalaxyLogic::debug_nav = 2;
    for (int64_t goal = 1; goal < GalaxyGen::COUNT && !GalaxyLogic::is_traveling(); ++goal) GalaxyLogic::start_travel(goal);
    GalaxyLogic::debug_nav = 0;
}

// Some of today's tasks are done; one is claimed, or all of them.
void daily(Node& root, bool all) {
    late_game::build();
    Record today = DailyLogic::record();
    List ids = today.list("ids");
    for (int64_t i = 0; i < int64_t(ids.size()); ++i)
        if (all || i % 2 == 0) today.record("best").set(ids.at(i).text(), 5000);
    for (int64_t i = 0; i < (all ? int64_t(ids.size()) : 1); ++i) DailyLogic::claim(ids.at(i).text());
    screen(root).show_section("daily");
}

// A week in which something was done: a goal and a tier are claimed, others wait.
void weekly(Node& root) {
    late_game::build();
    WeeklyEvents::advance();
    for (const char* kind : {"scans", "swarm_killed", "bio_survey"}) WeeklyEvents::track(kind, 900);
    WeeklyEvents::claim(0);
    WeeklyEvents::claim_tier(0);
    screen(root).show_section("weekly");
}

Page pages[] = {{"hub_weekly", weekly}, {"hub_weekly_new", [](Node& root) { fresh(root, "weekly"); }},
                {"hub", [](Node& root) { section(root, "dash"); }}, {"hub_new", [](Node& root) { fresh(root, "dash"); }},
                {"hub_power", [](Node& root) { section(root, "power"); }}, {"storage", storage},
                {"ship", [](Node& root) { ship_screen(root); }}, {"ship_new", [](Node& root) { ship_screen(root, false); }},
                {"ship_busy", busy_ship},
                {"ship_workshop", [](Node& root) { ship_panel<MaterialsTable>(root, "Workshop"); }},
                {"ship_workshop_new", [](Node& root) { ship_panel<MaterialsTable>(root, "Workshop", false); }},
                {"ship_districts", [](Node& root) { ship_panel<DistrictList>(root); }},
                {"ship_sisters", [](Node& root) { sisters(root, ""); }}, {"ship_yard", [](Node& root) { sisters(root, "BuildSister"); }},
                {"ship_module", [](Node& root) { deck_module(root, ""); }},
                {"ship_upgrade", [](Node& root) { deck_module(root, "UpgradeModule"); }},
                {"ship_menu", [](Node& root) { deck_module(root, "BuildModule"); }},
                {"hub_star", [](Node& root) { section(root, "star"); }},
                {"hub_threats", [](Node& root) { section(root, "factions"); }},
                {"hub_threats_new", [](Node& root) { fresh(root, "factions"); }},
                {"hub_daily", [](Node& root) { daily(root, false); }}, {"hub_daily_done", [](Node& root) { daily(root, true); }},
                {"hub_daily_new", [](Node& root) { fresh(root, "daily"); }},
                {"journal", [](Node& root) { journal(root, "stars"); }},
                {"journal_places", [](Node& root) { journal(root, "planets", JournalLogic::Scope::Named, 0); }},
                {"journal_search", [](Node& root) { journal(root, "anomalies", JournalLogic::Scope::Kinds, 999); }},
                {"journal_holes", [](Node& root) { journal(root, "black_holes"); }},
                {"journal_remnants", [](Node& root) { journal(root, "compact"); }},
                {"journal_new", [](Node& root) { fresh(root, "journal"); }},
                {"hub_power_new", [](Node& root) { fresh(root, "power"); }}};

}
