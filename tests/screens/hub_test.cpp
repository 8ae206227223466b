// The headquarters and the stores as a player uses them, without a display.
#include "base/catalogue.h"
#include "base/text.h"
#include "kit/Navigator.h"
#include "kit/widgets/NeonButton.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Loc.h"
#include "rules/core/Orders.h"
#include "rules/daily/DailyLogic.h"
#include "rules/daily/DailyWay.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/story/StoryLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/body/BodyGlobe.h"
#include "screens/economy/MaterialsTable.h"
#include "screens/economy/StoragePanel.h"
#include "screens/factions/FactionDeals.h"
#include "screens/hub/Dashboard.h"
#include "screens/hub/HubScreen.h"
#include "screens/journal/FindSheet.h"
#include "screens/journal/JournalPanel.h"
#include "tests/pages/text_walk.h"
#include "tests/rules/space/home_game.h"
#include "tests/watching.h"

namespace {

class Headquarters : public Watching {
protected:
    Headquarters() {
        Sim::add_resource("energy", 1000);
        hub = &stage.root().add<HubScreen>();
        hub->cover();
        hub->show_section("dash", false);
        robot.frames(5);
    }

    HubScreen* hub = nullptr;
};

}


TEST_F(Headquarters, SectionsAndTheWayBack) {
    ASSERT_TRUE(robot.press("Power"));
    EXPECT_EQ(hub->current_section(), "power");
    robot.frames(5);
    ASSERT_TRUE(robot.press("Back"));
    EXPECT_EQ(hub->current_section(), "dash");

    hub->show_section("no such room");
    EXPECT_EQ(hub->current_section(), "dash");
}

TEST_F(Headquarters, ALinkToADealShowsItFirstAndInSight) {
    Sim::state().record("galaxy").set("current_system", 2);
    const std::pair<Text, Text> offers[] = {
        {"faction_trade", "cyb_traders"}, {"hire_mercs", "pirate_khorr"}, {"truce", "pirate_khorr"}, {"hostile_op", "cyb_guardians"},
        {"pirates_killed", "pirate_khorr"}};
    for (const auto& offer : offers) {
        stage.resize(stage.size().x == 844 ? Vec2{1280, 800} : Vec2{844, 320});
        robot.seconds(1);
        hub->open_card("deal", offer.first);
        robot.seconds(0.5);
        auto* deal = hub->find("Faction " + offer.second)->find<Button>("Deal");
        ASSERT_TRUE(deal);
        EXPECT_FALSE(deal->rect_on_screen().empty()) << offer.first.view();
        const Text title = deal->parent()->find<Label>()->text();
        const std::vector<FactionDeals::Deal> all = FactionDeals::with(2, FactionLogic::present(2, offer.second));
        EXPECT_TRUE(std::any_of(all.begin(), all.end(), [&](const FactionDeals::Deal& one) {
            return text::has(one.tasks, offer.first) && one.title == title;
        })) << title.view();
    }
}

TEST_F(Headquarters, ALinkToADealLeadsToAStarWhereItIsOffered) {
    struct Ways : Navigator {
        void show_screen(const Text& name, bool) override { shown = name; }
        Text shown;
    } ways;
    hub->open_card("deal", "faction_trade");
    EXPECT_EQ(ways.shown, "") << "nobody knows of one yet";
    for (int64_t star : {6, 2}) GalaxyLogic::make_known(star);
    hub->open_card("deal", "faction_trade");
    EXPECT_EQ(ways.shown, "galaxy");
    EXPECT_EQ(FactionDeals::star_for("faction_trade"), 2) << "the nearer one";
}

TEST_F(Headquarters, OnPhonesTheOtherSectionsWaitBehindAButton) {
    stage.resize({390, 844});
    robot.seconds(1);
    EXPECT_FALSE(robot.find("journal"));
    ASSERT_TRUE(robot.press("More"));
    robot.seconds(0.5);
    EXPECT_TRUE(robot.find("journal"));
    ASSERT_TRUE(robot.press("Show less"));
    robot.seconds(0.5);
    EXPECT_FALSE(robot.find("journal"));
}

