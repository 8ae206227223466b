// The home screen as a player uses it, without a display: from the first scan to the first colony.
#include "base/text.h"
#include "base/translate.h"
#include "kit/Cascades.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonDialog.h"
#include "rules/battle/BattleLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/NexusLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/planetary_ops/Deployment.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/research/ResearchLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/fleet/BattleReport.h"
#include "screens/pirates/LairReport.h"
#include "screens/pirates/PiratePanel.h"
#include "screens/planetary_ops/OperationOverlay.h"
#include "screens/system/SystemScreen.h"
#include "screens/system/cards/BodyCard.h"
#include "screens/system/cards/LevelCard.h"
#include "screens/system/cards/SurveyReport.h"
#include "screens/system/map/MapScene.h"
#include "screens/system/marks/BattleBox.h"
#include "screens/system/marks/LairMarker.h"
#include "screens/system/marks/MegaMarker.h"
#include "screens/system/wheel/ObjectWheel.h"
#include "tests/pages/text_walk.h"
#include "tests/watching.h"

namespace {

class SystemView : public Watching {
protected:
    SystemView() {
        screen = &stage.root().add<SystemScreen>();
        screen->cover();
        map = screen->find<SystemMap>();
        wheel = screen->find<PlanetRadial>();
        robot.frames(3);
    }

    void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
        robot.seconds(0.5);
    }
    void tap(int64_t body) {
        wall::advance(1);                              // no double tap
        robot.press(map->body_screen(body).at);
        robot.seconds(0.5);
    }
    void fly_to(int64_t body) {
        if (screen->selected() != body) tap(body);
        ASSERT_TRUE(wheel->activate("orbit"));
        ASSERT_TRUE(VessaOrbit::is_moving());
        while (VessaOrbit::is_moving()) pass(VessaOrbit::remaining_seconds() + 1);
        EXPECT_TRUE(VessaOrbit::is_orbiting({0, body}));
    }
    bool names_avoid(const Rect& place) const {
        const std::vector<Rect>& taken = map->scene().marks;
        return place.h > 0 && std::any_of(taken.begin(), taken.end(), [&](const Rect& mark) { return mark.has(place); });
    }
    int64_t free_world() const {
        for (int64_t i = 0; i < int64_t(map->bodies().size()); ++i) {
            Text refusal = ColonyLogic::check_surface_found({0, i}, true);
            if (refusal.empty() || refusal == "need_orbit") return i;
        }
        return -1;
    }

    SystemScreen* screen = nullptr;
    SystemMap* map = nullptr;
    PlanetRadial* wheel = nullptr;
};

}


TEST_F(SystemView, ALinkShowsHowTheDevourerGrows) {
    SystemLogic::debug_mark_scanned(0);
    FleetLogic::add_ships("devourer_1");
    screen->open_card("devourer", "0:0");
    robot.seconds(1);
    const auto* grow = screen->find<NeonButton>("Evolve");
    ASSERT_TRUE(grow && grow->visible_in_tree());
    const Rect sight = screen->find<BodyCard>()->window_rect();
    EXPECT_GE(grow->window_rect().y, sight.y);
    EXPECT_LE(grow->window_rect().bottom(), sight.bottom());
}

TEST_F(SystemView, FromTheFirstScanToAColony) {
    ASSERT_TRUE(robot.press("Scan"));
    EXPECT_FALSE(robot.find<NeonButton>("Scan")->enabled());
    pass(60);
    ASSERT_TRUE(SystemLogic::is_scanned(0));
    EXPECT_FALSE(robot.find<NeonButton>("Scan"));

    int64_t world = free_world();
    ASSERT_GE(world, 0);
    fly_to(world);
    ASSERT_TRUE(wheel->is_open());
    for (auto [id, amount] : CaptureLogic::capture_cost()) Sim::add_resource(id, amount.real());
    ASSERT_TRUE(wheel->activate("base")) << wheel->item("base")->sub.view();
    EXPECT_FALSE(ColonyLogic::get_colony(Place{0, world}).empty());
}

