#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/CosmologyLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/research/WormholeLogic.h"
#include "tests/rules/economy/game.h"

namespace {

// One tech that does whatever the test asks for.
class Cosmology : public ColonyGame {
protected:
    void know(const Record& effects, const Text& id = "all") {
        ResearchLogic::tree().replace({{"techs", List::of(Record{{"id", id}, {"effects", effects}})}});
        if (!ResearchLogic::is_done(id)) ResearchLogic::complete(id);
    }
};

}


TEST_F(Cosmology, PromisedWormholesAreFoundAFewAtATime) {
    know({{"wormhole_seed", 10}});
    size_t first = WormholeLogic::holes().size();
    EXPECT_GT(first, 0u);
    EXPECT_LE(first, 8u);
    EXPECT_EQ(WormholeLogic::section().whole("seeded"), 8);
    WormholeLogic::holes();
    EXPECT_EQ(WormholeLogic::section().whole("seeded"), 10);

    List systems = GalaxyGen::ensure();
    for (WormholeLogic::Wormhole hole : WormholeLogic::holes()) {
        double away = GalaxyGen::distance_ly(systems.at(hole.a()), systems.at(hole.b()));
        EXPECT_TRUE(away >= 6 && away <= 40) << away;
    }
}


TEST_F(Cosmology, AJumpCostsExoticAndRest) {
    know({{"wormhole_seed", 1},
          {"wormhole_transit", 1},
          {"wormhole_cost", -0.5},
          {"wormhole_cooldown", -0.8},
          {"wormhole_stabilize", 1}});
    int64_t to = WormholeLogic::Wormhole(WormholeLogic::holes().at(0)).b();
    EXPECT_EQ(WormholeLogic::can_jump(GalaxyLogic::current_index()), "none");
    hold("exotic", 0);
    EXPECT_EQ(WormholeLogic::can_jump(to), "exotic");

    hold("exotic", 210);
    hold("superalloy", 10);
    EXPECT_EQ(WormholeLogic::jump_cost(0), 20);
    EXPECT_TRUE(WormholeLogic::stabilize(0));
    EXPECT_EQ(WormholeLogic::check_stabilize(0), "done");
    EXPECT_EQ(WormholeLogic::jump_cost(0), 10);
    EXPECT_EQ(WormholeLogic::cooldown_seconds(0), 4 * 3600);

    EXPECT_FALSE(WormholeLogic::jump(to).empty());
    pass(10);
    EXPECT_EQ(GalaxyLogic::current_index(), to);
    EXPECT_EQ(WormholeLogic::can_jump(0), "cooldown");
}


TEST_F(Cosmology, TheStringShortensTripsAlongIt) {
    EXPECT_EQ(CosmologyLogic::string_mult(0, 1), 1);
    know({{"string_travel", 0.7}});
    List anchors = CosmologyLogic::string_anchors();
    int64_t a = anchors.at(0).whole(), b = anchors.at(1).whole();
    EXPECT_NEAR(CosmologyLogic::string_distance(a), 0, 1e-3);
    EXPECT_DOUBLE_EQ(CosmologyLogic::string_mult(a, b), 0.4);
}


TEST_F(Cosmology, TheRiftReturnsAfterItsInterval) {
    know({{"cosmo_event_rate", -0.9}}, "cos_cmb");
    EXPECT_EQ(CosmologyLogic::roll_event(), "cos_wormhole_rift");
    pass(86399);
    EXPECT_EQ(CosmologyLogic::roll_event(), "");
    pass(1);
    EXPECT_EQ(CosmologyLogic::roll_event(), "cos_wormhole_rift");
}