TEST_F(Headquarters, ATurnedPhoneShowsWhatWasOpen) {
    SystemLogic::debug_mark_scanned(0);
    stage.resize({390, 844});
    hub->show_section("journal");
    robot.seconds(1);
    hub->find<JournalPanel>()->select_category("planets");
    robot.seconds(1);
    Node* card = hub->find<FindCard>();
    ASSERT_TRUE(card && card->find<BodyGlobe>());
    const Text open = card->name();
    ASSERT_TRUE(robot.press(*card->find<BodyGlobe>()->parent()));
    robot.frames(5);
    EXPECT_EQ(stage.count<FindSheet>(), 1) << "pressed on its picture";

    stage.resize({844, 390});
    robot.seconds(1);
    EXPECT_EQ(stage.count<FindSheet>(), 1);
    ASSERT_TRUE(robot.press("Close"));
    robot.seconds(1);
    EXPECT_TRUE(hub->find<FindCard>(open)) << "still among the planets";
}

TEST_F(Headquarters, ATurnedPhoneFoldsNothing) {
    StoryLogic::state().list("unlocked").append("c01");
    const Text factors = tr("ui.v5.power.economy") + " · " + tr("ui.power.factors");
    auto show = [this](Vec2 window, const char* section) {
        stage.resize(window);
        hub->show_section(section);
        robot.seconds(1);
    };
    show({390, 844}, "story");
    ASSERT_TRUE(robot.press("Read"));
    show({390, 844}, "power");
    ASSERT_TRUE(robot.press(factors.view()));
    show({390, 844}, "rating");
    robot.find<HubKit::Seg>()->picked("tech");

    show({844, 390}, "story");
    EXPECT_TRUE(robot.find("ChapterLegend"));
    show({844, 390}, "power");
    EXPECT_TRUE(robot.find<HubKit::ProgressRow>());
    show({844, 390}, "rating");
    EXPECT_EQ(robot.find<HubKit::Seg>()->current(), "tech");

    auto make_anew = [&] {
        hub->free();
        hub = &stage.root().add<HubScreen>();
        hub->cover();
        show({820, 1180}, "story");
    };
    make_anew();                                       // as when it is unfolded
    EXPECT_TRUE(robot.find("ChapterLegend"));
    reset_caches();                                    // as for another game
    make_anew();
    EXPECT_FALSE(robot.find("ChapterLegend"));
}

TEST_F(Headquarters, EverySectionFitsTheNarrowestPhone) {
    stage.resize({360, 740});
    for (Text task : DailyLogic::record().list("ids")) {                       // rewards stand beside buttons then
        DailyLogic::record().record("best").set(task, 5000);
        DailyLogic::claim(task);
    }
    for (const char* locale : {"es", "ru", "de"}) {
        Loc::set_locale(locale);
        stage.tell_all(Notice::Translated);
        for (Text section : hub->sections()) {
            hub->show_section(section, false);
            robot.seconds(0.5);
            EXPECT_LE(hub->find<NeonPanel>()->window_rect().right(), stage.size().x) << locale << " " << section.c_str();
        }
    }
    Loc::set_locale("en");
}

TEST_F(Headquarters, ACourseIsChosenOnceInSixHours) {
    hub->show_section("power");
    robot.seconds(1);
    ASSERT_TRUE(robot.press("Arms"));
    robot.seconds(0.5);
    EXPECT_EQ(PowerLogic::doctrine(), PowerLogic::Doctrine::Military);
    robot.seconds(1);
    robot.press("Economy");
    EXPECT_EQ(PowerLogic::doctrine(), PowerLogic::Doctrine::Military) << "the new course stays for a while";
}

TEST_F(Headquarters, CoursesAreReadOnATabletHeldUpright) {
    Loc::set_locale("de");
    stage.resize({820, 1180});
    hub->show_section("power", false);
    robot.seconds(0.5);
    for (const Text& finding : unreadable_texts(stage)) ADD_FAILURE() << finding.c_str();
    Loc::set_locale("en");
}

TEST_F(Headquarters, ATaskOfTheDayIsClaimedOnce) {
    Record today = DailyLogic::record();
    Text task = today.list("ids").at(0);
    hub->show_section("daily");
    robot.seconds(1);
    EXPECT_FALSE(robot.find("Claim")) << "nothing is done yet";

    today.record("best").set(task, 10);
    robot.seconds(2);
    ASSERT_TRUE(robot.press("Claim"));
    EXPECT_EQ(today.list("claimed"), List::of(task));
    robot.seconds(1);
    EXPECT_FALSE(robot.find("Claim"));

    today.record("best").set(today.list("ids").at(1).text(), 10);
    robot.seconds(2);
    EXPECT_TRUE(robot.find("Claim"));
    wall::advance(DailyLogic::DAY_SECONDS);
    robot.seconds(2);
    EXPECT_FALSE(robot.find("Claim")) << "yesterday's tasks are gone";
}

