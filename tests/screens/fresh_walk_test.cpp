// What views say is never old: whatever happens before the player's eyes, they read as they do after another language was on
// for a moment, which makes them say everything anew. `./check --long` looks at all of them.
#include "base/numbers.h"
#include "base/text.h"
#include "kit/resources/ResourceCard.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/NeonToast.h"
#include "kit/widgets/Sheet.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Button.h"
#include "platform/widgets/Label.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/social/SocialLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/tutorial/TipLogic.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/united/UnitedLogic.h"
#include "screens/chat/Conversation.h"
#include "screens/economy/StoragePanel.h"
#include "screens/events/EventDialog.h"
#include "screens/hub/HubScreen.h"
#include "screens/main/Screens.h"
#include "screens/research/ResearchScreen.h"
#include "screens/shop/ShopPanel.h"
#include "screens/stats/StatsPanel.h"
#include "screens/system/cards/StarWorks.h"
#include "screens/system/cards/SurveyReport.h"
#include "screens/system/map/MapWindow.h"
#include "tests/pages/text_walk.h"
#include "tests/samples.h"
#include "tests/screens/walk.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

void let_pass(double hours) {
    for (double passed = 0; passed < hours; ++passed) {
        wall::advance(3600);
        Clock::advance_to_now();
        Economy::tick();
    }
}

void announce_pirates() {
    const double now = Clock::base_seconds();
    const Place colony = ColonyLogic::keys().at(0);
    PirateLogic::announce_raid({ThreatLogic::day(), 99, fmt("raid%d", to_whole(now)), now + 3000, now, true},
                               {"pirate_skarn", colony, colony.system, 900});
}

void research() {
    int64_t left = 12;
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs())
        if (left > 0 && !ResearchLogic::is_done(tech.id) && ResearchLogic::missing_requires(tech.id).empty())
            left -= ResearchLogic::complete(tech.id);
}

Text unbuilt() {
    for (const ColonyLogic::Building& kind : ColonyLogic::buildings()) {
        int64_t built = 0;
        for (Place colony : ColonyLogic::keys()) built += ColonyLogic::colony(colony).count_built(kind.id);
        if (built == 0) return kind.id;
    }
    return {};
}

void raise_buildings() {
    for (Place colony : ColonyLogic::keys())
        for (const ColonyLogic::Standing& building : ColonyLogic::colony(colony).buildings) ColonyLogic::start_upgrade(colony, building.at);
}

void change_stocks(double share) {
    for (Text id : Sim::ALL_RESOURCES) Sim::add_resource(id, share < 0 ? share * Sim::get_resource(id) : share * 20000);
}

void take_supplies() {
    for (const char* goods : {"shield_planet_8h", "load_metal"}) ShopLogic::add_item(goods, 3);
    Sim::state_changed("shop");
}

void lose_all() {
    change_stocks(-1);
    for (const ShopLogic::Stack& goods : ShopLogic::inventory_list()) ShopLogic::take_item(goods.id, goods.count);
    Sim::state_changed("shop");
}

// A structure changes hands, which another rule would take days for.
void hand_over(const char* to) {
    for (const MegaLogic::Structure& one : MegaLogic::known_objects())
        Sim::state().ensure_record("mega").ensure_record("owners").ensure_record(one.id).set("owner", to);
    Sim::state_changed("mega");
}

void arrive(int64_t system) {
    Sim::state().record("galaxy").set("current_system", system);
    Sim::state_changed("galaxy");
}

void travel() {
    change_stocks(1);
    for (int64_t system = 0; system < 100; ++system)
        if (!GalaxyLogic::start_travel(system).empty()) return;
}

constexpr Vec2 DESKTOP = {1900, 1300};

struct Event {
    const char* name;
    void (*happen)();
};
constexpr Event EVENTS[] = {
    {"pirates", announce_pirates},
    {"to arms", [] { PowerLogic::set_doctrine(PowerLogic::Doctrine::Military); }},
    {"haste", [] { ShopLogic::add_item("haste_1h"); ShopLogic::use("haste_1h"); }},
    {"research", research},
    {"supplies", take_supplies},
    {"haste is over", [] { let_pass(2); }},
    {"a small phone", [] { stage().resize({320, 568}); }},
    {"losses", [] { FleetLogic::apply_losses_fraction(0.1); }},
    {"a trip", travel},
    {"a desktop", [] { stage().resize(DESKTOP); }},
    {"a night", [] { let_pass(8); }},
    {"to work", [] { PowerLogic::set_doctrine(PowerLogic::Doctrine::Economy); }},
    {"nothing is left", lose_all},
    {"a clan is left", [] { UnitedLogic::leave([](const Text&) {}); }},
    {"structures are won", [] { hand_over(MegaLogic::PLAYER); }},
    {"there is plenty", [] { change_stocks(3); }},
    {"a clan is founded", [] { UnitedLogic::create({.name = "Night Kettle", .tag = "TEA"}, [](const Text&) {}); }},
    {"buildings rise", raise_buildings},
    {"structures are lost", [] { hand_over(MegaLogic::DORMANT); }},
};