TEST_F(SystemView, AWorldTellsWhichShipIsThere) {
    SystemLogic::debug_mark_scanned(0);
    const Record sister{{"id", "k2"}, {"type", "vessa_granary"}, {"state", "orbit"}, {"home_system", 0}, {"body", 0}};
    VessaFleetLogic::fleet().record("vessas").set("k2", sister);
    VessaFleetLogic::fleet().list("order").append("k2");
    screen->select(0);
    robot.seconds(0.5);
    EXPECT_EQ(wheel->item("orbit")->title, tr("vessa.type.vessa_granary"));
}

TEST_F(SystemView, WheelAndCardTakeTurns) {
    SystemLogic::debug_mark_scanned(0);
    auto* card = screen->find<BodyCard>();
    tap(1);
    EXPECT_TRUE(wheel->is_open());
    EXPECT_FALSE(card->visible());
    tap(1);
    EXPECT_FALSE(wheel->is_open());
    EXPECT_TRUE(card->visible());
    tap(1);
    wheel->activate("details");
    robot.seconds(0.5);
    EXPECT_TRUE(card->visible());
    screen->select(-1);
    EXPECT_FALSE(card->visible());
}

TEST_F(SystemView, TheChipOfTheMachinesLeadsToThemAlsoBeforeTheyCome) {
    struct Ways : Navigator {
        void show_screen(const Text& name, bool) override { shown = name; }
        Text shown;
    } ways;
    FleetLogic::add_ships("heavy_2", 20);
    CyberLogic::advance();
    pass(1);
    ASSERT_TRUE(robot.press("Waves"));
    EXPECT_EQ(ways.shown, "hub");
}

TEST_F(SystemView, ACardHidesNeitherItsWorldNorItsButton) {
    SystemLogic::debug_mark_scanned(0);
    for (Vec2 window : {Vec2{1100, 540}, Vec2{585, 820}}) {
        stage.resize(window);
        for (int64_t body = 0; body < int64_t(map->bodies().size()); ++body) {
            if (map->bodies().at(body).kind() != BodyKind::Planet) continue;
            screen->select(body);
            wheel->activate("details");
            robot.seconds(3);
            auto* card = screen->find<BodyCard>();
            ASSERT_TRUE(card->visible());
            EXPECT_FALSE(card->rect().has(map->body_screen(body).at)) << body << " in " << window.x;
            EXPECT_LE(screen->find("Look")->window_rect().bottom(), screen->height()) << body << " in " << window.x;
        }
    }
}

TEST_F(SystemView, ShowsWhatOtherScreensAskFor) {
    screen->open_card("body", "3:1");
    pass(1);
    EXPECT_EQ(screen->system(), 3);
    EXPECT_EQ(screen->selected(), 1);
    screen->hide();
    robot.frames(2);
    screen->show();
    robot.frames(2);
    EXPECT_EQ(screen->system(), 0) << "the way back is free";

    screen->open_card("scan", "0");
    pass(1);
    EXPECT_FALSE(SystemLogic::active_scan(0).empty());

    pass(60);
    screen->open_card("deep", fmt("0:%d", free_world()));
    pass(1);
    EXPECT_EQ(wheel->focus_id(), "deep") << "the very order that was asked for";
}

TEST_F(SystemView, TheVessaLeavesNoLandingUnasked) {
    SystemLogic::debug_mark_scanned(0);
    const int64_t first = free_world();
    VessaOrbit::place({0, first});
    ASSERT_TRUE(CaptureLogic::settle({0, first}));     // the first colony stands at once
    const int64_t second = free_world();
    VessaOrbit::place({0, second});
    ASSERT_TRUE(CaptureLogic::settle({0, second}));
    screen->open_card("body", Place{0, first}.key());
    robot.seconds(0.5);
    ASSERT_TRUE(wheel->activate("orbit"));
    EXPECT_FALSE(VessaOrbit::is_moving());
    ASSERT_TRUE(robot.find<NeonDialog>());
    robot.find<NeonDialog>()->close("ok");
    EXPECT_TRUE(VessaOrbit::is_moving());
}

