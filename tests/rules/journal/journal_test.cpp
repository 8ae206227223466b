#include "base/translate.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/journal/JournalFacts.h"
#include "rules/journal/JournalSlots.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/SystemLogic.h"
#include "tests/rules/space/home_game.h"

namespace {

class Journal : public HomeGame {
protected:
    Journal() { JournalLogic::reconcile(); }

    static Record seen() { return JournalLogic::state().seen(); }
    static Record unread() { return JournalLogic::state().unread(); }
    static Record system(int64_t i) { return GalaxyGen::ensure().at(i); }

    static void visit(int64_t i) { Sim::state().record("galaxy").list("visited").append(i); }

    // Without a landmark and without anything placed in it, so that only its star is found.
    static int64_t plain_system_of(const Text& star) {
        std::set<int64_t> taken;
        for (const auto& slot : JournalSlots::catalogued()) taken.insert(slot.at.system);
        for (int64_t i = 1; i < GalaxyGen::COUNT; ++i)
            if (system(i).text("star_id") == star && system(i).text("landmark").empty() && !taken.count(i)) return i;
        return -1;
    }
};

Text fact(const JournalFacts::Facts& facts, const char* name) {
    for (const JournalLogic::Fact& one : facts)
        if (one.key == fmt("journal.fact.%s", name)) return one.value;
    return "-";
}

}


TEST_F(Journal, WhatIsKnownAtFirstIsEnteredSilently) {
    EXPECT_TRUE(seen().has("stars:star_m"));
    EXPECT_TRUE(seen().has("n:0:s"));
    EXPECT_TRUE(unread().empty());
    EXPECT_EQ(JournalLogic::summary().unread, 0);
}


TEST_F(Journal, AFindIsEnteredOnceAndItsKindPaidOnce) {
    int64_t first = plain_system_of("star_k");
    ASSERT_GT(first, 0);
    double before = Sim::get_resource("science");
    visit(first);
    EXPECT_EQ(JournalLogic::reconcile(), List::of("stars:star_k", JournalSlots::star_id(first)));
    EXPECT_DOUBLE_EQ(Sim::get_resource("science") - before, JournalLogic::category_def("stars").reward());
    EXPECT_TRUE(JournalLogic::reconcile().empty());

    system(first).set("landmark", "-");   // no candidate any more
    int64_t second = plain_system_of("star_k");
    ASSERT_GT(second, 0);
    visit(second);
    EXPECT_EQ(JournalLogic::reconcile(), List::of(JournalSlots::star_id(second)));
    EXPECT_DOUBLE_EQ(Sim::get_resource("science") - before, JournalLogic::category_def("stars").reward());
    EXPECT_EQ(JournalLogic::locate("stars:star_k").system, first);
}


TEST_F(Journal, AnOldSaveLearnsSilentlyWhatItKnows) {
    double before = Sim::get_resource("science");
    int64_t system = plain_system_of("star_k");
    visit(system);
    SystemGen::ensure(system);
    for (Record body : SystemGen::ensure(system).list("bodies")) body.set("scanned", true);
    JournalLogic::state().set("cv", 1);

    EXPECT_TRUE(JournalLogic::reconcile().empty());
    EXPECT_TRUE(unread().empty());
    EXPECT_DOUBLE_EQ(Sim::get_resource("science"), before);
    EXPECT_TRUE(seen().has(JournalSlots::body_id({system, 0})));
    EXPECT_EQ(JournalLogic::state().whole("cv"), JournalLogic::CONTENT_V);
}


TEST_F(Journal, ABodyShowsWhatItIsNow) {
    Record body = SystemGen::ensure(0).list("bodies").at(0);
    body.set("id", "b_puffy");
    body.set("radius_rel", 14);
    EXPECT_TRUE(JournalLogic::body_kinds({0, 0}).has("p_foam"));

    body.set("id", "b_lava");   // struck and born anew
    body.set("renew_era", 1);
    EXPECT_EQ(JournalLogic::body_kinds({0, 0}).at(0), "b_lava");
    EXPECT_FALSE(JournalLogic::body_kinds({0, 0}).has("p_foam"));
    EXPECT_TRUE(JournalLogic::body_kinds({0, 999}).empty());
}