constexpr int SETTLE = 6;                              // seconds after which all views have looked again
constexpr int64_t TURNS = 5;                           // every fifth event is looked at, by each view others
static_assert(std::size(EVENTS) % TURNS != 0);

using Words = std::vector<std::string>;
constexpr std::string_view SEEN = "in sight: ";

// A screen, a card on it or a window over it.
struct View {
    Text name;
    std::function<Node*()> open;                       // null but for windows
};

class Witness : walk::Walker {
public:
    Witness() : Walker({"en", DESKTOP}) {
        Economy::encounters_due.disconnect(main_.get());               // nobody comes by
        TipLogic::set_enabled(false);                  // each has its moment
        let_pass(12);                                  // until the haste is over in which this game was built
    }

    Text findings() {
        for (const View& view : views()) watch(view);
        return found_;
    }

private:
    std::vector<View> views() {
        std::vector<View> all;
        auto at = [&](const Destination& to) {
            all.push_back({to.screen + " " + to.card + " " + to.id, [to] { return Navigator::go(to), nullptr; }});
        };
        for (Text screen : Screens::stations()) at({screen});
        for (const char* other : {"body", "united"}) at({other});
        main_->show_screen("hub", false);
        for (Text section : dynamic_cast<HubScreen*>(main_->screen("hub"))->sections()) at({"hub", "section", section});

        const Place first = ColonyLogic::keys().at(0);
        const Text colony = first.key(), captain = SocialLogic::friends().at(0).public_id;
        const Text structure = text::number(MegaLogic::known_objects().at(0).system);
        for (const Destination& card : std::initializer_list<Destination>{
                 {"galaxy", "system", "5"}, {"galaxy", "system", structure}, {"system", "body", colony}, {"system", "orbital", colony},
                 {"colony", "colony", colony}, {"colony", "building", "mine"}, {"colony", "building", unbuilt()},
                 {"fleet", "ship", "collector"}, {"fleet", "part", "expedition"},
                 {"research", "tech", "eng_frames"}, {"ship", "coats", "vessa"}, {"ship", "workshop", "superalloy"},
                 {"chat", "peer", captain}, {"chat", "channel", "united"}})
            at(card);

        all.push_back({"supplies in the shop", [this]() -> Node* {
            Navigator::open_hub("shop");
            robot_.frames(3);
            main_->find<ShopPanel>()->find<NeonButton>("resources")->pressed();
            return nullptr;
        }});
        for (const char* tab : {"biocode", "control", "eng"})
            all.push_back({fmt("research %s", tab), [this, tab]() -> Node* {
                main_->show_screen("research", false);
                robot_.frames(3);
                dynamic_cast<ResearchScreen*>(main_->screen("research"))->open_section(tab, {}, false);
                return nullptr;
            }});

        auto window = [&](const char* name, auto open) { all.push_back({name, [open]() -> Node* { return open(); }}); };
        const int64_t home = GalaxyLogic::current_index();
        window("resource", [this] { return ResourceCard::open(*main_, "he3", 1.5e6); });
        window("event", [this] {
            random_ = Random(7);
            return &main_->add<EventDialog>("drifting_artifact", random_);
        });
        window("storage", [this] { return &StoragePanel::open(*main_); });
        window("works", [this, home] { return &StarWorks::open(*main_, home); });
        window("stats", [this] { return &main_->add<PanelSheet>("Stats", "journal", [] { return make<StatsPanel>(); }); });
        AncientLogic::spawn_object("walk", 2);
        OrbitalSurvey::debug_complete(first);
        window("survey", [this, first] { return &SurveyReport::open(*main_, first); });
        return all;
    }