TEST_F(SystemView, StarAndVessaHaveWheelsOfTheirOwn) {
    SystemLogic::debug_mark_scanned(0);
    tap(1);
    auto* objects = screen->find<ObjectWheel>();
    auto* wheel_of_things = objects->find<PlanetRadial>();
    ASSERT_TRUE(objects->tap(map->vessa_screen().at));
    EXPECT_FALSE(wheel->is_open()) << "one wheel at a time";
    EXPECT_EQ(screen->selected(), -1);
    ASSERT_TRUE(wheel_of_things->item("orbit"));
    EXPECT_FALSE(wheel_of_things->item("orbit")->disabled) << "she may go to the world chosen last";

    for (auto [id, amount] : StarLogic::cost(0)) Sim::add_resource(id, amount.real());
    ASSERT_TRUE(objects->tap(map->star_screen().at));
    EXPECT_TRUE(wheel_of_things->item("collector"));
    map->body_selected(-1);
    EXPECT_FALSE(objects->is_open()) << "a tap beside everything closes it";
    ASSERT_TRUE(objects->tap(map->star_screen().at));
    screen->select(1);
    EXPECT_FALSE(objects->is_open());
    EXPECT_TRUE(wheel->is_open());
}

TEST_F(SystemView, ArcsAreBuiltFromTheWindowAboutTheStar) {
    ASSERT_TRUE(robot.press("collector"));
    robot.seconds(0.5);
    EXPECT_FALSE(robot.find("BuildArcs")) << "unknown to science yet";

    while (StarLogic::check_build(0) == "tech") ASSERT_TRUE(ResearchLogic::complete(ResearchLogic::legacy_next("fields")));
    for (auto [id, amount] : StarLogic::cost(0)) Sim::add_resource(id, amount.real());
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("BuildArcs"));
    pass(1);
    EXPECT_EQ(StarLogic::check_build(0), "building");
    EXPECT_FALSE(robot.find<NeonButton>("BuildArcs")->enabled());
    pass(Clock::task_remaining(Clock::task(StarLogic::arc(0).whole("pending_task"))) + 1);
    EXPECT_EQ(StarLogic::level(0), 1);
}

TEST_F(SystemView, ALaptopHasRoomForTheWaysAroundTheStar) {
    stage.resize({1366, 530});                         // what the bars and the guide leave
    robot.frames(3);
    EXPECT_TRUE(screen->find("collector")->visible_in_tree());
    stage.resize({1366, 280});
    robot.frames(3);
    EXPECT_FALSE(screen->find("collector")->visible_in_tree());
}

TEST_F(SystemView, AMoonIsSurveyedFromItsCard) {
    SystemLogic::debug_mark_scanned(0);
    int64_t moon = 0;
    while (!map->bodies().at(moon).is_moon()) ++moon;
    screen->open_card("moon", fmt("0:%d", moon));      // as links do
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("SurveyMoon"));
    pass(3600);
    EXPECT_TRUE(MoonLogic::is_surveyed({0, moon}));
    EXPECT_TRUE(robot.find<LevelCard>()) << "now it tells what can be built";
}

TEST_F(SystemView, KeysAloneAreEnough) {
    for (int i = 0; i < 30 && !robot.find<NeonButton>("Scan")->has_focus(); ++i) robot.key(Keys::Tab);
    robot.key(Keys::Enter);
    pass(60);
    ASSERT_TRUE(SystemLogic::is_scanned(0));

    robot.key(Keys::Right);
    const int64_t inner = screen->selected();
    ASSERT_GE(inner, 0);
    robot.key(Keys::Right);
    robot.key(Keys::Left);
    EXPECT_EQ(screen->selected(), inner);
    for (int i = 0; i < 8 && wheel->focus_id() != "orbit"; ++i) robot.key(Keys::Down);
    robot.key(Keys::Enter);
    EXPECT_TRUE(VessaOrbit::is_moving());

    const Vec2 before = map->vessa_screen().at;
    pass(VessaOrbit::remaining_seconds() / 2);
    EXPECT_GT(map->vessa_screen().at.distance(before), 20) << "she is seen on her way";
    robot.key(Keys::Escape);
    robot.seconds(0.5);
    EXPECT_FALSE(wheel->is_open());
}

