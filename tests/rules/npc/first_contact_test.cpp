#include "base/text.h"
#include "base/translate.h"
#include "rules/factions/FactionLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "tests/rules/system/planets.h"

namespace {

class FirstContact : public PlanetGame {
protected:
    // A civilisation in the first system, scanned and of a people that nobody has met.
    static Text people() {
        for (;;)
            if (int64_t body = planet("b_ocean"); NativesLogic::kind({0, body}) == NativesLogic::Life::People)
                return "n:" + NativesLogic::archetype({0, body}).id;
    }
    static int64_t system_with_faction() {
        for (int64_t i = 1; i < GalaxyGen::COUNT; ++i)
            if (!FactionLogic::presence(i).empty()) return i;
        return -1;
    }
};

}


TEST_F(FirstContact, NobodyCallsInTheFirstMinutesNorSoonAfterAnother) {
    Text id = people();
    pass(239);
    EXPECT_FALSE(FirstContactLogic::check());
    pass(1.5);
    EXPECT_TRUE(FirstContactLogic::check());
    EXPECT_EQ(FirstContactLogic::pending(), id);

    EXPECT_TRUE(FirstContactLogic::choose("greet").ok);
    EXPECT_EQ(FirstContactLogic::st().record("choice").text(id), "greet");
    EXPECT_EQ(FirstContactLogic::choose("greet", id).reason, "seen");
    while (people() == id) {}
    pass(590);
    EXPECT_FALSE(FirstContactLogic::check());
    pass(20);
    EXPECT_TRUE(FirstContactLogic::check());
}

TEST_F(FirstContact, FactionsOfVisitedSystemsComeFirst) {
    people();
    int64_t system = system_with_faction();
    ASSERT_GT(system, 0);
    Sim::state().record("galaxy").list("visited").append(system);
    EXPECT_EQ(FirstContactLogic::next_candidate(),
              "f:" + FactionLogic::presence(system).at(0).faction);
}

// Somebody whom a new catalogue no longer knows must not keep all others from calling.
TEST_F(FirstContact, AStaleContactIsForgotten) {
    people();
    pass(1000);
    FirstContactLogic::st().set("pending", "n:gone");
    FirstContactLogic::forced = "f:gone";
    EXPECT_TRUE(FirstContactLogic::check());
    EXPECT_TRUE(FirstContactLogic::is_valid(FirstContactLogic::pending()));
}

TEST_F(FirstContact, GoesOnAfterTheClockWasLost) {
    people();
    pass(300);
    FirstContactLogic::st().set("last_at", 1e6);
    EXPECT_TRUE(FirstContactLogic::check());
}

TEST_F(FirstContact, CanBePutOff) {
    Text id = people();
    pass(1000);
    ASSERT_TRUE(FirstContactLogic::check());
    FirstContactLogic::postpone();
    EXPECT_FALSE(FirstContactLogic::check());
    pass(700);
    EXPECT_TRUE(FirstContactLogic::check());
    EXPECT_EQ(FirstContactLogic::pending(), id);
}

TEST_F(FirstContact, EveryoneHasTheirWordsAndAFreeAnswer) {
    std::vector<Text> ids;
    for (auto [faction, cfg] : FactionLogic::first_contact_cfg()) ids.push_back("f:" + faction);
    for (auto [people, cfg] : NativesLogic::first_contact_cfg()) ids.push_back("n:" + people);
    for (const Text& id : ids) {
        const FirstContactLogic::Entry contact = FirstContactLogic::entry(id);
        EXPECT_FALSE(text::has(contact.line, "fc.line.")) << id.view();
        EXPECT_FALSE(text::has(contact.name, "natives.") || text::has(contact.name, "fac.")) << contact.name.view();
        int free = 0;
        for (const auto& option : FirstContactLogic::options(id)) {
            free += option.cost.empty();
            EXPECT_TRUE(has_tr(option.label_key));
        }
        EXPECT_GE(free, 1) << id.view();
    }
}

TEST_F(FirstContact, ChangesWhatItSays) {
    Text id = people();
    FirstContactLogic::st().record("mood").set(id, 9);
    auto gift = FirstContactLogic::options(id)[1];
    double science = Sim::get_resource("science");
    auto result = FirstContactLogic::choose("gift", id);
    ASSERT_TRUE(result.ok);
    EXPECT_EQ(result.relation, std::min<int64_t>(gift.relation, 1)) << "ten is the most";
    EXPECT_EQ(Sim::get_resource("science"), science + double(gift.science));

    FactionLogic::add_rep("pirate_skarn", 98);
    EXPECT_EQ(FirstContactLogic::choose("gift", "f:pirate_skarn").relation, 2);
    EXPECT_EQ(FirstContactLogic::choose("tea", "f:pirate_vael").reason, "option");
    EXPECT_EQ(FirstContactLogic::choose("greet", "f:nobody").reason, "invalid");
    hold("energy", 0);
    EXPECT_FALSE(FirstContactLogic::choose("gift", "f:pirate_khorr").reason.empty());
    EXPECT_FALSE(FirstContactLogic::seen("f:pirate_khorr"));
}

TEST_F(FirstContact, ShortNames) {
    EXPECT_EQ(FirstContactLogic::normalize("a:b"), "a:b");
    EXPECT_EQ(FirstContactLogic::normalize("pirate_skarn"), "f:pirate_skarn");
    EXPECT_EQ(FirstContactLogic::normalize("well_singers"), "n:well_singers");
}

TEST_F(FirstContact, CanStartAnew) {
    const Text id = people();
    ASSERT_TRUE(FirstContactLogic::choose("greet", id).ok);
    FirstContactLogic::reset();
    EXPECT_FALSE(FirstContactLogic::seen(id));
    EXPECT_EQ(FirstContactLogic::mood(id), 0);
}
