#include "base/files.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/npc/NpcFaces.h"
#include "rules/npc/NpcLogic.h"

#include <gtest/gtest.h>
#include <set>

TEST(Faces, ArePickedByWhatTheyCanStandFor) {
    const List tags = List::of("pirate_skarn", "envoy");
    std::set<float> few, many;
    for (int64_t seed = 0; seed < 500; ++seed) {
        const NpcAtlasLib::Cell face = NpcAtlasLib::pick(tags, seed);
        EXPECT_TRUE(face.use.has("pirate_skarn") && face.use.has("envoy")) << "the best match is tried first";
        EXPECT_EQ(face.rect, NpcAtlasLib::pick(tags, seed).rect);
        EXPECT_EQ(NpcAtlasLib::pick(List::of("pirate_skarn"), seed, "f").sex, "f");
        EXPECT_EQ(NpcAtlasLib::pick(tags, seed, "nobody").rect, face.rect) << "a wish that nobody meets is forgotten";
        few.insert(face.rect.y * 8 + face.rect.x);
        many.insert(NpcAtlasLib::pick(tags, seed, {}, 8).rect.y * 8 + NpcAtlasLib::pick(tags, seed, {}, 8).rect.x);
    }
    EXPECT_GT(many.size(), few.size()) << "worse matches are taken for more choice";
    EXPECT_TRUE(NpcAtlasLib::pick(List::of("nobody"), 1).empty());
}

TEST(Faces, EachGetsOneOfTheirOwnWhileThereAreAny) {
    const List tags = List::of("pirate_skarn");
    NpcAtlasLib::Taken taken;
    for (int64_t i = 0; i <= NpcAtlasLib::cell_count(tags); ++i)
        EXPECT_TRUE(NpcAtlasLib::unique_pick(tags, i, taken).use.has("pirate_skarn"));
    EXPECT_EQ(int64_t(taken.size()), NpcAtlasLib::cell_count(tags));
}

TEST(Faces, ComeFromTheFolderThatIsAskedFor) {
    const int64_t before = NpcAtlasLib::generation();
    NpcAtlasLib::set_dir("nowhere");
    EXPECT_GT(NpcAtlasLib::generation(), before);
    EXPECT_TRUE(NpcAtlasLib::pick(List::of("human"), 1).empty());
    NpcAtlasLib::set_dir("data");
    EXPECT_FALSE(NpcAtlasLib::pick(List::of("human"), 1).empty());
}

TEST(Faces, EverybodyHasOne) {
    Sim::new_game(7);
    for (const auto& npc : NpcLogic::all()) EXPECT_TRUE(packaged::exists(NpcFaces::face(npc).file)) << npc.id.view();
    EXPECT_EQ(NpcFaces::native_group("b_mars"), "desert");
    EXPECT_EQ(NpcFaces::native_group("b_cold_jovian"), "mixed");
    for (const char* body : {"b_mars", "b_ice", "b_ocean", "b_carbon", "b_lava", "b_iron", "b_cold_jovian", "b_machine"})
        EXPECT_TRUE(NpcFaces::native_cells(body) >= 24 && packaged::exists(NpcFaces::native_pick(body, 5).file)) << body;
    for (auto [faction, contact] : FactionLogic::first_contact_cfg()) {
        const NpcAtlasLib::Cell face = FirstContactLogic::portrait_pick("f:" + faction);
        EXPECT_TRUE(packaged::exists(face.file)) << faction.view();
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