TEST_F(SystemView, AFingerExplainsBeforeItActs) {
    SystemLogic::debug_mark_scanned(0);
    auto touch = [&](Vec2 at) {
        wall::advance(1);
        robot.touch(0, at);
        robot.lift(0);
        robot.seconds(0.5);
    };
    touch(map->body_screen(1).at);
    ASSERT_EQ(screen->selected(), 1);
    auto* orbit = wheel->find<WheelButton>("orbit");
    ASSERT_TRUE(orbit);
    touch(orbit->window_rect().center());
    EXPECT_EQ(wheel->focus_id(), "orbit");
    EXPECT_FALSE(VessaOrbit::is_moving());
    touch(orbit->window_rect().center());
    EXPECT_TRUE(VessaOrbit::is_moving());
}

TEST_F(SystemView, TheFirstScanLeadsToAHome) {
    ASSERT_TRUE(robot.press("Scan"));
    pass(60);
    pass(1);
    ASSERT_GE(screen->selected(), 0);
    EXPECT_TRUE(ColonyLogic::is_habitable(map->bodies().at(screen->selected()).id()));
    EXPECT_EQ(wheel->focus_id(), "orbit") << "the next step is explained at once";
    ASSERT_TRUE(wheel->order_on_offer());
    EXPECT_TRUE(UiKit::is_cta(*wheel->order_on_offer()));
}

TEST_F(SystemView, AWorldIsChosenByItsName) {
    SystemLogic::debug_mark_scanned(0);
    pass(1);
    const int64_t world = free_world();
    screen->select(-1);                                // no name is read through an open wheel
    robot.seconds(1);
    const MapSpot spot = map->body_screen(world);
    robot.press(spot.at + Vec2{spot.radius + 40, 0});
    robot.frames(2);
    EXPECT_EQ(screen->selected(), world);
}

TEST_F(SystemView, LeadsToTheGroundOfASettledWorld) {
    EXPECT_FALSE(robot.find<NeonButton>("Surface")) << "nobody has looked yet";
    SystemLogic::debug_mark_scanned(0);
    Sim::state_changed("systems");
    robot.frames(2);
    ASSERT_TRUE(robot.press("Surface"));
    robot.frames(2);
    EXPECT_EQ(screen->selected(), Worlds::available_planet(0));
    EXPECT_TRUE(robot.find<OperationOverlay>());
}

TEST_F(SystemView, ALandingThatGoesOnIsTakenUpFromTheHeadquarters) {
    SystemLogic::debug_mark_scanned(0);
    const int64_t world = Worlds::available_planet(0);
    Deployment::start(Worlds::describe({0, world}), {});
    screen->open_card("surface", fmt("0:%d", world));
    pass(1);
    robot.seconds(0.5);
    EXPECT_TRUE(robot.press("Resume operation"));
}

TEST_F(SystemView, ALairHasItsWheelAndItsWindow) {
    const int64_t system = PirateLogic::lairs().at(0).system;
    Sim::state().record("galaxy").ensure_list("known").append(system);
    screen->show_system(system);
    robot.frames(3);
    auto* objects = screen->find<ObjectWheel>();
    ASSERT_TRUE(objects->open("pirate"));
    auto* things = objects->find<PlanetRadial>();
    EXPECT_TRUE(things->item("attack")->disabled) << "the fleet is elsewhere";
    ASSERT_TRUE(things->activate("about"));
    robot.seconds(0.5);
    EXPECT_TRUE(robot.find<PiratePanel>());
    ASSERT_TRUE(robot.press("Close"));
    robot.seconds(0.5);
    EXPECT_FALSE(robot.find<PiratePanel>());
}

TEST_F(SystemView, ALairBehindAStructureCanBePressedAndSoCanTheStructure) {
    begin(50);
    constexpr int64_t SYSTEM = 77;
    MegaLogic::reveal_all();
    Sim::state().record("galaxy").ensure_list("known").append(SYSTEM);
    screen->show_system(SYSTEM);
    robot.frames(3);
    const MapSpot structure = screen->find<MegaMarker>()->mega_screen();
    ASSERT_TRUE(structure.has(screen->find<LairMarker>()->lair_screen().at)) << "this test needs another galaxy";

    auto* objects = screen->find<ObjectWheel>();
    for (auto [thing, wheel] : {std::pair{"pirate", Text("pirates")}, {"mega", Text("mega")}}) {
        ASSERT_TRUE(objects->open(thing));
        EXPECT_EQ(objects->find<PlanetRadial>()->key(), wheel);
    }
}

