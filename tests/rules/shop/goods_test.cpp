// The bag and the shop: what goods bring, what they cost, and that nothing is given or paid twice.
#include "base/translate.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/shop/ShopLogic.h"
#include "rules/vessa/SkinLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "tests/playing.h"

using ShopLogic::Pay;

namespace {

struct Shop : Playing {
    static double change(const char* resource, const std::function<void()>& act) {
        const double before = Sim::get_resource(resource);
        act();
        return Sim::get_resource(resource) - before;
    }
};

}


TEST_F(Shop, APackIsOpenedOnceAlsoByWhoeverHearsOfIt) {
    ShopLogic::add_item("pack_settler");
    const Owner listener;
    Sim::resources_changed.connect(&listener, [](const Record&) { ShopLogic::use("pack_settler"); });

    EXPECT_EQ(change("metal", [] { EXPECT_TRUE(ShopLogic::use("pack_settler")); }), 150);
    EXPECT_EQ(ShopLogic::inventory(), (Record{{"skip_build_15m", 2}, {"skip_build_1h", 1}, {"shield_planet_8h", 1}}));
    EXPECT_EQ(ShopLogic::check_use("pack_settler"), "none");
}

TEST_F(Shop, ATapDripsExactlyWhatItPromisesHoweverOftenOneLooks) {
    for (const char* id : {"plasma_drip_8h", "plasma_drip_24h"}) ShopLogic::add_item(id);
    const double dripped = change("plasma", [] {
        ShopLogic::use("plasma_drip_8h");
        Clock::skip(3600);
        ShopLogic::advance();
        ShopLogic::use("plasma_drip_24h");
        for (int i = 0; i < 40; ++i) {
            Clock::skip(3600);
            ShopLogic::advance();
        }
    });
    EXPECT_NEAR(dripped, 0.3 * 60 + 0.5 * 60 * 31, 0.5) << "the faster one sets the pace for the time of both";
}

TEST_F(Shop, WhatIsBought) {
    EXPECT_EQ(ShopLogic::buy("haste_1h", Pay::DarkMatter), "funds");
    EXPECT_EQ(ShopLogic::buy("haste_1h", Pay::Resources), "no_price");
    EXPECT_EQ(ShopLogic::buy("no such thing", Pay::DarkMatter), "unknown");

    Sim::add_resource("dark_matter", 200);
    Sim::add_resource("energy", 9000);
    EXPECT_EQ(change("dark_matter", [] { ShopLogic::buy("haste_1h", Pay::DarkMatter); }), -18);
    EXPECT_EQ(ShopLogic::owned("haste_1h"), 1);

    for (const char* answer : {"", "", "limit"}) EXPECT_EQ(ShopLogic::buy("skip_research_15m", Pay::Resources), answer);
    EXPECT_EQ(ShopLogic::buy("pack_week_off", Pay::DarkMatter), "") << "just within the day's limit";
    EXPECT_EQ(ShopLogic::buy("plasma_flask", Pay::DarkMatter), "dm_cap");
    EXPECT_EQ(ShopLogic::buy("skip_build_1h", Pay::DarkMatter), "") << "time does not count";

    EXPECT_EQ(ShopLogic::buy("slot_build", Pay::DarkMatter), "");
    EXPECT_EQ(ShopLogic::colony_slots_bonus(), 1);
    EXPECT_EQ(change("dark_matter", [] { EXPECT_EQ(ShopLogic::buy("slot_build", Pay::DarkMatter), "owned"); }), 0);

    wall::pretend(1.9e9 + 86400);
    EXPECT_EQ(ShopLogic::buy("plasma_flask", Pay::DarkMatter), "");
    EXPECT_EQ(ShopLogic::buy("skip_research_15m", Pay::Resources), "");
    EXPECT_EQ(ShopLogic::buy("skip_research_15m", Pay::DarkMatter), "");
    EXPECT_EQ(ShopLogic::buy("skip_research_15m", Pay::DarkMatter), "limit") << "two a day, however they are paid for";
}

TEST_F(Shop, ALoadBringsWhatItsPriceSays) {
    settle(0, "b_earthlike", {"mine:5", "mine:5", "depot:5", "power_solar:5", "power_solar:5", "power_solar:5"}, 5).key();
    Sim::add_resource("dark_matter", 200);
    hold("energy", 900);
    double last = 0;
    for (const Pay pay : {Pay::Resources, Pay::DarkMatter}) {
        const Text load = ShopLogic::bought("load_metal", pay);
        const double said = ShopLogic::gains(load).resources.real("metal");
        EXPECT_EQ(ShopLogic::buy("load_metal", pay), "");
        EXPECT_EQ(change("metal", [&] { EXPECT_TRUE(ShopLogic::use(load)); }), said);
        EXPECT_GT(said, last);
        last = said;
    }
}

TEST_F(Shop, CoatsAreSoldOnceHereOrInTheWardrobe) {
    Sim::add_resource("dark_matter", 300);
    EXPECT_EQ(ShopLogic::buy("skin_forge", Pay::DarkMatter), "unknown") << "every Vessa has it";
    EXPECT_EQ(change("dark_matter", [] { EXPECT_EQ(ShopLogic::buy("skin_linen", Pay::DarkMatter), ""); }), -90);
    EXPECT_TRUE(SkinLogic::apply("vessa", "linen"));
    EXPECT_EQ(ShopLogic::buy("skin_linen", Pay::DarkMatter), "owned");

    EXPECT_TRUE(SkinLogic::buy("vessa", "slate"));
    EXPECT_EQ(ShopLogic::buy("skin_slate", Pay::DarkMatter), "owned");
}

