// What others give and ask keeps its weight when the player grows rich, and screens show what is paid.
#include "rules/core/Sim.h"
#include "rules/economy/Prosperity.h"
#include "rules/economy/StorageLogic.h"
#include "rules/npc/NpcEventLogic.h"

#include <gtest/gtest.h>

class Prosperous : public testing::Test {
protected:
    Prosperous() {
        Sim::new_game(7);
        StorageLogic::register_income("test", [] { return Record{{"metal", 60 * 60}}; });      // by the hour: four times the first days
    }
    ~Prosperous() override { StorageLogic::unregister_income("test"); }
};

TEST_F(Prosperous, CommonAmountsGrowAndRareOnesStay) {
    const Record terms = {{"requires", Record{{"resource", "energy"}, {"amount", 20}}},
                          {"outcomes", List::of(Record{{"resources", Record{{"metal", -30}, {"dark_matter", 2}}}})},
                          {"science", 15}, {"items", Record{{"pack_settler", 1}}}};
    const Record grown = {{"requires", Record{{"resource", "energy"}, {"amount", 80}}},
                          {"outcomes", List::of(Record{{"resources", Record{{"metal", -120}, {"dark_matter", 2}}}})},
                          {"science", 60}, {"items", Record{{"pack_settler", 1}}}};
    EXPECT_EQ(Prosperity::grown(terms), grown);
    EXPECT_EQ(terms.whole("science"), 15) << "the catalogue itself stays";
}

TEST_F(Prosperous, AnEncounterTakesWhatItSaid) {
    ASSERT_TRUE(NpcEventLogic::force_pending("kept_berth"));
    Sim::add_resource("metal", 1000 - Sim::get_resource("metal"));
    const Record price = NpcEventLogic::pending_event().list("choices").at(0).record().record("cost").record("resources");
    EXPECT_EQ(price, (Record{{"metal", 120}}));
    ASSERT_TRUE(NpcEventLogic::choose(0).ok);
    EXPECT_EQ(Sim::get_resource("metal"), 880);
}