TEST_F(SystemView, NamesKeepClearOfAStructureAndItsName) {
    MegaLogic::reveal_all();
    screen->show_system(MegaLogic::objects().at(0).system);
    robot.frames(3);
    EXPECT_TRUE(names_avoid(screen->find<MegaMarker>()->mark()));
}

TEST_F(SystemView, ShowsAllOfItWhileTheVessaWaitsOutside) {
    for (Vec2 window : {Vec2{1600, 900}, Vec2{1100, 500}, Vec2{390, 844}, Vec2{780, 550}, Vec2{650, 400}}) {
        stage.resize(window);
        robot.frames(3);
        const Rect view = map->scene().camera.view_area(), vessa = map->scene().vessa;
        EXPECT_TRUE(view.has(vessa)) << window.x;
        EXPECT_LT(map->scene().orbits.world_radius * map->scene().camera.zoom(), std::min(view.w, view.h) / 2) << window.x;
        EXPECT_GT(map->scene().orbits.world_radius * map->scene().camera.zoom(), std::min(view.w, view.h) * 0.45f) << window.x;
    }
}

TEST_F(SystemView, AWorldIsSurveyedFromOrbitAndItsReportRead) {
    SystemLogic::debug_mark_scanned(0);
    const int64_t world = free_world();
    fly_to(world);
    for (auto [id, amount] : OrbitalSurvey::cost()) Sim::add_resource(id, amount.real());
    ASSERT_TRUE(wheel->activate("orbsurvey")) << wheel->item("orbsurvey")->sub.view();
    EXPECT_TRUE(wheel->item("orbsurvey")->progress);
    pass(OrbitalSurvey::seconds() + 1);
    ASSERT_TRUE(wheel->activate("orbsurvey_view"));
    robot.frames(3);
    EXPECT_TRUE(robot.find<SurveyReport>());
    robot.key(Keys::Escape);
    robot.seconds(0.5);
    EXPECT_FALSE(robot.find<SurveyReport>());
    EXPECT_TRUE(wheel->is_open()) << "Escape closes one thing at a time";
}

TEST_F(SystemView, MachinesAreMetFoughtAndReported) {
    SystemLogic::debug_mark_scanned(0);
    Record state = CyberLogic::section();
    state.set("armed_at", 0.0);
    state.set("next_at", Clock::base_seconds() + 600);
    pass(1);
    ASSERT_TRUE(robot.find<Chip>("Waves")) << "the next ones are announced";
    state.set("next_at", Clock::base_seconds());
    pass(1);
    const Text contact = CyberLogic::contacts().at(0).id;
    ASSERT_FALSE(contact.empty());

    FleetLogic::add_ships("heavy_2", 20);
    Sim::state().record("research").list("done").append("mil_guncraft");
    ASSERT_TRUE(robot.press("Waves"));
    robot.seconds(0.5);
    auto* things = screen->find<ObjectWheel>()->find<PlanetRadial>();
    ASSERT_TRUE(things->item("attack"));
    const Text offered = things->item("attack")->sub, strength = text::number(nearest(CyberLogic::forecast(contact).power_me));
    ASSERT_TRUE(things->activate("attack")) << offered.view();
    EXPECT_TRUE(text::has(offered, strength + ",")) << "as the question does: " << strength.view() << ", not " << offered.view();
    EXPECT_TRUE(CyberLogic::peek().record("sortie").empty()) << "nobody leaves before the player has agreed";
    ASSERT_TRUE(robot.find<NeonDialog>());
    robot.find<NeonDialog>()->close("ok");
    Record sortie = CyberLogic::peek().record("sortie");
    ASSERT_EQ(sortie.text("contact"), contact);

    pass(1);
    EXPECT_TRUE(robot.find<Chip>("Sortie")) << "the header tells when they arrive";
    pass((sortie.real("arrives_at") + sortie.real("ends_at")) / 2 - Clock::base_seconds());
    ASSERT_TRUE(robot.find<BattleBox>());
    EXPECT_TRUE(names_avoid(robot.find<BattleBox>()->rect()));
    ASSERT_TRUE(Sim::save());
    ASSERT_TRUE(Sim::load());
    robot.seconds(0.5);
    EXPECT_TRUE(robot.find<BattleBox>()) << "the fight goes on where it was";
    sortie = CyberLogic::peek().record("sortie");
    EXPECT_TRUE(sortie.record("cues").flag("contact")) << "what was heard is not heard again";
    pass(sortie.real("ends_at") - Clock::base_seconds() + 1);
    EXPECT_TRUE(robot.find<BattleReport>());
    EXPECT_TRUE(CyberLogic::peek().list("pending_reports").empty()) << "it is shown once";

    CyberLogic::section().list("pending_reports").append(BattleLogic::last().copy());
    robot.key(Keys::Escape);
    robot.seconds(1);
    EXPECT_TRUE(robot.find<BattleReport>()) << "the next one follows";
}

