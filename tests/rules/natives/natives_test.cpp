#include "base/random.h"
#include "rules/core/Orders.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/missions/MissionAim.h"
#include "rules/natives/NativesLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "tests/rules/system/planets.h"
#include "tests/samples.h"

#include <map>

namespace {

using NativesLogic::Life;
using NativesLogic::Policy;

class Natives : public PlanetGame {
protected:
    ~Natives() override { NativesLogic::destroy_override = NativesLogic::uprising_override = -1; }

    // Worlds are tried until one has what is asked for.
    static int64_t world_with(const Text& kind) {
        for (;;)
            if (int64_t body = planet("b_ocean"); word_of(NativesLogic::kind({0, body})) == kind) return body;
    }
    static void rule(int64_t body, const Text& status, const Record& more = {}) {
        Record entry{
            {"v", 2}, {"status", status}, {"task", 0}, {"last_tick_at", Clock::base_seconds()}, {"result", Record()}};
        for (auto [name, value] : more) entry.set(name, value);
        NativesLogic::section().set(key(body).key(), entry);
    }
    static Text status(int64_t body) { return word_of(NativesLogic::status(key(body))); }

    // A policy from its start to its end.
    static void carry_out(int64_t body, Policy policy) {
        ASSERT_EQ(NativesLogic::check_policy({0, body}, policy), "");
        ASSERT_FALSE(NativesLogic::start_policy({0, body}, policy).empty());
        pass(NativesLogic::policy_seconds({0, body}, policy) + 1);
    }
};

}


TEST_F(Natives, LiveWhereTheSeedPutsThem) {
    std::map<Text, int> kinds;
    for (int i = 0; i < 400; ++i) ++kinds[word_of(NativesLogic::kind({0, planet("b_ocean")}))];
    Record weights = NativesLogic::data().record("weights");
    double total = 0;
    for (auto [kind, weight] : weights) total += weight.real();
    for (auto [kind, weight] : weights) EXPECT_NEAR(kinds[kind], 400 * weight.real() / total, 40) << kind.view();

    EXPECT_EQ(NativesLogic::kind({0, 0}), Life::Wild) << "the first world";
    EXPECT_EQ(NativesLogic::kind({0, planet("b_cold_jovian")}), Life::None);
    EXPECT_EQ(NativesLogic::kind({0, planet("b_ocean", {{"kind", "moon"}, {"special", "cyborg_world"}})}), Life::None);
    int64_t special = planet("b_iron", {{"special", "cyborg_world"}});
    EXPECT_EQ(NativesLogic::kind({0, special}), Life::People);
    EXPECT_EQ(NativesLogic::archetype({0, special}).id, "ninth_room");
}

TEST_F(Natives, ARuinLiesNearEveryStart) {
    for (int64_t seed = 1; seed <= samples(20, 300); ++seed) {
        Sim::new_game(seed);
        NativesLogic::kind({0, planet("b_ocean")});
        List pin = Sim::state().record("ancient").list("ruin_pin");
        ASSERT_FALSE(pin.missing());

        bool found = false;
        List systems = GalaxyGen::ensure();
        for (int64_t i = 0; i < GalaxyGen::COUNT && !found; ++i) {
            if (GalaxyGen::distance_ly(systems.at(0), systems.at(i)) >= 4) continue;
            for (int64_t body = 0; body < int64_t(SystemGen::ensure(i).list("bodies").size()); ++body)
                found = found || NativesLogic::kind({i, body}) == Life::Ruins;
        }
        EXPECT_TRUE(found) << seed;
    }
}


