#include "base/files.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/npc/NpcFaces.h"
#include "rules/npc/NpcLogic.h"

#include <gtest/gtest.h>

namespace {

// Two sheets: three rows of ten faces, and one whose picture is missing.
class Portraits : public testing::Test {
protected:
    Portraits() {
        packaged::mount(user::root());
        List columns;
        for (int i = 0; i < 10; ++i) columns.append(i * 200);
        write("index",
              Record{{"sheets", List::of(Record{{"id", "one"}}, Record{{"id", "lost"}}, Record{{"id", "absent"}})}});
        write("one", Record{{"file", "atlas/one.webp"},
                            {"col_x", columns},
                            {"excluded", List::of(Record{{"row", 0}, {"col", 9}})},
                            {"rows", List::of(row(0, List::of("human", "pilot")), row(1, List::of("pilot", "judge")),
                                              row(2, List::of("judge")))}});
        write("lost",
              Record{{"file", "atlas/lost.webp"}, {"col_x", columns}, {"rows", List::of(row(0, List::of("human")))}});
        user::write("atlas/one.webp", "a picture");
        NpcAtlasLib::reset();
    }
    ~Portraits() override { NpcAtlasLib::reset(); }

    static void write(const char* name, const Record& content) {
        user::write(fmt("data/npc_atlas/%s.json", name), write_json(content));
    }
    static Record row(int64_t number, const List& use) {
        Record row{{"row", number}, {"y", List::of(number * 240, number * 240 + 240)}, {"use", use}};
        if (number > 0) return row;
        for (int i = 0; i < 10; ++i)
            row.ensure_list("cells").append(
                Record{{"col", i}, {"age", i < 3 ? "old" : "young"}, {"sex", i % 2 ? "f" : "m"}});
        return row;
    }
};

}


TEST_F(Portraits, TheBestMatchIsTriedFirst) {
    List tags = List::of("human", "judge", "pilot");
    for (int64_t seed = 0; seed < 50; ++seed) {
        EXPECT_EQ(NpcAtlasLib::pick(tags, seed).row, 0) << "3 + 1 beats 2 + 1";
        EXPECT_EQ(NpcAtlasLib::pick(tags, seed).key, NpcAtlasLib::pick(tags, seed).key);
        EXPECT_EQ(NpcAtlasLib::pick(tags, seed, "old|ancient").age, "old");
        EXPECT_EQ(NpcAtlasLib::pick(tags, seed, "newborn", "f").sex, "f") << "a wish that nobody meets is forgotten";
    }
    EXPECT_TRUE(NpcAtlasLib::pick(List::of("cyborg"), 1).empty());
}

TEST_F(Portraits, MoreFacesAreFoundAmongWorseMatches) {
    std::set<Text> few, many;
    for (int64_t seed = 0; seed < 2000; ++seed) {
        few.insert(NpcAtlasLib::pick(List::of("human", "judge", "pilot"), seed).key);
        many.insert(NpcAtlasLib::pick(List::of("human", "judge", "pilot"), seed, {}, {}, 24).key);
    }
    EXPECT_EQ(few.size(), 9u);
    EXPECT_EQ(many.size(), 29u);
}

TEST_F(Portraits, EachGetsAFaceOfTheirOwnWhileThereAreAny) {
    EXPECT_FALSE(NpcAtlasLib::sheet_available("lost"));
    NpcAtlasLib::Taken taken;
    for (int64_t i = 0; i < 19; ++i) NpcAtlasLib::unique_pick(List::of("human", "pilot"), i, taken);
    EXPECT_EQ(taken.size(), 19u);
    EXPECT_EQ(NpcAtlasLib::unique_pick(List::of("human", "pilot"), 5, taken).row, 0);
    EXPECT_EQ(taken.size(), 19u);
}

TEST_F(Portraits, OlderSheetsServeWhereTheAtlasHasNobody) {
    user::make_folder("assets/npc");
    user::write("assets/npc/human.webp", "a picture");
    packaged::mount(user::root());
    NpcFaces::Picture face = NpcFaces::face_texture(NpcLogic::get_npc("tamm"));
    EXPECT_EQ(face.file, "assets/npc/human.webp");
    EXPECT_EQ(NpcFaces::region_in({face.file, {}, 9}, {800, 500}), Rect(100, 100, 100, 100));
    EXPECT_EQ(NpcFaces::native_cells({800, 250}), 16);
    EXPECT_EQ(NpcFaces::native_cells({800, 50}), 8);
}

TEST(PaintedFaces, EverybodyHasOne) {
    Sim::new_game(7);
    for (const auto& npc : NpcLogic::all()) EXPECT_TRUE(packaged::exists(NpcFaces::face_texture(npc).file)) << npc.id.view();
    for (const char* body : {"b_mars", "b_ice", "b_ocean", "b_carbon", "b_lava", "b_iron", "b_cold_jovian", "b_machine"})
        EXPECT_FALSE(NpcFaces::native_pick(body, 5).empty()) << body;
    for (auto [faction, contact] : FactionLogic::first_contact_cfg()) {
        const NpcAtlasLib::Cell face = FirstContactLogic::portrait_pick("f:" + faction);
        EXPECT_GE(NpcAtlasLib::pick(contact.record().list("tags"), 1).rect.w, 200) << faction.view();
        EXPECT_TRUE(contact.record().text("sex").empty() || face.sex == contact.record().text("sex")) << faction.view();
    }
}


TEST(People, AreMetOnceAndRememberTheFirstTime) {
    Sim::new_game(7);
    NpcLogic::mark_met("tamm");
    NpcLogic::mark_met("nobody");
    EXPECT_EQ(NpcLogic::met_count(), 1);
    EXPECT_EQ(NpcLogic::met_count("synth"), 0);
    for (Text race : NpcLogic::races()) EXPECT_EQ(int64_t(NpcLogic::of_race(race).size()), NpcLogic::PER_RACE);
}

TEST(People, RelationsHaveLimitsAndNames) {
    Sim::new_game(7);
    EXPECT_EQ(NpcLogic::add_relation("tamm", 8), 8);
    EXPECT_EQ(NpcLogic::add_relation("tamm", 5), 10);
    EXPECT_EQ(NpcLogic::add_relation("tamm", -30), -10);
    EXPECT_EQ(NpcLogic::add_relation("nobody", 5), 0);
    struct Case { int64_t relation; const char* band; };
    for (Case c : {Case{-6, "hostile"},
                   {-5, "wary"},
                   {-2, "wary"},
                   {-1, "neutral"},
                   {2, "neutral"},
                   {3, "friendly"},
                   {6, "friendly"},
                   {7, "devoted"}})
        EXPECT_EQ(NpcLogic::relation_key(c.relation), fmt("npc.ui.rel.%s", c.band)) << c.relation;
}