TEST_F(Shop, TheDailyFindGrowsDayByDayAndStartsAnewAfterAGap) {
    for (const int day : {0, 1, 3}) {
        wall::pretend(1.9e9 + 86400 * day);
        EXPECT_EQ(ShopLogic::daily_streak(), day == 1 ? 2 : 1);
        const Reward found = ShopLogic::claim_daily();
        EXPECT_EQ(found.resources.real("dark_matter"), 2);
        EXPECT_EQ(found.items.whole("pack_plate"), day == 1 ? 0 : 1);
        EXPECT_TRUE(ShopLogic::claim_daily().empty()) << "once a day";
    }
    EXPECT_EQ(Sim::get_resource("dark_matter"), 6);
}

TEST_F(Shop, OneDayBringsEverybodyTheSameFind) {
    const Reward mine = ShopLogic::claim_daily();
    EXPECT_EQ(mine.resources.whole("metal") % 10, 0);
    Sim::new_game(8);
    EXPECT_EQ(ShopLogic::claim_daily(), mine);
}

// She is two hours from being set up at a world; a slip of the finger must not cost them.
TEST_F(Shop, ALeapThatLeadsNowhereLeavesADeploymentAlone) {
    ShopLogic::add_item("tp_orbit", 3);
    Record here = SystemGen::ensure(0);
    here.set("scanned", false);
    for (Record body : here.list("bodies")) body.set("scanned", false);
    std::vector<int64_t> worlds;
    for (int64_t i = 0; i < int64_t(here.list("bodies").size()); ++i)
        if (here.list("bodies").at(i).record().text("kind") != "belt") worlds.push_back(i);
    for (int i : {0, 1}) here.list("bodies").at(worlds[size_t(i)]).record().set("scanned", true);

    ASSERT_TRUE(ShopLogic::use("tp_orbit", {.body = worlds[0]}));
    ASSERT_TRUE(VessaOrbit::is_deploying_at({0, worlds[0]}));
    const int64_t task = VessaOrbit::now().task;
    for (auto [world, answer] : {std::pair{worlds[0], "same"}, {worlds[2], "not_scanned"}}) {
        EXPECT_EQ(ShopLogic::check_use("tp_orbit", {.body = world}), answer);
        EXPECT_FALSE(ShopLogic::use("tp_orbit", {.body = world}));
    }
    EXPECT_EQ(VessaOrbit::now().task, task);
    EXPECT_EQ(ShopLogic::owned("tp_orbit"), 2);
    EXPECT_TRUE(ShopLogic::use("tp_orbit", {.body = worlds[1]}));
    EXPECT_TRUE(VessaOrbit::is_deploying_at({0, worlds[1]}));
}

TEST_F(Shop, TheWayHomeLeadsHomeAlsoFromHalfway) {
    ShopLogic::add_item("tp_recall", 2);
    EXPECT_EQ(ShopLogic::check_use("tp_recall"), "already_home");

    for (const char* kind : {"travel", "travel_galaxy"}) {
        Sim::state().record("galaxy").set("current_system", 5);
        Clock::start_task(kind, 9000, {{"from", 5}, {"to", 8}});
        EXPECT_TRUE(ShopLogic::use("tp_recall"));
        EXPECT_FALSE(GalaxyLogic::is_traveling()) << kind;
        EXPECT_EQ(GalaxyLogic::current_index(), 0);
    }
}

TEST_F(Shop, TasksBelongToAGroupByNameKindOrPrefix) {
    const Record known = ShopLogic::catalogue()();
    const Record fleet = {{"kinds", List::of("repair")}, {"prefixes", List::of("ship_")}}, build = {{"kinds", List::of("ship_yard")}};
    ShopLogic::catalogue().replace({{"task_groups", Record{{"fleet", fleet}, {"build", build}}}});
    struct { const char *kind, *group; } cases[] = {
        {"fleet", "fleet"}, {"repair", "fleet"}, {"ship_two", "fleet"}, {"ship_yard", "build"}, {"nap", ""}};
    for (const auto& [kind, group] : cases) EXPECT_EQ(ShopLogic::group_of(kind), group) << kind;
    EXPECT_EQ(ShopLogic::capped_most(), 30) << "a catalogue that doesn't say otherwise";
    ShopLogic::catalogue().replace(known);
}

TEST_F(Shop, WorkInHandIsToldApartByWhatItIsAbout) {
    struct { const char* kind; Record payload; Text name; } cases[] = {
        {"material_craft", {{"material", "composite"}}, tr("mat.composite")},
        {"space_build", {{"id", "sp_defense"}}, tr("space.st.sp_defense.name")},
        {"moon_build", {{"key", Place{0, 0}.key()}, {"id", "moon_depot"}}, tr("moon.b.moon_depot.name")},
        {"survey_deep", {{"key", Place{0, 0}.key()}}, SystemGen::body({0, 0}).name()},
        {"star_arc", {{"system", 0}}, {}}};
    for (const auto& [kind, payload, name] : cases)
        EXPECT_EQ(ShopLogic::subject_of(Clock::start_task(kind, 60, payload)), name) << kind;
}