    void watch(const View& view) {
        main_->show_screen("hub", false);              // which closes cards
        robot_.frames(1, 1);
        arrive(ColonyLogic::keys().at(0).system);      // where asteroids are seen
        window_ = view.open();
        for (const Event& event : EVENTS) {
            if (turn_++ % TURNS >= samples(1, TURNS)) continue;
            const Vec2 size = stage_.size();
            const int64_t here = GalaxyLogic::current_index();
            event.happen();
            if (stage_.size() != size || GalaxyLogic::current_index() != here) open_anew(view);        // another screen, another system
            settle();
            const Words seen = words();
            Loc::set_locale("de");
            if (window_) open_anew(view);
            robot_.frames(3);
            Loc::set_locale("en");
            if (!window_) open_anew(view);
            settle();
            const Words now = words();
            note(view.name + ", " + event.name + ", says: ", seen, now);
            note(view.name + ", " + event.name + ", should say: ", now, seen);
        }
        if (window_) window_->free();
    }

    void note(const Text& where, const Words& these, const Words& others) {
        Words only;
        std::set_difference(these.begin(), these.end(), others.begin(), others.end(), std::back_inserter(only));
        for (const std::string& line : only)
            if (!is_scrolled_away(line, these)) found_ = found_ + where + line + "\n";
    }

    // A word of a label, which was compared as such.
    static bool is_scrolled_away(const std::string& line, const Words& all) {
        if (line.find(SEEN) != 0) return false;
        const std::string word = line.substr(SEEN.size());
        return std::any_of(all.begin(), all.end(), [&](const std::string& other) {
            return other.find(SEEN) != 0 && other.find(word) != std::string::npos;
        });
    }

    void open_anew(const View& view) {
        robot_.frames(3);
        if (window_) window_->free();
        window_ = view.open();
    }

    void settle() {
        while (!StoryLogic::advance().empty()) {}      // one chapter a tick, and the bar counts them
        for (int second = 0; second < SETTLE; ++second) {
            Clock::tick(Clock::base_seconds(), Clock::ship_seconds());
            robot_.move({float(second), 0});           // maps move for whoever is there
            robot_.frames(1, 1);
            for (TaleWindow* visit : stage_.all<TaleWindow>())
                if (visit != window_.get()) visit->free();
        }
    }

    // Also those that have to be scrolled to. Notices and letters come and go meanwhile.
    Words words() {
        for (ToastStack* notices : stage_.all<ToastStack>()) notices->hide();
        for (Conversation* letters : stage_.all<Conversation>()) letters->hide();
        for (Scroll* scroll : stage_.all<Scroll>()) scroll->value({});
        robot_.frames(2);
        Words all;
        auto add = [&](const Node& node, const Text& text) {
            if (node.visible_in_tree() && !text.empty()) all.emplace_back(text.view());
        };
        for (const Label* label : stage_.all<Label>()) add(*label, label->text());
        for (const Button* button : stage_.all<Button>())
            add(*button, button->text() + " " + button->accessible_name() + (button->enabled() ? " may be pressed" : " is off"));
        for (const Chip* chip : stage_.all<Chip>()) {
            const Chip::Content& content = chip->content();
            add(*chip, content.prefix + " " + content.value + " " + content.caption);
        }
        for (const NeonProgress* bar : stage_.all<NeonProgress>()) add(*bar, fmt("bar at %.2f", bar->ratio()));
        for (const Text& text : texts_in_sight(stage_))                // word by word, however lines break
            for (const Text& word : text::split(text, " ")) all.emplace_back(std::string(SEEN) + word.c_str());
        std::sort(all.begin(), all.end());
        return all;
    }

    Random random_;
    int64_t turn_ = 0;
    Handle<Node> window_;
};

}


TEST(FreshWalk, NothingSaidIsOld) {
    walk::LateGame game;
    const Text found = Witness().findings();
    EXPECT_TRUE(found.empty()) << found.c_str();
}

// Income flows in every minute. If that were an event, what is pressed would be made anew under the player's finger.
TEST(FreshWalk, IncomeIsNoEvent) {
    constexpr int MINUTES = 60, QUIET = 10;
    walk::LateGame game;
    int quiet = 0;
    for (int minute = 0; minute < MINUTES; ++minute) {
        const int64_t before = Sim::events();
        wall::advance(60);
        Clock::advance_to_now();
        Economy::tick();
        quiet += Sim::events() == before;
    }
    EXPECT_GE(quiet, QUIET);
}