TEST_F(Headquarters, TheQueueShowsWhatEndsFirst) {
    for (int i = 7; i > 0; --i) Clock::start_task("colony_build", 60 * i);
    Clock::start_task("travel", 5);
    HubDash::Content queue = HubDash::queue_data();
    ASSERT_EQ(queue.lines.size(), HubDash::MAX_ROWS);
    EXPECT_EQ(queue.lines.front().right, "1:00");
    EXPECT_TRUE(queue.summary.view().find('7') != std::string_view::npos) << "all are counted: " << queue.summary.c_str();
    EXPECT_EQ(HubDash::fleet_data().lines.front().to.screen, "system");

    auto* dash = robot.find<Dashboard>();
    dash->tick();
    EXPECT_EQ(robot.find<DashBox>()->lines_shown(), 6);
}

TEST_F(Headquarters, KnowWhatEachKindOfWorkIsAndWhereItGoesOn) {
    const auto line_of = [](const Text& kind, const Record& order = {}) {
        const Clock::Task task = Clock::start_task(kind, 60, order);
        const HubDash::Content queue = HubDash::queue_data(), fleet = HubDash::fleet_data();
        Clock::cancel_task(task.id());
        return queue.lines.empty() ? fleet.lines.front() : queue.lines.front();
    };
    const HubDash::Line unknown = line_of("unheard of");
    for (Text kind : Orders::kinds()) {
        const HubDash::Line line = line_of(kind);
        EXPECT_FALSE(line.text == unknown.text && line.to == unknown.to) << kind.c_str();
    }

    EXPECT_EQ(line_of("fleet_repair", {{"ship", "scout"}}).text, "Match · Under repair");

    const Place world{0, 1};
    const Record studied{{"key", world.key()}}, eaten{{"system", world.system}, {"body", world.body}};
    for (const HubDash::Line& line : {line_of("natives_study", studied), line_of("devour", eaten)}) {
        EXPECT_TRUE(text::starts(line.text, SystemGen::body(world).name() + " · ")) << line.text.c_str();
        EXPECT_EQ(line.to, (Destination{"system", "body", world.key()}));
    }

    const Place star{3, -1}, dock{3, 1};               // the Vessa is elsewhere
    EXPECT_EQ(line_of("star_arc", {{"system", star.system}}).to, (Destination{"system", "body", star.key()}));
    EXPECT_EQ(line_of("space_build", {{"system", dock.system}, {"body", dock.body}}).to, (Destination{"system", "body", dock.key()}));
    EXPECT_EQ(line_of("scout_flight", {{"system", dock.system}, {"body", dock.body}}).to, (Destination{"system", "body", dock.key()}));
    EXPECT_EQ(line_of("planet_capture", {{"system", dock.system}, {"index", dock.body}}).to, (Destination{"system", "body", dock.key()}));
    EXPECT_EQ(line_of("biocode_research").to, (Destination{"research", "section", "biocode"}));
    EXPECT_EQ(line_of("vessa_deploy", {{"vessa", "v2"}, {"system", 3}, {"body", 1}}).to, (Destination{"ship", "vessa", "v2"}));
}

TEST_F(Headquarters, ScoutsWhoLookAtALairAreOut) {
    ASSERT_EQ(ReconLogic::send("lair:" + PirateLogic::lairs().at(0).id, 2).whole("n"), 2);
    EXPECT_EQ(HubDash::fleet_data().lines.back().text, "Vessa’s scouts 3, out 2");
}

TEST_F(Headquarters, AFoldedBoxStaysFolded) {
    ASSERT_TRUE(robot.press("Goals"));
    EXPECT_TRUE(DashBox::is_collapsed("goals"));
    ASSERT_TRUE(robot.press("Goals"));
    EXPECT_FALSE(DashBox::is_collapsed("goals"));
}

TEST_F(Headquarters, StoresOpenOnceAndCloseByKey) {
    StoragePanel& panel = StoragePanel::open(stage.root());
    panel.expand("water");
    robot.seconds(0.5);
    EXPECT_EQ(&StoragePanel::open(stage.root()), &panel);
    int closings = 0;
    panel.closed.connect([&] { ++closings; });
    robot.key(Keys::Escape);
    robot.seconds(0.5);
    EXPECT_EQ(closings, 1);
    EXPECT_FALSE(robot.find<StoragePanel>());
}