TEST_F(Journal, AWorldThatACometHasMadeAnewIsNoExampleOfItsOldKind) {
    SystemLogic::debug_mark_scanned(0);
    JournalLogic::reconcile();
    Place world = {0, 0};
    while (!PlanetRenewLogic::eligible(world)) ++world.body;
    const Text kind = "planets:" + SystemGen::body(world).id();
    ASSERT_EQ(JournalLogic::entry(kind).at, world);
    SystemGen::ensure(0).list("bodies").at(world.body).record().set("id", "b_lava");
    EXPECT_TRUE(JournalLogic::entry(kind).known);
    EXPECT_NE(JournalLogic::entry(kind).at, world);
    EXPECT_TRUE(JournalLogic::entry(kind).facts.empty());
}


TEST_F(Journal, EachSlotHasItsOwnId) {
    for (const auto* slots : {&JournalSlots::catalogued(), &JournalSlots::named()})
        for (const auto& slot : *slots) EXPECT_EQ(slots->find(slot.id), &slot) << slot.id.view();
}


TEST_F(Journal, PlacedFindsShareNoSystem) {
    std::set<int64_t> taken{0};
    size_t placed = 0;
    for (const auto& slot : JournalSlots::catalogued()) {
        if (slot.source != JournalSlots::Source::Extra || slot.at.system < 0) continue;
        EXPECT_TRUE(taken.insert(slot.at.system).second) << slot.id.view();
        EXPECT_EQ(system(slot.at.system).text("landmark"), "") << slot.id.view();
        ++placed;
    }
    EXPECT_GT(placed, 5u);
}


TEST_F(Journal, MarksAreReadByCategory) {
    unread().set("stars:star_m", true);
    unread().set("n:0:s", true);
    unread().set("planets:b_lava", true);
    JournalLogic::mark_all_read("stars");
    EXPECT_EQ(unread(), (Record{{"planets:b_lava", true}}));
    JournalLogic::mark_all_read();
    EXPECT_TRUE(unread().empty());
}


TEST_F(Journal, NothingIsToldBeforeItIsFound) {
    const JournalLogic::Find hidden = JournalLogic::entry("planets:b_lava");
    EXPECT_EQ(hidden.name, "???");
    EXPECT_TRUE(hidden.facts.empty());
    EXPECT_EQ(hidden.at.system, -1);
    EXPECT_TRUE(JournalLogic::entry("no such entry").empty());

    const std::vector<JournalLogic::Find> stars = JournalLogic::entries("stars");
    EXPECT_TRUE(stars.front().known);
    EXPECT_FALSE(stars.back().known);
}


TEST_F(Journal, FactsOfStarsFollowTheirPhysics) {
    struct { const char *star, *kind; double mass; const char *fact, *value; } cases[] = {
        {"black_hole", "hole", 10, "radius", "29.5 km"},
        {"black_hole", "hole", 10, "temp", "-"},
        {"white_dwarf", "wd", 0.6, "radius", "10403 km"},
        {"white_dwarf", "wd", 0.6, "period", "-"},
    };
    translations::set_locale("en");
    for (auto& one : cases) {
        SystemGen::ensure(0).set("star", Record{{"kind", one.kind}, {"mass", one.mass}});
        EXPECT_EQ(fact(JournalFacts::of_star(one.star, 0), one.fact), one.value) << one.star << " " << one.fact;
    }
    EXPECT_EQ(JournalFacts::of_star("vantor", 0), JournalFacts::of_star("vantor", 0));
    EXPECT_NE(fact(JournalFacts::of_star("vantor", 0), "period"), "-");
}


TEST(JournalNumbers, AreShort) {
    struct { double value; const char* text; } cases[] = {
        {0, "0"},         {123456, "1.2×10⁵"}, {0.0005, "5×10⁻⁴"}, {0.0017, "1.7×10⁻³"}, {1234.56, "1235"},    {56.78, "56.8"},
        {3.14159, "3.14"}, {-0.5, "-0.5"},      {99999.6, "100000"}, {1e6, "1×10⁶"},         {999999, "1×10⁶"}, {-2e13, "-2×10¹³"},
    };
    for (auto& one : cases) EXPECT_EQ(JournalLogic::num(one.value), one.text);
}


TEST(JournalTexts, AreThereForEachKind) {
    auto expect = [](const Text& key) { EXPECT_TRUE(has_tr(key)) << key.view(); };
    for (Record kind : JournalLogic::catalogue().get().list("kinds")) {
        EXPECT_FALSE(JournalLogic::category_def(kind.text("category")).empty()) << kind.text("id").view();
        expect(kind.text("name_key"));
        expect("journal.desc." + kind.text("desc"));
        expect("journal.hint." + kind.text("hint"));
    }
}