TEST_F(Natives, FriendshipGrowsStepByStep) {
    int64_t people = world_with("civ");
    for (const char* resource : {"titanium", "biomodule"}) hold(resource, 1000);
    EXPECT_EQ(NativesLogic::check_policy({0, people}, Policy::Alliance), "need_pact");

    double modules = Sim::get_resource("biomodule");
    carry_out(people, Policy::Collaboration);
    EXPECT_EQ(status(people), "collaboration");
    EXPECT_EQ(Sim::get_resource("biomodule"), modules + 10) << "the first friends of a world";
    carry_out(people, Policy::Protectorate);
    EXPECT_EQ(Sim::get_resource("biomodule"), modules + 10) << "once";
    EXPECT_TRUE(logged("log.natives_protectorate"));

    EXPECT_EQ(NativesLogic::check_policy({0, people}, Policy::Alliance), "need_research");
    for (auto [direction, level] : NativesLogic::policy_def(Policy::Alliance).record("research"))
        ResearchLogic::data().record("levels").set(direction, level);
    double science = Sim::get_resource("science"),
           gift = NativesLogic::policy_gift({0, people}, Policy::Alliance).real("science");
    carry_out(people, Policy::Alliance);
    EXPECT_GE(Sim::get_resource("science"), science + gift - 1e-6);
    EXPECT_EQ(NativesLogic::check_policy({0, people}, Policy::Xenocide), "allied");

    ASSERT_TRUE(NativesLogic::break_pact({0, people}));
    EXPECT_EQ(status(people), "untouched");
    EXPECT_EQ(NativesLogic::marauder(), 2);
    carry_out(people, Policy::Collaboration);
    science = Sim::get_resource("science");
    carry_out(people, Policy::Alliance);
    EXPECT_LT(Sim::get_resource("science"), science + gift) << "the gift comes once";
}

TEST_F(Natives, ViolenceIsForGood) {
    int64_t people = world_with("civ");
    EXPECT_EQ(NativesLogic::check_policy({0, people}, Policy::Annexation),
              NativesLogic::fleet_power() < NativesLogic::power_needed({0, people}) ? "weak_fleet" : "");

    rule(people, "policy_pending", {{"task", 99}, {"prev", "collaboration"}, {"pending", "annexation"}, {"violent_past", true}});
    double metal = Sim::get_resource("metal");
    Orders::reconcile();
    EXPECT_EQ(status(people), "annexed");
    EXPECT_EQ(NativesLogic::marauder(), 3) << "two, and one for the betrayal";
    EXPECT_GT(Sim::get_resource("metal"), metal);
    EXPECT_EQ(NativesLogic::check_policy({0, people}, Policy::Collaboration), "violent_past");
    EXPECT_EQ(NativesLogic::check_policy({0, people}, Policy::Annexation), "done");
}

TEST_F(Natives, XenocideMayTakeThePlanetWithItsMoons) {
    for (bool destroyed : {false, true}) {
        int64_t people = world_with("civ"), moon = planet("m_exomoon", {{"kind", "moon"}, {"parent", people}});
        NativesLogic::destroy_override = destroyed;
        rule(people, "policy_pending", {{"task", 99}, {"pending", "xenocide"}});
        Orders::reconcile();
        EXPECT_EQ(status(people), destroyed ? "destroyed" : "emptied");
        EXPECT_EQ(body(people).flag("devoured"), destroyed);
        EXPECT_EQ(body(moon).flag("devoured"), destroyed);
        EXPECT_FALSE(NativesLogic::has_living_civ({0, people}));
        EXPECT_EQ(NativesLogic::check_policy({0, people}, Policy::Collaboration), destroyed ? "destroyed" : "done");
    }
}

TEST_F(Natives, AColonyIsGivenUpWithItsWorld) {
    const int64_t people = world_with("civ"), moon = planet("m_exomoon", {{"kind", "moon"}, {"parent", people}});
    for (int64_t world : {people, moon}) settle(world, body(world).text("id"), {"depot"}, 1);
    NativesLogic::destroy_override = 1;
    rule(people, "policy_pending", {{"task", 99}, {"pending", "xenocide"}});
    const double metal = Sim::get_resource("metal");
    Orders::reconcile();
    EXPECT_TRUE(ColonyLogic::keys().empty());
    EXPECT_GT(Sim::get_resource("metal"), metal);
    EXPECT_TRUE(logged("log.renew.evacuated"));
}

TEST_F(Natives, TheNinthRoomWakesOnce) {
    int64_t room = planet("b_iron", {{"special", "cyborg_world"}});
    EXPECT_EQ(NativesLogic::check_policy({0, room}, Policy::Xenocide), "immune");
    carry_out(room, Policy::Collaboration);
    EXPECT_TRUE(Sim::state().record("flags").flag("ninth_room_awake"));
    EXPECT_EQ(Sim::state().record("research").record("levels").whole("ai"), 1);
    EXPECT_TRUE(logged("log.natives_digital_mind"));
}