TEST_F(Headquarters, AnAlloyIsCraftedFromTheTable) {
    Text alloy;
    for (const MaterialsLogic::Material& material : MaterialsLogic::of_group("composite")) alloy = material.id;
    for (auto [id, amount] : MaterialsLogic::def(alloy).recipe) Sim::add_resource(id, 2 * amount.real());
    for (const ResearchLogic::Tech& tech : ResearchLogic::techs()) ResearchLogic::complete(tech.id);
    hub->free();
    stage.root().add<MaterialsTable>().cover();
    robot.seconds(1);
    ASSERT_TRUE(robot.press("Workshop"));
    robot.seconds(1);
    for (const MaterialsLogic::Material& material : MaterialsLogic::all())
        EXPECT_EQ(bool(robot.find("Card " + material.id)), material.is_craftable()) << material.id.view();
    auto* craft = robot.find<NeonButton>("Craft " + alloy);
    ASSERT_TRUE(craft);
    craft->press();
    EXPECT_EQ(MaterialsLogic::pending_task(alloy).record("payload").whole("n"), 1);
    robot.seconds(1);
    EXPECT_FALSE(robot.find<NeonButton>("Craft " + alloy)) << "one order at a time";
}

TEST_F(Headquarters, TheRailIsDraggedAlsoFromItsItems) {
    hub->free();
    auto& rail = stage.root().add<HubNavScroll>();
    rail.scrolling(Scrolling::Off, Scrolling::WithoutBar).rect({0, 0, 200, 200});
    auto& items = rail.add<Column>();
    int presses = 0;
    for (int i = 0; i < 10; ++i) items.add<HubKit::Tile>().min_size(200, 60).pressed.connect([&] { ++presses; });
    robot.frames(3);

    robot.drag({100, 150}, {100, 146});
    EXPECT_EQ(presses, 1) << "a hand that trembles still presses";
    EXPECT_EQ(rail.value().y, 0);

    robot.drag({100, 150}, {100, 50});
    EXPECT_EQ(presses, 1) << "a drag presses nothing";
    float dragged = rail.value().y;
    EXPECT_GE(dragged, 90);
    robot.seconds(0.5);
    EXPECT_GT(rail.value().y, dragged) << "it was thrown";
}

TEST(HubDash, TimeLeft) {
    struct { double seconds; const char* end; } cases[] = {
        {0, "0:00"}, {59.2, "1:00"}, {-5, "0:00"}, {86525, " 0:02:05"}, {90061, " 1:01:01"}};
    for (auto& c : cases) EXPECT_TRUE(text::ends(HubDash::fmt_left(c.seconds), c.end)) << HubDash::fmt_left(c.seconds).c_str();
}


using DailyWays = HomeGame;

TEST_F(DailyWays, LeadToAColonyWithRoom) {
    const Place full = colony({}), roomy = colony({});
    Record cells = ColonyLogic::get_colony(full).record("cells");
    for (int64_t i = 0; i < 100; ++i)
        if (const Cell cell{i % 10, i / 10}; ColonyLogic::in_grid(cell) && !cells.has(cell.key()))
            cells.set(cell.key(), Record{{"module", "mine"}, {"level", 1}, {"legacy_fp", true}});
    Sim::state_changed("colonies");
    EXPECT_TRUE(text::starts(DailyWay::of({.kind = "build_new"}).id, roomy.key() + "/"));
}

TEST_F(DailyWays, LeadToWhatMakesPlasma) {
    colony({});
    EXPECT_NE(DailyWay::of({.kind = "plasma"}), Destination{"colony"});
    colony({"plasma_condenser"});
    EXPECT_EQ(DailyWay::of({.kind = "plasma"}).card, "cell") << "it can do more";
}

TEST_F(DailyWays, TakeTheVessaToAWorldThatSheKnows) {
    SystemLogic::debug_mark_scanned(0);
    EXPECT_EQ(DailyWay::of({.kind = "vessa_orbit"}), (Destination{"system", "orbit", "0:0"})) << "she knows none";
    VessaOrbit::state().list("deployed_bodies").append("0:3");
    EXPECT_EQ(DailyWay::of({.kind = "vessa_orbit"}), (Destination{"system", "orbit", "0:3"}));
}

TEST_F(DailyWays, LeadAwayFromTheListOfTasks) {
    for (const DailyLogic::Template& task : DailyLogic::templates())
        EXPECT_NE(DailyWay::of({.kind = task.kind}).id, "daily") << task.id.c_str();
}
