// What views say is never old: whatever happens before the player's eyes, they read as they do after another language was on
// for a moment, which makes them say everything anew. `./check --long` looks at all of them.
#include "base/numbers.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonToast.h"
#include "platform/widgets/Button.h"
#include "platform/widgets/Label.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "screens/events/TaleWindow.h"
#include "screens/hub/HubScreen.h"
#include "screens/main/Screens.h"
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

void travel() {
    for (Text id : Sim::ALL_RESOURCES) Sim::add_resource(id, 20000);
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
    {"supplies", [] { for (const char* goods : {"shield_planet_8h", "load_metal"}) ShopLogic::add_item(goods, 3); }},
    {"haste is over", [] { let_pass(2); }},
    {"a small phone", [] { stage().resize({320, 568}); }},
    {"losses", [] { FleetLogic::apply_losses_fraction(0.1); }},
    {"a trip", travel},
    {"a desktop", [] { stage().resize(DESKTOP); }},
    {"a night", [] { let_pass(8); }},
    {"to work", [] { PowerLogic::set_doctrine(PowerLogic::Doctrine::Economy); }},
};

constexpr int SETTLE = 6;                              // seconds after which all views have looked again
constexpr int64_t TURNS = 5;                           // every fifth event is looked at, by each view others
static_assert(std::size(EVENTS) % TURNS != 0);

using Words = std::vector<std::string>;

class Witness : walk::Walker {
public:
    Witness() : Walker({"en", DESKTOP}) {}

    Text findings() {
        List views = Screens::stations();
        for (const char* other : {"body", "united"}) views.append(other);
        for (Text screen : views) {
            main_->show_screen(screen, false);
            watch(screen);
        }
        main_->show_screen("hub", false);
        auto hub = [this] { return dynamic_cast<HubScreen*>(main_->screen("hub")); };      // another one after the window's size changed
        for (Text section : hub()->sections()) {
            hub()->show_section(section, false);
            watch("hub " + section);
        }
        return found_;
    }

private:
    void watch(const Text& view) {
        for (const Event& event : EVENTS) {
            event.happen();
            if (turn_++ % TURNS >= samples(1, TURNS)) continue;
            settle();
            const Words seen = words();
            Loc::set_locale("de");
            robot_.frames(3);
            Loc::set_locale("en");
            settle();
            const Words now = words();
            Words others;
            std::set_symmetric_difference(seen.begin(), seen.end(), now.begin(), now.end(), std::back_inserter(others));
            for (const std::string& line : others) found_ = found_ + view + ", " + event.name + ": " + line + "\n";
        }
    }

    void settle() {
        for (int second = 0; second < SETTLE; ++second) {
            Clock::tick(Clock::base_seconds(), Clock::ship_seconds());
            robot_.frames(1, 1);
        }
    }

    // Also those that have to be scrolled to. Visitors and notices come and go meanwhile.
    Words words() {
        Words all;
        auto add = [&](const Node& node, const Text& text) {
            const bool passing = node.above<ToastStack>() || node.above<TaleWindow>();
            if (node.visible_in_tree() && !text.empty() && !passing) all.emplace_back(text.view());
        };
        for (const Label* label : stage_.all<Label>()) add(*label, label->text());
        for (const Button* button : stage_.all<Button>())
            if (!button->text().empty()) add(*button, button->text() + (button->enabled() ? " may be pressed" : " is off"));
        for (const Chip* chip : stage_.all<Chip>()) {
            const Chip::Content& content = chip->content();
            add(*chip, content.prefix + " " + content.value + " " + content.caption);
        }
        std::sort(all.begin(), all.end());
        return all;
    }

    int64_t turn_ = 0;
};

}


TEST(FreshWalk, NothingSaidIsOld) {
    walk::LateGame game;
    const Text found = Witness().findings();
    EXPECT_TRUE(found.empty()) << found.c_str();
}