TEST_F(Natives, RuinsAreStudiedOnce) {
    int64_t ruins = world_with("ruins");
    EXPECT_EQ(NativesLogic::check_study({0, world_with("civ")}), "no_ruins");
    double science = Sim::get_resource("science");
    ASSERT_FALSE(NativesLogic::start_study({0, ruins}).empty());
    EXPECT_EQ(NativesLogic::check_study({0, ruins}), "busy");
    pass(86400);
    EXPECT_EQ(status(ruins), "studied");
    EXPECT_EQ(Sim::get_resource("science"), science + 400);
    EXPECT_EQ(Sim::get_resource("ancient_knowledge"), 15);
    EXPECT_EQ(NativesLogic::check_study({0, ruins}), "done");
    EXPECT_NEAR(NativesLogic::research_discount(), 0.05, 1e-9);
}

TEST_F(Natives, ChecksNameTheFirstReason) {
    int64_t people = world_with("civ");
    EXPECT_EQ(NativesLogic::check_policy({0, 9999}, Policy::Alliance), "no_body");
    EXPECT_EQ(NativesLogic::check_break({0, people}), "no_pact");
    EXPECT_EQ(NativesLogic::check_policy({0, world_with("none")}, Policy::Alliance), "no_civ");
    hold("metal", 0);
    EXPECT_EQ(NativesLogic::check_policy({0, people}, Policy::Collaboration), "resources");
    EXPECT_TRUE(NativesLogic::start_policy({0, people}, Policy::Collaboration).empty());
    EXPECT_TRUE(NativesLogic::get_entry(key(people)).empty()) << "a refusal leaves no trace";
    body(people).set("scanned", false);
    EXPECT_EQ(NativesLogic::check_policy({0, people}, Policy::Collaboration), "not_scanned");
}


TEST_F(Natives, IncomeIsPaidByTheMinute) {
    int64_t people = world_with("civ");
    rule(people, "collaboration");
    Text resource = NativesLogic::income_resource({0, people});
    double rate = NativesLogic::policy_income({0, people}, Policy::Collaboration).real(resource),
           held = Sim::get_resource(resource);
    struct Case { double wait; int64_t minutes; };
    for (Case c : {Case{59, 0}, {2, 1}, {58, 0}, {1, 1}, {2 * 86400, 1440}}) {
        pass(c.wait);
        EXPECT_EQ(NativesLogic::advance(), c.minutes) << c.wait;
        held += rate * double(c.minutes);
        EXPECT_NEAR(Sim::get_resource(resource), held, 1e-6);
    }
}

TEST_F(Natives, IncomeGoesOnAfterTheClockWasLost) {
    rule(world_with("civ"), "collaboration", {{"last_tick_at", Clock::base_seconds() + 1e6}});
    NativesLogic::section().set("9:9", 5);             // and one entry is damaged
    EXPECT_EQ(NativesLogic::advance(), 0);
    pass(600);
    EXPECT_EQ(NativesLogic::advance(), 10);
    EXPECT_FALSE(NativesLogic::section().has("9:9"));
}

TEST_F(Natives, WhatAProtectorateTakesIsInTheBalance) {
    const double before = EnergyLogic::balance_per_min();
    rule(world_with("civ"), "protectorate");
    hold("energy", 1000);
    pass(60);
    NativesLogic::advance();
    EXPECT_LT(Sim::get_resource("energy"), 1000);
    EXPECT_NEAR(EnergyLogic::balance_per_min() - before, Sim::get_resource("energy") - 1000, 1e-6);
}

TEST_F(Natives, AProtectorateIsPaidEvenWithoutEnergy) {
    rule(world_with("civ"), "protectorate");
    hold("energy", 0);
    double science = Sim::get_resource("science");
    pass(600);
    NativesLogic::advance();
    EXPECT_EQ(Sim::get_resource("energy"), 0);
    EXPECT_GT(Sim::get_resource("science"), science);
}