TEST_F(SystemView, TheNexusIsTakenNodeByNode) {
    NexusLogic::reveal_all();
    screen->show_system(NexusLogic::nexus_site().system);
    robot.frames(4);
    auto* objects = screen->find<ObjectWheel>();
    ASSERT_TRUE(objects->open("nexus:" + NexusLogic::site_nodes(NexusLogic::SITE_NEXUS).at(0).id));
    const RadialSpec* assault = objects->find<PlanetRadial>()->item("assault");
    ASSERT_TRUE(assault);
    EXPECT_TRUE(assault->disabled);
    EXPECT_EQ(assault->sub, tr("nexus.err.sealed"));
}

TEST_F(SystemView, TheReportOfAnAssaultIsShownOnce) {
    const PirateLogic::Lair lair = PirateLogic::lairs().at(0);
    Sim::state().record("galaxy").ensure_list("known").append(lair.system);
    PirateLogic::st().set("lair_replay", Record{{"id", lair.id}, {"system", lair.system}, {"started_at", -60}, {"serial", 3},
                                                {"phase", "cancelled"}, {"outcome", Record{{"ok", false}, {"error", "no_fleet"}}}});
    screen->show_system(lair.system);
    robot.seconds(1);
    ASSERT_TRUE(robot.find<LairReport>());
    robot.key(Keys::Escape);
    robot.seconds(1);
    EXPECT_FALSE(robot.find<LairReport>());
    EXPECT_TRUE(PirateLogic::replay().empty()) << "read is read";
}

TEST_F(SystemView, AWheelStaysWhereItIsWhileItIsRead) {
    SystemLogic::debug_mark_scanned(0);
    int64_t moon = int64_t(map->bodies().size()) - 1;
    while (!map->bodies().at(moon).is_moon()) --moon;
    screen->select(moon);
    robot.seconds(4);
    auto* orbit = wheel->find<WheelButton>("orbit");
    const Vec2 before = orbit->window_rect().center();
    robot.seconds(20);
    EXPECT_LT(wheel->find<WheelButton>("orbit")->window_rect().center().distance(before), 1);
}

TEST_F(SystemView, AWheelStaysWhereItOpensAndItsWorldComesThere) {
    SystemLogic::debug_mark_scanned(0);
    for (Vec2 window : {Vec2{1280, 720}, Vec2{844, 390}}) {
        stage.resize(window);
        for (int64_t body = 0; body < int64_t(map->bodies().size()); ++body) {
            if (map->bodies().at(body).is_belt()) continue;
            map->show_all(true);
            screen->select(body);
            robot.frames(6);
            const Vec2 opened = wheel->covered().at;
            robot.seconds(3);
            EXPECT_LT(wheel->covered().at.distance(opened), 3) << body << " in " << window.x;
            EXPECT_LT(wheel->covered().at.distance(map->body_screen(body).at), 30) << body << " in " << window.x;
            screen->select(-1);
        }
    }
}

// As when another screen sends the player there.
TEST_F(SystemView, AWorldChosenBeforeTheMapHasItsSizeIsSeenWithItsSystem) {
    SystemLogic::debug_mark_scanned(0);
    screen->free();
    robot.frames(2);
    auto& fresh = stage.root().add<SystemScreen>();
    fresh.cover();
    fresh.select(0);
    robot.seconds(3);
    const MapCamera& camera = fresh.find<SystemMap>()->scene().camera;
    EXPECT_NEAR(camera.zoom(), camera.start_zoom(), 0.1f * camera.start_zoom());
}

