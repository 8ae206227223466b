// Opens what can be opened over the screens, with what a far developed game has to say in it, and reads it to its end:
// nothing is cut and nothing lies on anything else. `./check --long` takes all sizes and languages.
#include "kit/resources/ReqLink.h"
#include "kit/resources/ResourceCard.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "platform/tree/Layer.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/events/EventLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/tutorial/TipLogic.h"
#include "screens/achievements/AchievementCard.h"
#include "screens/events/EventDialog.h"
#include "screens/npc/NpcEventDialog.h"
#include "screens/story/ChapterReader.h"
#include "screens/system/SystemScreen.h"
#include "screens/system/wheel/ObjectWheel.h"
#include "screens/tutorial/TipPanel.h"
#include "tests/pages/text_walk.h"
#include "tests/samples.h"
#include "tests/screens/walk.h"

#include <gtest/gtest.h>

namespace {

constexpr walk::View VIEWS[] = {{"tr", {390, 844}}, {"de", {844, 390}}, {"ja", {1280, 720}}, {"de", {390, 844}}, {"tr", {844, 390}},
                                {"de", {1280, 720}},
                          {"ja", {390, 844}}, {"ja", {844, 390}}, {"tr", {1280, 720}}, {"tr", {2560, 1440}}, {"de", {2560, 1440}},
                          {"ja", {2560, 1440}}, {"fr", {640, 360}}};

constexpr double READING = 0.4;

class Tour : walk::Walker {
public:
    explicit Tour(const walk::View& view) : Walker(view) {
        greet_all();
        main_->show_screen("hub", false);
        robot_.seconds(1);
        send_visitors_away();
    }

    Text findings() {
        resources();
        links();
        visitors();
        tales();
        tips();
        wheels();
        return found_;
    }

private:
    void resources() {
        for (const char* id : Sim::ALL_RESOURCES) {
            ResourceCard* card = ResourceCard::open(*main_, id, 1.5e6);
            read(fmt("card of %s", id));
            if (card) card->close();
            robot_.seconds(0.4);
        }
    }

    void links() {
        for (Text id : AchievementLogic::ids_of_group({})) show<AchievementCard>("achievement " + id, id);
        for (const StoryLogic::Chapter& chapter : StoryLogic::chapters()) {
            auto& reader = ChapterReader::open(*main_, chapter);
            for (int page = 0; reader.page() == page; reader.show_page(++page)) read(fmt("chapter %s, page %d", chapter.id, page));
            reader.parent()->free();
        }
        for (const FleetLogic::Ship& ship : FleetLogic::ships()) look_up("ship " + ship.id, [&] { ReqLink::open_ship(ship.id); });
        for (const ColonyLogic::Building& building : ColonyLogic::buildings())
            look_up("building " + building.id, [&] { ReqLink::open_building(building.id); });
        for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) look_up("tech " + tech.id, [&] { ReqLink::open_tech(tech.id); });
    }

    void visitors() {
        for (Record event : NpcEventLogic::events()) {
            NpcEventLogic::force_pending(event.text("id"), true);
            show<NpcEventDialog>("visitor " + event.text("id"));
        }
        NpcEventLogic::reset();
    }

    void tales() {
        Random random(7);
        for (const EventLogic::Event& event : EventLogic::all_events()) show<EventDialog>("event " + event.id, event.id, random);
    }

    void tips() {
        auto& layer = main_->add<Layer>(90);
        auto& panel = layer.add<TipPanel>();
        for (const TipLogic::Tip& tip : TipLogic::all_tips()) {
            TipPages pages;
            pages.merge({{TipLogic::Page::Tip, tip.id}});
            panel.show_page(pages, "hub", {});
            const float width = stage_.size().x - 20;
            panel.rect({10, 60, width, panel.fit(width)});
            read("tip " + tip.id);
        }
        layer.free();
    }

    // Every entry of every wheel of the home system explains itself in turn.
    void wheels() {
        main_->show_screen("system", false);
        robot_.seconds(1);
        auto* screen = dynamic_cast<SystemScreen*>(main_->screen("system"));
        const int64_t bodies = int64_t(SystemGen::ensure(screen->system()).list("bodies").size());
        for (int64_t body = 0; body < bodies; ++body) {
            screen->select(body);
            robot_.seconds(0.5);
            send_visitors_away();
            turn(fmt("wheel of world %d", body));
        }
    }

    void turn(const Text& name) {
        auto* wheel = robot_.find<PlanetRadial>();
        if (!wheel || !wheel->is_open()) return;
        for (const Text& id : wheel->item_ids()) {
            wheel->focus_on(id);
            look(name + ", " + id);
            if (id == "back" || !wheel->item(id) || wheel->item(id)->children.empty()) continue;
            wheel->activate(id);
            for (const Text& inner : wheel->item_ids()) {
                wheel->focus_on(inner);
                look(name + ", " + id + ", " + inner);
            }
            wheel->back();
        }
    }

    template <class Window, class... Arguments> void show(const Text& name, Arguments&&... arguments) {
        auto& window = main_->add<Window>(std::forward<Arguments>(arguments)...);
        read(name);
        window.free();
    }

    // On a screen of its own, and back from there as a player goes.
    template <class Open> void look_up(const Text& name, Open open) {
        open();
        look(name);
        robot_.key(Keys::Escape);
        robot_.frames(2);
    }

    // Without whoever comes by meanwhile.
    void look(const Text& name) {
        robot_.seconds(READING);
        send_visitors_away();
        note(name);
    }

    void read(const Text& name) {
        robot_.seconds(READING);
        note(name);
    }

    void note(const Text& name) {
        for (const Text& finding : unreadable_texts_to_the_end(stage_)) found_ = found_ + name_ + ", " + name + ": " + finding + "\n";
    }
};

class WindowsWalk : public testing::TestWithParam<int> {};

}


TEST_P(WindowsWalk, EveryTextCanBeRead) {
    if (GetParam() >= samples(3, std::size(VIEWS))) GTEST_SKIP();
    walk::LateGame game;
    const Text found = Tour(VIEWS[GetParam()]).findings();
    EXPECT_TRUE(found.empty()) << found.c_str();
}

INSTANTIATE_TEST_SUITE_P(Views, WindowsWalk, testing::Range(0, int(std::size(VIEWS))));