TEST_F(Natives, MissionsLeadToThoseWhoHaveNoTermsYetAlsoFromOtherStars) {
    const int64_t people = world_with("civ");
    Sim::state().record("galaxy").set("current_system", 3);
    EXPECT_EQ(MissionAim::of({{"type", "natives_policy"}}), (Destination{"system", "policy", key(people).key()}));
    rule(people, "collaboration");
    EXPECT_NE(MissionAim::of({{"type", "natives_policy"}}).card, "policy");
}

// A week and more with the game closed: a week of periods is rolled, those during an uprising in vain.
TEST_F(Natives, UprisingsWhileTheGameIsClosed) {
    int64_t people = world_with("civ");
    rule(people, "annexed", {{"uprising_check_at", Clock::base_seconds()}, {"uprising_until", 0.0}});
    NativesLogic::uprising_override = 1;
    EXPECT_EQ(NativesLogic::yield_factor(key(people)), 1.5);
    double metal = Sim::get_resource("metal");
    pass(9 * 86400);
    NativesLogic::advance();
    Record entry = NativesLogic::get_entry(key(people));
    EXPECT_EQ(entry.whole("uprising_rolls"), 28);
    EXPECT_EQ(entry.whole("uprisings"), 28);
    EXPECT_NEAR(Sim::get_resource("metal"), metal * std::pow(0.9, 28), 1e-6);
    EXPECT_EQ(entry.real("uprising_check_at"), Clock::base_seconds());

    pass(6 * 3600);
    NativesLogic::advance();
    EXPECT_TRUE(NativesLogic::uprising_active(key(people)));
    EXPECT_EQ(NativesLogic::yield_factor(key(people)), 1.25);
    ASSERT_TRUE(NativesLogic::suppress(key(people)));
    EXPECT_FALSE(NativesLogic::uprising_active(key(people)));
    EXPECT_EQ(NativesLogic::check_suppress(key(people)), "not_active");
}

TEST_F(Natives, NobodyRisesUpUnderAShieldHoweverLongTheGameIsClosed) {
    const int64_t people = world_with("civ");
    rule(people, "annexed", {{"uprising_check_at", Clock::base_seconds()}});
    NativesLogic::uprising_override = 1;
    for (const char* item : {"haste_1h", "shield_planet_3d"}) {            // the one ends long before the other
        ShopLogic::add_item(item);
        ASSERT_TRUE(ShopLogic::use(item));
    }
    wall::advance(5 * 86400);
    Clock::catch_up();
    EXPECT_EQ(NativesLogic::get_entry(key(people)).whole("uprisings"), 9) << "one every six hours of the last two days";
}

TEST_F(Natives, NobodyRisesUpOnAWorldThatACometHasChanged) {
    const int64_t annexed = world_with("civ"), friends = world_with("civ");
    rule(annexed, "annexed", {{"uprising_check_at", Clock::base_seconds()}});
    rule(friends, "collaboration");
    for (int64_t world : {annexed, friends}) body(world).set("id", "b_iron");
    NativesLogic::uprising_override = 1;
    const Record before = Sim::state().record("resources").copy();
    pass(86400);
    NativesLogic::advance();
    EXPECT_EQ(Sim::state().record("resources"), before) << "and nobody pays";
    EXPECT_TRUE(NativesLogic::income_per_min().empty());
}


TEST_F(Natives, OldRelationsAreTranslated) {
    struct Case { const char* old; const char* now; const char* pending; bool violent; };
    const Case cases[] = {{"contact", "alliance", "", false},
                          {"enslaved", "annexed", "", true},
                          {"contact_pending", "policy_pending", "alliance", false},
                          {"attack_pending", "policy_pending", "annexation", true}};
    for (const Case& c : cases) {
        NativesLogic::section().set("5:1", Record{{"status", c.old}});
        Record entry = NativesLogic::get_entry({5, 1});
        EXPECT_EQ(entry.text("status"), c.now);
        EXPECT_EQ(entry.text("pending"), c.pending);
        EXPECT_EQ(entry.flag("violent_past"), c.violent) << c.old;
    }
}

TEST_F(Natives, Amounts) {
    EXPECT_EQ(NativesLogic::amount_text(2.96), "3");
    EXPECT_EQ(NativesLogic::amount_text(2.5), "2.5");
    EXPECT_EQ(NativesLogic::amount_text(12.4), "12");
}