TEST_F(SystemView, AChosenWorldStaysInSightHoweverTheWindowChanges) {
    SystemLogic::debug_mark_scanned(0);
    for (int64_t body : {0, 1, 3}) {
        stage.resize({1280, 720});
        robot.seconds(1);
        screen->select(body);
        wheel->activate("details");
        for (int closer = 0; closer < 3; ++closer) map->zoom_at(map->body_screen(body).at, 1.6f);
        for (Vec2 window : {Vec2{390, 844}, Vec2{844, 390}, Vec2{1920, 1080}, Vec2{667, 375}, Vec2{1024, 600}}) {
            stage.resize(window);
            robot.seconds(1.5);
            EXPECT_TRUE(screen->area().has(map->body_screen(body).at)) << body << " in " << window.x << "×" << window.y;
        }
    }
}

// Also in the first picture after the turn: on a slow phone it stands for a while.
TEST_F(SystemView, APhoneThatIsTurnedShowsTheWheelAboutItsWorld) {
    SystemLogic::debug_mark_scanned(0);
    for (int64_t body = 0; body < int64_t(map->bodies().size()); ++body) {
        if (map->bodies().at(body).is_belt()) continue;
        screen->select(body);
        robot.seconds(3);
        for (Vec2 window : {Vec2{390, 844}, Vec2{844, 390}}) {
            stage.resize(window);
            robot.frames(1);
            for (const Text& id : wheel->item_ids())
                EXPECT_TRUE(screen->area().has(wheel->find<WheelButton>(id)->window_rect().center())) << id.view() << " of " << body;
            const Vec2 ring = wheel->covered().at;
            robot.seconds(3);
            EXPECT_LT(wheel->covered().at.distance(ring), 3) << body << " in " << window.x;
            EXPECT_LT(wheel->covered().at.distance(map->body_screen(body).at), 5) << body << " in " << window.x;
        }
    }
}

TEST_F(SystemView, NamesOfStarsBeyondItKeepApartOnPhones) {
    translations::set_locale("de");
    Sim::new_game(17);
    stage.resize({390, 844});
    robot.seconds(0.5);
    for (int farther = 0; farther < 3; ++farther) {
        map->zoom_step(0.7f);
        robot.seconds(0.5);
        for (const Text& finding : unreadable_texts(stage)) EXPECT_FALSE(text::ends(finding, " Lj")) << finding.c_str();
    }
    translations::set_locale("en");
}

TEST_F(SystemView, ALowPhoneHasRoomForAWholeWheel) {
    SystemLogic::debug_mark_scanned(0);
    stage.resize({640, 300});
    screen->anchors({0, 0, 1, 1}, 120, 165, 0, 0);     // what the bars leave
    screen->select(0);
    robot.seconds(1);
    EXPECT_FALSE(overlaps<WheelButton>());
}

TEST_F(SystemView, ASmallPhoneShowsAWheelBelowTheHeaderThatWasOpened) {
    SystemLogic::debug_mark_scanned(0);
    stage.resize({360, 450});                          // what the bars leave
    robot.frames(3);
    const Node* header = robot.find("SystemHeader");
    ASSERT_TRUE(robot.press(SystemGen::ensure(0).name().view()));
    robot.seconds(1);
    const float open = header->height();
    screen->select(1);
    robot.seconds(1);
    for (const WheelButton* button : stage.all<WheelButton>())
        EXPECT_GE(button->window_rect().y, header->window_rect().bottom()) << button->name().c_str();
    screen->select(-1);
    robot.seconds(1);
    EXPECT_GE(header->height(), open) << "as it was before";
}

TEST_F(SystemView, TheButtonsOfTheMapStandBesideTheCardAlsoWhenThePhoneWasTurnedBehindIt) {
    SystemLogic::debug_mark_scanned(0);
    for (int64_t body = 0; body < int64_t(map->bodies().size()); ++body) {
        stage.resize({667, 375});
        screen->select(body);
        wheel->activate("details");
        robot.seconds(1);
        const float beside = robot.find("+")->window_rect().x;
        stage.resize({360, 640});
        robot.seconds(1);
        screen->hide();
        stage.resize({667, 375});
        robot.frames(3);
        screen->show();
        robot.seconds(1);
        EXPECT_EQ(robot.find("+")->window_rect().x, beside) << body;
    }
}
